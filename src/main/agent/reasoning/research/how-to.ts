// Turns a request into the question that a person would type to learn how it is done.
import { cutText } from '../../../../shared/text/cut.ts';
import { either, openingWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, lowerFirst, splitWords } from '../../../../shared/text/strings.ts';

const QUESTION_WORDS = 24;
/** More than the words of a question take, so that a very long text is not worked through whole. */
const TASK_CHARS = 20_000;

const FILLERS = `(?:${either('hey|okay|ok|so|um+|uh+|please|pls|dorvane')}[,.!]? )*`;
const OPENERS = `(?:${either(
  '(?:can|could|would|will) you(?: please)?',
  "(?:i want|i need|i would like)(?: you)?(?: to)?|i'?d like(?: you)? to",
  "help me(?: to)?|go (?:ahead )?and|let'?s|please",
)} )*`;
const LEAD_IN = new RegExp(`^${FILLERS}${OPENERS}`, 'i');
const COURTESY = either('for me|please|thanks|thank you|now|real quick|asap');
/** Anchored before it looks back, so that only the end of the text is read. */
const TRAILING_COURTESIES = new RegExp(String.raw`$(?<=((?:,? ?\b${COURTESY}\b[.!?]*)+))`, 'i');

const IS_QUESTION = openingWords('how (?:to|do|can)');
const IS_QUESTION_AR = /^(?:كيف|[إا]زا?ي|طريق[ةه])(?!\p{L})/u;

/** What is looked up is how something is done. */
export const asksHow = (query: string): boolean =>
  IS_QUESTION.test(query.trim()) || IS_QUESTION_AR.test(query.trim());

function withoutCourtesies(text: string): string {
  const request = text.replace(LEAD_IN, '');
  const courtesies = TRAILING_COURTESIES.exec(request)?.[1] ?? '';
  return request.slice(0, request.length - courtesies.length).trim();
}

/** The empty text when the request is nothing but courtesies. */
export function researchQuery(task: string): string {
  const request = withoutCourtesies(collapseSpaces(cutText(task, TASK_CHARS)));
  const words = splitWords(request).slice(0, QUESTION_WORDS).join(' ');
  const asked = trimEndOf(words, /[.!?]/);
  if (!asked) return '';
  return IS_QUESTION.test(asked) ? asked : `how to ${lowerFirst(asked)}`;
}
