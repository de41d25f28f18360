// Who dictated in Arabic a moment ago will likely do so again, so the full model's reading is started unasked.
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

const RECENT_LANGUAGE_MS = 10 * MINUTE_MS;

let settled: { language: string; at: number } | undefined;

function asCode(text: string): string {
  return text.trim().toLowerCase();
}

export function noteSettledLanguage(code: string, at = Date.now()): void {
  if (asCode(code)) settled = { language: asCode(code), at };
}

export function recentlySettled(now = Date.now(), windowMs = RECENT_LANGUAGE_MS): string {
  return settled && now - settled.at <= windowMs ? settled.language : '';
}

export function resetRecentLanguage(): void {
  settled = undefined;
}

export interface EarlyArabicQuestion {
  live: boolean;
  /** The clip goes to the Arabic model anyway. */
  arabicKnown: boolean;
  arabicEnabled: boolean;
  firstModel: string;
  arabicModel: string;
  pinnedTo: string;
  recent: string;
}

export function readArabicEarly(question: EarlyArabicQuestion): boolean {
  const { live, arabicKnown, arabicEnabled, firstModel, arabicModel, pinnedTo, recent } = question;
  if (live || arabicKnown || !arabicEnabled || firstModel === arabicModel) return false;
  return ['', 'ar'].includes(asCode(pinnedTo)) && asCode(recent) === 'ar';
}

export interface Speculation<T> {
  /** Null when the work failed or was cancelled. Never rejects. */
  result: Promise<T | null>;
  cancel(): void;
}

/** Starts work whose result may turn out not to be needed. */
export function speculate<T>(
  work: (signal: AbortSignal) => Promise<T>,
  signal?: AbortSignal,
): Speculation<T> {
  const own = new AbortController();
  const run = async () => (signal?.aborted ? null : work(eitherSignal(own.signal, signal)));
  return { result: run().catch(() => null), cancel: () => own.abort() };
}
