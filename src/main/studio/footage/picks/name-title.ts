// Whose name belongs in the lower third.
import { answerText, type FootageAskOptions } from '../describe/ask-footage.ts';
import type { FootageSegment } from '../words/align-words.ts';
import { judge } from './judge.ts';

/** A person is introduced early. */
const SEGMENTS_READ = 40;
const ANSWER_TOKENS = 80;

export interface NameTitle {
  name: string;
  title?: string;
}

const INTRODUCTION = String.raw`(?:my name is|with the name|with name|name[:\s]*|called|اسمي|باسم)\s+`;
/** "Put my name on screen" introduces nobody. */
const NO_NAME = '(?!(?:on|in|at|and|or|as|over|under|to|for|of|with|tag|title|card|here|there|when)\\b)';
const NAME = String.raw`["“”]?${NO_NAME}(\p{L}[\p{L}' .-]{1,40}?)["“”]?`;
const ROLE_LEAD = String.raw`(?:(?:my title is|my role is|my job is|i'?m (?:an?|the))\s+)?`;
const ROLE = String.raw`(?:\s*(?:,|،|-|—|\band\b|\bas\b)\s*${ROLE_LEAD}(\p{L}[\p{L}' &.-]{1,40}?))?`;
const NAMED = new RegExp(String.raw`${INTRODUCTION}${NAME}${ROLE}\s*(?:[.!]|$)`, 'iu');

function nameIn(request: string): NameTitle | null {
  const [, name = '', title = ''] = NAMED.exec(request) ?? [];
  return name ? { name: name.trim(), ...(title && { title: title.trim() }) } : null;
}

/** A name in the request needs no model. */
export async function pickLowerThird(
  segments: readonly FootageSegment[],
  request: string,
  options: FootageAskOptions = {},
): Promise<NameTitle | null> {
  const named = nameIn(request);
  if (named || segments.length === 0) return named;
  const early = segments.slice(0, SEGMENTS_READ);
  const answer = await judge({ task: 'lower_third', maxTokens: ANSWER_TOKENS }, early, request, options);
  const [name, title] = [answerText(answer?.name, 28), answerText(answer?.title, 40)];
  return name ? { name, ...(title && { title }) } : null;
}
