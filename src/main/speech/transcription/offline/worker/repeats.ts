// Whisper can get stuck on a phrase, and would then go on with it until it runs out of room. Among sentences that are alike it
// can lose its place, and say them again.
import { deflateSync } from 'node:zlib';
import { allowOnly } from './language-prefix.ts';

const LEAST_REPEATS = 4;
/** "No, no, no, I meant Thursday" is no loop. */
const LEAST_TOKENS = 20;
const LEAST_CHARACTERS = 12;
/** Four or more of the same in a row. */
const REPEATED = /(.+?)\1{3,}/gsu;

/** Whether the newest tokens are one phrase over and over. */
export function endsInLoop(tokens: readonly number[]): boolean {
  for (let length = 1; length * LEAST_REPEATS <= tokens.length; length++) {
    const repeats = Math.max(LEAST_REPEATS, Math.ceil(LEAST_TOKENS / length));
    const first = tokens.length - length * repeats;
    if (first >= 0 && tokens.slice(first + length).every((token, index) => token === tokens[first + index])) {
      return true;
    }
  }
  return false;
}

/** Nobody says more. English has 5 when spoken fast, and Arabic 8. */
const TOKENS_PER_SECOND = 10;

/**
 * Ends the text once it is in a loop that is too long to have been said: a refrain may come many times, and more may follow
 * it. Every token from `end` on is a special one.
 */
export class LoopGuard {
  readonly #end: number;
  readonly #mostSaid: number;
  hasStopped = false;

  constructor(end: number, seconds: number) {
    this.#end = end;
    this.#mostSaid = seconds * TOKENS_PER_SECOND;
  }

  steer(tokens: readonly number[], scores: Float32Array): void {
    const said = tokens.filter((token) => token < this.#end);
    if (said.length <= this.#mostSaid || !endsInLoop(said)) return;
    this.hasStopped = true;
    allowOnly(scores, [[this.#end, 0]]);
  }
}

/** Of everyday speech nothing packs smaller, but lists and refrains do too. */
const MOST_PACKED = 2.4;

/** Whether it says the same so often that it may have been said once. */
export function mayGoRound(text: string): boolean {
  const bytes = Buffer.from(text);
  return bytes.length > MOST_PACKED * deflateSync(bytes).length;
}

/** Leaves the phrase once. For a text that was stopped in a loop. */
export function withoutRepeats(text: string): string {
  return text.replace(REPEATED, (run, phrase: string) => (run.length < LEAST_CHARACTERS ? run : phrase));
}
