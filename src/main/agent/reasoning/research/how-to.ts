// Turns a request into the question that a person would type to learn how it is done.
import { cutText } from '../../../../shared/text/cut.ts';
import { either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, escapeRegExp, lowerFirst, splitWords } from '../../../../shared/text/strings.ts';
import { WORD_END, WORD_START, wordSet } from '../../../../shared/text/word-sets.ts';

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
const POINTS_AT_APP = wholeWords(
  '(?:this|that) (?:app|application|program|site|website|page|window|tool)|(?:in|on) here',
);
/** Windows that hold something else, so their names say nothing of where the work is done. */
const FRAMES = wordSet(`explorer chrome msedge brave firefox opera dorvane searchhost shellexperiencehost
  applicationframehost electron`);

function withoutCourtesies(text: string): string {
  const request = text.replace(LEAD_IN, '');
  const courtesies = TRAILING_COURTESIES.exec(request)?.[1] ?? '';
  return request.slice(0, request.length - courtesies.length).trim();
}

/** The empty text when the request is nothing but courtesies. `app` is the focused process. */
export function researchQuery(task: string, app = ''): string {
  const request = withoutCourtesies(collapseSpaces(cutText(task, TASK_CHARS)));
  const words = splitWords(request).slice(0, QUESTION_WORDS).join(' ');
  const asked = trimEndOf(words, /[.!?]/);
  if (!asked) return '';
  const question = IS_QUESTION.test(asked) ? asked : `how to ${lowerFirst(asked)}`;

  const place = app.trim();
  const isNamed = new RegExp(`${WORD_START}${escapeRegExp(place)}${WORD_END}`, 'iu').test(question);
  const isElsewhere = !place || FRAMES.has(place.toLowerCase()) || isNamed || !POINTS_AT_APP.test(task);
  return isElsewhere ? question : `${question} (in ${place})`;
}
