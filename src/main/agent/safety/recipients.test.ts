import { expect, test } from 'vitest';
import { isApprovedRecipient, recipientsOf } from './recipients.ts';

test('recipients come from their keys, then from the words, each once', () => {
  const args = {
    text: 'cc Bo@b.example and (@sam)',
    to: 'a@a.example; bo@b.example.',
    thread: '17',
    number: 4,
  };
  expect(recipientsOf({ tool: 'any', args })).toEqual(['a@a.example', 'bo@b.example', '@sam']);
});

test.each([
  [{ to: 'Ann@acme.example', channel: '#team' }, true],
  [{ text: 'hello @sam' }, true],
  [{ text: 'names nobody', thread: '17' }, true],
  [{ to: 'ann@mail.acme.example' }, false],
  [{ to: 'ann@notacme.example' }, false],
  [{ to: 'ann@sam' }, false],
  [{ user: 'U0STRANGER' }, false],
  [{ chat_id: 12345 }, false],
  [{ userId: 'me', to: 'ann@acme.example' }, true],
  [{ username: 'Report bot', channel: '#team' }, true],
  [{ username: 'stranger', userId: 'me', channel: '', text: 'hello @sam' }, false],
  [{ phone: ['+201000000000'] }, false],
])('sending %j within a list: %s', (args, allowed) => {
  const approved = ['*@acme.example', '#team', '@sam'];
  const isWithin = recipientsOf({ tool: 'any', args }).every((name) => isApprovedRecipient(name, approved));
  expect(isWithin).toBe(allowed);
});
