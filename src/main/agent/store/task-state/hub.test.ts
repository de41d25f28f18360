import { expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { emptyAgentView } from '../../../../shared/agent/run.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import { createTaskStateHub, EXPECT_TTL_MS, type TaskPatch } from './hub.ts';
import { startTaskStateSync, taskState } from './live.ts';
import { feedView } from './patches.ts';

useFakeHost();

it('sends an event for each change that matters, and never reopens finished work', () => {
  const hub = createTaskStateHub();
  const confirm = (id: string, title: string) =>
    ({ phase: 'confirming', confirm: { id, title, label: 'OK' } }) as const;
  const changes: [Omit<TaskPatch, 'id'>, string?][] = [
    [{}, 'created'],
    [confirm('A', 'one'), 'confirming'],
    [confirm('A', 'two')],
    [confirm('B', 'two'), 'confirming'],
    [{ phase: 'asking', question: 'Which?' }, 'asking'],
    [{ phase: undefined, progress: { done: 1, total: 2, line: '', etaMs: null } }, 'progress'],
    [{ phase: 'done' }, 'finished'],
    [{ phase: 'working' }],
    [{ status: 'Later' }, 'updated'],
  ];
  for (const [patch, kind] of changes) {
    const { seq } = hub.snapshot();
    hub.upsert({ id: 'run', ...patch });
    expect(hub.since(seq).events[0]?.kind).toBe(kind);
  }
});

it('attributes announced work once, and only in time', () => {
  let now = 0;
  const hub = createTaskStateHub({ now: () => now });
  const sourceOf = (id: string) => hub.upsert({ id, task: 'send it', source: 'card' }).source;
  hub.expect({ source: 'telegram', task: ' Send  IT' });
  expect([sourceOf('a'), sourceOf('b')]).toEqual(['telegram', 'card']);
  hub.expect({ source: 'telegram', task: 'send it' });
  now = EXPECT_TTL_MS + 1;
  expect(sourceOf('c')).toBe('card');
});

it('bounds its history and its finished records, and says when events were missed', () => {
  const hub = createTaskStateHub({ keep: 2, history: 3 });
  feedView(hub, { ...emptyAgentView(), id: 'live' });
  for (const id of ['a', 'b', 'c'])
    feedView(hub, { ...emptyAgentView(), id, phase: 'error', error: 'Cancelled.' });
  expect(hub.snapshot().tasks.map(({ id, phase }) => `${id} ${phase}`)).toEqual([
    'live working',
    'b stopped',
    'c stopped',
  ]);
  expect([hub.since(0).gap, hub.since(1).gap]).toEqual([true, false]);
});

it('comes back from its sealed snapshot with unfinished work stopped, and goes on counting', async () => {
  const file = dataPath('agent-runs', 'task-state.sealed');
  writeSealedFile(
    file,
    JSON.stringify({ seq: 40, tasks: [null, { id: 'cut', phase: 'working', status: '', updatedAt: 7 }] }),
  );
  startTaskStateSync();
  expect(taskState.get('cut')).toMatchObject({ phase: 'stopped', status: 'Interrupted', endedAt: 7 });
  for (const status of ['one', 'two']) taskState.upsert({ id: 'new', status });
  await vi.waitFor(() => expect(readSealedText(file)).toMatch(/"seq":42.*"two"/), 10_000);
});
