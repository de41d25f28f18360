import { describe, expect, it } from 'vitest';
import { runOf, stepsOf } from '../../../../test/support/agent/sample-desks.ts';
import { answeredTask } from '../../../shared/agent/answered-task.ts';
import { type ConfirmCard, questionOf } from '../../../shared/agent/confirm-card.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import { fillPlaceholders as t, joined, said } from '../../../shared/language/said.ts';
import { cardView, EMPTY_CARD, frontRun, runOnView, withDesk, type CardState } from './card-state.ts';
import { translateFor } from '../../kit/language/ui-language.ts';
import {
  briefLine,
  elapsedText,
  frontStatusLine,
  shortAnswer,
  shortTaskLine,
  stepDurationText,
} from './card-texts.ts';
import { briefAnswer } from './brief-answer.ts';
import { DeskCues } from './desk-cues.ts';
import { detailFields } from './details/confirm-rules.ts';

const NOW = 10_000_000;
const after = (state: CardState, ...runs: AgentRun[]) => withDesk(state, { runs }, NOW);
function viewOf(fields: Partial<AgentRun>) {
  const run = runOf(fields);
  return cardView(after(EMPTY_CARD, run), run, false, false);
}

describe('the run in front', () => {
  const [first, second] = [runOf({ id: 'first' }), runOf({ id: 'second' })];

  it('is the chosen one until that leaves, and a new run closes the details', () => {
    const chosen = { ...after(EMPTY_CARD, first, second), chosenId: 'second', pinned: true };
    expect(after(chosen, first, second)).toMatchObject({ chosenId: 'second', pinned: true });
    expect(frontRun(after(chosen, first))).toBe(first);
    expect(after(chosen, first, second, runOf({ id: 'third' })).pinned).toBe(false);
  });

  it('stays closed when a run ends with a long answer, whichever is looked at', () => {
    const reading = { ...after(EMPTY_CARD, first, second), chosenId: 'second' };
    const ended = runOf({ id: 'first', phase: 'done', result: 'So it goes on. '.repeat(40) });
    expect(after(reading, ended, second)).toMatchObject({ chosenId: 'second', pinned: false });
  });

  it('is what the user starts while finished work is still shown', () => {
    const finished = runOf({ id: 'finished', phase: 'done' });
    const started = runOf({ id: 'started', phase: 'thinking' });
    const shown = after(EMPTY_CARD, finished);
    const going = after(shown, finished, started);
    expect(frontRun(going)).toBe(started);
    expect(frontRun(after(going, finished, started))).toBe(started);
    expect(frontRun(after(going, runOf({ id: 'asking', phase: 'ask' }), finished, started))?.id).toBe(
      'asking',
    );
    expect(frontRun(after(shown, finished, { ...started, taskId: 'a routine' }))).toBe(finished);
    const overAtOnce = runOf({ id: 'reminder', phase: 'done' });
    expect(frontRun(after(shown, finished, overAtOnce))).toBe(overAtOnce);
  });

  it('is a follow-up, once', () => {
    const followUp = runOf({ id: 'next', follows: 'the task before' });
    const state = after(EMPTY_CARD, first, followUp);
    expect(frontRun(state)).toBe(followUp);
    expect(frontRun(after({ ...state, chosenId: 'first' }, first, followUp))).toBe(first);
  });

  it('is one that asks, or the newest once the chosen one is finished', () => {
    const finished = runOf({ id: 'second', phase: 'done' });
    const chosen = { ...after(EMPTY_CARD, first, finished), chosenId: 'second' };
    const [asking, started] = [runOf({ id: 'first', phase: 'ask' }), runOf({ id: 'third' })];
    expect(frontRun(after(chosen, asking, finished))).toBe(asking);
    expect(frontRun(after(chosen, started, first, finished))).toBe(started);
    const looking = { ...after(chosen, asking, finished), chosenId: 'second' };
    expect(frontRun(after(looking, asking, finished))).toBe(finished);
  });

  it('makes way for what was just said once it is finished, unless the user writes to it', () => {
    const finished = after(EMPTY_CARD, runOf({ id: 'finished', phase: 'done' }));
    expect(runOnView(finished, true)).toBeUndefined();
    expect(runOnView({ ...finished, heldId: 'finished' }, true)?.id).toBe('finished');
    expect(runOnView(after(EMPTY_CARD, first), true)).toBe(first);
  });

  it('goes on being the one that asked, before work that finished earlier', () => {
    const finished = runOf({ id: 'finished', phase: 'done' });
    const at = (phase: AgentRun['phase']) => runOf({ id: 'asking', phase });
    const asked = after(after(EMPTY_CARD, finished), at('confirm'), finished);
    expect(frontRun(after(asked, finished, at('acting')))?.id).toBe('asking');
  });

  it('is the newest question, and a job that waits for its answer hides no other', () => {
    const waiting = runOf({ id: 'job', phase: 'confirm', background: true });
    const own = (phase: AgentRun['phase']) => runOf({ id: 'own', phase });
    const working = after(after(EMPTY_CARD, waiting), waiting, own('thinking'));
    expect(frontRun(working)).toBe(waiting);
    expect(frontRun(after(working, waiting, own('ask')))?.id).toBe('own');
    const told = after(working, waiting, own('done'));
    expect(frontRun(after(told, waiting, own('done')))?.id).toBe('own');
    expect(frontRun(after(told, waiting))).toBe(waiting);
  });

  it('stays while the user answers it, and then gives way to the question that waits', () => {
    const [asking, next] = [runOf({ id: 'first', phase: 'ask' }), runOf({ id: 'second', phase: 'confirm' })];
    const answering = after({ ...after(EMPTY_CARD, asking), heldId: 'first' }, next, asking);
    expect(frontRun(answering)).toBe(asking);
    const followUp = runOf({ id: 'third', follows: 'the first task' });
    const waiting = after(answering, next, followUp);
    expect(frontRun(waiting)).toBe(next);
    const working = runOf({ id: 'second', phase: 'acting' });
    expect(frontRun(after(waiting, working, followUp))).toBe(followUp);
  });
});

const ASKED: ConfirmCard = {
  id: 'one',
  title: 'Move a.txt?',
  detail: '',
  confirmLabel: 'Allow',
  automatic: true,
  said: { title: said('Move {name}?', { name: 'a.txt' }), detail: said('') },
};

it('asks for leave in Arabic, with the names as they are', () => {
  const path = '/home/Notes to self/a.txt';
  const moves = said('Move {path} to {to}.', { path, to: '/b' });
  const card = {
    id: 'one',
    title: 'Move a.txt?',
    detail: 'Move …',
    confirmLabel: 'Allow',
    automatic: true,
    said: { title: said('Move {name}?', { name: 'a.txt' }), detail: joined([moves, path], '\n\n') },
  };
  expect(questionOf(card, t).detail).toBe(`Move ${path} to /b.\n\n${path}`);
  expect(questionOf(card, (words) => translateFor('ar', words))).toEqual({
    title: 'هل تنقل a.txt؟',
    detail: `نقل \u2066${path}\u2069 إلى \u2066/b\u2069.\n\n\u2066${path}\u2069`,
  });
});

it.each<[Partial<AgentRun>, string]>([
  [{ status: 'Waiting', waitUntil: NOW + 65_000 }, 'Waiting · 1:05'],
  [
    { status: 'Reading', automation: { id: 'a', when: 'a file arrives' } },
    'Started by your automation: a file arrives',
  ],
  [{ phase: 'done', status: 'Done', task: '**tidy**\nthe shelf' }, 'tidy the shelf'],
  [{ phase: 'confirm', status: 'Move a.txt?', task: 'tidy the shelf', confirm: ASKED }, 'tidy the shelf'],
  [{ task: 'tidy the shelf' }, 'tidy the shelf'],
  [{}, 'Working'],
])('the status line of %j', (fields, line) => {
  expect(frontStatusLine(viewOf(fields), t)).toBe(line);
});

it('shortens tasks, answers and times', () => {
  expect(shortTaskLine('Chase the three unpaid invoices from March, and then the rest')).toBe(
    'Chase the three unpaid invoices from March, and…',
  );
  expect(briefAnswer('Yes.', 'a longer status')).toBe('');
  expect(briefAnswer('It is $3.50 in notes.txt. Two!\nThree؟ Four. Five.', '')).toBe(
    'It is $3.50 in notes.txt. Two! Three؟ …',
  );
  const table = (rows: number) =>
    `Here. These:\n\n| Bill | Due |\n| --- | --- |\n${'| Gas | paid. |\n'.repeat(rows)}`;
  expect(briefAnswer(table(2), '')).toBe('Here. These:\nBill\tDue\nGas\tpaid.\nGas\tpaid.');
  expect(briefAnswer(table(40), '')).toMatch(/^Here\. These:\nBill\tDue\n(?:Gas\tpaid\.\n)+Gas\tpaid\. …$/);
  expect(briefAnswer('To buy:\n\n- **milk**\n- eggs\n\nThat is all.\nBye.', '')).toBe(
    'To buy:\n- milk\n- eggs\nThat is all. Bye.',
  );
  expect(
    briefAnswer('No answer from Claude: it could not be opened\nNo answer from Gemini: timed out', ''),
  ).toBe('No answer from Claude: it could not be opened\nNo answer from Gemini: timed out');
  expect(briefAnswer('a'.repeat(400), '')).toBe(`${'a'.repeat(277)}…`);
  const asked = viewOf({
    phase: 'done',
    task: answeredTask('How much is seventeen times twenty four?', 'In which base?', 'ten'),
    result: '**408**',
  });
  expect([briefLine(asked, '', t), shortAnswer(asked, t)]).toEqual(['', '408']);
  expect(frontStatusLine(asked, t)).toBe('How much is seventeen times twenty four?');
  const coding = { agent: 'Coder', question: 'Go on?', canReply: true };
  expect(briefLine(viewOf({ phase: 'done', coding }), 'F2', t)).toBe('Coder: Go on? — Press F2 to reply');
  expect(elapsedText(NOW - 3_725_000, NOW, t)).toBe('1h 2m');
  expect([850, 1250, 119_600].map((ms) => stepDurationText(ms, t))).toEqual(['850ms', '1.3s', '2:00']);
});

it('draws a detail as a form only when all of it is a short one', () => {
  expect(detailFields('To: Sara\n\nAt: 10:30')).toEqual([
    { label: 'To', value: 'Sara' },
    { label: 'At', value: '10:30' },
  ]);
  expect([detailFields('To: Sara\nHello'), detailFields('To: Sara\n'.repeat(7))]).toEqual([null, null]);
});

it('sounds a run appearing, its steps no closer than a third of a second, a proof, and the desk emptying', () => {
  const cues = new DeskCues();
  const proved = [...stepsOf(2), { ...stepsOf(1)[0]!, proof: 'proved' as const }];
  const heard = [[], stepsOf(1), stepsOf(2), proved].map((steps, index) =>
    cues.next({ runs: [runOf({ steps })] }, index * 100),
  );
  expect([...heard, cues.next({ runs: [] }, 400), cues.next({ runs: [] }, 500)]).toEqual([
    'appear',
    'step',
    undefined,
    'proved',
    'dismiss',
    undefined,
  ]);
});
