// What became of the readings of one meeting, for the log and for saying why nobody was named.
import { logger } from '../../../core/log/logger.ts';
import { refusalMessage } from '../calls/roster-scope.ts';

const log = logger('meet');

export type RosterVia = 'page' | 'uia' | 'none';

interface RosterDiagnostics {
  attempts: number;
  withNames: number;
  withSpeaker: number;
  lastError: string;
  lastVia: RosterVia;
  /** Texts that were nobody's name. */
  rejected: number;
  /** Readings with more people than the call reports. */
  overCount: number;
  /** Readings that were not made, because the meeting's window was not known. */
  unscoped: number;
}

function none(): RosterDiagnostics {
  return {
    attempts: 0,
    withNames: 0,
    withSpeaker: 0,
    lastError: '',
    lastVia: 'none',
    rejected: 0,
    overCount: 0,
    unscoped: 0,
  };
}

let seen = none();
const warned = new Set<string>();

export function rosterDiagnostics(): RosterDiagnostics {
  return { ...seen };
}

export function resetRosterDiagnostics(): void {
  seen = none();
  warned.clear();
}

export function noteError(lastError: string): void {
  seen.lastError = lastError;
}

export function noteVia(lastVia: RosterVia): void {
  if (lastVia !== 'none') seen.lastVia = lastVia;
}

export function countReading(
  what: 'attempts' | 'withNames' | 'withSpeaker' | 'rejected' | 'overCount' | 'unscoped',
  by = 1,
): void {
  seen[what] += by;
}

/** The readings repeat every few seconds, so each warning is given once in a meeting. */
export function warnOnce(message: string): void {
  if (warned.has(message)) return;
  warned.add(message);
  log.warn(message);
}

/** Why nobody could be named, in a sentence for the user; null when somebody was. */
export function rosterFailureReason(): string | null {
  const { attempts, withNames, unscoped, lastError } = seen;
  if (attempts === 0) return 'The call was never asked who was in it.';
  if (withNames > 0) return null;
  if (unscoped === attempts) return refusalMessage('no window handle');
  return lastError
    ? `Dorvane could not read the participant list (${lastError}), so speakers could not be named.`
    : 'The meeting app did not show a participant list, so speakers could not be named.';
}
