// Whether words ask to carry on with earlier work, and which interrupted run they mean.
import { longWords } from '../../../../shared/language/search.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { checkpointExpired, type RunCheckpoint } from './store.ts';

const MIN_MATCH_SCORE = 0.34;
/** "Finish the slides for Anna" may be new work, and does not mean the slides for school. */
const MIN_SCORE_OF_NEW = 0.51;

const QUOTED = /"[^"]*"|“[^”]*”|«[^»]*»|‘[^’]*’|(?<=^|\s)'[^']*'(?=$|[\s.,!?;:])/g;
const SENTENCE_GAP = /(?<=[.!?؟;])\s+/;
const ANYWHERE = wholeWords('what you were doing|where you left off');
const GREETING = String.raw`(?:(?:hey|hi|ok|okay)\s+)?dorvane[\s,.:;-]*`;
const LEAD_WORD = either(
  'please|now|ok|okay|so|and|then|just|can you|could you|would you|will you|i want you to|go ahead and',
);
const CARRY_ON = either('continue|carry on|keep going|resume|finish|pick up|go back to');
const LEAD = String.raw`^(?:${GREETING})?(?:${LEAD_WORD}[\s,]+)*`;
const OPENING = new RegExp(LEAD, 'i');
/** Not "finish sorting the invoices": somebody has begun to sort them. */
const MAY_BE_NEW = new RegExp(String.raw`${LEAD}${either('finish|pick up')}\b(?!\s+\w+ing\b)`, 'i');
const OPENS_WITH_CARRY_ON = new RegExp(String.raw`${LEAD}${CARRY_ON}\b`, 'i');

/** These say that something is to be continued, and not what. In their search form. */
export const CONTINUATION_WORDS = wordSet(`
  continue carry keep going resume finish pick back what you were doing where left off the that this task job long
  please can could would with from now again last previous unfinished stopped yesterday earlier
  كمل كملي اكمل استكمل واصل تابع يلا طيب ممكن`);

/** "Sorting" and "sort", "invoices" and "invoice" */
const withoutEnding = (word: string) => word.replace(/(?<=\w{3})(?:ings?|e?s|ed|e)$/, '');
const stemsOf = (words: ReadonlySet<string>) => new Set(Array.from(words, withoutEnding));

/** «كمل ترتيب الفواتير» */
const ARABIC_CARRY_ON =
  /^(?:(?:يلا|طيب|لو سمحت|من فضلك|ممكن)\s+)*(?:كمّ?ل(?:ي)?|[أا]كمل(?:ي)?|واصل(?:ي)?|استكمل(?:ي)?|تابع(?:ي)?)(?!\p{L})/u;

export function isContinuationRequest(text: string): boolean {
  const unquoted = collapseSpaces(text.replace(QUOTED, ' '));
  return (
    ANYWHERE.test(unquoted) ||
    unquoted
      .split(SENTENCE_GAP)
      .some((sentence) => OPENS_WITH_CARRY_ON.test(sentence) || ARABIC_CARRY_ON.test(sentence))
  );
}

/** The words that may name earlier work. In "Okay, just carry on", the first two do not. */
export function wordsOfRequest(text: string): Set<string> {
  return longWords(text.trim().replace(OPENING, '').replace(ARABIC_CARRY_ON, ''));
}

export function matchCheckpoint(
  spoken: string,
  checkpoints: readonly RunCheckpoint[],
  now = Date.now(),
): RunCheckpoint | null {
  const newestFirst = checkpoints
    .filter((checkpoint) => !checkpointExpired(checkpoint, now))
    .sort((first, second) => second.updatedAt - first.updatedAt);
  const wanted = stemsOf(wordsOfRequest(spoken).difference(CONTINUATION_WORDS));
  if (wanted.size === 0) return isContinuationRequest(spoken) ? (newestFirst[0] ?? null) : null;

  const scored = newestFirst.map((checkpoint) => {
    const words = stemsOf(longWords(checkpoint.task));
    return { checkpoint, score: wanted.intersection(words).size / (Math.min(wanted.size, words.size) || 1) };
  });
  const [best] = scored.sort((first, second) => second.score - first.score);
  const least = MAY_BE_NEW.test(spoken.trim()) ? MIN_SCORE_OF_NEW : MIN_MATCH_SCORE;
  return best && best.score >= least ? best.checkpoint : null;
}
