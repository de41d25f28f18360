// Sounds that only fill a pause: "um", "uh". They are no words, so no caption shows them.
import { wordSet } from '../../text/word-sets.ts';

const HESITATIONS = wordSet(`
  um umm ummm uh uhh uhm erm er err ah ahh hmm hm mm mmm mhm eh اهه ااه امم اممم ام ممم مم إمم ءء اا`);

const ARABIC_MARKS = /[\u064B-\u0652\u0640]/g;

/** In lower case, without vowel marks and punctuation. */
export function bareWord(word: string): string {
  return word
    .toLowerCase()
    .normalize('NFKC')
    .replace(ARABIC_MARKS, '')
    .replace(/[^\p{L}\p{N}\s]/gu, '')
    .trim();
}

/** Beside what was said before and after it: "5 mm", "Umm Kulthum" and «ام كلثوم» hold none. */
export function isHesitation(word: string, before = '', next = ''): boolean {
  if (!HESITATIONS.has(bareWord(word))) return false;
  if (/\p{N}$/u.test(before)) return false;
  const runsOn = next !== '' && /\p{L}$/u.test(word);
  const isName = /^\p{Lu}/u.test(word) && /^\p{Lu}\p{Ll}/u.test(next);
  return !(runsOn && (isName || bareWord(word) === 'ام'));
}
