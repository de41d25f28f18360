import { expect, it } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { said } from '../../../shared/language/said.ts';
import { cancelRun } from './desk/confirmations.ts';
import { agentDesk, isAgentRunning } from './desk/desk.ts';
import { continueConversation, finishedRunContext } from './routing/conversation.ts';
import { startWorkflow } from './workflow.ts';

const api = useAgent();

it.each([
  ['succeeds', 7, { phase: 'done', status: said('Done'), result: 'The result' }],
  ['fails', 7, { phase: 'error', status: said('Did not finish'), error: 'The result' }],
  ['is cancelled', 7, { phase: 'done', status: said('Stopped') }],
  ['was stopped elsewhere', 7, { phase: 'done', status: said('Stopped') }],
  ['throws', null, { phase: 'error', status: said('Something broke') }],
])('ends the card of work that %s', async (how, value, ending) => {
  const finished = await startWorkflow('Export', async ({ id, step }) => {
    const end = step(said('Encoding'));
    end(false, 'No space');
    end(true);
    if (how === 'is cancelled') cancelRun(id);
    if (how === 'throws') throw new Error('Broken');
    const wasStopped = how === 'was stopped elsewhere';
    return { ok: how === 'succeeds', result: 'The result', value: 7, wasStopped };
  });
  expect(finished).toBe(value);
  expect(agentDesk().runs).toMatchObject([
    { ...ending, steps: [{ summary: 'Encoding', error: 'No space' }] },
  ]);
  expect(isAgentRunning()).toBe(false);
});

it('is followed up as a part of the run that asked for it', async () => {
  withTools(
    testTool('video.make', {
      run: async (_args, { runId }) => {
        await startWorkflow('Making: Loaves', async () => ({ ok: true, result: 'Saved', value: 7 }), runId);
        return { ok: true, text: 'ok' };
      },
    }),
  );
  api().provider.chat.next(step('video.make'), done(), done('Blue.'), done('Darker.'));
  const { id } = await runTyped('a video about the loaves');
  const card = agentDesk().runs.find(({ task }) => task === 'Making: Loaves')!;
  const follows = { task: 'a video about the loaves', result: 'Saved', from: id };
  expect(finishedRunContext(card.id)).toMatchObject(follows);
  await continueConversation(card.id, 'and in blue?');
  expect(agentDesk().runs).toMatchObject([{ task: 'and in blue?', conversation: id }]);
  expect(toldToModel(api().provider)).toMatch(/and in blue[^]*TOOL DETAILS.*\nvideo\.make/);
  await continueConversation(agentDesk().runs[0]!.id, 'a bit darker');
  expect(toldToModel(api().provider)).toMatch(/a bit darker[^]*TOOL DETAILS.*\nvideo\.make/);
});
