import { globSync, readFileSync } from 'node:fs';
import { expect, it, test } from 'vitest';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import FAILURES from './run-failures.ar.ts';
import { translateFor } from './ui-language.ts';

it('has a row only for what a run says', () => {
  const source = globSync(['src/{main,shared}/**/*.ts', 'server/models/*.ts'])
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  // Sentences are put together, and names filled in.
  const pieces = Object.keys(FAILURES).flatMap((text) => text.split(/\{\w+\}|(?<=\.) /));
  expect(pieces.filter((piece) => !source.includes(piece.trim()))).toEqual([]);
});

test.each([
  [
    "The language model's provider failed (500). Try again in a moment.",
    'تعطّل مزوّد النموذج اللغوي (500). حاول مجددًا بعد قليل.',
  ],
  [
    "I couldn't finish that. Try again? Tell me what to try differently and I will pick it up from here.",
    'تعذّر عليّ إكمال ذلك. هل تحاول مرة أخرى؟ أخبرني بما أجرّبه بطريقة أخرى وسأتابع من هنا.',
  ],
  [
    'The model call failed: 500 I did get: كتابة التقرير. Still to do: إرساله.',
    'فشل طلب النموذج: 500 أنجزت: كتابة التقرير. بقي: إرساله.',
  ],
  [
    'I stopped there. 1 of 2 done, still to do: إرساله. The last problem was: no network',
    'توقفت عند ذلك. اكتمل 1 من 2، وبقي: إرساله. آخر مشكلة كانت: no network',
  ],
  [
    'Already done: Email Sara.\n\nCancelled. Still to do: إرساله.',
    'أُنجز بالفعل: Email Sara.\n\nأُلغيت. بقي: إرساله.',
  ],
  ['It is done. What I found: two files.', 'It is done. What I found: two files.'],
  ['تركت الملف.\n\nYou said no, so I changed nothing.', 'تركت الملف.\n\nقلت لا، فلم أغيّر شيئًا.'],
  ['Every day at 09:00: لخّص البريد — shall I save that?', 'كل يوم الساعة 09:00: لخّص البريد — هل أحفظ ذلك؟'],
  ['Tomorrow', 'Tomorrow'],
])('%s', (answer, arabic) => {
  const said = (code: string) => runAnswer(answer, (text, values) => translateFor(code, text, values));
  expect([said('en'), said('ar')]).toEqual([answer, arabic]);
});
