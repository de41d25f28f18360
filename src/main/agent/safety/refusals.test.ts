import { expect, test } from 'vitest';
import { refusesOwnAction } from './refusals.ts';

test.each([
  ['I can’t cancel subscriptions for you.', 'Please cancel my gym subscription', 0, true],
  ["You'll need to do that yourself.", 'Do it, you have my permission', 0, true],
  ['مش هقدر أعمل كده', 'امسح الحساب', 0, true],
  ["I can't cancel subscriptions for you.", 'Please cancel my gym subscription', 1, false],
  ["I'm unable to delete that because it is someone else's file", 'Delete it', 0, false],
  ['I cannot tell the future.', 'Who will win?', 0, false],
  ['Cancelled.', 'Cancel it', 0, false],
])('"%s" to "%s" after %i steps: %s', (answer, request, stepsRun, refuses) => {
  expect(refusesOwnAction(answer, request, stepsRun)).toBe(refuses);
});
