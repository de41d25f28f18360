// One row for each conversation, found by any of its tasks.
import { expect, test } from 'vitest';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { answeredTask } from '../../../shared/agent/answered-task.ts';
import { leftForLater, listTasks, taskItemTask } from './task-items.ts';

function run(id: string, task: string, conversation = id): RunRow {
  const startedAt = `2026-03-01T10:0${id}:00.000Z`;
  return { id, task, conversation, startedAt, result: '', ok: true } as RunRow;
}

test('a conversation is found by any of its tasks, and names the one that it follows', () => {
  const stored = [
    run('1', 'Write a note'),
    run('2', 'Buy bread'),
    run('3', 'Delete that note', '1'),
    run('4', answeredTask('Buy bread', 'Which?', 'Brown'), '2'),
  ];
  const rows = (search?: string) =>
    listTasks({ live: [], stored }, search).map((item) => [taskItemTask(item).split('\n')[0], item.follows]);
  expect(rows()).toEqual([
    ['Buy bread', undefined],
    ['Delete that note', 'Write a note'],
  ]);
  expect(rows('write')).toEqual([['Delete that note', 'Write a note']]);
  expect(rows('delete')).toEqual([['Delete that note', undefined]]);
  expect(rows('wash')).toEqual([]);
});

test.each<[Partial<Routine>, boolean]>([
  [{}, true],
  [{ origin: undefined }, false],
  [{ id: 'saved', origin: undefined }, true],
  [{ enabled: false }, false],
  [{ nextRunAt: undefined }, false],
  [{ lastRunAt: '2026-03-02T08:00:00.000Z' }, false],
])('a task has left work for later with the routine %j: %s', (change, expected) => {
  const item = { kind: 'past', run: { ...run('1', 'Water the plants at 8'), taskId: 'saved' } } as const;
  const routine = { id: 'other', enabled: true, nextRunAt: 1, origin: { runId: '1' }, ...change } as Routine;
  expect(leftForLater(item, [routine])).toBe(expected);
});
