import { expect, test } from 'vitest';
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { passagesFrom } from '../apps/passages.ts';
import { factsFromQuestion } from '../facts.ts';
import { answerFound, checkCitations, withoutCitations } from './citations.ts';
import { drawableDraft, partialAnswer } from './drafts.ts';
import { followUpContext, historyBlock } from './history.ts';

const citation = (key: string): [string, AskCitation] => [
  key,
  { key, kind: 'note', meetingId: null, noteId: null, atMs: 0, quote: '', label: key },
];
const exchange = (question: string, answer = 'Yes.') => ({ question, answer });

test('reads an answer out of half a reply', () => {
  const raw = String.raw`{"answer" : "A \"b\"\n\u00e9 \/ [m1@0`;
  expect(partialAnswer(raw)).toBe('A "b"\né / [m1@0');
  expect(
    ['{"answer": ', String.raw`{"answer": "caf\u00`, '{"answer": "x\\'].map((text) => partialAnswer(text)),
  ).toEqual([null, 'caf', 'x']);
  expect(drawableDraft('Yes [m1@0')).toBe('Yes');
});

test('keeps the citations that point at something shown', () => {
  const passages = new Map([citation('m1@01:05'), citation('note:9')]);
  expect(checkCitations('Yes [m1@1:5, note:7] . [see above] [note:9; m1@01:05]', passages)).toMatchObject({
    text: 'Yes [m1@01:05]. [see above] [note:9][m1@01:05]',
    citations: [{ key: 'm1@01:05' }, { key: 'note:9' }],
    dropped: 1,
  });
  expect(withoutCitations('No [src:gmail-1], [see above].')).toBe('No, [see above].');
  expect(answerFound(undefined, "I couldn't find any notes about that.")).toBe(false);
  expect(answerFound(undefined, 'لا يوجد شيء')).toBe(false);
  expect(answerFound(undefined, 'There is nothing left:\n- one\n- two')).toBe(true);
});

test('gives the model the conversation in short', () => {
  const answer = '- **Yes** [m1@01:05]. You agreed. Then more.';
  const history = ['one', 'two', 'three', 'four', 'five'].map((question) => exchange(question, answer));
  const block = historyBlock(history);
  expect(block).toContain('Asked before that: "one"; "two"\nQ: three\nA: Yes. You agreed.');
});

test.each([
  ['and yesterday?', 'Who called?', true],
  ['وامبارح؟', 'Who called?', false],
  [
    'what did she say about pricing in the long roadmap review with the whole design team and sales',
    '',
    false,
  ],
])('%s follows up: %j, %s', (question, context, carry) =>
  expect(followUpContext(question, [exchange('Who called?')])).toEqual({ context, carry }),
);

test.each([
  ["Remember that my daughter's school starts at 8.", ["my daughter's school starts at 8"], []],
  ['Remember that? Note what did we decide', [], []],
  ['I work at a bakery. What did Lina say? I prefer.', [], ['I work at a bakery']],
  ['من فضلك افتكر ان اجتماع الفريق يوم الأحد', ['اجتماع الفريق يوم الأحد'], []],
  ['remember that a b c d. '.repeat(5), ['a b c d', 'a b c d', 'a b c d'], []],
])('%s tells %j and %j', (text, told, noticed) => expect(factsFromQuestion(text)).toEqual({ told, noticed }));

test('cuts what a tool answers into passages', () => {
  const listed =
    '3 message(s) for "x":\n- "Rent" from Sam\n  Due now (https://mail.test/1)\n- Plain — https://a.test/b\n- x';
  expect(passagesFrom('gmail', listed)).toMatchObject([
    { key: 'src:gmail-1', title: 'Rent', url: 'https://mail.test/1' },
    { key: 'src:gmail-2', title: 'Plain', url: 'https://a.test/b' },
    { key: 'src:gmail-3' },
  ]);
  const nothing = [
    '',
    'FAILED: no',
    'Not connected to Slack',
    'No mail matches x',
    'Nothing in Notion matches x',
  ];
  expect(nothing.flatMap((text) => passagesFrom('notion', text))).toEqual([]);
});
