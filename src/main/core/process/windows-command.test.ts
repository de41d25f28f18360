import { expect, test } from 'vitest';
import { powerShellFaults } from '../../../../test/support/processes/powershell-syntax.ts';
import { batchFileText, namesBatchFile, powerShellCommandText } from './windows-command.ts';

test.each([
  ['npm ci\nnpm test', 'call npm ci\ncall npm test'],
  ['npm ci && git pull&npm test', 'call npm ci && git pull&call npm test'],
  [
    'if not exist node_modules (npm ci) else npm test',
    'if not exist node_modules (call npm ci) else call npm test',
  ],
  ['if /i "%A%"=="b c" npm test', 'if /i "%A%"=="b c" call npm test'],
  ['for %%d in (a b) do npm test', 'for %%d in (a b) do call npm test'],
  ['@npm test | find "& npm"', '@call npm test | find "& npm"'],
  ['git commit -m "npm & npm" npm', 'git commit -m "npm & npm" npm'],
  ['echo a ^& npm\ncall npm test', 'echo a ^& npm\ncall npm test'],
])('in a batch file %j calls the batch files among its programs', (command, called) => {
  const text = batchFileText(command, (word) => word === 'npm');
  expect(text).toBe(`@echo off\r\n${called.replaceAll('\n', '\r\n')}\r\n`);
});

test.each([
  ['npm', true],
  ['node', false],
  ['cd', false],
  ['"C:\\my tools\\x.CMD"', true],
  ['git.exe', false],
  [String.raw`.\gradlew`, true],
  ['%TOOL%', false],
])('%s names a batch file: %s', (word, isBatch) => {
  const files = ['C:\\node\\npm.cmd', 'C:\\node\\node.exe', 'C:\\old\\node.cmd'];
  const env = { PATH: 'C:\\node;C:\\old' };
  expect(namesBatchFile(word, 'D:\\site', env, (path) => files.includes(String(path)))).toBe(isBatch);
});

test('what is added to a PowerShell command is sound after any last line', async () => {
  const beginnings = [
    '# reads it\nusing namespace System.IO\nusing namespace System.Text; [File]::Exists("a")',
    '<# how #>\n[CmdletBinding()]\nparam([string]$Name = "a")\n$Name',
  ];
  for (const command of ['dir # all', "@'\nit's\n'@", ...beginnings])
    expect(await powerShellFaults(powerShellCommandText(command))).toEqual([]);
});
