// A run's answer is the model's, in the user's own language. Where no model answered it is Dorvane's, and is looked up.
import type { Translate } from './phrase.ts';
import FAILURES from './run-failures.ar.ts';
import { takenApartBy } from '../../../shared/language/whole-sentences.ts';

const takeApart = takenApartBy(FAILURES);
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
  'The last thing I did was:',
  'Check that it went through before sending it again.',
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
  return Object.hasOwn(FAILURES, text) ? t(text, values) : undefined;
}

/** The reason, and perhaps how far the run had come. */
function translatedReason(reason: string, t: Translate): string | undefined {
  const [, first = '', progress = ''] = /^(.+?\.) (\d.*)$/s.exec(reason) ?? [];
  const pieces = progress ? [translated(first, t), translated(progress, t)] : [];
  return pieces.length > 0 && pieces.every(Boolean) ? pieces.join(' ') : translated(reason, t);
}

export function runAnswer(answer: string, t: Translate): string {
  const end = answer.search(REPORT_PIECE);
  const reason = translatedReason(end < 0 ? answer : answer.slice(0, end).trim(), t);
  if (!reason) return answer;
  return end < 0 ? reason : reason + answer.slice(end - 1).replace(REPORT_PIECE, (piece) => t(piece));
}
