// The helper itself, as far as it can be checked without Windows: it parses, it compiles as C# 5, and its server
// speaks the protocol.
import { globSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { PROJECT_ROOT } from '../../../../test/support/fake-host/fake-app.ts';
import { powerShellFaults } from '../../../../test/support/processes/powershell-syntax.ts';
import { compileHelper, helperRows, helperSources } from '../../../../test/support/win-helper/compile.ts';
import { encodeHelperArg, HELPER_COMMANDS } from './commands.ts';
import { HelperProcess } from './helper-process.ts';

const scripts = globSync('resources/**/*.ps1', { cwd: PROJECT_ROOT }).map((file) =>
  path.join(PROJECT_ROOT, file),
);
const rows = helperRows();

it.each(scripts)('parses %s', async (file) => {
  expect(await powerShellFaults(readFileSync(file, 'utf8'))).toEqual([]);
});

it('is written in ASCII, since Windows PowerShell reads a file without a byte-order mark in the local code page', () => {
  expect(
    [...scripts, ...helperSources()].filter((file) => readFileSync(file).some((byte) => byte > 127)),
  ).toEqual([]);
});

it('knows the same commands as its client', () => {
  expect(new Set(rows.map(([command]) => command))).toEqual(new Set(Object.keys(HELPER_COMMANDS)));
});

describe.skipIf(process.platform === 'win32')('under Mono', () => {
  let program = '';
  const helper = new HelperProcess(() => ({ program: 'mono', args: [program, ...rows.flat()] }));
  const ask = async (command: string, argument = '') =>
    (await helper.request(command, argument, 30_000)).reply;

  beforeAll(async () => {
    program = compileHelper();
    helper.start();
    await vi.waitUntil(() => helper.ready, 30_000);
  });

  afterAll(() => {
    helper.stop();
    rmSync(path.dirname(program), { recursive: true });
  });

  it('answers every command although each call into Windows fails', async () => {
    const replies = await Promise.all(rows.map(([command = '']) => ask(command)));
    expect(replies).not.toContain(null);
    expect(await ask('ctx')).toEqual({
      ok: false,
      error: expect.stringMatching(/user32|GetForegroundWindow/),
    });
    expect(await ask('mediapause')).toMatchObject({ paused: [], mediaApi: false });
  });

  it.each([
    ['dance', '', 'unknown command "dance"'],
    ['keys', '1|ctrl+banana', 'unknown key "banana"'],
    ['uiact', 'x|invoke|', '"x" is not a whole number'],
    ['uiact', '3|invoke|', 'there is no control 3 in the latest readings; read the window again'],
    ['type', '%%%', expect.stringMatching(/base-64/i)],
  ])('refuses "%s" with "%s"', async (command, argument, error) => {
    expect(await ask(command, argument)).toEqual({ ok: false, error });
  });

  it('carries any text there and back, and lays its structures out as 64-bit Windows does', async () => {
    const text = 'مرحبا 👋 "a\\b"\t\r\n — Notepad++';
    const calculator = encodeHelperArg('Microsoft.WindowsCalculator_8wekyb3d8bbwe!App');
    expect(await ask('probe', `${encodeHelperArg(text)}|Ctrl+f4+z|${calculator}`)).toEqual({
      text,
      program: 'notepad++',
      package: 'Calculator',
      keys: [0xa2, 0x73, 0x5a],
      boxes: [{ x: -1, y: 3, w: 3, h: 4 }, null],
      half: 0.5,
      sizes: [40, 8, 72],
    });
  });
});
