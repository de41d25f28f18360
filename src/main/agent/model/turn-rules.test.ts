import { describe, expect, it } from 'vitest';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { learnTab, newTabBinding, pinTab, shouldPin, withBoundTab } from './aim/tab-binding.ts';
import { checkTarget, describeTarget, targetKey } from './aim/targets.ts';
import { formatBreakdown, formatMetrics, formatPhases } from './cost/metrics-text.ts';
import { summarise } from './cost/metrics.ts';
import { costOf } from './cost/prices.ts';
import { looksMultiStep, shouldThink, stepLooksUnexpected } from './thinking.ts';
import { guardTodo, renderTodoPlan } from './todo-plan.ts';

describe('thinking', () => {
  it.each([
    [{ stepFailed: true, limitHit: true }, 'step-failed'],
    [{ stepFailed: true, spent: 3 }, null],
    [{ stepFailed: true, previous: true }, null],
    [{ declined: true, userDeclined: true, previous: true }, 'declined'],
    [{ opening: true, multiStep: true }, 'opening-multi-step'],
    [{ opening: true, multiStep: true, planned: true }, null],
  ])('%o', (signals, reason) => expect(shouldThink('smart', signals)).toBe(reason));

  it('reads requests and results', () => {
    expect(['Open notepad', 'Reviewing it', 'print all three files'].map(looksMultiStep)).toEqual([
      false,
      true,
      true,
    ]);
    withTools(testTool('page.read', { answers: 'content' }), testTool('page.click'));
    expect(['page.read', 'page.click'].map((tool) => stepLooksUnexpected(tool, '404 not found'))).toEqual([
      false,
      true,
    ]);
  });
});

describe('cost', () => {
  it.each([
    ['2026-03-03T03:59Z', 'deepseek-flash', true, 0.3],
    ['2026-03-03T04:00Z', 'deepseek-flash', false, 0.15],
    ['2026-03-07T08:00Z', 'deepseek-flash', false, 0.15],
    ['2026-03-03T03:59Z', 'mistral-small', false, 0.3],
    ['2026-03-03T03:59Z', 'mistral-small', true, 0],
  ])('of a million tokens at %s by %s, on this computer: %s', (at, model, isOnDevice, dollars) => {
    const tokens = { model, isOnDevice, cacheHitTokens: -5, cacheMissTokens: 1e6, completionTokens: 0 };
    expect(costOf(tokens, new Date(at))).toBeCloseTo(dollars);
  });

  it('is summed up with the timings that were measured', () => {
    const call = {
      ms: 1000,
      promptTokens: 5000,
      cacheHitTokens: 1000,
      cacheMissTokens: 4000,
      completionTokens: 50,
      parsed: true,
      thought: false,
      model: 'deepseek-flash',
    };
    const metrics = summarise(
      [
        { ...call, turnMs: 2000, toolMs: 500, firstTokenMs: 200 },
        { ...call, parsed: false },
      ],
      0,
    );
    expect(formatMetrics(metrics)).toBe(
      '2 calls, 1.0s/turn, 50 out/turn, 20% cached, 50% malformed, 0 thinking, 2.0s total, $0.0013 [deepseek-flash]',
    );
    expect(formatPhases(metrics)).toContain('unaccounted 0.5s (25%) · no screenshots');
    expect(formatBreakdown(metrics, { totalMs: 3000 })).toContain('ttft 0.2s (200ms/turn, 1/2 measured)');
    expect(formatPhases(summarise([]))).toBe('no per-turn timings recorded');
  });
});

it('a todo may be reworded freely and rewritten twice', () => {
  const items = (...texts: string[]) => texts.map((text) => ({ text, done: false }));
  expect(guardTodo(null, 'Task', items('Only')).plan).toBeNull();
  let { plan } = guardTodo(null, 'Task', items('Open the sheet', 'Add the invoice row'));
  ({ plan } = guardTodo(plan, 'Task', items('1. Open it', 'Enter that invoice')));
  expect(plan).toMatchObject({ replans: 0, steps: ['1. Open it', 'Enter that invoice'] });
  ({ plan } = guardTodo(plan, 'Task', items('Enter that invoice', 'Open it', 'Mail')));
  ({ plan } = guardTodo(plan, 'Task', items('Open it', 'Mail', 'Print')));
  const refused = guardTodo(plan, 'Task', [
    { text: 'Open it', done: true },
    { text: 'Mail', done: false, skipped: 'no access' },
  ]);
  expect(refused.note).toContain('Still in the plan: "Print".');
  expect(renderTodoPlan(refused.plan!, refused.todo)).toContain(
    '### 1. [x] Open it\n### 2. [-] Mail\n- skipped: no access\n### 3. [/] Print\n',
  );
});

it('a run stays in its tab until it works in another or the tab is gone', () => {
  withTools(
    testTool('page.read', { inTab: 'looks' }),
    testTool('page.state', { inTab: 'looks' }),
    testTool('page.click', { inTab: 'changes' }),
  );
  const binding = newTabBinding();
  const ok = { ok: true, text: '{"tabId": 9}' };
  pinTab(binding, 4);
  learnTab('page.read', { tabId: 7 }, ok, binding);
  expect(withBoundTab('page.click', { ref: 1 }, binding)).toEqual({ ref: 1, tabId: 4 });
  learnTab('page.click', { tabId: 7 }, ok, binding);
  expect(binding).toMatchObject({ id: 7, how: 'addressed' });
  learnTab('page.click', {}, { ok: false, text: 'No tab with id 7' }, binding);
  expect([binding.id, shouldPin('page.read', {}, binding)]).toEqual([null, false]);
  learnTab('page.state', {}, ok, binding);
  expect(binding).toMatchObject({ id: 9, how: 'first-read' });
});

describe('targets', () => {
  const state = ' [4] textbox "Email"\n[3] link "Send later"\n[5] button "Send"';
  it.each([
    ['page.click', { text: ' send ' }, 'page:ref:5'],
    ['page.click', { text: 'send', role: 'link' }, 'page:ref:3'],
    ['page.click', { ref: '12' }, 'page:ref:12'],
    ['page.type', { text: 'Send', target: 'Email' }, 'page:ref:4'],
    ['cursor.click', { x: 498, y: 302 }, 'screen:point:50,30'],
  ])('%s %o', (tool, args, key) =>
    expect([checkTarget(tool, args), targetKey(tool, args, state)]).toEqual([null, key]),
  );

  it('offers what is on the page when none is named', () => {
    expect(checkTarget('page.type', { ref: 0, text: 'hi' }, state)?.hint).toContain(
      '[5] button "Send"\nPick one',
    );
    expect(checkTarget('cursor.move', { x: 1 })?.hint).toContain('needs one of: "x" and "y". screen.capture');
    expect(describeTarget({ ref: 5 }, state)).toBe('[5] "Send"');
  });
});
