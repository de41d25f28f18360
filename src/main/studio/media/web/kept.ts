// Transcripts that were read or heard a moment ago, so that another part or a search costs no second time.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

const KEEP_MS = 30 * MINUTE_MS;
const MAX_KEPT = 8;

/** What a transcript holds of its video, in milliseconds. */
export interface Heard {
  fromMs: number;
  toMs: number;
  /** It reaches as far as one call goes, so there is no more to be had from its start on. */
  isFull: boolean;
  /** Some of its words are missing, which another try may bring. */
  lacksWords?: boolean;
}

const ALL: Heard = { fromMs: 0, toMs: Infinity, isFull: true };

export interface Wanted {
  from?: number;
  to?: number;
  /** Asks for more of what was read before: a further part, or words in it. */
  isFurther?: boolean;
}

function answers({ fromMs, toMs, isFull, lacksWords }: Heard, { from = 0, to, isFurther }: Wanted): boolean {
  if (from < fromMs || from >= toMs) return false;
  if (lacksWords && !isFurther && from === fromMs) return false;
  return to === undefined ? isFull : to <= toMs;
}

export class KeptTranscripts<Transcript> {
  #kept: { key: string; transcript: Transcript; heard: Heard; at: number }[] = [];

  remember(key: string, transcript: Transcript, heard = ALL): void {
    const others = this.#kept.filter((kept) => kept.key !== key || kept.heard.fromMs !== heard.fromMs);
    this.#kept = [...others, { key, transcript, heard, at: Date.now() }].slice(-MAX_KEPT);
  }

  recall(key: string, wanted: Wanted = {}): Transcript | undefined {
    const isFresh = (at: number) => Date.now() - at <= KEEP_MS;
    return this.#kept.findLast((kept) => kept.key === key && isFresh(kept.at) && answers(kept.heard, wanted))
      ?.transcript;
  }
}
