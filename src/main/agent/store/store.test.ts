import { readFileSync, writeFileSync } from 'node:fs';
import { afterEach, describe, expect, it } from 'vitest';
import { sendsChat } from '../../../../test/support/agent/message-tools.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { FinishedRun } from '../../../shared/agent/run-row.ts';
import { emptyAgentView } from '../../../shared/agent/run.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { listFacts, writeFacts } from './facts.ts';
import { registerAgentStore } from './register.ts';
import { listTasks, saveTask } from './routines.ts';
import { listRuns, recordRun, savedLedger } from './runs.ts';
import { noteRealWorldSpend, spentByRun, spentThisMonth } from './spend-ledger.ts';
import { noteStepEnd, noteStepStart, outputsOf, takeWork } from './work-tally.ts';

const host = useFakeHost();
afterEach(() => void setIncognito(false));

const CLICK = { tool: 'page.click', summary: 'a private detail', ok: true, ms: 1 };
const run = (id: string, more: Partial<FinishedRun> = {}): FinishedRun => ({
  id,
  taskId: null,
  task: 'do it',
  startedAt: new Date().toISOString(),
  ms: 5,
  ok: true,
  result: 'Done.',
  steps: [CLICK, CLICK, CLICK],
  usage: emptyAgentView().usage,
  ...more,
});
const routine = (id: string, name = id): Routine => ({
  id,
  name,
  instruction: '',
  schedule: { kind: 'manual' },
  unattended: false,
  enabled: true,
  createdAt: '',
});
const stored = () => readFileSync(dataPath('agent.json'), 'utf8');

describe('agent.json', () => {
  it('strips the detail from an older file, rebuilds the ledger, and loses nothing to one bad row', () => {
    writeFileSync(
      dataPath('agent.json'),
      JSON.stringify({ tasks: [routine('r')], runs: [run('new'), null, run('old')], recipes: [{}] }),
    );
    expect(savedLedger()).toMatchObject([{ id: 'new', ms: 30_000 }, { id: 'old' }]);
    expect(stored()).not.toContain('private');
    expect(JSON.parse(stored())).toMatchObject({ tasks: [{ id: 'r' }], recipes: [] });
  });

  it('keeps 60 rows, and the time saved by rows that are gone', async () => {
    registerAgentStore();
    const page = host().openPage();
    for (let number = 0; number < 60; number++) recordRun(run(`r${number}`));
    recordRun(run('stopped', { outcome: 'stopped' }));
    expect([listRuns().length, listRuns().at(-1)?.id]).toEqual([60, 'r1']);
    expect(await page.sessions.remove('r1')).toHaveLength(59);
    expect(await page.sessions.clear()).toEqual([]);
    expect(await page.agent.saved()).toHaveLength(60);
  });

  it('drops the least used fact, and of those the oldest', () => {
    const fact = (id: string, hits: number, updatedAt: string) => ({
      id,
      hits,
      updatedAt,
      text: id,
      tags: [],
      createdAt: '',
    });
    const used = Array.from({ length: 299 }, (_, number) => fact(`used${number}`, 1, '2001-01-01'));
    writeFacts([fact('older', 0, '2025-01-01'), fact('newer', 0, '2026-01-01'), ...used]);
    expect([listFacts().length, listFacts().at(-1)?.id]).toEqual([300, 'newer']);
  });

  it('keeps a routine in its place, and changes nothing while incognito', () => {
    for (const saved of [routine('a'), routine('b'), routine('a', 'renamed')]) saveTask(saved);
    const before = stored();
    setIncognito(true);
    saveTask(routine('c'));
    recordRun(run('private'));
    expect([listTasks().map(({ name }) => name), listRuns(), stored()]).toEqual([
      ['renamed', 'b'],
      [],
      before,
    ]);
  });
});

it('adds up approved spending, from nothing in a new month', () => {
  consoleLines();
  writeFileSync(dataPath('realworld-spend.json'), '{"month":"2001-01","usd":99}');
  for (const amount of [12.5, -3, undefined, 7.25]) noteRealWorldSpend('paying', amount);
  expect([spentByRun('paying'), spentByRun('other'), spentThisMonth()]).toEqual([19.75, 0, 19.75]);
});

it('tallies only the work that succeeded', () => {
  withTools(
    testTool('files.write', { words: 'written', writes: 'path' }),
    testTool('slack.messages', { sends: sendsChat }),
    testTool('video.export', { answers: 'file' }),
    testTool('page.read', { words: 'read' }),
  );
  const steps: [string, object, boolean, string?][] = [
    ['files.write', { path: 'lost.txt', text: 'not counted' }, false],
    ['files.write', { path: 'a.txt', text: 'two words —' }, true],
    ['files.write', { path: 'a.txt' }, true],
    ['slack.messages', { action: 'Send' }, true],
    ['slack.messages', { action: 'history' }, true],
    ['video.export', {}, true, String.raw`Saved C:\My Videos\cut.mp4.`],
    ['page.read', {}, true, 'word '.repeat(30_000)],
  ];
  for (const [number, [tool, args, ok, text]] of steps.entries()) {
    noteStepStart('working', number, tool, args);
    noteStepEnd('working', number, tool, ok, text);
  }
  expect(takeWork('working').units).toMatchObject({ wordsWritten: 2, messagesSent: 1, wordsRead: 20_000 });
  expect(outputsOf('working')).toEqual(['a.txt', String.raw`C:\My Videos\cut.mp4`]);
});
