// The record of jobs, their files, and what the model is told of them.
import { afterEach, describe, expect, it, test, vi } from 'vitest';
import { renderActivity } from './activity.ts';
import {
  changedSince,
  evidenceEntry,
  parseJobFile,
  porcelainPaths,
  renderJobFile,
  withHeader,
} from './job-file.ts';
import { cleanLog, tailLines } from './log-text.ts';
import {
  getProcess,
  listProcesses,
  type NewJob,
  resetProcesses,
  resolveProcess,
  terminalsView,
  trackProcess,
  updateProcess,
  watchRunProcesses,
} from './processes.ts';

afterEach(resetProcesses);

const job = (more: Partial<NewJob> = {}) =>
  trackProcess({
    label: 'Codex',
    command: 'codex exec',
    cwd: '/shop',
    via: 'hidden',
    visible: false,
    title: '',
    logPath: '/jobs/1/output.log',
    ...more,
  });

describe('a job file', () => {
  const header = { id: 't7', status: 'failed', tool: 'Codex', command: 'a\nb', exit: null, pid: 12 };

  it('is read back as it was written, also after an editor has changed its line ends', () => {
    const entry = evidenceEntry('Check\nPASSED', 'test', 'x\n```\ncode', new Date(0));
    const text = renderJobFile(header, ' Do it\n\nwell ') + entry;
    expect(text).toContain(
      '# Job t7: Codex\n\n- id: t7\n- status: failed\n- tool: Codex\n- command: a b\n- pid: 12\n- exit: none\n',
    );
    expect(text.split('```')).toHaveLength(3);
    const parsed = parseJobFile(`\uFEFF${text.replaceAll('\n', '\r\n')}`);
    expect(parsed).toMatchObject({
      pid: 12,
      exit: null,
      command: 'a b',
      goal: 'Do it\n\nwell',
      evidence: ['Check PASSED (1970-01-01T00:00:00.000Z, source: test)'],
    });
    expect(parseJobFile(withHeader(text, { ...header, exit: 0 }))).toMatchObject({
      exit: 0,
      evidence: { length: 1 },
    });
    expect(withHeader('a foreign file', header)).toBe(renderJobFile(header, ''));
    expect(parseJobFile('# Notes')).toBeNull();
  });

  it('keeps the end of a long text', () => {
    expect(evidenceEntry('x', 'git', 'a'.repeat(10_000))).toContain(
      '…(4000 earlier characters omitted)\naaa',
    );
    expect(evidenceEntry('x', 'git', ' ')).toMatch(/\)\n\(nothing\)\n$/);
  });
});

it('reads changed paths out of what git says', () => {
  const before = ' M a.txt\n';
  const after = ' M a.txt\r\nR  old.txt -> new name.txt\n?? "b c.txt"\nxx\n';
  expect(porcelainPaths(after)).toEqual(['a.txt', 'new name.txt', 'b c.txt']);
  expect(changedSince(before, after)).toEqual(['new name.txt', 'b c.txt']);
});

it('shows a log as a terminal does', () => {
  expect(cleanLog('\uFEFF10%\r50%\r100%\r\n\x1B[32mok\x1B[0m\x1B]0;title\x07 \x1B[2K!')).toBe('100%\nok !');
  expect(tailLines('a\nb\nc\n\n', 2)).toBe('b\nc');
});

describe('the record', () => {
  it('keeps the newest forty, and every job that still runs', () => {
    job();
    for (let count = 0; count < 41; count++) job({ status: 'done' });
    expect([listProcesses().length, getProcess('t1')?.id, getProcess('t2'), getProcess('t3')]).toEqual([
      40,
      't1',
      undefined,
      undefined,
    ]);
  });

  test.each([
    ['T2', 't2'],
    ['77', 't2'],
    ['that one', undefined],
    ['', 't1'],
    ['it', 't1'],
  ])('finds "%s" as %s', (reference, id) => {
    job({ runId: 'run' });
    job({ runId: 'run', pid: 77, status: 'done' });
    job();
    expect(resolveProcess(reference, 'run')?.id).toBe(id);
  });

  it('tells the run of its jobs, until it no longer listens', () => {
    const [old, current] = [vi.fn(), vi.fn()];
    const stop = watchRunProcesses('run', old);
    watchRunProcesses('run', current);
    stop();
    const { id } = job({ runId: 'run' });
    job({ runId: 'other' });
    updateProcess(id, { status: 'running' });
    expect([old, current].map((listener) => listener.mock.calls.length)).toEqual([0, 2]);
    expect(terminalsView('run')).toEqual([{ id, label: 'Codex', status: 'running', visible: false }]);
  });
});

describe('the activity report', () => {
  const NOW = Date.UTC(2026, 0, 2);
  const report = (focus?: string, read: (path: string) => string | null = () => null) =>
    renderActivity({
      now: NOW,
      runs: [],
      processes: listProcesses(),
      longJobs: [],
      handoffs: [],
      watch: () => null,
      read,
      focus,
    });

  it('tells each job with its log, its file and what changed', () => {
    const changed = Array.from({ length: 12 }, (_, at) => `f${at}`);
    job({ status: 'done', exitCode: 0, endedAt: NOW - 100_000, changed, jobFile: '/jobs/1/JOB.md' });
    const read = (path: string) =>
      path.endsWith('.md') ? renderJobFile({ id: 't1', status: 'done' }, 'x') : 'one\ntwo\n';
    expect(report(undefined, read).split('\n').slice(0, -3)).toEqual([
      'RUNNING NOW, STARTED BY DORVANE: nothing',
      '',
      'FINISHED RECENTLY (1)',
      '- t1 Codex: done (exit 0), ended 2 min ago',
      '  folder: /shop',
      '  window: no window ("Show me the terminal" was off)',
      '  command: codex exec',
      '  files changed while it ran (git): f0, f1, f2, f3, f4, f5, f6, f7, f8, f9 and 2 more',
      '  job file: /jobs/1/JOB.md',
      '  last lines of its log (/jobs/1/output.log):',
      '    | one',
      '    | two',
      '',
      'JOB FILES',
      '- t1: /jobs/1/JOB.md — status done, 0 evidence entries',
      '',
    ]);
    expect(report('T1', read)).toMatch(/^JOB t1\n[^]*\n\nJOB FILE \(\/jobs\/1\/JOB.md\):\n## Goal/);
  });

  it('says what is unknown', () => {
    job({ jobFile: '/gone', status: 'closed' });
    expect(report()).toMatch(/not on disk any more — what it printed is unknown[^]*\/gone — not on disk/);
    expect(report('t9')).toMatch(/^There is no job "t9" in Dorvane's record\. The jobs it has: t1\./);
  });
});
