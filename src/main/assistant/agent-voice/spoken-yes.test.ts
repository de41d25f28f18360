// A yes that was said to no card in particular, while a background job's card waits.
import { expect, test, vi } from 'vitest';
import { planOf, useJobHost } from '../../../../test/support/agent/jobs.ts';
import { ask, done, step } from '../../../../test/support/agent/replies.ts';
import { nextCard, PATIENCE, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import type { RunTrigger } from '../../../shared/agent/run-trigger.ts';
import { rememberHelper } from '../../abilities/browser/helper/record.ts';
import { agentDesk, foregroundRunId } from '../../agent/runs/desk/desk.ts';
import { routeWords } from './route-words.ts';

const api = useAgent();
const jobs = useJobHost();
const chat = () => api().provider.chat;

interface Said {
  replyTo?: string | null;
  saidAt?: number;
  trigger?: RunTrigger;
}

const say = (
  words: string,
  { replyTo = foregroundRunId(), saidAt = Date.now(), trigger = 'hotkey' }: Said = {},
) => routeWords({ words, followUp: false, replyTo, saidAt, request: { trigger } });

/** To whom mails went, once a card of a job's asks for each of `people`. */
async function cardsToMail(...people: string[]): Promise<unknown[]> {
  const sent: unknown[] = [];
  const run = async ({ to }: { to?: unknown }) => ({ ok: true, text: `${sent.push(to)}` });
  withTools(testTool('mail.send', { actionClass: 'outward', asks: true, run }));
  for (const to of people) {
    chat().next(step('mail.send', { action: 'send', to, text: 'The figures for May.' }));
    const { job } = jobs().engine.create(`Tell ${to}`, planOf([{}]), { bounds: {} });
    jobs().engine.schedule(job.id);
    await nextCard();
  }
  return sent;
}

const cardsOpen = () => agentDesk().runs.filter(({ phase }) => phase === 'confirm').length;

test('counts for the only question, and for the one that the follow-up key has put in front', async () => {
  const sent = await cardsToMail('ann', 'sam');
  chat().always(done());
  await say('Send it');
  await say('Send them');
  expect([cardsOpen(), sent]).toEqual([2, []]);
  const last = agentDesk().runs.find(({ task }) => task.includes('sam'));
  await say('Yes', { replyTo: last?.id, trigger: 'follow_up' });
  await vi.waitUntil(() => sent.length === 1 && cardsOpen() === 1, PATIENCE);
  // Said twice, it is no answer to the card that comes up behind the first.
  await say('Yes', { saidAt: Date.now() - 60_000 });
  expect(cardsOpen()).toBe(1);
  await say('Send it');
  await vi.waitUntil(() => sent.length === 2, PATIENCE);
  expect(sent).toEqual(['sam', 'ann']);
});

test('is none for a card that came up while it was said', async () => {
  const sent = await cardsToMail('ann');
  await say('Yes', { saidAt: Date.now() - 60_000 });
  expect([cardsOpen(), sent]).toEqual([1, []]);
});

test.each([
  ['a draft', 'Draft a mail to Sara about the lift', done('Dear Sara, it runs again. Shall I send it?')],
  ['a question', 'Clean up my downloads folder on this computer please', ask('Shall I send the old ones?')],
])('goes to %s that was told after the card', async (_what, request, told) => {
  const sent = await cardsToMail('ann');
  rememberHelper({ version: '1.0.0', browser: 'chrome' });
  chat().next(told);
  await say(request);
  chat().always(done('Done.'));
  await say('Send it');
  expect(agentDesk().runs).toMatchObject([{ phase: 'confirm' }, { follows: request }]);
  expect(sent).toEqual([]);
});

test("counts for the card of what was just asked for, while a job's card waits", async () => {
  const sent = await cardsToMail('ann');
  chat().next(step('mail.send', { action: 'send', to: 'sara', text: 'It runs again.' }), done());
  const asked = say('Mail Sara that the lift runs again');
  await nextCard();
  await say('Send it');
  await asked;
  expect([cardsOpen(), sent]).toEqual([1, ['sara']]);
});
