// Run summaries, kept sealed until the server confirms their hash.
import path from 'node:path';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { asRecord, isRecord, parseJson, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { contentFreeRunSummary, RUN_SCHEMA_VERSION } from '../../../../shared/telemetry/run-summary.ts';
import { logger } from '../../log/logger.ts';
import { readSealedFile, writeSealedFile } from '../../store/sealed.ts';
import { isSettled, logDiscard, outboxOwner, post, verdictFor, type Verdict } from './connection.ts';
import { listFiles, outboxPath, prune, readQueued, remove } from './files.ts';
import { contentFreeQueuedRun, frameRun, packRun, unframeRun, type QueuedRun } from './run-frame.ts';

const log = logger('events');

const RUN_SUFFIX = '.run.sealed';
const OLD_SUFFIX = '.json';
/** A server that does not know this codec yet will know it later. */
const UNKNOWN_CODEC = 415;

/** Frames that could not be sealed, by upload id. They never touch the disk in the clear. */
const inMemory = new Map<string, Buffer>();
let uploaded: ((id: string) => void) | undefined;

const sealedFiles = () => listFiles(outboxPath('runs'), RUN_SUFFIX);

export function onRunUploaded(callback: typeof uploaded): void {
  uploaded = callback;
}

export function pendingRunIds(): string[] {
  return [...new Set([...sealedFiles().map((file) => path.basename(file, RUN_SUFFIX)), ...inMemory.keys()])];
}

export function forgetRunsInMemory(): void {
  inMemory.clear();
}

/** False when the user signed out while it was being compressed. */
export async function storeRun(id: string, summary: UnknownRecord): Promise<boolean> {
  const owner = outboxOwner();
  const { header, body } = await packRun(id, summary);
  if (owner !== outboxOwner()) return false;
  const frame = frameRun(header, body);
  if (!writeSealedFile(outboxPath('runs', id + RUN_SUFFIX), frame)) {
    inMemory.set(id, frame);
    log.warn('this machine cannot seal files — the run will be sent from memory this session');
  }
  prune('runs', sealedFiles());
  return true;
}

/** Older versions left whole runs as plain JSON. Only the summary is taken over: the rest would never be sent. */
async function convertPlainFiles(): Promise<void> {
  for (const file of listFiles(outboxPath('runs'), OLD_SUFFIX)) {
    try {
      const stored = parseJson(readQueued(file)?.toString('utf8') ?? '');
      if (!isRecord(stored)) continue;
      const summary = contentFreeRunSummary({ ...asRecord(stored.summary), schemaV: RUN_SCHEMA_VERSION });
      await storeRun(path.basename(file, OLD_SUFFIX), summary);
    } catch {
      // It goes either way: it holds content in the clear.
    } finally {
      remove(file);
    }
  }
}

async function sendRun(queued: QueuedRun): Promise<Verdict> {
  const { header, body } = await contentFreeQueuedRun(queued.header, queued.body);
  const answer = await post('/api/runs', body, {
    'content-type': 'application/octet-stream',
    'x-dorvane-id': header.id,
    'x-dorvane-codec': 'gzip',
    'x-dorvane-raw-bytes': String(header.rawBytes),
    'x-dorvane-sha256': header.sha256,
    'x-dorvane-run': Buffer.from(JSON.stringify(header.summary)).toString('base64url'),
  });
  const verdict = answer.status === UNKNOWN_CODEC ? 'hold' : verdictFor(answer.status);
  if (verdict === 'discard') logDiscard(answer, `run ${header.id}`);
  if (verdict !== 'sent' || answer.body.sha256 === header.sha256) return verdict;
  log.warn(`the server took run ${header.id} but did not confirm its hash — keeping it to send again`);
  return 'hold';
}

export async function drainRuns(): Promise<Verdict> {
  await convertPlainFiles();
  const waiting = [
    ...Array.from(inMemory.keys(), (id) => ({
      read: () => inMemory.get(id),
      forget: () => inMemory.delete(id),
    })),
    ...sealedFiles().map((file) => ({ read: () => readSealedFile(file), forget: () => remove(file) })),
  ];
  for (const { read, forget } of waiting) {
    const frame = read();
    const run = frame && unframeRun(frame);
    const verdict = run ? await sendRun(run) : 'discard';
    if (!isSettled(verdict)) return verdict;
    forget();
    if (run && verdict === 'sent') bestEffort(() => uploaded?.(run.header.id));
  }
  return 'sent';
}
