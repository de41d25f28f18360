// Joins text that was cleaned earlier to the cleaned text that follows it.
import { trailingRun } from '../../../../shared/text/spacing.ts';
import { countMatches } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { SENTENCE_END } from './slices.ts';

const log = logger('incremental');

const MIN_ECHO_CHARS = 12;
const PARAGRAPH_SENTENCES = 4;
const PARAGRAPH_MIN_CHARS = 200;

const ENDS_SENTENCE = new RegExp(`${SENTENCE_END}$`);
const SENTENCE_ENDS = new RegExp(String.raw`${SENTENCE_END}(?=\s|$)`, 'g');
const OPENS_SENTENCE = /^[\p{Lu}\p{Lo}"'“‘(]/u;
/** Two letters of a script that puts spaces between its words. */
const INSIDE_A_WORD = /^[\p{Lu}\p{Ll}\p{Script=Arabic}\p{N}]{2}/u;
const LEFT_BY_AN_ECHO = /^[\s,.;:—–-]+/;

const comparable = (text: string) => text.toLowerCase().replace(/\s+/g, ' ');

/** The text without its first `count` characters, a run of white space counting as one. */
function skipCharacters(text: string, count: number): string {
  return (text.match(/\s+|\S/g) ?? []).slice(count).join('');
}

/** A model that is told to continue a passage sometimes repeats its end first. */
function stripEchoedSeam(before: string, tail: string): string {
  const ending = comparable(before);
  const opening = comparable(tail);
  for (let length = Math.min(ending.length, opening.length); length >= MIN_ECHO_CHARS; length--) {
    if (!ending.endsWith(opening.slice(0, length))) continue;
    // "to the car park" does not echo in "to the car parking".
    if (INSIDE_A_WORD.test(opening.slice(length - 1))) continue;
    log.info(`the cleanup echoed ${length} characters of the seam back — removed`);
    return skipCharacters(tail, length).replace(LEFT_BY_AN_ECHO, '');
  }
  return tail;
}

function splice(keep: string, tail: string, wantsBreak: (kept: string, rest: string) => boolean): string {
  const kept = keep.trimEnd();
  const rest = stripEchoedSeam(kept, tail.trimStart());
  if (!kept || !rest) return kept || rest;
  const breaks = trailingRun(keep, /\s/).includes('\n') || wantsBreak(kept, rest);
  return `${kept}${breaks ? '\n\n' : ' '}${rest}`;
}

/** No model saw both sides of the seam, so none could have put a paragraph break there. */
function fillsAParagraph(kept: string): boolean {
  const lastLine = kept.slice(kept.lastIndexOf('\n') + 1);
  const sentences = countMatches(lastLine, SENTENCE_ENDS);
  return (
    ENDS_SENTENCE.test(lastLine) && sentences >= PARAGRAPH_SENTENCES && lastLine.length >= PARAGRAPH_MIN_CHARS
  );
}

/** For the live preview. */
export function spliceTail(keep: string, tail: string): string {
  return splice(keep, tail, () => false);
}

/** For delivery. */
export function spliceTailParagraphs(keep: string, tail: string): string {
  return splice(
    keep,
    tail,
    (kept, rest) => /^[ \t]*\n/.test(tail) || (OPENS_SENTENCE.test(rest) && fillsAParagraph(kept)),
  );
}
