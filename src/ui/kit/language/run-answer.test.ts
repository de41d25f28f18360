import { globSync, readFileSync } from 'node:fs';
import { expect, it, test } from 'vitest';
import { calledBy, stepText } from '../../../shared/agent/run.ts';
import { PROBLEMS, stepProblem } from '../../../shared/agent/step-problems.ts';
import { closingInArabic, runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { fillPlaceholders, joined, said, type Said } from '../../../shared/language/said.ts';
import { HANDOFF_LINE } from '../../../shared/jobs/wait-estimate.ts';
import FAILURES from './run-failures.ar.ts';
import { translateFor } from './ui-language.ts';

it('has a row only for what a run says', () => {
  const source = globSync(['src/{main,shared}/**/*.ts', 'server/models/*.ts'], {
    exclude: ['**/run-failures.ts', '**/step-problems.ts'],
  })
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  const rows = [...Object.keys(FAILURES), ...Object.keys(PROBLEMS)];
  expect(rows.filter((text) => !source.includes(text))).toEqual([]);
});

const PROBLEM = said('The last problem was: {reason}', { reason: 'Tomorrow' });

test.each<[Said, string]>([
  [
    said("The language model's provider failed ({status}). Try again in a moment.", { status: 500 }),
    'تعطّل مزوّد النموذج اللغوي (500). حاول مجددًا بعد قليل.',
  ],
  // The user's and the model's own words stay, also where they read like a part of the sentence.
  [
    joined([said('Still to do: {items}.', { items: 'Still to do: Tomorrow' }), PROBLEM]),
    'بقي: Still to do: Tomorrow. آخر مشكلة كانت: Tomorrow',
  ],
  [joined(['Tomorrow', said('Nothing was changed.')], '\n\n'), 'Tomorrow\n\nلم يتغيّر شيء.'],
])('a run that ends with %j', (closing, arabic) => {
  const result = fillPlaceholders(closing);
  const shown = (code: string) => runAnswer({ result, closing }, (text) => translateFor(code, text));
  expect([shown('en'), shown('ar'), closingInArabic(closing)]).toEqual([result, arabic, arabic]);
});

it('answers a request in Arabic in Arabic, whatever the language of the pages', () => {
  const answer = (closing: string) =>
    runAnswer({ task: 'اعمل فيديو عن العيادة', closing: said(closing) }, (text) => translateFor('en', text));
  expect(answer('Nothing was changed.')).toBe('لم يتغيّر شيء.');
  expect(answer(HANDOFF_LINE)).toBe('سأواصل في الخلفية، وأخبرك عندما أنتهي.');
});

it('leaves an answer of the model alone', () => {
  expect(runAnswer({ result: 'Tomorrow' }, (text) => translateFor('ar', text))).toBe('Tomorrow');
});

const READING = said('read "{name}"', { name: 'list (1).txt' });

test.each([
  [calledBy(READING), 'read "list (1).txt"', 'قراءة «\u2068list (1).txt\u2069»'],
  [
    calledBy(said('approved without asking: {title}', { title: READING })),
    'approved without asking: read "list (1).txt"',
    'موافقة دون سؤال: \u2068قراءة «\u2068list (1).txt\u2069»\u2069',
  ],
  // One of an older version
  [{ summary: 'read a file' }, 'read a file', 'read a file'],
])('the step %j', (step, english, arabic) => {
  const shown = (code: string) => stepText(step, (words) => translateFor(code, words));
  expect([step.summary, shown('en'), shown('ar')]).toEqual([english, english, arabic]);
});

test.each([
  ['LAUNCH_FAILED', 'تعذّر الفتح.'],
  ['FAILED', 'Could not open "Notes".'],
])('a step that failed with %s', (errorCode, arabic) => {
  const step = { error: 'Could not open "Notes".', errorCode };
  expect([stepProblem(step, 'en'), stepProblem(step, 'ar')]).toEqual([step.error, arabic]);
});
