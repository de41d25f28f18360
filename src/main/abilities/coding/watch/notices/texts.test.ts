import { expect, it } from 'vitest';
import type { JobQuestion, JobWatchView } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { said } from '../../../../../shared/language/said.ts';
import { answeredText, noticeText, questionButtons, readJobButton, telegramText } from './texts.ts';

const VIEW: JobWatchView = {
  id: 't3',
  label: 'Codex',
  folder: 'shop',
  phase: 'finished',
  verdict: 'done',
  reasons: [said('{n} files changed', { n: 3 }), said('checks: {passed} passed', { passed: 12 })],
  question: null,
  chain: 't3',
  round: 0,
  maxRounds: 3,
  origin: 'desktop',
  live: false,
  visible: true,
  exitCode: 0,
  startedAt: 0,
  endedAt: 1,
  lastOutputAt: 1,
  reattached: false,
};

function asking(question: Partial<JobQuestion>): JobWatchView {
  const full = {
    text: 'Go on?',
    kind: 'yes-no',
    options: [],
    answerBy: 'type',
    confidence: 'pattern',
  } as const;
  return { ...VIEW, phase: 'needs-input', verdict: null, question: { ...full, options: [], ...question } };
}

it('says in both languages how a job ended', () => {
  expect(noticeText('finished', VIEW)).toEqual({
    title: 'Codex (t3): done — checked',
    body: 'shop — 3 files changed; checks: 12 passed',
  });
  expect(noticeText('finished', VIEW, true).body).toBe('shop — تغيّر 3 ملفات، الفحوص: نجح 12');
  const reasons = ['a', 'b', 'c', 'd'].map((reason) => ({ text: reason }));
  expect(noticeText('needs-you', { ...VIEW, verdict: 'partly', reasons }).body).toBe(
    'shop: partly done — a; b; c. The follow-up rounds are used up; tell me how to go on.',
  );
  expect(noticeText('stuck', { ...VIEW, reasons: [] }).body).toBe(
    'shop: no output for a while. Open the terminal to see.',
  );
  expect(telegramText('finished', VIEW, false, { continuing: true })).toMatch(/\nI'm checking it now/);
});

it('offers on the phone what answers the question, and never asks for a secret', () => {
  const offered = (view: JobWatchView) => questionButtons('t3-ab12', view).map(({ text }) => text);
  expect(offered(asking({}))).toEqual(['✅ Yes', '❌ No']);
  expect(offered(asking({ kind: 'enter' }))).toEqual(['↵ Press Enter']);
  const options = ['Yes', 'x'.repeat(60), 'c', 'd', 'e'];
  expect(offered(asking({ kind: 'choice', options }))).toEqual([
    '1. Yes',
    `2. ${'x'.repeat(37)}`,
    '3. c',
    '4. d',
  ]);
  for (const view of [asking({ kind: 'secret' }), asking({ kind: 'text' }), asking({ answerBy: 'terminal' })])
    expect(offered(view)).toEqual([]);
  expect(telegramText('needs-input', asking({ kind: 'text' }))).toMatch(/Reply with your answer/);
  const secret = telegramText(
    'needs-input',
    asking({ kind: 'secret', text: 'Password:', answerBy: 'terminal' }),
  );
  expect(secret.split('\n')).toHaveLength(2);
});

it('reads its own buttons only', () => {
  const read = ['j:t3-ab12:4', 'j:t3:y', 'j:t3:e', 'j:t3:5', 'j:t3:yes', 'c:t3:y'].map((data) =>
    readJobButton(data),
  );
  expect(read).toEqual([
    { key: 't3-ab12', answer: '4' },
    { key: 't3', answer: 'yes' },
    { key: 't3', answer: '' },
    null,
    null,
    null,
  ]);
  expect(answeredText({ ok: false, how: 'typed' })).toMatch(/^I couldn't pass that on/);
});
