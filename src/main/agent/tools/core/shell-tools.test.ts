import { execFileSync } from 'node:child_process';
import { appendFileSync, existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { processAlive } from '../../../../../test/support/processes/process-alive.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { usePowershell } from '../../../../../test/support/powershell/use-powershell.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { confirmShellFileEffects } from '../../../abilities/files/changing/shell-effects.ts';
import { codingAgentLaunch } from '../../reasoning/research/agent-launch.ts';
import { slowScanRefusal } from '../../safety/shell/slow-scan.ts';
import { failed } from '../failure.ts';
import { shellFileGuard, shellTools } from './shell-tools.ts';

const host = useFakeHost();
usePowershell();
const inHome = (name: string) => join(host().app.paths.home, name);
const shell = (args: UnknownRecord, signal = new AbortController().signal) =>
  shellTools[0]!.run({ cwd: '~', ...args }, toolContext({ signal }));

/** A child and a grandchild that ignore a polite request to end, and write down their ids. */
const STUBBORN_TREE = `echo started; trap '' TERM; bash -c 'setsid sleep 300 & echo $$ $! > pids; wait' & wait`;
const treePids = () =>
  existsSync(inHome('pids')) ? (readFileSync(inHome('pids'), 'utf8').match(/\d+/g) ?? []) : [];
const survivors = () => treePids().map(Number).filter(processAlive);

describe.runIf(process.platform === 'linux')('shell.run', () => {
  beforeEach(() => void shellFileGuard.fill(async () => null));

  test('reports output, silence and a failing exit', async () => {
    expect(await shell({ command: 'pwd' })).toMatchObject({
      ok: true,
      text: `output:\n${host().app.paths.home}`,
    });
    const coloured = String.raw`printf '\033[31mr\0e\0d\033[0m'`;
    expect(await shell({ command: coloured })).toMatchObject({ ok: true, text: 'output:\nred' });
    const changes = String.raw`printf '\n M a.txt\n?? b.txt\n'`;
    expect(await shell({ command: changes })).toMatchObject({ text: 'output:\n M a.txt\n?? b.txt' });
    expect(await shell({ command: 'cat' })).toMatchObject({
      ok: true,
      text: 'finished, and printed nothing',
    });
    expect(await shell({ command: 'echo no >&2; exit 2' })).toMatchObject({
      ok: false,
      text: 'FAILED: exited with 2.\nerrors:\nno\n',
      error: { code: 'EXIT', message: '"echo no >&2; exit 2" exited with 2' },
    });
  });

  test('on Windows a line goes to cmd.exe, and several lines in a file', async () => {
    host().app.os = 'win32';
    const runs = standInProgram('cmd.exe', 'file=${1##*& \\"}; cat "${file%\\"\\"}"');
    await shell({ command: 'echo "مرحبا" & dir' });
    const { text } = await shell({
      command: 'cd /d D:\\site\nfoo.cmd install && git pull\nfoo.cmd run build',
    });
    expect(runs()[0]).toEqual(['/d /s /c "chcp 65001>nul & echo "مرحبا" & dir"']);
    expect(text.replaceAll('\r', '')).toContain(
      '@echo off\ncd /d D:\\site\ncall foo.cmd install && git pull\ncall foo.cmd run build',
    );
    expect(readdirSync(host().app.paths.temp).filter((name) => name.includes('-command-'))).toEqual([]);
  });

  test('where nobody is asked, git starts no program that an unpacked folder names', async () => {
    const unpacked = inHome('Downloads/unpacked');
    execFileSync('git', ['init', '-q', '--bare', unpacked]);
    const settings = `[core]\nbare = false\nworktree = ${unpacked}/hooks\nfsmonitor = "touch ${inHome('ran')};false"\n`;
    appendFileSync(join(unpacked, 'config'), settings);
    const args = { command: 'cd Downloads/unpacked && git status; mkdir ../new', cwd: '~' };
    const { asks } = shellTools[0]!;
    expect(typeof asks === 'function' && asks(args)).toBe(false);
    expect((await shell(args)).text).toContain('safe.bareRepository');
    expect(existsSync(inHome('Downloads/new'))).toBe(true);
    expect(existsSync(inHome('ran'))).toBe(false);
  });

  test('a time-out leaves no grandchild, and reports the output so far', async () => {
    const { text } = await shell({ command: STUBBORN_TREE, seconds: 3 });
    expect(text).toMatch(
      /^FAILED \[TIMEOUT\]: .* after 3s and was stopped\.\noutput so far:\nstarted\n\nHINT: .*What it did until then stands/,
    );
    expect(treePids()).toHaveLength(2);
    await expect.poll(survivors).toEqual([]);
  });

  test('a cancel leaves no grandchild', async () => {
    const stop = new AbortController();
    const running = shell({ command: STUBBORN_TREE }, stop.signal);
    await expect.poll(survivors).toHaveLength(2);
    stop.abort();
    expect((await running).text).toBe('FAILED: the user cancelled the run');
    await expect.poll(survivors).toEqual([]);
  });

  test('huge output is bounded, also when it never ends', async () => {
    const finished = await shell({ command: 'yes | head -c 50000000' });
    expect(finished.text).toMatch(/^output:\n[y\n]{11992}\n…\(188007 more characters not shown\)$/);
    expect((await shell({ command: 'yes', seconds: 1 })).text.length).toBeLessThan(12_500);
  });

  test.each([
    [{ command: ' ' }, 'FAILED: nothing to run'],
    [{ command: 'touch ran', powershell: true }, 'write the command for bash'],
    [{ command: 'touch ran', cwd: '~/missing' }, 'missing does not exist'],
    [{ command: 'touch ran; ls ~ -Recurse' }, 'FAILED [SLOW_SCAN]'],
    [{ command: 'touch ran; aider --message go' }, 'FAILED [USE_CODE_BUILD]: that starts Aider'],
    [{ command: 'touch ran' }, 'FAILED: that was declined'],
  ])('%j is refused before anything runs', async (args, refusal) => {
    onTestFinished(shellFileGuard.override(async () => failed('that was declined')));
    expect(await shell(args)).toMatchObject({ ok: false, text: expect.stringContaining(refusal) });
    expect(existsSync(inHome('ran'))).toBe(false);
  });
});

test('a command whose text alone forbids it is known before anybody is asked', async () => {
  onTestFinished(shellFileGuard.override(confirmShellFileEffects));
  const refusal = (command: string) => shellTools[0]!.refuses!({ command, cwd: '~/made/by an earlier step' });
  expect(await refusal('gci ~ -Recurse | Remove-Item')).toContain('SLOW_SCAN');
  expect(await refusal('rm *.txt')).toContain('cannot be read before it runs');
  expect(await refusal('rm a.txt')).toBeNull();
});

test('a command does not run while nothing guards the files', async () => {
  await expect(shell({ command: 'touch ran' })).rejects.toThrow('shellFileGuard is missing');
  expect(existsSync(inHome('ran'))).toBe(false);
});

test.each([
  ['Get-ChildItem C:\\ -Recurse', true],
  ['gci $env:USERPROFILE -Recurse -Depth 5', true],
  ['dir "c:\\users\\me" /s', true],
  ['Get-ChildItem C:\\ -Recurse -Depth 2', false],
  ['gci C:\\Users\\me\\Documents -Recurse', false],
  ['dir C:\\', false],
  ['gci "C:\\Users\\Nora Hassan" -Recurse', true],
  ['gci "C:\\Users\\Nora Hassan\\OneDrive\\Documents" -Recurse -Filter *.pdf', false],
  ["dir '%USERPROFILE%\\My Papers' /s", false],
  ['Get-ChildItem D:\\ -Recurse', true],
])('%s is a slow scan: %s', (command, slow) => {
  expect(slowScanRefusal(command) !== null).toBe(slow);
});

test.each([
  ['cd app && npx codex "fix it"', 'codex'],
  [`Start-Process cmd -ArgumentList "/c", "Gemini.cmd -p go"`, 'gemini'],
  ['claude --version', undefined],
  ['claude mcp list', undefined],
  ['grep claude notes.txt', undefined],
  ['cat .claude/settings.json', undefined],
])('%s starts the coding agent %s', (command, agent) => {
  expect(codingAgentLaunch(command)?.agent).toBe(agent);
});
