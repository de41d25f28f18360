// A second opinion on each wake: the audio before it is transcribed, and only the phrase lets a request through.
import { within } from '../../../shared/basics/time.ts';
import { wakePhraseIn, wordCount } from './phrase.ts';

const WAKE_CHECK_CEILING_MS = 8000;
const WAKE_ADMIT_WAIT_MS = 4000;

type Verdict = 'wake' | 'not-wake' | 'unknown';

export interface WakeCheck {
  verdict: Verdict;
  words: number;
  ms: number;
}

function verdictFor(text: string | null): Verdict {
  if (text === null) return 'unknown';
  return wakePhraseIn(text) ? 'wake' : 'not-wake';
}

/** For the log, which is never told the words themselves. */
export function describeWakeCheck({ verdict, words, ms }: WakeCheck): string {
  if (verdict === 'wake') return `the phrase checked out in ${ms}ms`;
  if (verdict === 'unknown') return `could not check the phrase (${ms}ms) — letting the wake through`;
  return `not the wake word — ${words} other word(s) heard in ${ms}ms; closing without a run`;
}

async function runCheck(hear: () => Promise<string>): Promise<WakeCheck> {
  const startedAt = Date.now();
  const text = await within(WAKE_CHECK_CEILING_MS, Promise.resolve().then(hear), null).catch(() => null);
  return { verdict: verdictFor(text), words: wordCount(text ?? ''), ms: Math.max(0, Date.now() - startedAt) };
}

export class WakeGate {
  readonly #admitUnknown: () => boolean;
  #current: Promise<WakeCheck> | undefined;
  #sequence = 0;

  /** `admitUnknown` decides a wake whose check failed or took too long. */
  constructor({ admitUnknown }: { admitUnknown: () => boolean }) {
    this.#admitUnknown = admitUnknown;
  }

  begin(hear: () => Promise<string>, onVerdict: (check: WakeCheck, isLatest: boolean) => void): number {
    const id = ++this.#sequence;
    this.#current = runCheck(hear);
    this.#current.then((check) => onVerdict(check, id === this.#sequence)).catch(() => undefined);
    return id;
  }

  /** Whether the recording after the latest wake may become a request. Each check is asked once. */
  async admit(): Promise<{ admit: boolean; verdict: Verdict | 'none' }> {
    const check = this.#current;
    this.#current = undefined;
    if (!check) return { admit: true, verdict: 'none' };
    const verdict = (await within(WAKE_ADMIT_WAIT_MS, check, null))?.verdict ?? 'unknown';
    return { admit: verdict === 'unknown' ? this.#admitUnknown() : verdict === 'wake', verdict };
  }
}
