import { expect, test } from 'vitest';
import { quietAnswer, quietSay, worthSaying } from './narration.ts';
import { quietOffer, trimOffers } from './offers.ts';
import { runOutcome, sameObservation, unrecoveredFailures, type OutcomeFacts } from './outcome.ts';

const FINISHED: OutcomeFacts = {
  claimedDone: true,
  answer: 'Sent the invoice to Sam.',
  cancelled: false,
  hitLimit: false,
  todoDone: 0,
  todoTotal: 0,
  stepsFailed: 0,
  stepsTotal: 3,
  endedInWork: true,
  criteriaTotal: 0,
  criteriaMet: 0,
  refused: false,
  mayHaveSent: false,
};

test.each<[Partial<OutcomeFacts>, string]>([
  [{}, 'done'],
  [{ cancelled: true, hitLimit: true }, 'stopped'],
  [{ hitLimit: true }, 'limit'],
  [{ claimedDone: false }, 'unfinished'],
  [{ answer: 'Done.' }, 'unfinished'],
  [{ refused: true }, 'unfinished'],
  [{ criteriaTotal: 3 }, 'unfinished'],
  [{ criteriaTotal: 3, criteriaMet: 2 }, 'partly'],
  [{ stepsFailed: 1 }, 'partly'],
  [{ stepsFailed: 1, criteriaTotal: 1, criteriaMet: 1 }, 'done'],
  [{ todoTotal: 3 }, 'done'],
  [{ todoTotal: 3, stepsTotal: 0, endedInWork: false }, 'unfinished'],
  [{ todoTotal: 3, stepsFailed: 1 }, 'partly'],
  [{ todoTotal: 3, stepsFailed: 1, endedInWork: false }, 'unfinished'],
  [{ todoTotal: 3, stepsFailed: 1, claimedDone: false }, 'unfinished'],
  [{ todoTotal: 3, answer: 'I couldn’t type into it, so I saved the list and opened that' }, 'partly'],
  [{ todoTotal: 3, endedInWork: false, answer: 'I couldn’t reach the site' }, 'unfinished'],
  [{ todoTotal: 3, stepsFailed: 1, criteriaTotal: 1, criteriaMet: 1 }, 'done'],
  [{ todoTotal: 3, todoDone: 2 }, 'done'],
  [{ todoTotal: 3, todoDone: 2, answer: 'I couldn’t find the third file' }, 'partly'],
  [{ todoTotal: 3, todoDone: 2, answer: 'مقدرتش ألاقي الملف التالت' }, 'partly'],
  [{ answer: "I couldn't find a cheaper one." }, 'done'],
  [{ answer: 'It is half done.' }, 'partly'],
])('%j ends %s', (facts, status) => {
  expect(runOutcome({ ...FINISHED, ...facts })).toMatchObject({
    status,
    ok: status === 'done' || status === 'partly',
  });
});

test.each([
  ['files.read:X files.list', 0],
  ['files.read:X page.read', 1],
  ['files.list files.read:X', 1],
  ['page.click:NO_TARGET files.list', 0],
  ['page.click:NO_TARGET confirm confirm:X', 1],
])('the steps %s leave %i failures', (written, count) => {
  const steps = written.split(' ').map((step) => {
    const [tool = '', errorCode] = step.split(':');
    return { tool, errorCode, ok: !errorCode, summary: '', ms: 0 };
  });
  expect(unrecoveredFailures(steps)).toBe(count);
});

test('two reads are the same whatever time they took', () => {
  expect(
    sameObservation('read all 5 characters in 3ms\nhello  you', 'read all 5 characters in 90ms\nhello you'),
  ).toBe(true);
  expect(sameObservation('hello', 'goodbye')).toBe(false);
});

test('setbacks are not spoken, and machinery is not named unless the user did', () => {
  expect(['Let me try again.', 'Should I try again?'].map(worthSaying)).toEqual([
    null,
    'Should I try again?',
  ]);
  const answer = 'Using the mail.gmail skill, I drafted the reply. It is in your drafts.';
  expect(quietSay(answer, 'draft a reply')).toBe('');
  expect(quietAnswer(answer, 'draft a reply')).toBe('It is in your drafts.');
  expect(quietAnswer(answer, 'use the mail.gmail skill')).toBe(answer);
  expect(quietAnswer('Done, as premiere.edit says. It is saved.', 'cut it', ['premiere.edit'])).toBe(
    'It is saved.',
  );
  const letter = 'You stay one night after our usual procedure. Use the recipe below: 4 eggs.';
  expect(quietAnswer(letter, 'what does it say?')).toBe(letter);
  expect(quietSay('Checking the lasagne recipe', 'find me some recipes')).toBe('Checking the lasagne recipe');
});

test.each<[string, string[], number, string]>([
  [
    'Saved.\n\nWant me to print it? Would you like me to mail it? Or, do you want me to file it?',
    [],
    2,
    'Saved.\n\nWant me to print it? Would you like me to mail it?',
  ],
  ['Read it. Would you like me to draft a reply too?', ['Here. Want me to draft a reply?'], 2, 'Read it.'],
  // A message that was asked for, and is now worded anew, is no talk of the agent's own.
  [
    'Dear Ana,\nWant me to come? Let me know if Thursday works.\nNora',
    ['Hi Ana,\nWant me to come? Let me know if Thursday works.\nNora'],
    0,
    'Dear Ana,\nWant me to come? Let me know if Thursday works.\nNora',
  ],
  ['تم الحفظ. هل تريد أن أرسله؟', [], 0, 'تم الحفظ.'],
  ['Want me to print it?', [], 0, 'Want me to print it?'],
  ['It is 3.5 MB. Want me to open report.pdf now?', [], 0, 'It is 3.5 MB.'],
])('offers in %j', (text, earlier, max, left) => {
  expect(trimOffers(text, earlier, max)).toBe(left);
});

test('a status line that is an offer is dropped', () => {
  expect(['Want me to do more?', 'Saving it'].map(quietOffer)).toEqual(['', 'Saving it']);
});
