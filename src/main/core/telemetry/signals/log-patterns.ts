// The log lines that are worth counting. Only a row's category and code leave; the line never does.
// These follow the wording of other modules' warnings: change both together.
import { signalSlug } from '../../../../shared/telemetry/slug.ts';

export const ERROR_CATEGORIES = [
  'asr',
  'cleanup',
  'hook',
  'disk',
  'events',
  'update',
  'app',
  'agent',
] as const;
export type ErrorCategory = (typeof ERROR_CATEGORIES)[number];

const READ_CHARS = 600;

/** What a pattern captures, always an HTTP status, is appended to its code. */
const LOG_PATTERNS: readonly (readonly [RegExp, ErrorCategory, string])[] = [
  [/\bENOSPC\b/, 'disk', 'enospc'],
  [/^\[transcribe\] HTTP (\d{3}) on /, 'asr', 'http_'],
  [/^\[transcribe\] \S+ rejected the request \((\d{3})\)/, 'asr', 'rejected_'],
  [/^\[transcribe\] no response on /, 'asr', 'stalled'],
  [/^\[transcribe\] network error on /, 'asr', 'network'],
  [/^\[dictation\] transcription failed/, 'asr', 'failed'],
  [/^\[dictation\] could not salvage the pieces/, 'asr', 'salvage_failed'],
  [/^\[dictation\] unexpected failure while finalizing/, 'asr', 'finalize_failed'],
  [/^\[chunks\] piece \d+ failed again/, 'asr', 'piece_kept'],
  [/^\[offline\] giving up on job/, 'asr', 'gave_up'],
  [/^\[dictation\] the recorder never answered the stop/, 'asr', 'stop_unanswered'],
  [/^\[correction\] exceeded \d+ms/, 'cleanup', 'timeout'],
  [/^\[hotkey\] this process was blocked for \d+ms/, 'hook', 'dropped_blocked'],
  [/^\[hotkey\] Windows saw input .* it has been dropped/, 'hook', 'dropped_silent'],
  [/^\[hotkey\] the keyboard hook has not come back/, 'hook', 'dead'],
  [/^\[hotkey\] FAILED to start system-wide keyboard hook/, 'hook', 'start_failed'],
  [/^\[events\] the backend refused .* for good \((\d{3})/, 'events', 'refused_'],
  [/^\[events\] the drain failed/, 'events', 'drain_failed'],
  [/^\[events\] could not queue a run/, 'events', 'run_not_queued'],
  [/^uncaught exception:/, 'app', 'uncaught_exception'],
  [/^unhandled rejection:/, 'app', 'unhandled_rejection'],
];

export function errorSlug(code: unknown): string {
  return signalSlug(code) || 'unknown';
}

export function classifyLogLine(text: string): { category: ErrorCategory; code: string } | null {
  const opening = text.slice(0, READ_CHARS);
  for (const [pattern, category, code] of LOG_PATTERNS) {
    const match = pattern.exec(opening);
    if (match) return { category, code: errorSlug(code + (match[1] ?? '')) };
  }
  return null;
}
