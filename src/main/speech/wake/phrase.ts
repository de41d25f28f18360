// Whether a transcript holds the wake phrase. No recogniser knows the name, so near spellings count.
import { BRAND_AR } from '../../../shared/agent/spoken/agent-name.ts';
import { editDistance } from '../../../shared/text/edit-distance.ts';
import { countMatches } from '../../../shared/text/strings.ts';

const ARABIC_MARKS = /[\u064B-\u065F\u0670]|\u0640/g;
const ARABIC_NAME = new RegExp(`^(?:${BRAND_AR})$`);
const MOST_WORDS_JOINED = 3;

const TARGETS = [
  { text: 'dorvane', words: 2, shortest: 5, longest: 10, distance: 2 },
  { text: 'heydorvane', words: 3, shortest: 8, longest: 13, distance: 3 },
];

function normalise(text: string): string {
  return text
    .normalize('NFKC')
    .toLowerCase()
    .replace(ARABIC_MARKS, '')
    .replace(/[أإآٱ]/g, 'ا')
    .replaceAll('ى', 'ي');
}

export function wordCount(text: string): number {
  return countMatches(normalise(text), /\p{L}+/gu);
}

function isWakePhrase(joined: string[]): boolean {
  const candidate = joined.join('');
  if (!/^[a-z]+$/.test(candidate)) return ARABIC_NAME.test(candidate);
  return TARGETS.some(
    ({ text, words, shortest, longest, distance }) =>
      joined.length <= words &&
      candidate.length >= shortest &&
      candidate.length <= longest &&
      editDistance(candidate, text) <= distance,
  );
}

export function wakePhraseIn(text: string): boolean {
  const words = normalise(text).match(/[\p{L}\p{N}]+/gu) ?? [];
  for (let start = 0; start < words.length; start++) {
    for (let count = 1; count <= MOST_WORDS_JOINED; count++) {
      if (isWakePhrase(words.slice(start, start + count))) return true;
    }
  }
  return false;
}
