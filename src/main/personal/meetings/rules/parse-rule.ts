// Reads a rule for meeting tasks out of the user's own sentence. What cannot be read is still a hint to the model.
import type { MeetingRule, ParsedRule, TaskDestination } from '../../../../shared/meetings/records.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { expandSubjects } from './subjects.ts';

const FORMAT = /\btimestamp|paragraph|format|heading|bullet/i;
const ACTION = /\bnever|always ask|show me|confirm|approve|check with me|without me/i;
const REVIEW = wholeWords('never|show me|check with me');

const DESTINATIONS: readonly [words: RegExp, destination: TaskDestination][] = [
  [wholeWords('linear'), 'linear'],
  [wholeWords('notion'), 'notion'],
  [wholeWords('gmail|email|mail'), 'gmail'],
  [wholeWords('calendar|gcal|google calendar'), 'calendar'],
];
const DESTINATION_PHRASE = new RegExp(
  String.raw`\b${either('to|into|in')}\s+${either('linear|notion|gmail|email|calendar')}\b`,
  'gi',
);

const NUMBER_WORDS = new Map([
  ['one', 1],
  ['two', 2],
  ['three', 3],
  ['five', 5],
  ['ten', 10],
]);
const INTERVAL = /\btimestamps?\b[^.]*?\bevery\s+(\d+|one|two|three|five|ten)\s*min/i;
const OWNER = /\bassign(?:ed)?\s+(?:it\s+)?to\s+(\p{Lu}[\p{L}'’-]{1,20})/u;

const NOISE =
  wordSet(`task tasks item items thing things work stuff always never all every any the a an to in into go
  goes put send make should must please my our with for and or of on at by them it this that when if`);

function minutesIn(text: string): number {
  const said = INTERVAL.exec(text)?.[1]?.toLowerCase() ?? '';
  return NUMBER_WORDS.get(said) ?? (Number(said) || 0);
}

function subjectsIn(text: string): string[] {
  const words =
    text
      .replace(DESTINATION_PHRASE, ' ')
      .toLowerCase()
      .match(/[\p{L}\p{N}'’]+/gu) ?? [];
  return expandSubjects(words.filter((word) => !NOISE.has(word)));
}

function parsed(text: string, scope: MeetingRule['scope']): ParsedRule {
  const requireReview = scope === 'action' || REVIEW.test(text);
  const destination = requireReview ? undefined : DESTINATIONS.find(([words]) => words.test(text))?.[1];
  const owner = OWNER.exec(text)?.[1];
  const timestampEveryMin = minutesIn(text);
  return {
    match: subjectsIn(text),
    requireReview,
    ...(destination && { destination }),
    ...(owner && { owner }),
    ...(timestampEveryMin > 0 && { timestampEveryMin }),
  };
}

export function parseRule(words: string, id: string, now = new Date()): MeetingRule {
  const text = collapseSpaces(words);
  const scope = FORMAT.test(text) ? 'format' : ACTION.test(text) ? 'action' : 'task';
  return { id, text, scope, enabled: true, parsed: parsed(text, scope), createdAt: now.toISOString() };
}
