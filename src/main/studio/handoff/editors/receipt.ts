// What a build script wrote of its work.
import { readFile } from 'node:fs/promises';
import { asList, asRecord, asString, isRecord, parseJson } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';

const LOOK_EVERY_MS = 1000;

interface ReceiptStep {
  name: string;
  ok: boolean;
  detail: string;
}

export interface ScriptReceipt {
  ok: boolean;
  steps: ReceiptStep[];
  /** Only Resolve's script tells these. */
  product: string;
  version: string;
  project: string;
  timeline: string;
  route: string;
}

/** Null when there is none, or it is not whole yet. */
export async function readReceipt(path: string | undefined): Promise<ScriptReceipt | null> {
  if (!path) return null;
  const written = parseJson(await readFile(path, 'utf8').catch(() => ''));
  if (!isRecord(written)) return null;
  const { ok, steps, product, version, project, timeline, route } = written;
  return {
    ok: ok === true,
    steps: asList(steps).map((step) => {
      const { name, ok: done, detail } = asRecord(step);
      return { name: asString(name), ok: done === true, detail: asString(detail) };
    }),
    product: asString(product),
    version: asString(version),
    project: asString(project),
    timeline: asString(timeline),
    route: asString(route),
  };
}

/** Ends early, and never rejects, when the signal fires. */
export async function pause(ms: number, signal: AbortSignal | undefined): Promise<void> {
  await sleep(ms, signal).catch(() => {});
}

export async function waitForReceipt(
  path: string | undefined,
  waitMs: number,
  signal: AbortSignal | undefined,
): Promise<ScriptReceipt | null> {
  const until = Date.now() + waitMs;
  while (Date.now() < until && !signal?.aborted) {
    const receipt = await readReceipt(path);
    if (receipt) return receipt;
    await pause(LOOK_EVERY_MS, signal);
  }
  return readReceipt(path);
}

export function receiptLines({ steps }: ScriptReceipt): string {
  return steps
    .map(({ name, ok, detail }) => `${ok ? 'ok' : 'FAILED'} ${name}${detail && `: ${detail}`}`)
    .join('\n');
}
