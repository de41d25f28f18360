// The helper's commands against real windows: on Windows as they are, and on Linux where a Windows is at hand.
import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { PROJECT_ROOT } from '../../../../test/support/fake-host/fake-app.ts';
import { compileHelper, HELPER_SCRIPT, helperRows } from '../../../../test/support/win-helper/compile.ts';
import {
  hasWindows,
  LAYING_OUT_MS,
  onWindows,
  powershellOnWindows,
  useWindows,
} from '../../../../test/support/windows/at-hand.ts';
import { encodeHelperArg } from './commands.ts';
import { HelperProcess } from './helper-process.ts';

const support = (name: string) => path.join(PROJECT_ROOT, 'test/support/windows', name);

/** Its PowerShell cannot compile the helper. From Linux, the helper comes there compiled. */
const isInWine = existsSync('C:\\windows\\system32\\wineboot.exe');

const desktop = useWindows();

describe.skipIf(!hasWindows || isInWine)('on Windows (needs DORVANE_TEST_WINDOWS elsewhere)', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'dorvane-windows-'));
  const held = path.join(folder, 'text');
  const document = `Report ${path.basename(folder)}`;
  const title = `${document}.txt - Window`;
  let program = '';

  const launch = () =>
    process.platform === 'win32'
      ? powershellOnWindows(HELPER_SCRIPT, path.dirname(HELPER_SCRIPT))
      : powershellOnWindows(support('helper.ps1'), onWindows(program), ...helperRows().flat());
  const helper = new HelperProcess(launch);
  /** Somebody at the keyboard. To Windows their keys come from another program than the helper's. */
  const user = new HelperProcess(launch);

  const ask = async (command: string, argument = '', from = helper) =>
    (await from.request(command, argument, 20_000)).reply;
  const press = (keys: string) => ask('keys', `1|${keys}`, user);
  const move = (edge: 'down' | 'up', key: string) => ask('mods', `${edge}|${key}`, user);
  const text = () => readFileSync(held, 'utf8');
  const front = async () => (await ask('fg'))?.title;

  /** A key that is held takes a moment to repeat. By then the helper has it with every modifier, so nobody else gets it. */
  const untilKept = async (key: string) => {
    // One that we were given just before the helper asked stays free, but not the other too.
    let [next, other] = ['shift', 'win'];
    const isKept = async () => {
      [next, other] = [other, next];
      expect(await ask('shortcuts', `${next}+${key}`, user)).toMatchObject({ taken: [] });
    };
    await vi.waitFor(isKept, { timeout: 20_000 });
  };

  beforeAll(async () => {
    if (process.platform !== 'win32') program = compileHelper();
    writeFileSync(held, '');
    const window = powershellOnWindows(support('window.ps1'), title, onWindows(held));
    spawn(window.program, window.args, { stdio: 'ignore' });
    helper.start();
    user.start();
    await vi.waitUntil(() => helper.ready && user.ready, { timeout: LAYING_OUT_MS, interval: 100 });
    await vi.waitUntil(async () => (await front()) === title, { timeout: 60_000, interval: 200 });
  }, LAYING_OUT_MS);

  afterAll(() => {
    helper.stop();
    user.stop();
    if (program) rmSync(path.dirname(program), { recursive: true });
    rmSync(folder, { recursive: true });
  });

  it('reads a script as PowerShell does, without running it', async () => {
    const script = encodeHelperArg('echo x>a.txt <# all #>; Remove-Item –Path "$HOME/b"');
    const reply = await ask('script', script);
    expect(reply).toMatchObject({ ok: true, bare: 'echo x>a.txt \n; Remove-Item –Path "$HOME/b"' });
    expect(JSON.stringify(reply)).toMatch(/"Value":"x>a.txt".*"ParameterName":"Path".*"VariablePath":"HOME"/);
    expect(await ask('script', encodeHelperArg("'open"))).toMatchObject({ ok: false, tree: null });
    expect(await ask('script', encodeHelperArg('('.repeat(20_000)))).toMatchObject({ ok: false });
  });

  it('types into the window in front, and keeps our shortcut from it until its key is up', async () => {
    await ask('type', encodeHelperArg('Room 4\nهادئة 👍'));
    await expect.poll(text).toBe('Room 4\r\nهادئة 👍');

    expect(await ask('shortcuts', 'ctrl+space|nonsense')).toMatchObject({ taken: ['ctrl+space'] });
    for (const key of ['ctrl', 'space']) await move('down', key);
    await untilKept('space');
    await move('up', 'ctrl');
    for (let repeat = 0; repeat < 5; repeat++) await move('down', 'space');
    await move('up', 'space');
    await press('a');
    await expect.poll(text).toBe('Room 4\r\nهادئة 👍a');

    // Pressed by us, it is meant for the program.
    await ask('keys', '1|ctrl+space');
    await expect.poll(text).toBe('Room 4\r\nهادئة 👍a ');
  });

  it('keeps a held letter from repeating, and counts what the program did not get', async () => {
    await press('ctrl+a');
    await press('c');
    await expect.poll(text).toBe('c');
    await move('down', 'c');
    const kept = ask('holdback', 'c');
    await untilKept('c');
    for (let repeat = 0; repeat < 3; repeat++) await move('down', 'c');
    await move('up', 'c');
    expect(await kept).toMatchObject({ kept: 3 });
    await press('d');
    await expect.poll(text).toBe('ccd');
  });

  it('types a long text whole, and says so once the program has it all', async () => {
    const page = 'Breakfast is at seven. '.repeat(3);
    await press('ctrl+a');
    expect(await ask('type', encodeHelperArg(page))).toEqual({ ok: true });
    expect(text()).toBe(page);
  });

  it('leaves the keyboard with the question that a program asks', async () => {
    const { hwnd } = (await ask('fg')) ?? {};
    await press('tab');
    await press('space');
    await expect.poll(front).toBe('Question');
    expect(await ask('activate', String(hwnd))).toEqual({ ok: true });
    expect(await front()).toBe('Question');
    await press('n');
    await expect.poll(text).toBe('answered No');
  });

  it('types no letter into a question that comes up midway', async () => {
    await press('shift+tab');
    await press('ctrl+a');
    const typed = await ask('type', `${encodeHelperArg('Now? Nobody knows, and none can name it')}|front`);
    expect(typed).toMatchObject({ ok: false, partial: true, landed: 'Now?'.length });
    await expect.poll(front).toBe('Question');
    await press('y');
    await expect.poll(text).toBe('answered Yes');
  });

  it('sees no caret in a box that can only be read', async () => {
    await press('ctrl+a');
    await ask('type', encodeHelperArg('Read'));
    expect(await ask('field')).toMatchObject({ hasCaret: true });
    await ask('type', encodeHelperArg(' to The end'));
    await expect.poll(() => ask('field')).toMatchObject({ hasCaret: false, editable: false });
  });

  it('lists a window that is minimised, and brings it back by the name of its document', async () => {
    await (desktop()?.xdotool('search', '--name', `^${title}$`, 'windowminimize', '%@') ?? press('win+m'));
    await expect.poll(front).not.toBe(title);
    expect((await ask('windows'))?.windows).toContainEqual(expect.objectContaining({ title }));
    expect(await ask('focusapp', encodeHelperArg(document))).toMatchObject({ ok: true, title });
  });
});
