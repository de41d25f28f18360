// The task that is running for the chat, on disk, so that one which the end of the program cuts short can be offered again.
import { asCount, asNumber, asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { readBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import { removeQuietly } from '../../../core/store/upkeep.ts';

export interface InFlight {
  runId: string | null;
  task: string;
  startedAt: number;
  ar: boolean;
  /** How many tasks wait behind it. */
  queued: number;
  bounds: RunBounds;
}

const file = () => dataPath('telegram-inflight.sealed');

export function setInFlight(record: InFlight | null): void {
  // What ran before incognito is not what runs now.
  if (!record || isIncognito()) removeQuietly(file());
  else writeSealedFile(file(), JSON.stringify(record));
}

/** Once: the record is gone afterwards. */
export function takeInFlight(): InFlight | null {
  const { runId, task, startedAt, ar, queued, bounds } = asRecord(parseJson(readSealedText(file()) ?? ''));
  removeQuietly(file());
  if (typeof task !== 'string') return null;
  return {
    runId: asString(runId) || null,
    task,
    startedAt: asNumber(startedAt),
    ar: ar === true,
    queued: asCount(queued),
    bounds: readBounds(bounds),
  };
}
