// What a job's scripts and launches look like for Windows, which cannot run here, and the quoting that they rest on.
import { describe, expect, it, test } from 'vitest';
import { powerShellFaults } from '../../../../../test/support/processes/powershell-syntax.ts';
import { lastingPowerShellScript } from '../../../core/process/lasting-powershell.ts';
import {
  knownPaths,
  type LaunchMode,
  pickCodingAgent,
  PROMPT,
  PROMPT_FILE,
  toolSpec,
} from '../catalogue/coding-tools.ts';
import { cmdQuote } from '../../../core/process/cmd-quote.ts';
import { parseVersion, parseWhere, runnablePath } from '../catalogue/detect.ts';
import { windowsAgentCommand } from './agent-command.ts';
import { editorOpenArgs } from './editor.ts';
import { windowScript } from './focus.ts';
import { launchPlans, type LaunchRequest } from './launch-plan.ts';
import { powershellAgentScript, powershellCommandScript } from './powershell-script.ts';
import { cmdLine, cmdSafe, jobTitle, safeTitle, toolCommand } from './quoting.ts';
import { showCommand } from './show-command.ts';

const HOSTILE = ["C:\\it's", 'C:\\‘; calc; ’', 'C:\\a"b $(calc) `n', 'C:\\مشروع [x] %TEMP%', 'C:\\a;b & c'];

test.each(HOSTILE)('every PowerShell script is sound in the folder %s', async (folder) => {
  const facts = {
    title: jobTitle('Claude Code', folder),
    cwd: folder,
    logFile: `${folder}\\output.log`,
    doneFile: `${folder}\\done.txt`,
    pidFile: `${folder}\\pid.txt`,
  };
  const promptFile = `${folder}\\prompt.txt`;
  const agent = { ...facts, label: 'Claude Code', promptFile, mode: toolSpec('claude')!.headless! };
  const run = { program: `${folder}\\claude.exe`, line: `-p "${folder}"` };
  const scripts = [
    powershellAgentScript({ ...agent, run }),
    powershellCommandScript({ ...facts, run, command: `dir "${folder}"`, env: { GIT_PAGER: folder } }),
    windowScript({ title: facts.title, pid: 12 }),
    lastingPowerShellScript(['-File', `${folder}\\run.ps1`], false),
  ];
  for (const script of scripts) expect(await powerShellFaults(script)).toEqual([]);
});

it('hands a brief over on a Windows command line so that no cmd.exe on the way reads it', () => {
  const mode: LaunchMode = { args: ['-p', PROMPT, PROMPT_FILE], stdin: false };
  const given = (exe: string, prompt: string) =>
    windowsAgentCommand({ exe, mode, promptFile: 'C:\\b.txt' }, prompt);
  const brief = 'say "a&calc"\n100%PATH%\\';
  expect(given('C:\\x.exe', brief)).toEqual({
    program: 'C:\\x.exe',
    line: '-p "say \\"a&calc\\"\n100%PATH%\\\\" C:\\b.txt',
  });
  expect(given('C:\\x.cmd', brief)).toEqual({
    program: 'cmd.exe',
    line: `/d /s /c "C:\\x.cmd -p "say 'a&calc' 100 percentPATH percent\\\\" C:\\b.txt"`,
  });
  expect(given('C:\\x.cmd', 'long '.repeat(5000)).line).toContain('Your task is in the file C:\\b.txt');
});

describe('the launch plan', () => {
  const request: LaunchRequest = {
    platform: 'win32',
    script: 'C:\\jobs a\\run.ps1',
    title: 'A; "job"',
    show: true,
    quiet: false,
    wt: 'C:\\wt.exe',
    linuxTerminal: '',
  };
  test.each<[string, Partial<LaunchRequest>, string[]]>([
    ['a tab, then a window', {}, ['wt', 'powershell-window']],
    ['minimised, then out of sight', { quiet: true }, ['powershell-minimized', 'hidden']],
    ['a window without Windows Terminal', { wt: '' }, ['powershell-window']],
    ['out of sight', { show: false }, ['hidden']],
    ['the Terminal of macOS', { platform: 'darwin' }, ['terminal-app']],
    ['out of sight without a terminal', { platform: 'linux' }, ['hidden']],
    ['an emulator', { platform: 'linux', linuxTerminal: '/usr/bin/xterm' }, ['x-terminal']],
  ])('%s', (_, change, vias) => {
    expect(launchPlans({ ...request, ...change }).map(({ via }) => via)).toEqual(vias);
  });

  it('gives each launcher its own command line', () => {
    expect(launchPlans({ ...request, quiet: true })[0].args.at(-1)).toMatch(
      /^"start "A job" \/min powershell\.exe -NoLogo -NoProfile -NoExit [\w -]+ -EncodedCommand [\w+/=]+"$/,
    );
    expect(launchPlans(request)[0].args.slice(0, 6).join(' ')).toBe(
      '-w dorvane new-tab --title A job powershell.exe',
    );
  });
});

it('quotes for cmd.exe, and refuses what quotes cannot hold', () => {
  expect(['', 'a=b', 'plain', 'a "b"'].map(cmdQuote)).toEqual(['""', '"a=b"', 'plain', '"a ""b"""']);
  expect(['D:\\', 'D:\\my work\\'].map(cmdQuote)).toEqual(['D:\\', '"D:\\my work\\\\"']);
  expect(['%PATH%', '100% sure', 'a\nb'].map(cmdSafe)).toEqual([false, true, false]);
  expect(cmdLine('C:\\VS Code\\code.cmd', ['--version'])).toBe(
    '/d /s /c ""C:\\VS Code\\code.cmd" --version"',
  );
  expect(toolCommand('C:\\code.cmd', ['%PATH%'], true)).toBeNull();
  expect([safeTitle('"$;%'), safeTitle('x'.repeat(200)).length]).toEqual(['Dorvane', 80]);
});

it('finds the program among what a search answers', () => {
  const found = parseWhere('C:\\npm\\codex\r\nC:\\npm\\codex.cmd\r\nINFO: Could not find files\r\n');
  expect(runnablePath(found, 'win32')).toBe('C:\\npm\\codex.cmd');
  expect([runnablePath(['a.ps1'], 'win32'), runnablePath(['a'], 'win32'), runnablePath([], 'linux')]).toEqual(
    ['a.ps1', '', ''],
  );
  expect(['codex-cli 0.46.0', 'v1.2.3-beta.1 (x)', 'none'].map(parseVersion)).toEqual([
    '0.46.0',
    '1.2.3-beta.1',
    '',
  ]);
  expect(knownPaths('claude', {})).toEqual([]);
  expect(knownPaths('vscode', { LOCALAPPDATA: 'C:\\L' })[0]).toBe(
    'C:\\L\\Programs\\Microsoft VS Code\\bin\\code.cmd',
  );
});

test.each<[string, boolean, string | undefined]>([
  ['auto', true, 'codex'],
  ['AIDER', true, 'aider'],
  ['claude', true, 'codex'],
  ['aider', false, 'codex'],
])('with the preference %s, able: %s, the agent is %s', (preferred, able, agent) => {
  expect(pickCodingAgent([{ id: 'aider' }, { id: 'codex' }], preferred, () => able)).toBe(agent);
});

it('opens an editor at a place that exists', () => {
  expect(editorOpenArgs({ folder: 'f', file: 'a.ts', line: 0 })).toEqual(['f', '-g', 'a.ts:1']);
  expect(editorOpenArgs({ folder: 'f' })).toEqual(['f']);
});

test.each<[string, number, boolean | undefined, boolean, boolean]>([
  ['npm test', 30, undefined, true, true],
  ['dir', 30, undefined, true, false],
  ['dir', 300, undefined, true, true],
  ['dir', 30, true, true, true],
  ['npm test', 30, false, true, false],
  ['npm test', 300, true, false, false],
  ['git status', 30, undefined, true, false],
  ['cd x && git.exe pull', 30, undefined, true, true],
])('shows "%s" for %i s, asked %s, setting %s: %s', (command, seconds, visible, showSetting, shown) => {
  expect(showCommand({ command, seconds, visible, showSetting })).toBe(shown);
});
