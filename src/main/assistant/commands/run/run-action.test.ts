import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { NOTEPAD } from '../../../../../test/support/helper-peer/usual-replies.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { type ActionStep, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { appOrWebSteps } from '../../../../shared/commands/default-apps.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { runAction } from './run-action.ts';

const host = useFakeHost();
const peer = useHelperPeer();

const NO = { ok: false };
async function run(...steps: ActionStep[]) {
  const result = await runAction(rulePlan('custom', 'Test', steps, 'test'));
  return { ...result, error: result.error && fillPlaceholders(result.error) };
}

it('stops at the first way of opening that works', async () => {
  const steps = appOrWebSteps('Slack', 'https://slack.test/');
  expect(await run(...steps)).toMatchObject({ ok: true, completed: 1 });
  expect(peer().sent('launch')).toEqual([]);

  peer().always('focusapp', { ok: true, running: false });
  peer().next('launch', NO);
  expect(await run(...steps)).toMatchObject({ ok: true, completed: 1 });
  peer().always('launch', NO);
  expect(await run(...steps)).toMatchObject({ ok: false, error: 'nothing could be opened' });
});

it('opens each destination, and goes no further than one that does not open', async () => {
  const steps: ActionStep[] = [
    { kind: 'launch', target: 'A', group: 1 },
    { kind: 'launch', target: 'B', group: 2 },
    { kind: 'text', text: 'hi' },
  ];
  peer().next('launch', NO, { ok: true }, NO);
  expect(await run(...steps)).toMatchObject({ error: 'could not open A', completed: 0 });
  expect(await run(...steps)).toMatchObject({ error: 'could not open B', completed: 1 });
  expect(peer().typed()).toEqual([]);
  expect(await run(...steps)).toMatchObject({ ok: true, completed: 3 });
});

it('says what became of a note', async () => {
  const saved = async (text: string) =>
    (await runAction(rulePlan('note', 'Saved to notes', [{ kind: 'note', text }], 'test'))).label;
  expect(await saved('remind me at 5 to stretch')).toMatch(/^Reminder: stretch, \w+ 5:00.[AP]M$/);
  expect(await saved('remind me every Monday to stretch')).toMatch(/, every week$/);
  expect(await saved('stretch every Monday')).toBe('Saved a note');
  expect(await saved('wake me up at 7 pm')).toMatch(/^Alarm: \w+ 7:00.PM$/);
});

it('types only once the opened window is in front', async () => {
  const steps = (ms: number): ActionStep[] => [
    { kind: 'launch', target: 'Paint' },
    { kind: 'wait', until: 'window', ms },
    { kind: 'text', text: 'hi' },
  ];
  expect(await run(...steps(50))).toMatchObject({ error: 'Paint did not come to the front' });
  expect(peer().typed()).toEqual([]);

  peer().next('fg', NOTEPAD, NOTEPAD);
  peer().always('fg', { hwnd: 7, pid: 8, process: 'mspaint', title: 'Paint' });
  expect(await run(...steps(8000))).toMatchObject({ ok: true, completed: 3 });
  expect(peer().typed()).toEqual(['hi']);
});

it('copies what is selected, and otherwise says so and leaves the clipboard as it was', async () => {
  const { clipboard } = host();
  const copy: ActionStep = { kind: 'keys', combo: 'ctrl+c', until: 'copied' };
  await clipboard.write({ text: 'before', html: '<b>before</b>' });
  expect(await run(copy)).toMatchObject({ ok: false, error: 'nothing was copied' });
  expect(clipboard.content).toEqual({ text: 'before', html: '<b>before</b>' });

  peer().next('keys', () => clipboard.writeText('selected').then(() => ({ ok: true })));
  expect(await run(copy)).toMatchObject({ ok: true });
  expect(clipboard.content).toEqual({ text: 'selected' });
});

it.each<[ActionStep, string]>([
  [{ kind: 'keys', combo: '' }, 'the keys for that could not be pressed'],
  [{ kind: 'url', target: 'file:///c:/run.exe' }, 'that link does not start with https://'],
  [{ kind: 'snippet', target: 'gone' }, 'that snippet has been deleted'],
  [{ kind: 'note', text: ' ' }, 'it could not be saved'],
  [{ kind: 'tool', tool: 'no.such' }, 'there is no tool called no.such'],
  [{ kind: 'tool', tool: 'test.refuses' }, 'the path is missing'],
  [{ kind: 'tool', tool: 'test.throws' }, 'broken'],
])('%j fails with "%s"', async (step, error) => {
  withTools(
    testTool('test.refuses', {
      run: async () => ({ ok: false, text: 'ERROR: the path is missing. Try again.' }),
    }),
    testTool('test.throws', { run: () => Promise.reject(new Error('broken')) }),
  );
  expect(await run(step)).toMatchObject({ ok: false, error });
});
