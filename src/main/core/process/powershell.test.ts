import { expect, test } from 'vitest';
import { encodedCommand } from '../../../../test/support/processes/encoded-command.ts';
import { powerShellFaults } from '../../../../test/support/processes/powershell-syntax.ts';
import { powershellArgs, powershellFileArgs, psQuote, windowsPowerShell } from './powershell.ts';

test.each([
  ["it's $HOME `n", "'it''s $HOME `n'"],
  ['\u2018\u2019; calc; \u201A\u201B', "'\u2018\u2018\u2019\u2019; calc; \u201A\u201A\u201B\u201B'"],
  ['', "''"],
])('%s cannot leave its literal', (text, literal) => {
  expect(psQuote(text)).toBe(literal);
});

test('a command travels encoded, after the switch to UTF-8 output', () => {
  const args = powershellArgs('Write-Output "مرحبا"');
  expect(args.slice(0, -1).join(' ')).toBe(
    '-NoProfile -NonInteractive -ExecutionPolicy Bypass -OutputFormat Text -EncodedCommand',
  );
  expect(encodedCommand(args)).toMatch(
    /OutputEncoding = \[System.Text.Encoding\]::UTF8.*\nWrite-Output "مرحبا"$/,
  );
});

test('a script file is run by its text, whatever its path and arguments hold', async () => {
  const command = encodedCommand(powershellFileArgs("C:\\it's\\a.ps1", ["'; calc; '"]));
  expect(command).toContain("-LiteralPath 'C:\\it''s\\a.ps1' -Raw");
  expect(await powerShellFaults(command)).toEqual([]);
  const call = /\+ '(\} .*)'\)$/.exec(command)?.[1]?.replaceAll("''", "'");
  expect(call).toBe("} '''; calc; '''");
});

test('PowerShell is named by its full path where that exists', () => {
  expect(windowsPowerShell({ windir: 'D:\\Win' }, () => true)).toBe(
    'D:\\Win\\System32\\WindowsPowerShell\\v1.0\\powershell.exe',
  );
  expect(windowsPowerShell({}, () => false)).toBe('powershell.exe');
});
