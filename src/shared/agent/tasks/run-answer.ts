// A run's answer is the model's, in the user's own language. Where no model answered it is Dorvane's, and is looked up.
import { RUN_FAILURES } from './run-failures.ts';
import {
  fillPlaceholders,
  type Said,
  takenApartBy,
  type TextValues,
} from '../../language/whole-sentences.ts';

type Translate = (text: string, values?: TextValues) => string;

const takeApart = takenApartBy(RUN_FAILURES);

/** Why a model did not answer, so that a page can translate it. */
export function saidFailure(sentence: string): Said {
  const [text, values] = takeApart(sentence);
  return { text, ...(values && { values }) };
}

/** What may follow the reason for which a run stopped. Some of it goes on in the words of the task. */
const REPORT = [
  'Tell me what to try differently and I will pick it up from here.',
  'Tell me what to try differently.',
  'I did get:',
  'Still to do:',
  'What I did:',
  'I had not finished any part of it yet.',
  "What I couldn't do:",
  'The last thing that went wrong:',
  'The last problem was:',
  'Here is what I found before that:',
  'What I found:',
  'What I wrote down:',
];
const REPORT_PIECE = new RegExp(
  String.raw`(?<=\s)(?:${REPORT.map((piece) => RegExp.escape(piece)).join('|')})`,
  'g',
);

/** The model's own words are never looked up, or an answer such as "Tomorrow" would be. */
function translated(sentence: string, t: Translate): string | undefined {
  const [text, values] = takeApart(sentence);
  return Object.hasOwn(RUN_FAILURES, text) ? t(text, values) : undefined;
}

/** The reason, and perhaps how far the run had come. */
function translatedReason(reason: string, t: Translate): string | undefined {
  const [, first = '', progress = ''] = /^(.+?\.) (\d.*)$/s.exec(reason) ?? [];
  const pieces = progress ? [translated(first, t), translated(progress, t)] : [];
  return pieces.length > 0 && pieces.every(Boolean) ? pieces.join(' ') : translated(reason, t);
}

/** What Dorvane adds to the model's answer, each in a paragraph of its own. */
const NOTES = new Set(['You said no, so I changed nothing.', "I couldn't confirm that {condition}."]);

function withNotes(answer: string, t: Translate): string {
  const [first = '', ...others] = answer.split('\n\n');
  const shown = others.map((paragraph) => {
    const [text, values] = takeApart(paragraph);
    return NOTES.has(text) ? t(text, values) : paragraph;
  });
  return [first, ...shown].join('\n\n');
}

/** What has reached others stands before the reason, each in a paragraph of its own. */
const OPENINGS = new Set([
  'Already done: {steps}.',
  'This may have gone through, so look before it is done again: {steps}.',
]);

export function runAnswer(answer: string, t: Translate): string {
  const [first = '', ...others] = answer.split('\n\n');
  const [opening, values] = takeApart(first);
  if (others.length > 0 && OPENINGS.has(opening))
    return `${t(opening, values)}\n\n${runAnswer(others.join('\n\n'), t)}`;
  const end = answer.search(REPORT_PIECE);
  const reason = translatedReason(end < 0 ? answer : answer.slice(0, end).trim(), t);
  if (!reason) return withNotes(answer, t);
  return end < 0 ? reason : reason + answer.slice(end - 1).replace(REPORT_PIECE, (piece) => t(piece));
}

/** For what is written outside the program's pages. */
export function runAnswerInArabic(answer: string): string {
  return runAnswer(answer, (text, values) => fillPlaceholders(RUN_FAILURES[text] ?? text, values));
}
