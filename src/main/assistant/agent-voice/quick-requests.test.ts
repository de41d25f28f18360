// What is said to the agent is taken by a quick rule only when that does what was asked for.
import { beforeEach, expect, test } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { decodeHelperArg } from '../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { songInterceptor } from './quick-requests.ts';

useFakeHost();
const peer = useHelperPeer();

/** What the computer opens by name. */
const INSTALLED = ['Blender', 'winword', 'excel', 'Slack'];

beforeEach(() => {
  consoleLines();
  peer().always('focusapp', { ok: false, running: false });
  peer().always('launch', ({ argument }) => {
    const target = decodeHelperArg(argument.split('|')[0] ?? '');
    return { ok: INSTALLED.includes(target) || target.startsWith('https://') };
  });
});

test.each([
  ['Open Blender.', 'Opened Blender.'],
  ['Please open YouTube', 'Opened YouTube.'],
  ['افتح لي الوورد لو سمحت', 'Opened Word.'],
])('"%s" opens it at once', async (sentence, answer) => {
  expect(await songInterceptor(sentence)).toEqual({ ok: true, answer });
});

test.each([
  'Open my invoices folder',
  'Open hours.xlsx',
  'Show me my emails from Sam',
  'Start the tests in my project',
  'افتح عقد الإيجار',
  'Open Photoshop',
  'Open Word and Excel',
  'Write the summary and then open Slack',
  'شغلي حاجة لأم كلثوم',
])('"%s" goes to the agent', async (sentence) => {
  expect(await songInterceptor(sentence)).toBe(false);
});

test('a meeting needs no run, and "stop" is about one only while there is one', async () => {
  expect(await songInterceptor('أوقف تدوين الملاحظات')).toBe(false);
  expect(await songInterceptor('دوّن ملاحظات الاجتماع')).toBe(true);
});
