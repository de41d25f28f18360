// Which news of this computer is worth a message on the phone, and when.
import type { RunOutcomeStatus } from '../../../../shared/agent/run-record.ts';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import type { PhonePref } from '../../../../shared/telegram/phone-settings.ts';

export type PhoneKind = 'finished' | 'failed' | 'approval' | 'question' | 'attention' | 'progress' | 'info';

/** Those that wait for the user to leave the computer. */
const DEFERRABLE: readonly PhoneKind[] = ['approval', 'question', 'attention'];
const DEFER_MAX_MS = 2 * HOUR_MS;
const QUICK_RUN_MS = 20 * SECOND_MS;
/** They report themselves. */
const OWN_REPORTERS = ['telegram', 'subjob', 'jobs', 'code'];

export interface Presence {
  idleSeconds: number;
  locked: boolean;
  suspended: boolean;
}

export type NotSent = 'duplicate' | 'empty' | 'not-linked' | 'never' | 'present' | 'failed';

export function isAway({ idleSeconds, locked, suspended }: Presence, minutes: number): boolean {
  return locked || suspended || idleSeconds >= (minutes * MINUTE_MS) / SECOND_MS;
}

export function decideNotify(facts: {
  pref: PhonePref;
  away: boolean;
  linked: boolean;
  text: string;
  force?: boolean;
  important?: boolean;
}): 'sent' | NotSent {
  const { pref, away, linked, text, force, important } = facts;
  if (!text.trim()) return 'empty';
  if (!linked) return 'not-linked';
  if (force) return 'sent';
  if (pref === 'never') return 'never';
  return pref === 'away' && !away && !important ? 'present' : 'sent';
}

/** Until when a notice that was not sent waits; null when it does not. */
export function deferUntil(kind: PhoneKind, reason: string, now: number): number | null {
  return reason === 'present' && DEFERRABLE.includes(kind) ? now + DEFER_MAX_MS : null;
}

export function worthTelling(
  source: string,
  outcome: RunOutcomeStatus,
  durationMs: number,
  files: number,
): boolean {
  if (OWN_REPORTERS.includes(source) || outcome === 'stopped' || outcome === 'handed-off') return false;
  return (
    outcome !== 'done' || source === 'schedule' || source === 'mcp' || durationMs >= QUICK_RUN_MS || files > 0
  );
}

export function kindForOutcome(outcome: RunOutcomeStatus): PhoneKind {
  if (outcome === 'done') return 'finished';
  if (outcome === 'asked') return 'question';
  return outcome === 'partly' ? 'attention' : 'failed';
}
