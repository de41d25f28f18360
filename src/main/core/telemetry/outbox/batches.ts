// Event lines on their way to the disk: a buffer, then the open batch, then a closed batch that waits to be sent.
import fs from 'node:fs';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../log/logger.ts';
import { renamePatiently, writeDurably } from '../../store/atomic-file.ts';
import { listFiles, outboxPath, prune, readLines, readQueued, timedName, writeLines } from './files.ts';

const log = logger('events');

export const BATCH = 200;
export const BATCH_SUFFIX = '.ndjson';
const MAX_BUFFERED = BATCH * 5;

// A new install reports sooner: one that fails in its first minutes may never be started again.
const FRESH_EVERY_MS = MINUTE_MS;
const FIRST_SESSION_MS = 2 * HOUR_MS;
const SETTLING_EVERY_MS = 5 * MINUTE_MS;
const FRESH_FOR_MS = 48 * HOUR_MS;
const EVENTS_EVERY_MS = 10 * MINUTE_MS;

let buffer: string[] = [];
let openLines = 0;
let openSince = 0;
let firstSeenAt = 0;

const openBatchPath = () => outboxPath('open-batch.part');

export function batchEvery(firstSeen: number, now: number): number {
  const age = firstSeen > 0 ? now - firstSeen : Infinity;
  if (age < FIRST_SESSION_MS) return FRESH_EVERY_MS;
  return age < FRESH_FOR_MS ? SETTLING_EVERY_MS : EVENTS_EVERY_MS;
}

function batchDue(lines: number, since: number, now: number, every = EVENTS_EVERY_MS): boolean {
  return lines > 0 && (lines >= BATCH || now - since >= every);
}

/** 0 while it cannot be told. */
function firstSight(): number {
  if (firstSeenAt > 0) return firstSeenAt;
  const file = outboxPath('first-seen');
  const now = Date.now();
  try {
    const stored = Number(readQueued(file)?.toString());
    const isSound = stored > 0 && stored <= now;
    if (!isSound) writeDurably(file, String(now));
    firstSeenAt = isSound ? stored : now;
  } catch {
    // Tried again at the next tick.
  }
  return firstSeenAt;
}

export function closedBatches(): string[] {
  return listFiles(outboxPath(), BATCH_SUFFIX);
}

export function bufferLine(line: string): void {
  buffer.push(line);
  if (buffer.length + openLines >= BATCH) flush();
}

/** Writes the buffer into the open batch. */
export function park(): void {
  if (buffer.length === 0) return;
  try {
    writeLines(openBatchPath(), [...readLines(openBatchPath()), ...buffer]);
  } catch (error) {
    buffer = buffer.slice(-MAX_BUFFERED);
    log.warn('could not write the outbox:', error);
    return;
  }
  if (openLines === 0) openSince = Date.now();
  openLines += buffer.length;
  buffer = [];
}

export function sealOpenBatch(): void {
  openLines = 0;
  openSince = 0;
  try {
    if (!fs.existsSync(openBatchPath())) return;
    renamePatiently(openBatchPath(), outboxPath(timedName(BATCH_SUFFIX)));
    prune('events', closedBatches());
  } catch (error) {
    log.warn('could not close the batch:', error);
  }
}

export function flush(): void {
  park();
  sealOpenBatch();
}

export function closeBatchIfDue(): void {
  park();
  const every = batchEvery(firstSight(), Date.now());
  if (batchDue(openLines, openSince, Date.now(), every)) sealOpenBatch();
}

/** Forgets what is in memory; the files are the caller's. */
export function forgetBatches(): void {
  buffer = [];
  openLines = 0;
  openSince = 0;
  firstSeenAt = 0;
}
