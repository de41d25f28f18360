import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { GARBLED } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { olderAppTools } from './older-app-tools.ts';

useFakeHost();
const peer = useHelperPeer();

async function run(name: string): Promise<string> {
  const tool = olderAppTools.find((candidate) => candidate.name === name)!;
  return (await tool.run({ name: 'Mail', target: 'Mail' }, toolContext())).text;
}

test("the helper's answers are worded for the model", async () => {
  peer().next('focusapp', { ok: true, running: true, title: 'Inbox' });
  expect(await run('app.focus')).toBe('focused Inbox');
  peer().next('focusapp', { ok: false, running: false });
  expect(await run('app.focus')).toContain('it is not running; use app.open');
  peer().next('focusapp', GARBLED);
  expect(await run('app.focus')).toContain('Do not retry this or try another app');
  peer().next('launch', { ok: true, via: 'the Start menu' });
  expect(await run('app.open')).toBe('launched Mail (via the Start menu)');
});

test('a program is started without a question only by its name alone', () => {
  const asks = olderAppTools.find(({ name }) => name === 'app.open')!.asks as (args: object) => boolean;
  const calls = [
    { target: 'Notepad' },
    { target: 'https://example.com/' },
    { target: 'powershell', args: '-c rm thesis.md' },
    { target: '~/Downloads/setup.exe' },
    { target: 'ms-msdt:/id x' },
  ];
  expect(calls.map(asks)).toEqual([false, false, true, true, true]);
});
