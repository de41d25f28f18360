// Waits for a download to arrive, and tells one that is unfinished from one that never started.
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { describeSize } from '../../../../shared/text/file-size.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { pause } from '../../../agent/tools/pause.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { matchesWanted } from '../../../core/files/name-match.ts';
import { measure, onVetted } from '../operation.ts';
import { entryFilter } from '../../../core/files/guard.ts';
import { readEntries } from '../../../core/files/read-entries.ts';

const POLL_MS = 400;
/** File times are coarser than the clock. */
const CLOCK_SLACK_MS = 1000;
/** How long before the wait a file may have arrived. */
const LOOK_BACK_MS = 60_000;
const TIMEOUT_MS = { usual: 45_000, least: 1000, most: 120_000 };
const DOWNLOADING = /\.(?:crdownload|part|partial|download)$/i;
const SCRATCH = /\.(?:tmp|temp|filepart|opdownload)$|^(?:~\$|\.~lock\.|\._)/i;

interface Arrival {
  name: string;
  bytes: number;
  /** The latest of its times: a download may keep the date that the server gave it. */
  mtimeMs: number;
}

export interface WaitOptions {
  folder?: string;
  /** A name, part of one, or an extension. */
  name?: string;
  timeoutMs?: number;
  signal?: AbortSignal;
  now?: () => number;
  sleep?: (ms: number) => Promise<unknown>;
}

function isPartial(name: string): boolean {
  return DOWNLOADING.test(name) || SCRATCH.test(name);
}

/** Whether something is being downloaded into a folder. One that has not grown for a minute was given up. */
export function isReceiving(folder: string, now = Date.now()): boolean {
  return readdirSync(folder).some(
    (name) => DOWNLOADING.test(name) && now - statSync(join(folder, name)).mtimeMs < MINUTE_MS,
  );
}

/** Newest first. */
function arrivalsSince(arrivals: readonly Arrival[], since: number): Arrival[] {
  return arrivals
    .filter(({ name, mtimeMs }) => !isPartial(name) && mtimeMs >= since - CLOCK_SLACK_MS)
    .sort((first, second) => second.mtimeMs - first.mtimeMs);
}

function pickArrival(newestFirst: readonly Arrival[], wanted = ''): Arrival | undefined {
  return newestFirst.find(({ name }) => matchesWanted(name, wanted));
}

function hasSettled(previous: Arrival | undefined, current: Arrival | undefined): boolean {
  return (
    current !== undefined &&
    current.bytes > 0 &&
    previous?.name === current.name &&
    previous.bytes === current.bytes
  );
}

async function filesIn(folder: string): Promise<Arrival[]> {
  const entries = await readEntries(folder).catch((error: unknown) => {
    throw new Error(`could not read ${folder} — ${errorMessage(error)}`);
  });
  const files = entries.filter((entry) => !entry.isDirectory()).filter(entryFilter(folder));
  const arrivals = files.map(async ({ name }) => {
    const stats = await measure(join(folder, name));
    return stats
      ? [{ name, bytes: stats.size, mtimeMs: Math.max(stats.mtimeMs, stats.birthtimeMs, stats.ctimeMs) }]
      : [];
  });
  return (await Promise.all(arrivals)).flat();
}

function arrived(folder: string, { name, bytes, mtimeMs }: Arrival, now: number): ToolResult {
  const path = join(folder, name);
  const age = Math.max(0, Math.round((now - mtimeMs) / SECOND_MS));
  return {
    ok: true,
    text: `${name} is at ${path} — ${describeSize(bytes)}, written ${age}s ago. Use that exact path anywhere this file is needed.`,
    file: { path, name, bytes },
  };
}

function timedOut(
  folder: string,
  wanted: string | undefined,
  seconds: number,
  sawDownload: boolean,
): ToolResult {
  return failed(
    sawDownload
      ? `a download is still in progress in ${folder} after ${seconds}s but has not finished. It is coming — wait again rather than pressing anything.`
      : `nothing${wanted ? ` matching "${wanted}"` : ''} arrived in ${folder} in ${seconds}s. The download did not start. Do not press the same thing again expecting a different result: look at the page, check whether a save dialog or a permission prompt is waiting, or whether what you pressed opens a viewer rather than downloading.`,
  );
}

export function waitForFile(options: WaitOptions = {}): Promise<ToolResult> {
  const {
    name,
    signal = new AbortController().signal,
    now = Date.now,
    sleep = (ms) => pause(ms, signal),
  } = options;
  return onVetted(options.folder?.trim() || 'downloads', undefined, async (folder) => {
    const start = now();
    const since = start - LOOK_BACK_MS;
    const deadline = start + clamp(options.timeoutMs ?? TIMEOUT_MS.usual, TIMEOUT_MS.least, TIMEOUT_MS.most);
    let previous: Arrival | undefined;
    let sawDownload = false;
    while (!signal.aborted) {
      const files = await filesIn(folder);
      sawDownload ||= files.some((file) => DOWNLOADING.test(file.name) && file.mtimeMs >= since);
      const candidate = pickArrival(arrivalsSince(files, since), name);
      if (candidate && hasSettled(previous, candidate)) return arrived(folder, candidate, now());
      previous = candidate ?? previous;
      if (now() >= deadline)
        return timedOut(folder, name, Math.round((now() - start) / SECOND_MS), sawDownload);
      await sleep(POLL_MS);
    }
    return failed('cancelled');
  });
}
