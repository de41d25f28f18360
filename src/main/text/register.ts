// Warms the word knowledge shortly after start-up, and ends the grammar checker at quit.
import { Emitter } from '../../shared/basics/emitter.ts';
import { SECOND_MS, type Timer } from '../../shared/basics/time.ts';
import { warmEmojiNames } from './format/emoji-names.ts';
import { shutdownLocalCorrect } from './grammar/local-correct.ts';
import { warmWords } from './words/warm.ts';

/** Late enough to stay out of the way of the first window. */
const WARM_UP_DELAY_MS = 4 * SECOND_MS;

const warmed = new Emitter<[]>();
let warmUpTimer: Timer | undefined;

/** For start-up work that needs the word lists and should not be the one to load them. */
export const onWordsWarm = warmed.on;

async function warmUp(): Promise<void> {
  await warmWords();
  warmEmojiNames();
  warmed.emit();
}

export function startText(): void {
  warmUpTimer = setTimeout(() => void warmUp(), WARM_UP_DELAY_MS).unref();
}

export function stopText(): void {
  clearTimeout(warmUpTimer);
  shutdownLocalCorrect();
}
