import { expect, test } from 'vitest';
import { powershellArgs, psQuote, windowsPowerShell } from './powershell.ts';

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
  expect(Buffer.from(args.at(-1)!, 'base64').toString('utf16le')).toBe(
    '[Console]::OutputEncoding = [System.Text.Encoding]::UTF8\nWrite-Output "مرحبا"',
  );
});

test('PowerShell is named by its full path where that exists', () => {
  expect(windowsPowerShell({ windir: 'D:\\Win' }, () => true)).toBe(
    'D:\\Win\\System32\\WindowsPowerShell\\v1.0\\powershell.exe',
  );
  expect(windowsPowerShell({}, () => false)).toBe('powershell.exe');
});
