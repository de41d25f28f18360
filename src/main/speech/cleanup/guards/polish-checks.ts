// A polish may reword freely, so it is held only to this: no new facts, and most of the content.
import { belowHundred, UNITS } from '../../../../shared/language/english-numbers.ts';
import { countMatches } from '../../../../shared/text/strings.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { normalizePhrase } from '../../../language/text/words/normalize.ts';
import { FILLERS, hasDigit, keySet, keysOf, type Token, tokensOf } from './tokens.ts';

const POLISH_MIN_KEPT = 0.6;
const POLISH_MIN_COVERAGE = 0.5;
const MIN_JUDGED_TOKENS = 40;
const MIN_JUDGED_MEANING_WORDS = 15;
const MEANING_WORD_CHARS = 4;
const KEYWORD_RUN_TOKENS = 20;

/** "March" and "May" are left out: they are verbs too. */
const WHEN_WORDS =
  keySet(`monday tuesday wednesday thursday friday saturday sunday january february april june july
  august september october november december today tonight tomorrow yesterday noon midnight deadline`);

export const SHORT_FORMS = new Map([
  ['asap', 'as soon as possible'],
  ['eod', 'end of day'],
  ['btw', 'by the way'],
  ['fyi', 'for your information'],
  ['afaik', 'as far as i know'],
  ['imo', 'in my opinion'],
  ['lmk', 'let me know'],
  ['tbh', 'to be honest'],
]);

const ORDINALS = new Map(
  Object.entries({ '1st': 'first', '2nd': 'second', '3rd': 'third', '4th': 'fourth', '5th': 'fifth' }),
);

const AFTER_MARK = String.raw`[.!?:;\n]["'”’)\]]*\s*`;
const AFTER_LIST_MARKER = String.raw`\n\s*(?:[-*•]|\d+[.)])\s*`;
/** Sticky: it looks back from its `lastIndex`. */
const SENTENCE_START = new RegExp(String.raw`(?<=^\s*|${AFTER_MARK}|${AFTER_LIST_MARKER})`, 'y');
const SENTENCE_END = /[.!?؟。](?=[\s"'”’)\]]|$)/g;

function spokenForms(key: string): string[] {
  const ordinal = ORDINALS.get(key);
  if (ordinal) return [ordinal];
  if (!/^\d{1,3}$/.test(key)) return [];
  const value = Number(key);
  if (value < 100) return [belowHundred(value)];
  const hundreds = `${UNITS[Math.floor(value / 100)]} hundred`;
  const rest = belowHundred(value % 100);
  return value % 100 ? [`${hundreds} ${rest}`, `${hundreds} and ${rest}`] : [hundreds];
}

function isName({ text, start }: Token, answer: string): boolean {
  SENTENCE_START.lastIndex = start;
  return /^\p{Lu}/u.test(text) && text !== 'I' && !SENTENCE_START.test(answer) && !isCommonWord(text);
}

/** The numbers, dates and names of the answer that nobody said, as written, each once. */
export function addedFacts(said: string, answer: string, vocabulary: readonly string[] = []): string[] {
  const known = keySet(said, ...vocabulary);
  const saidPhrases = ` ${normalizePhrase(said)} `;
  const wasSaid = (phrase: string) => saidPhrases.includes(` ${phrase} `);

  const added = tokensOf(answer).filter((token) => {
    if (known.has(token.key)) return false;
    if (hasDigit(token.text)) return !spokenForms(token.key).some(wasSaid);
    const longForm = SHORT_FORMS.get(token.key);
    return longForm ? !wasSaid(longForm) : WHEN_WORDS.has(token.key) || isName(token, answer);
  });
  return [...new Set(added.map(({ text }) => text))];
}

function meaningWords(tokens: readonly Token[]): Set<string> {
  return new Set(keysOf(tokens).filter((key) => key.length >= MEANING_WORD_CHARS && !FILLERS.has(key)));
}

const sentenceEnds = (text: string) => countMatches(text, SENTENCE_END);

/** Why the answer is no longer the dictation, or null. */
export function polishDroppedContent(saidText: string, answerText: string): string | null {
  const said = tokensOf(saidText);
  const answer = tokensOf(answerText);
  if (said.length < MIN_JUDGED_TOKENS) return null;
  if (answer.length < POLISH_MIN_KEPT * said.length) {
    return `kept ${answer.length} of ${said.length} words — a summary, not an edit`;
  }
  const meaning = meaningWords(said);
  const shared = meaning.intersection(meaningWords(answer)).size;
  if (meaning.size >= MIN_JUDGED_MEANING_WORDS && shared < POLISH_MIN_COVERAGE * meaning.size) {
    return `kept ${shared} of ${meaning.size} distinct words said`;
  }
  const lostItsSentences = sentenceEnds(answerText) === 0 && sentenceEnds(saidText) >= 2;
  return answer.length >= KEYWORD_RUN_TOKENS && lostItsSentences
    ? 'no sentence in it — a run of keywords'
    : null;
}
