// Whether the computer's date can be believed. One start with the clock a year ahead must not delete what is "old", nor
// close what was "missed": whatever goes by its age asks here first.
import os from 'node:os';
import { asNumber, asRecord } from '../../../shared/basics/records.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { DAY_MS, HOUR_MS, SECOND_MS } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { awakeMs } from '../machine/awake.ts';
import { KeptState } from './kept-state.ts';

/** Who stays away for longer waits until the date is confirmed. */
const LONGEST_PAUSE_MS = 7 * DAY_MS;
/** A start that is at least this much later, by a clock that has gone on, confirms the date. */
const ANOTHER_DAY_MS = DAY_MS / 2;
const HOLDS_AFTER_MS = 3 * HOUR_MS;

interface LastRun {
  /** When the program last ran, by a date that was believed. 0 before its first run. */
  at: number;
  /** When a date was first doubted that is not confirmed yet, or 0. */
  doubtedAt: number;
}

const kept = new KeptState<LastRun>('last-run.json', (stored) => {
  const { at, doubtedAt } = asRecord(stored);
  return { at: asNumber(at), doubtedAt: asNumber(doubtedAt) };
});

/** The doubt arose in this run, so this run cannot end it. */
let doubtsItself = false;

/** When this run first doubted the date, on the clock that stands still while the computer sleeps. */
let doubtedSince: number | undefined;

/** By this computer's date. It counts the time since then by itself, asleep or not, so only a clock that is set moves it. */
const switchedOnAt = () => Date.now() - os.uptime() * SECOND_MS;
let believedSwitchedOnAt: number | undefined;

function clockWasSet(): boolean {
  believedSwitchedOnAt ??= switchedOnAt();
  return Math.abs(switchedOnAt() - believedSwitchedOnAt) > HOUR_MS;
}

const confirmed = new Emitter();

/** What was left undone while the date was in doubt can be done now. */
export const onDateConfirmed = confirmed.on;

function believe(now: number): void {
  const { at, doubtedAt } = kept.current;
  doubtsItself = false;
  doubtedSince = undefined;
  believedSwitchedOnAt = switchedOnAt();
  // Once an hour is enough.
  if (doubtedAt > 0 || Math.abs(now - at) > HOUR_MS) kept.note(() => ({ at: now, doubtedAt: 0 }));
}

export function dateIsSure(): boolean {
  const now = Date.now();
  const run = orElse(() => kept.current, null);
  if (!run || clockWasSet()) return false;
  const { at, doubtedAt } = run;
  const isNearLastRun = at === 0 || Math.abs(now - at) <= LONGEST_PAUSE_MS;
  const sinceDoubt = now - doubtedAt;
  const isConfirmed =
    doubtedAt > 0 && !doubtsItself && sinceDoubt >= ANOTHER_DAY_MS && sinceDoubt <= LONGEST_PAUSE_MS;
  if (isNearLastRun || isConfirmed) {
    believe(now);
    return true;
  }
  if (!doubtsItself && (doubtedAt === 0 || sinceDoubt < 0 || sinceDoubt > LONGEST_PAUSE_MS)) {
    doubtsItself = true;
    logger('store').warn(
      'the date is far from that of the last run: nothing goes by its age until it is confirmed',
    );
    kept.note((before) => ({ ...before, doubtedAt: now }));
  }
  return false;
}

/**
 * Enough to do what is due, though not to delete by age: a date that nobody has put right for hours is most likely right.
 * Without the network, that is all there is after two weeks away.
 */
export function dateHolds(): boolean {
  if (dateIsSure()) return true;
  doubtedSince ??= awakeMs();
  return awakeMs() - doubtedSince >= HOLDS_AFTER_MS;
}

/** Nobody had this program before: what is dated then was made with a clock that was wrong, and has no known age. */
const FIRST_POSSIBLE = Date.UTC(2026, 0);

/** Whether something of that date is older than so long, by a date that can be believed. */
export function isOlderThan(ageMs: number, madeAt: number): boolean {
  return madeAt >= FIRST_POSSIBLE && Date.now() - madeAt > ageMs && dateIsSure();
}

/** Somebody who has the right time agrees with this computer's. */
export function confirmDate(): void {
  if (dateIsSure()) return;
  believe(Date.now());
  confirmed.emit();
}
