// Which words only fill a pause.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { bareWord, isHesitation } from '../../../../shared/video/footage/hesitations.ts';

/** Always, though it can mean "yes": captions keep it. */
const YES = wordSet('اه آه');
/** Only where they are said as one: set off by a comma, at the start or after another pause. */
const SOFT = wordSet('يعني like basically actually so well okay يعنى طيب بقى خلاص');
/** Of those, the ones that fill only the start of a sentence. */
const OPENERS = wordSet('so well okay');

const ENDS_IN_COMMA = /[,،]$/;
const ENDS_IN_PAUSE = /[,،.;:!?؟]$/;

/** `words` are those of the word's segment, and `index` is its place among them. */
export function isFiller(word: string, words: readonly string[] = [word], index = 0): boolean {
  if (isHesitation(word, words[index - 1], words[index + 1])) return true;
  const bare = bareWord(word);
  if (YES.has(bare)) return true;
  if (!SOFT.has(bare) || !ENDS_IN_COMMA.test(word)) return false;
  return index === 0 || (!OPENERS.has(bare) && ENDS_IN_PAUSE.test(words[index - 1] ?? ''));
}
