// All that is kept of uploaded events: how much was done on each local day.
import path from 'node:path';
import { readStoredJson, writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { asRecord, asStrings, isRecord } from '../../src/shared/basics/records.ts';
import { addCounts, emptyCounts, readCounts, type Counts } from '../../src/shared/grow/counts.ts';

/** More than an outbox can hold, so a batch whose answer was lost is still known when it comes again. */
const BATCH_IDS_KEPT = 500;

const countsPath = (recordsFolder: string) => path.join(recordsFolder, 'day-counts.json');

function read(recordsFolder: string) {
  const stored = readStoredJson(countsPath(recordsFolder), isRecord) ?? {};
  return {
    days: new Map(Object.entries(asRecord(stored.days)).map(([day, counts]) => [day, readCounts(counts)])),
    batches: asStrings(stored.batches),
  };
}

export function readDayCounts(recordsFolder: string): Map<string, Counts> {
  return read(recordsFolder).days;
}

/** A batch counts once, however often it is sent. */
export function addDayCounts(recordsFolder: string, batchId: string, added: Map<string, Counts>): void {
  if (added.size === 0) return;
  const { days, batches } = read(recordsFolder);
  if (batches.includes(batchId)) return;
  for (const [day, counts] of added) days.set(day, addCounts(days.get(day) ?? emptyCounts(), counts));
  writeStoredJson(countsPath(recordsFolder), {
    days: Object.fromEntries(days),
    batches: [...batches, batchId].slice(-BATCH_IDS_KEPT),
  });
}
