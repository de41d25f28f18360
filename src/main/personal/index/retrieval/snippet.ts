// The stretch of a text that bears on the question.
import { shortenText } from '../../../../shared/text/cut.ts';
import { collapseBlanks } from '../../../../shared/text/spacing.ts';
import { tokenize } from '../question/tokenize.ts';

const MAX_CHARS = 480;
/** For the marks that say that the text goes on. */
const MARKS_CHARS = 4;
const SENTENCE_GAP = /(?<=[.!?؟。])\s+|[\r\n]+/;

function sentences(text: string): string[] {
  return text
    .split(SENTENCE_GAP)
    .map((sentence) => sentence.trim())
    .filter(Boolean);
}

/** The sentence with most of the question's words, and its neighbours where there is room. */
export function snippetText(text: string, questionTokens: readonly string[], maxChars = MAX_CHARS): string {
  const whole = collapseBlanks(text).trim();
  if (whole.length <= maxChars) return whole;
  const room = maxChars - MARKS_CHARS;
  const all = sentences(whole);
  const wanted = new Set(questionTokens);
  const hits = all.map((sentence) => tokenize(sentence).filter((token) => wanted.has(token)).length);
  const best = hits.indexOf(Math.max(...hits));

  let [first, last] = [best, best];
  const fits = (from: number, to: number) => all.slice(from, to + 1).join(' ').length <= room;
  if (first > 0 && fits(first - 1, last)) first--;
  if (last < all.length - 1 && fits(first, last + 1)) last++;

  const said = shortenText(all.slice(first, last + 1).join(' '), room);
  const goesOn = last < all.length - 1 && !said.endsWith('…');
  return `${first > 0 ? '… ' : ''}${said}${goesOn ? ' …' : ''}`;
}
