// A job's script with a real program: on Windows as it is, and on Linux where a Windows is at hand.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import {
  hasWindows,
  LAYING_OUT_MS,
  onWindows,
  powershellOnWindows,
  useWindows,
} from '../../../../../test/support/windows/at-hand.ts';
import { powerShellFileText } from '../../../core/process/powershell.ts';
import { batchFileText } from '../../../core/process/windows-command.ts';
import { textOf } from '../../../core/store/file-facts.ts';
import { windowsAgentCommand } from './agent-command.ts';
import { powershellAgentScript } from './powershell-script.ts';

useWindows();

it.skipIf(!hasWindows)(
  'runs every line of a job once, and logs its question and its exit code (needs DORVANE_TEST_WINDOWS elsewhere)',
  async () => {
    const folder = mkdtempSync(path.join(tmpdir(), 'R&D (job) '));
    onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
    const write = (name: string, text: string) => {
      writeFileSync(path.join(folder, name), text);
      return onWindows(path.join(folder, name));
    };
    write('tool.cmd', '@echo off\r\necho did %1\r\n');
    const lines = ['tool one', 'tool two', 'findstr page', 'set /p "=Go on? (y) " <nul', 'exit /b 4'];
    const facts = {
      title: 'A job',
      label: 'Agent',
      cwd: onWindows(folder),
      exe: write(
        'agent.cmd',
        batchFileText(lines.join('\n'), (word) => word === 'tool'),
      ),
      mode: { args: ['-p'], stdin: true },
      promptFile: write('prompt.txt', 'add a page\r\n'),
      logFile: write('output.log', ''),
      doneFile: onWindows(path.join(folder, 'done.txt')),
      pidFile: onWindows(path.join(folder, 'pid.txt')),
    };
    const script = powershellAgentScript({ ...facts, run: windowsAgentCommand(facts, '') });
    write('run.ps1', powerShellFileText(script));
    const { program, args } = powershellOnWindows(path.join(folder, 'run.ps1'));
    for (let launch = 0; launch < 2; launch++) await once(spawn(program, args, { stdio: 'ignore' }), 'exit');

    expect(textOf(path.join(folder, 'done.txt')).trim()).toBe('4');
    expect(textOf(path.join(folder, 'output.log')).split(/\s*\r?\n/)).toEqual([
      expect.stringContaining('Agent started in'),
      'did one',
      'did two',
      'add a page',
      'Go on? (y)',
      '== Dorvane: exit 4',
      '',
    ]);
  },
  LAYING_OUT_MS,
);
