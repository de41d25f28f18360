// The work of a run, counted in units that a person's time can be put on.
import { asNumber } from '../../basics/records.ts';

export interface WorkUnits {
  wordsWritten: number;
  wordsRead: number;
  pagesRead: number;
  searches: number;
  messagesSent: number;
  rows: number;
  filesWritten: number;
  filesMoved: number;
  events: number;
  codeJobs: number;
  actions: number;
}

export function mapUnits(count: (unit: keyof WorkUnits) => number): WorkUnits {
  return {
    wordsWritten: count('wordsWritten'),
    wordsRead: count('wordsRead'),
    pagesRead: count('pagesRead'),
    searches: count('searches'),
    messagesSent: count('messagesSent'),
    rows: count('rows'),
    filesWritten: count('filesWritten'),
    filesMoved: count('filesMoved'),
    events: count('events'),
    codeJobs: count('codeJobs'),
    actions: count('actions'),
  };
}

export function emptyUnits(): WorkUnits {
  return mapUnits(() => 0);
}

/** Two counts of the same work: the larger one saw more of it. */
export function mergeUnits(first: Partial<WorkUnits> = {}, second: Partial<WorkUnits> = {}): WorkUnits {
  return mapUnits((unit) => Math.max(asNumber(first[unit]), asNumber(second[unit])));
}
