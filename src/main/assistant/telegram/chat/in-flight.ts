// The task that is running for the chat, on disk, so that one which the end of the program cuts short can be offered again.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asCount, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { readBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';

export interface InFlight {
  runId: string | null;
  task: string;
  startedAt: number;
  ar: boolean;
  /** How many tasks wait behind it. */
  queued: number;
  bounds: RunBounds;
}

const kept = new KeptState<InFlight | null>(
  'telegram-inflight.sealed',
  (stored) => {
    const { runId, task, startedAt, ar, queued, bounds } = asRecord(stored);
    if (typeof task !== 'string') return null;
    return {
      runId: asString(runId) || null,
      task,
      startedAt: asNumber(startedAt),
      ar: ar === true,
      queued: asCount(queued),
      bounds: readBounds(bounds),
    };
  },
  { sealed: true },
);

export function setInFlight(record: InFlight | null): void {
  // What ran before incognito is not what runs now.
  if (!record || isIncognito()) kept.remove();
  else kept.note(() => record);
}

/** Once: the record is gone afterwards. One that cannot be read now is offered after the next start. */
export function takeInFlight(): InFlight | null {
  const found = orElse(() => kept.current, null);
  if (found) kept.remove();
  return found;
}
