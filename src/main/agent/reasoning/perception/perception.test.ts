import { beforeEach, describe, expect, test } from 'vitest';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { addArtifact, addEntity, addEvidence, forgetRefs, newGoal, placeEntity } from '../goal/goal.ts';
import { relocate } from './locate.ts';
import { perceive } from './perceive.ts';
import { renderTransition, verifyTransition } from './transition.ts';

const state = (...lines: string[]) => lines.join('\n');
const buttons = (...names: string[]) => state(...names.map((name, index) => `[${index}] button "${name}"`));

describe('two readings', () => {
  test.each([
    ['url: a\ntitle: A', 'url: b\ntitle: B', ['the page is now b', 'the title is now "B"']],
    [
      'attached: "A.pdf" (2 kB)',
      'attached: "B.PDF"',
      ['"b.pdf" is now attached', '"a.pdf" is no longer attached'],
    ],
    [buttons('OK', 'OK'), buttons('OK', ''), ['"(unnamed)" appeared', '"OK" is gone']],
    [buttons('x'), buttons('x', 'a', 'b', 'c', 'd'), ['4 new controls appeared, including "a", "b", "c"']],
    ['scrolled to 100 of 900px', 'scrolled to 105 of 900px', ['it scrolled from 100 to 105']],
  ])('%j and %j differ', (before, after, evidence) => {
    expect(verifyTransition(before, after)).toEqual({ verdict: 'CHANGED', evidence });
  });

  test('do not differ by numbers, case, notes or four pixels', () => {
    const before = state('window: A — app', 'scrolled to 100 of 900px', '[1] checkbox "Keep  me"');
    const after = state('window: A — app', 'a note', 'scrolled to 104 of 950px', ' [7] checkbox "keep me"\r');
    expect(renderTransition(verifyTransition(before, after), 'a click')).toContain(
      'NO_CHANGE — after a click the page is exactly as it was (the same window, the same 1 control, the same scroll position).',
    );
  });

  test('leave open what changed when only a value or the text did', () => {
    expect(verifyTransition('url: a\nversion: 1', 'url: a\nversion: 2').verdict).toBe('UNKNOWN');
    expect(verifyTransition('url: a\nversion: 2', 'url: a\nversion: 2').verdict).toBe('NO_CHANGE');
    const box = (flag: string) => state('window: A — app', `[1] CheckBox "Urgent" (${flag})`);
    expect(verifyTransition(box('unchecked'), box('checked')).verdict).toBe('UNKNOWN');
  });

  test('say nothing when one is no reading', () => {
    expect(renderTransition(verifyTransition('FAILED: no tab', 'url: a'), 'a click')).toBe('');
  });
});

describe('a send', () => {
  beforeEach(() => withTools(testTool('page.click', { sends: 'presses' }), testTool('page.type')));

  const click = (top: string, added: string, tool = 'page.click') =>
    perceive({
      goal: newGoal(''),
      before: state(top, '[1] row "You: hello"'),
      after: state(top, '[2] row "You: hello"', added),
      tool,
      action: `${tool} "Send"`,
    });
  const WHATSAPP = 'url: https://web.whatsapp.com/';

  test('may have followed a change after pressing Send, which proves nothing', () => {
    const changed = click('url: https://mail.example', '[3] alert "Done"');
    expect(changed).toMatchObject({ maySend: true, evidence: [{ proves: null }] });
    expect(click('url: https://mail.example', '').maySend).toBe(false);
    expect(click('url: https://mail.example', '[3] alert "Done"', 'page.type').maySend).toBe(false);
  });

  test('in a chat needs a new message of the user', () => {
    expect(click(WHATSAPP, '[3] row "You: see you at 5"').evidence).toMatchObject([{ proves: 'sent' }]);
    expect(click(WHATSAPP, '[3] row "Sam is typing"')).toMatchObject({
      evidence: [{ proves: null }],
      lines: [expect.stringContaining('Check it with page.chat {"action":"sent"')],
    });
    expect(click('window: Sam — WhatsApp', '[3] row "x"').lines[0]).toContain('app.chat {"app":"WhatsApp",');
  });
});

test('an attachment counts only when it is the file that the run downloaded', () => {
  const goal = newGoal('');
  const attach = (name: string) =>
    perceive({ goal, before: null, after: `attached: "${name}"`, tool: 'page.attach', action: '' });
  expect(attach('invoice.pdf')).toMatchObject({ transition: null, evidence: [{ proves: 'attached' }] });
  addArtifact(goal, { filename: 'Report.pdf', path: 'C:\\Report.pdf', bytes: 1, at: 1 });
  expect(attach('invoice.pdf')).toMatchObject({
    evidence: [],
    lines: [expect.stringMatching(/^WARNING: "invoice.pdf".*"Report.pdf"/)],
  });
  expect(attach('report (1).pdf').evidence).toMatchObject([{ proves: 'attached', detail: 'C:\\Report.pdf' }]);

  const visible = attach('report.pdf').evidence[1]!;
  expect(visible).toMatchObject({ proves: 'text', needle: 'report.pdf' });
  addEvidence(goal, { ...visible, at: 2 });
  expect(attach('report.pdf').evidence).toHaveLength(1);
});

test('things are placed, lost or ambiguous; people are only ever placed', () => {
  const goal = newGoal('');
  const things = [
    ['file', 'the March invoice'],
    ['file', 'budget sheet'],
    ['message', 'lunch plan'],
    ['person', 'Lena'],
    ['person', 'Omar'],
  ] as const;
  for (const [type, identity] of things)
    placeEntity(goal, addEntity(goal, { type, identity })!.id, { ref: 9, line: '' });
  addEntity(goal, { type: 'thing', identity: 'never seen' });
  forgetRefs(goal);
  const after = state('url: b', buttons('Invoice March', 'Lena: lunch plan', 'Lena: re lunch plan'));
  expect(perceive({ goal, before: 'url: a', after, tool: 'page.click', action: 'a click' })).toMatchObject({
    placed: [{ id: 'n1', ref: 0 }],
    lost: ['budget sheet'],
    ambiguous: [
      {
        identity: 'lunch plan',
        candidates: ['[1] button "Lena: lunch plan"', '[2] button "Lena: re lunch plan"'],
      },
    ],
  });
  expect(relocate('element 12', '[12] button "element"')).toBeNull();
  expect(relocate('Sam', '[1] row "Sam"')).toBeNull();
});
