import { expect, it } from 'vitest';
import { isEndingCall } from '../../../../../test/support/agent/replies.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { endingOf } from './ending.ts';

const api = useLocalApi();

it('asks the model once how a coding agent ended, and again where it could not say', async () => {
  const { chat } = api().provider;
  const key = 'ghp_abcdefghij0123456789abcdefghij012345';
  const words = `The login page is there, and its token is ${key}.`;
  chat.when(isEndingCall, { status: 400, text: 'Not now.' });
  expect(await endingOf(words)).toEqual({ word: 'open', question: '' });
  chat.when(isEndingCall, 'done');
  expect(await endingOf(words)).toEqual({ word: 'done', question: '' });
  chat.when(isEndingCall, 'part');
  expect(await endingOf(words)).toEqual({ word: 'done', question: '' });
  expect(chat.calls.map(({ user }) => user).join()).not.toContain(key);
});
