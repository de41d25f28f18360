import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { echoGate } from '../input/echo-gate.ts';
import { encodeHelperArg, injectionPlan } from './commands.ts';
import { HelperProcess } from './helper-process.ts';
import {
  helperQuery,
  isContextAvailable,
  setHelperCommand,
  stopWinContext,
  winContextDegraded,
} from './helper.ts';
import { pressKeys, typeText } from './keys.ts';
import { mediaControl } from './media-control.ts';

const host = useFakeHost({ os: 'win32' });
const PATIENT = { timeout: 20_000 };
const ask = (command: 'fg' | 'ctx' | 'field') => helperQuery(command, '', PATIENT.timeout);

describe('with a running helper', () => {
  const peer = useHelperPeer();
  const received = (count: number) => vi.waitUntil(() => peer().requests.length === count, PATIENT);

  it('matches replies by id, in any order and however they are cut', async () => {
    peer().always('fg', null);
    const answers = Promise.all([ask('fg'), ask('fg')]);
    await received(2);
    const output = Buffer.from('ready\nno tab here\nr9\t{}\nr2\t{"title":"ثاني"}\r\nr1\t{"title":"first"}\n');
    const insideALetter = output.indexOf('ث') + 1;
    peer().print(output.subarray(0, insideALetter));
    await new Promise(setImmediate);
    peer().print(output.subarray(insideALetter));
    expect(await answers).toEqual([{ title: 'first' }, { title: 'ثاني' }]);
  });

  it('drops a late reply, and answers null for a broken one', async () => {
    const late = Promise.withResolvers<{ title: string }>();
    peer().next('fg', () => late.promise, GARBLED, '[1]', { title: 'fresh' });
    expect(await helperQuery('fg', '', 20)).toBeNull();
    late.resolve({ title: 'stale' });
    expect([await ask('fg'), await ask('fg'), await ask('fg')]).toEqual([null, null, { title: 'fresh' }]);
  });

  it('answers what is pending when the helper exits, and starts it again', async () => {
    const lines = consoleLines();
    for (const command of ['fg', 'ctx', 'field'] as const) peer().next(command, null);
    const answers = Promise.all([ask('fg'), ask('ctx'), ask('field')]);
    await received(3);
    peer().crash();
    expect(await answers).toEqual([null, null, null]);
    expect(lines).toContain('[win32] context helper exited (code 1)');
    await vi.waitUntil(isContextAvailable, PATIENT);
    expect(peer().starts).toBe(2);
    expect(await ask('fg')).toMatchObject({ process: 'notepad' });
  });

  it('lets no argument start a second command', async () => {
    consoleLines();
    expect(await pressKeys('a\nr7\tlaunch\tYwBtAGQA')).toBe(false);
    expect(await pressKeys('a\rb')).toBe(false);
    expect(await mediaControl('resume', 'Spotify~1\tx')).toBeNull();
    expect(await typeText('one\ttwo\n')).toBe(true);
    expect(peer().requests.map(({ command }) => command)).toEqual(['type']);
    expect(peer().typed()).toEqual(['one\ttwo\n']);
  });

  it('keeps the echo gate open while it presses keys, and only then', async () => {
    peer().always('fg', () => ({ open: echoGate.active() }));
    peer().always('keys', () => ({ ok: echoGate.isOurs('key') }));
    expect(await ask('fg')).toEqual({ open: false });
    expect(await pressKeys('ctrl+a')).toBe(true);
  });

  it('stays down after a stop, and is never asked off Windows', async () => {
    host().app.os = 'linux';
    expect(await ask('fg')).toBeNull();
    host().app.os = 'win32';
    stopWinContext();
    expect(await ask('fg')).toBeNull();
    expect(peer()).toMatchObject({ starts: 1, requests: [] });
  });

  it('forgets its failures when a slow helper becomes ready', async () => {
    const lines = consoleLines();
    peer().greeting = '';
    peer().crash();
    await vi.waitUntil(() => !isContextAvailable(), PATIENT);
    for (let attempt = 0; attempt < 3; attempt++) await helperQuery('fg', '', 5);
    expect(winContextDegraded()).toBe(true);
    await vi.waitUntil(() => peer().starts === 2, PATIENT);
    peer().print('ready\n');
    await vi.waitUntil(isContextAvailable, PATIENT);
    expect(winContextDegraded()).toBe(false);
    expect(lines).toContain('[win32] context helper is back');
  });
});

it('fails fast for 60 s, 300 s and then 900 s while the helper cannot start', async () => {
  const lines = consoleLines();
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const launch = vi.fn(() => null);
  const helper = new HelperProcess(launch);
  await helper.request('fg', '', 1);
  await helper.request('fg', '', 1);
  for (const seconds of [60, 300, 900, 900]) {
    expect(helper.degraded).toBe(false);
    await helper.request('fg', '', 1);
    expect(lines.at(-1)).toContain(`for the next ${seconds}s`);
    launch.mockClear();
    vi.advanceTimersByTime(seconds * 1000 - 1);
    expect(await helper.request('fg', '', 60_000)).toEqual({ sent: false, reply: null });
    expect(launch).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
  }
});

it('survives a program that does not exist', async () => {
  const lines = consoleLines();
  onTestFinished(setHelperCommand({ program: '/nowhere/powershell', args: [] }));
  expect(await helperQuery('fg', '', 20)).toBeNull();
  await expect.poll(() => lines.join('\n')).toContain('[win32] could not start context helper:');
});

it.each([
  ['type', encodeHelperArg('سلام 👋'), 7],
  ['backspace', 'x', 1],
  ['keys', '3|ctrl+shift+t', 9],
  ['mods', 'down|ctrl+alt', 2],
  ['filedlg', `save|${encodeHelperArg('a.txt')}|${encodeHelperArg('C:\\')}|1`, 16],
  ['uiact', '5|invoke|', 4],
  ['launch', '', undefined],
] as const)('announces the keys of "%s"', (command, argument, keys) => {
  expect(injectionPlan(command, argument, 1000)?.keys).toBe(keys);
});
