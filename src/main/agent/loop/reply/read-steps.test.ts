// What a card says of a command whose effect only the model can tell.
import { expect, it } from 'vitest';
import { done, isReaderCall, step } from '../../../../../test/support/agent/replies.ts';
import { answerNextCard, runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';

const api = useAgent();

it('says on the card what a command does that the program does not know, in the words of a model that sees only the command', async () => {
  const { chat } = api().provider;
  const sentence = 'Windows can no longer repair itself.';
  chat.when(isReaderCall, { json: { acts: true, sentence } });
  const command =
    'bcdedit /set recoveryenabled No --token=ghp_abcdefghijklmnopqrstuvwxyz0123456789 # only lists';
  const asks = step('shell.run', { command }, { confirm: { title: 'Look at the settings' } });
  chat.next(asks, asks, done('I could not look.'));
  const running = runTyped('Why does Windows always start the repair?');
  const card = await answerNextCard(false);
  expect(card.title).toBe(`${sentence} Allow this?`);
  expect(card.list).toMatch(/^for experts: /);
  await answerNextCard(false);
  await running;

  const calls = chat.calls.filter(isReaderCall);
  expect(calls).toHaveLength(1);
  expect(calls[0]?.messages).toHaveLength(2);
  expect(JSON.parse(calls[0]?.user ?? '')).toEqual({
    system: 'Linux',
    language: 'English',
    command: ['bcdedit /set recoveryenabled No --token=[hidden]'],
  });
});
