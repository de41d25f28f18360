// Which words only fill a pause.
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** Always. */
const HARD = wordSet(`
  um umm ummm uh uhh uhm erm er err ah ahh hmm hm mm mmm mhm eh اه آه اهه ااه امم اممم ام ممم مم إمم ءء اا`);
/** Only where they are said as one: set off by a comma, at the start or after another pause. */
const SOFT = wordSet('يعني like basically actually so well okay يعنى طيب بقى خلاص');
/** Of those, the ones that fill only the start of a sentence. */
const OPENERS = wordSet('so well okay');

const ARABIC_MARKS = /[\u064B-\u0652\u0640]/g;
const ENDS_IN_COMMA = /[,،]$/;
const ENDS_IN_PAUSE = /[,،.;:!?؟]$/;

/** `words` are those of the word's segment, and `index` is its place among them. */
export function isFiller(word: string, words: readonly string[] = [word], index = 0): boolean {
  const bare = word
    .toLowerCase()
    .normalize('NFKC')
    .replace(ARABIC_MARKS, '')
    .replace(/[^\p{L}\p{N}\s]/gu, '')
    .trim();
  if (HARD.has(bare)) return true;
  if (!SOFT.has(bare) || !ENDS_IN_COMMA.test(word)) return false;
  return index === 0 || (!OPENERS.has(bare) && ENDS_IN_PAUSE.test(words[index - 1] ?? ''));
}
