// Whether a transcript holds the wake phrase. No recogniser knows the name, so near spellings count.
import { BRAND_AR } from '../../../shared/agent/spoken/agent-name.ts';
import { foldLetters } from '../../../shared/language/arabic.ts';
import { editDistance } from '../../../shared/text/edit-distance.ts';
import { countMatches } from '../../../shared/text/strings.ts';

const ARABIC_NAME = new RegExp(`^(?:${BRAND_AR}|دوروين)$`);
const MOST_WORDS_JOINED = 3;

const NAME_SOUND = 'darvan';
const SOUND_LENGTHS = [5, 6, 7];

function normalise(text: string): string {
  return foldLetters(text.normalize('NFKC').toLowerCase());
}

export function wordCount(text: string): number {
  return countMatches(normalise(text), /\p{L}+/gu);
}

/** Whatever vowels and spaces a recogniser gives the name, its consonants stay. */
function soundOf(text: string): string {
  return text
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^a-z]/g, '')
    .replace(/[bfw]/g, 'v')
    .replace(/d[eiy]+v/g, 'd-v') // "Devon" and "divine", which would come too close
    .replace(/[aeiouy]+/g, 'a')
    .replace(/(.)\1+/g, '$1');
}

function soundsLikeName(text: string): boolean {
  const sound = soundOf(text);
  for (let start = sound.indexOf('d'); start >= 0; start = sound.indexOf('d', start + 1)) {
    for (const length of SOUND_LENGTHS) {
      const piece = sound.slice(start, start + length);
      if (piece.length === length && piece.includes('v') && editDistance(piece, NAME_SOUND) <= 1) return true;
    }
  }
  return false;
}

function holdsArabicName(text: string): boolean {
  const words = normalise(text).match(/[\p{L}\p{N}]+/gu) ?? [];
  for (let start = 0; start < words.length; start++) {
    for (let count = 1; count <= MOST_WORDS_JOINED; count++) {
      if (ARABIC_NAME.test(words.slice(start, start + count).join(''))) return true;
    }
  }
  return false;
}

export function wakePhraseIn(text: string): boolean {
  return soundsLikeName(text) || holdsArabicName(text);
}
