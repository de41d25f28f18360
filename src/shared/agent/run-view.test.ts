import { expect, test } from 'vitest';
import { phaseWord } from './tasks/coding-watch.ts';
import { folderOfTask, inFolder, taskWithoutFolder } from './folder-opening.ts';
import { normaliseAgentDesk, normaliseAgentRun } from './normalise-run.ts';
import { roleHint } from './roles.ts';
import { byDeskOrder, emptyAgentView, type AgentRun } from './run.ts';
import { describeSchedule } from './routines/schedule.ts';

const BLANK = { ...emptyAgentView(), id: 'r', phase: 'acting', debug: null };
const CARD = { id: 'c', title: 'Confirm this?', detail: '', confirmLabel: 'Go ahead', automatic: false };

test('a run with every field crosses unchanged', () => {
  const send = {
    app: 'x',
    appName: 'X',
    to: 'Sam',
    toDetail: 's@x',
    public: true,
    subject: 's',
    text: ' hi ',
    field: { step: 0, key: 'text' },
  };
  const run: Required<AgentRun> = {
    id: 'r',
    startedAt: 5,
    phase: 'confirm',
    status: 's',
    task: 't',
    steps: [
      {
        tool: 'a',
        summary: 'b',
        words: { text: 'b' },
        ok: false,
        ms: 1,
        proof: 'changed',
        error: 'e',
        errorCode: 'E',
        attempt: 2,
      },
    ],
    confirm: { ...CARD, automatic: true, send },
    question: 'q',
    options: [' a '],
    result: 'r',
    error: 'e',
    closing: { text: 'r' },
    usage: { promptTokens: 1, cachedTokens: 2, completionTokens: 3, hitRate: 0.5, calls: 4, dollars: 0 },
    taskId: 'k',
    waitUntil: 9,
    tab: { id: 0, label: 'l' },
    todo: [{ text: 't', done: true, skipped: 'why' }],
    debug: 'd',
    resolvedBy: 'app.open',
    endedAs: 'Partly done',
    follows: 'f',
    conversation: 'first',
    partOf: 'p',
    background: true,
    mode: 'ask',
    screenUse: 'screen',
    coding: { agent: 'a', question: 'q', canReply: true },
    terminals: [{ id: 't', label: 'l', status: 's', visible: true, watch: 'quiet', verdict: 'done' }],
    automation: { id: 'a', when: 'w' },
    thread: [{ said: 's', answer: '', failed: true }],
    heard: ['h'],
    surfaces: [{ label: 'l', state: 'unavailable', reason: 'r' }],
    handoff: { jobId: 'j', wait: { since: 1 } },
    made: ['a.txt'],
    video: { kind: 'video', projectId: 'p', state: 'done', fileName: null },
  };
  expect(normaliseAgentDesk({ runs: [null, 'x', { id: '' }, run] })).toStrictEqual({ runs: [run] });
  expect(normaliseAgentDesk({ runs: 3 })).toEqual({ runs: [] });
});

test.each([
  [
    {
      phase: 'flying',
      extra: 1,
      todo: [{}],
      thread: [{}],
      heard: [' '],
      surfaces: [{}],
      tab: { id: '1' },
      mode: 'x',
    },
    {},
  ],
  [{ question: '', options: ['a'] }, { question: '' }],
  [
    { question: 'q', options: [' ', 1, ...'abcdefg'] },
    { question: 'q', options: [...'abcdef'] },
  ],
  [{ steps: [1, { proof: 'maybe' }] }, { steps: [{ tool: '', summary: '', ok: true, ms: 0 }] }],
  [{ confirm: { id: 'c', send: { text: '', field: { step: '0', key: 'k' } } } }, { confirm: CARD }],
  [{ terminals: [{}] }, { terminals: [] }],
  [
    { terminals: [...'abcde'].map((id) => ({ id, label: 7, watch: 'w'.repeat(25) })) },
    {
      terminals: [...'abcd'].map((id) => ({
        id,
        label: '7',
        status: '',
        visible: false,
        watch: 'w'.repeat(20),
      })),
    },
  ],
])('%j is repaired', (fields, repaired) => {
  expect(normaliseAgentRun({ id: 'r', ...fields })).toStrictEqual({ ...BLANK, ...repaired });
});

test('the desk puts what needs the person first, then the newest', () => {
  const phases = ['idle', 'acting', 'thinking', 'done', 'error', 'ask', 'confirm'] as const;
  const runs = phases.map((phase) => ({
    ...emptyAgentView(),
    phase,
    startedAt: phase === 'thinking' ? 2 : 1,
  }));
  expect(runs.sort(byDeskOrder).map(({ phase }) => phase)).toEqual(phases.toReversed());
});

test.each([
  [{ kind: 'daily' }, 'Every day at 09:00'],
  [{ kind: 'weekly', days: [3, 1, 9, 1.5], time: '07:30' }, 'Mon, Wed at 07:30'],
  [{ kind: 'weekly', days: [7, -1] }, 'Weekly — no days chosen yet'],
  [{ kind: 'interval', everyMinutes: 59.6 }, 'Every 1 hour'],
  [{ kind: 'interval', everyMinutes: 90 }, 'Every 90 minutes'],
  [{ kind: 'interval', everyMinutes: 0 }, 'Every 1 minute'],
  [{ kind: 'once', date: '2030-01-02' }, 'Once, on 2030-01-02 at 09:00'],
  [{ kind: 'yearly' }, 'Unscheduled'],
])('the schedule %j reads %s', (schedule, text) => {
  expect(describeSchedule(schedule)).toBe(text);
});

test('a task carries one folder opening, which reads back', () => {
  const task = inFolder('Client "A"', inFolder('x'.repeat(90), 'sum it up'));
  expect(task).toBe('In the "Client A" folder: sum it up');
  expect([folderOfTask(task), taskWithoutFolder(task), inFolder('" "', task)]).toEqual([
    'Client A',
    'sum it up',
    'sum it up',
  ]);
  expect(folderOfTask(`In the "${'x'.repeat(81)}" folder: a`)).toBeNull();
});

test('unknown roles, phases and verdicts fall back', () => {
  expect(['developer', 'none', 'pilot', 3].map(roleHint)).toEqual(['role.developer', null, null, null]);
  expect([phaseWord('finished', 'partly'), phaseWord('finished'), phaseWord('constructor')]).toEqual([
    'Partly done',
    'Finished',
    '',
  ]);
});
