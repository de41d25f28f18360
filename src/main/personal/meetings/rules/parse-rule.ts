// Reads out of the user's own sentence what a rule does to the tasks that it is about. What cannot be read is still a hint
// to the model.
import type { MeetingRule, ParsedRule, TaskDestination } from '../../../../shared/meetings/records.ts';
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { spokenNumber } from '../../../../shared/language/english-numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';

/** In any case, and Arabic in any spelling. */
function wholeWords(pattern: string): RegExp {
  return new RegExp(WORD_START + anySpelling(pattern) + WORD_END, 'iu');
}

const FORMAT = wholeWords(
  anyOf(`timestamp, timestamps, paragraph, paragraphs, format, formatted, formatting, heading, headings,
  bullet, bullets, bulleted`),
);
const REVIEW = wholeWords(
  anyOf(`never, always ask, ask me, show me, showing me, confirm, approve, check with me,
  checking with me, without me, أبدا, اسألني, موافقتي, إذني`),
);
const TASKS = wholeWords(anyOf('task, tasks, مهمة, المهمة, مهام, المهام'));

const NAMES: readonly [destination: TaskDestination, names: string][] = [
  ['linear', 'linear, لينير'],
  ['notion', 'notion, نوشن'],
  ['gmail', 'gmail, email, mail, جيميل, الإيميل, البريد'],
  ['calendar', 'google calendar, calendar, gcal, التقويم'],
];
const TOWARDS = String.raw`${anyOf('to, into, in, on, في, إلى, على')}\s+(?:(?:the|my|our)\s+)?`;
const DESTINATIONS = NAMES.map(([destination, names]) => ({
  destination,
  named: wholeWords(anyOf(names)),
  /** "Email tasks go to the calendar": what follows such a word is meant. */
  pointedAt: wholeWords(TOWARDS + anyOf(names)),
}));

const INTERVAL = /\btimestamps?\b[^.]*?\bevery\s+(\d+|[a-z]+(?:[ -][a-z]+)?)\s*min/i;
const OWNER = /\bassign(?:ed)?\s+(?:it\s+)?to\s+(\p{Lu}[\p{L}'’-]{1,20})/u;

function minutesIn(text: string): number {
  return Number(spokenNumber(INTERVAL.exec(text)?.[1] ?? '') ?? 0);
}

function read(text: string): Pick<MeetingRule, 'scope' | 'parsed'> {
  const pointedAt = DESTINATIONS.find((each) => each.pointedAt.test(text));
  const named = pointedAt ?? DESTINATIONS.find((each) => each.named.test(text));
  const isAboutTasks = pointedAt !== undefined && TASKS.test(text);
  const requireReview = REVIEW.test(text);
  const scope = FORMAT.test(text) && !isAboutTasks ? 'format' : requireReview ? 'action' : 'task';
  const owner = OWNER.exec(text)?.[1];
  const timestampEveryMin = minutesIn(text);
  const parsed: ParsedRule = {
    requireReview,
    ...(named && !requireReview && { destination: named.destination }),
    ...(owner && { owner }),
    ...(timestampEveryMin > 0 && { timestampEveryMin }),
  };
  return { scope, parsed };
}

export function parseRule(words: string, id: string, now = new Date()): MeetingRule {
  const text = collapseSpaces(words);
  return { id, text, enabled: true, ...read(text), createdAt: now.toISOString() };
}

/** A stored rule means what its words mean now, also when they were once read otherwise. */
export function readAgain(rule: MeetingRule): MeetingRule {
  return { ...rule, ...read(rule.text) };
}
