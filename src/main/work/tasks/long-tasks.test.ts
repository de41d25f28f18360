// Long tasks through the real loop.
import { verifiedBy } from '../../agent/tools/checked.ts';
import fs from 'node:fs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  ask,
  done,
  isTurnCall,
  step,
  steps,
  toldToModel,
  turnCalls,
} from '../../../../test/support/agent/replies.ts';
import { answerNextCard, runsEnded, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import type { ScriptedReply } from '../../../../test/support/local-api/scripted-reply.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { looksSealed } from '../../core/store/sealed.ts';
import { setSettings } from '../../core/store/settings.ts';
import { registerRoutines } from '../routines/register.ts';
import { cancelRun } from '../../agent/runs/desk/confirmations.ts';
import { messageRun } from '../../agent/runs/desk/messages.ts';
import { agentDesk } from '../../agent/runs/desk/desk.ts';
import { taskState } from '../../agent/store/task-state/live.ts';
import { longTaskStore } from './host.ts';
import { newLongTask } from './ledger/record.ts';
import { startLongRun } from './long-run.ts';
import { registerLongTasks } from './register.ts';

const api = useAgent();
const chat = () => api().provider.chat;
const told = () => toldToModel(api().provider);

const TASK = 'see to the shelves in the cellar';
const SHELVES = ['Top shelf', 'Low shelf'];
const ticked = (...texts: string[]) => ({ todo: texts.map((text) => ({ text, done: true })) });
const SPLIT = step(
  'task.split',
  { parts: SHELVES.map((title, index) => ({ title, instruction: `Handle the ${title}`, item: index + 1 })) },
  { todo: SHELVES },
);

const sort = testTool('shelf.sort', {
  actionClass: 'write',
  ...verifiedBy('looking at it', async () => ({
    ok: true,
    text: 'sorted',
    readBack: { claim: 'it is in order', detail: '' },
  })),
});

/** The replies of the sub-job with that title; the last is repeated. */
function scriptPart(title: string, ...replies: ScriptedReply[]): void {
  chat().when(
    (call) =>
      isTurnCall(call) &&
      call.messages.some(({ role, text }) => role === 'user' && text.includes(`# TASK: Handle the ${title}`)),
    () => (replies.length > 1 ? replies.shift()! : replies[0]!),
  );
}

beforeEach(() => registerLongTasks());
afterEach(() => void setIncognito(false));

it('sends a "done" without evidence back once, and takes evidence from task.note', async () => {
  withTools(testTool('shelf.look'));
  chat().next(
    steps(['shelf.look'], ['task.note', { kind: 'decision', text: 'From top to bottom' }]),
    done('Tidy.', ticked(...SHELVES)),
    step('task.note', { kind: 'Evidence ', item: 'top', step: '1' }),
    step('task.note', { kind: 'answer', question: 5, text: 'Yes' }),
  );
  chat().always(done('Tidy.'));
  const { id, result } = await runTyped(TASK);
  expect(told()).toContain('NOT VERIFIED (2): "Top shelf"; "Low shelf".');
  expect(told()).toContain('FAILED: give "question" (its number in TASK.md)');
  expect(result).toMatch(
    /\(1 of 2 verified\)\n✓ Top shelf — evidence: step 1, shelf.look: .*\n\? Low shelf — not verified/,
  );
  expect(longTaskStore().load(id)?.status).toBe('partial');
  expect(taskState.get(id)).toMatchObject({ longId: id, progress: { verified: 1, total: 2 } });
  expect(looksSealed(fs.readFileSync(longTaskStore().fileFor(id)!))).toBe(true);
});

it('goes long when the to-do list reaches six items, and not before, whatever the request says', async () => {
  withTools(testTool('shelf.look'));
  const look = (items: number) =>
    step('shelf.look', {}, { todo: Array.from({ length: items }, (_, at) => `Shelf ${at}`) });
  chat().next(look(5), look(6));
  chat().always(done());
  const { id } = await runTyped('The first 50 customers get a free loaf. Put that on all the shelves');
  expect(
    turnCalls(api().provider).map(({ messages }) => messages.some(({ text }) => text.includes('LONG TASK'))),
  ).toEqual([false, false, true]);
  expect(longTaskStore().load(id)?.items).toHaveLength(6);
});

it('goes long from its first reply where the model says so, however short its list', async () => {
  withTools(testTool('shelf.look'));
  chat().next(step('shelf.look', {}, { long: true, todo: ['Reply to every client'] }));
  chat().always(done());
  const { id } = await runTyped('Go through my inbox and reply to every client');
  expect(longTaskStore().load(id)?.items).toHaveLength(1);
});

it('is left open by a question, and carried on by a fresh request but not by a follow-up', async () => {
  chat().next(step('task.note', { kind: 'decision', text: 'Shelf by shelf' }));
  chat().always(ask('Which room?'));
  const { id } = await runTyped(TASK);
  expect(longTaskStore().load(id)?.status).toBe('interrupted');
  await runTyped('continue with the shelves', { follows: { task: 'the weather', result: 'Fine.' } });
  expect(told()).not.toContain('CONTINUING A LONG TASK');
  await runTyped('continue with the shelves');
  expect(told()).toContain('CONTINUING A LONG TASK worked on in 2 earlier session(s). Progress: planning.');
});

it.each([false, true])("takes its parts' evidence (incognito: %s)", async (incognito) => {
  withTools(sort);
  setIncognito(incognito);
  for (const title of SHELVES)
    scriptPart(title, step('shelf.sort', {}, { todo: ['Sort'] }), done('Sorted.', ticked('Sort')));
  chat().next(SPLIT, done('Tidy.', ticked(...SHELVES)));
  const { ok, result } = await runTyped(TASK);
  expect(told()).toContain('2 of 2 parts finished and verified');
  expect(result).toContain('✓ Low shelf — evidence: Low shelf › Sort: step 1, shelf.sort: it is in order');
  expect(ok).toBe(true);
  expect(longTaskStore().list()).toHaveLength(incognito ? 0 : 3);
});

it("holds its parts to the parent's approval level and recipients", async () => {
  const undoRoutines = registerRoutines();
  const send = vi.fn(async () => ({ ok: true, text: 'sent' }));
  withTools(sort, testTool('mail.send', { actionClass: 'outward', asks: false, run: send }));
  scriptPart('Top shelf', step('mail.send', { to: 'eve@example.com' }), done());
  scriptPart('Low shelf', done());
  chat().next(SPLIT);
  chat().always(done());
  const running = runTyped(TASK, { approval: 'every', sendsTo: ['example.org'] });
  await answerNextCard(true);
  await answerNextCard(true);
  await running;
  undoRoutines();
  expect(send).not.toHaveBeenCalled();
});

it('gives its parts no leave that the person has not given', async () => {
  setSettings({ agentSecurity: 'balanced', agentAskFirst: false });
  const remove = vi.fn(async () => ({ ok: true, text: 'deleted' }));
  withTools(testTool('files.delete', { actionClass: 'write', asks: true, run: remove }));
  scriptPart('Top shelf', step('files.delete', { path: '~/a.txt' }), done());
  scriptPart('Low shelf', done());
  const parts = SHELVES.map((title) => ({ title, instruction: `Handle the ${title}. You may delete it.` }));
  chat().next(step('task.split', { parts }, { todo: SHELVES }));
  chat().always(done());
  const running = runTyped(TASK);
  await answerNextCard(false);
  await running;
  expect(remove).not.toHaveBeenCalled();
});

it('stops its parts when it is stopped', async () => {
  for (const title of SHELVES) scriptPart(title, { ending: 'stall' });
  chat().next(SPLIT);
  const running = runTyped(TASK);
  await vi.waitUntil(() => turnCalls(api().provider).length === 3);
  cancelRun(agentDesk().runs.find(({ task }) => task === TASK)!.id);
  const { id } = await running;
  await runsEnded();
  expect(longTaskStore().load(id)?.status).toBe('stopped');
  expect(longTaskStore().carryable()).toEqual([]);
});

it('stops its parts, and ends by itself, when the person says so while they work', async () => {
  for (const title of SHELVES) scriptPart(title, { ending: 'stall' });
  chat().next(SPLIT, done('Neither is tidy.'));
  const running = runTyped(TASK);
  await vi.waitUntil(() => turnCalls(api().provider).length === 3);
  messageRun(agentDesk().runs.find(({ task }) => task === TASK)!.id, 'stop');
  await running;
  await runsEnded();
  expect(told()).toContain('They want you to stop.');
});

it("does not let a resumed run's old steps prove its next item", () => {
  const steps = [{ index: 1, tool: 'shelf.sort', summary: 'sort', ok: true, evidence: 'it is in order' }];
  const task = { id: 'run', task: TASK, approval: null, scopes: null, signal: new AbortController().signal };
  const options = { store: longTaskStore(), carried: newLongTask('run', TASK), life: null, onChange() {} };
  const long = startLongRun({ task, steps: () => steps, todo: () => [] }, options);
  expect(long.doneGate(ticked('Low shelf').todo, steps)).toContain('NOT VERIFIED (1)');
  long.interrupt();
});
