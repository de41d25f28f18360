import { utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it, vi } from 'vitest';
import { runTool, toolText, useDesktopTools } from '../../../../../test/support/agent/desktop-tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { decodeHelperArg } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { NOTEPAD } from '../../../../../test/support/helper-peer/usual-replies.ts';
import { describeStep } from '../../../agent/reasoning/reply/step-label.ts';
import { parseSliderTarget, sliderPoint } from './slider.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

const host = useFakeHost();
const peer = useHelperPeer();
useFakeInput();
useDesktopTools();

const RECT = { x: 900, y: 530, w: 120, h: 20 };
const NO_PATTERN = { ok: false, did: 'nopattern', name: 'Go', rect: RECT };

describe('controls', () => {
  it('lists them in the form that is read back', async () => {
    const elements = [
      { ref: 1, role: 'Edit', name: 'To', value: 'a "b"', focused: true },
      { ref: 2, role: 'CheckBox', name: 'Urgent', checked: false, disabled: true },
    ];
    peer().always('uitree', { ...NOTEPAD, elements });
    const lines = (await toolText('screen.state', { app: 'Notepad', background: true })).split('\n');
    expect(lines.slice(0, 3)).toEqual([
      'window: Untitled - Notepad — notepad',
      '[1] Edit "To" = "a \\"b\\"" (focused)',
      '[2] CheckBox "Urgent" (disabled, unchecked)',
    ]);
    expect(lines.at(-1)).toContain('in the BACKGROUND');
    expect([peer().sent('uitree'), peer().sent('focusapp')]).toEqual([['4242'], []]);
    peer().next('focusapp', { ok: false });
    expect(await toolText('screen.state', { app: 'Paint' })).toContain('it is not running; use app.open');
  });

  it('presses through Windows, else with the pointer', async () => {
    peer().next('uiact', { ok: true, did: 'toggle', name: 'Bold' }, NO_PATTERN, {
      error: 'gone',
      rect: RECT,
    });
    expect(await toolText('screen.click', { ref: 7 })).toBe('pressed [7] "Bold" (toggle)');
    expect(await toolText('screen.click', { ref: 8 })).toMatch(/with the mouse at 960,540.*UNCHANGED/);
    expect(await toolText('screen.click', { ref: 9 })).toBe('FAILED: gone');
    expect(input.events).toEqual(['click left 960,540']);
  });

  it('fills by typing over what is there, and clears a field too', async () => {
    peer().always('uiact', NO_PATTERN);
    expect(await toolText('screen.fill', { ref: 3, text: 'hello' })).toContain('by clicking it and typing');
    await runTool('screen.fill', { ref: 3, text: '' });
    expect([peer().typed(), peer().sent('keys')]).toEqual([['hello'], ['1|ctrl+a', '1|ctrl+a', '1|delete']]);
  });
});

describe('sliders', () => {
  const VOLUME = {
    ok: true,
    name: 'Volume',
    readable: true,
    min: 0,
    max: 100,
    step: 1,
    before: 50,
    rect: RECT,
  };
  const written = () =>
    peer()
      .sent('uivalue')
      .flatMap((line) => (line.startsWith('set') ? decodeHelperArg(line.split('|')[4]!) : []));

  it.each([
    ['150%', { fraction: 1 }],
    ['Half', { fraction: 0.5 }],
    ['1:02:03', { value: 3723 }],
    [-2.5, { value: -2.5 }],
    ['1:60', null],
    ['loud', null],
  ])('reads the value %s', (value, target) => {
    expect(parseSliderTarget(value)).toEqual(target && expect.objectContaining(target));
  });

  it('puts the low end of an upright slider at the bottom', () => {
    expect(sliderPoint({ x: 0, y: 0, w: 20, h: 200 }, 0, 'vertical')).toEqual({ x: 10, y: 190 });
  });

  it('writes a value on the step grid, and believes only what it reads back', async () => {
    const wrote = (after: number) => ({ ok: true, did: 'range', after });
    peer().next('uivalue', VOLUME, wrote(40), VOLUME, wrote(60), VOLUME);
    expect((await runTool('screen.set', { name: 'Volume', value: '40.3%' })).value).toEqual({
      control: 'Volume',
      value: '40',
    });
    expect(await toolText('screen.set', { ref: 1, value: '1:30' })).toContain(
      'set to 90 through Windows and now reads 60',
    );
    expect(await toolText('screen.set', { ref: 1, to: 150 })).toContain('so 150 is not a value it can hold');
    expect(written()).toEqual(['40', '90']);
  });

  it('drags a thumb that cannot be written, aiming off by its last miss', async () => {
    peer().next('uivalue', VOLUME, NO_PATTERN, { ...VOLUME, after: 70 }, { ...VOLUME, after: 80 });
    expect(await toolText('screen.set', { ref: 1, value: 80 })).toContain('dragged along it (2 tries)');
    expect(input.events).toEqual([
      'down left 960,540',
      'up left 990,540',
      'down left 980,540',
      'up left 1000,540',
    ]);
    peer().always('uivalue', { ok: true, name: 'Seek', rect: RECT });
    expect(await toolText('screen.set', { ref: 1, value: 'max' })).toContain('NOT confirmed');
  });
});

describe('file dialogs', () => {
  function fileIn(folder: 'documents' | 'desktop', name: string): string {
    const path = join(host().app.paths[folder], name);
    writeFileSync(path, 'content');
    return path;
  }

  it('picks several files from one folder only', async () => {
    const [first, second, elsewhere] = [
      fileIn('desktop', 'a.jpg'),
      fileIn('desktop', 'b c.jpg'),
      fileIn('documents', 'd'),
    ];
    expect(await toolText('screen.pickfile', { paths: [first, elsewhere] })).toContain(
      'in different folders',
    );
    expect(await toolText('screen.pickfile', { path: `${first}x`, mode: 'upload' })).toContain(
      'does not exist',
    );
    expect(await toolText('screen.pickfile', { path: '~/.ssh/id_rsa' })).toContain('never reads');
    const args = { paths: [first, second] };
    expect(describeStep({ tool: 'screen.pickfile', args })).toBe('choose "a.jpg, b c.jpg" in the window');
    expect(await toolText('screen.pickfile', args)).toMatch(/^picked 2 files/);
    expect(
      peer()
        .sent('filedlg')
        .map((line) => line.split('|').slice(1, 3).map(decodeHelperArg)),
    ).toEqual([['"a.jpg" "b c.jpg"', host().app.paths.desktop]]);
  });

  it("counts a save when the file is on disk, under the app's own extension too, but not an old file", async () => {
    peer().always('filedlg', { ok: true, mode: 'save' });
    const path = fileIn('desktop', 'notes.txt');
    expect((await runTool('screen.pickfile', { path: path.slice(0, -4) })).file).toEqual({
      path,
      name: 'notes.txt',
      bytes: 7,
    });
    expect(await toolText('screen.pickfile', { path, mode: 'open' })).toContain(
      'on screen was a Save dialog',
    );
    utimesSync(path, 0, 0);
    const stopped = { signal: AbortSignal.abort() };
    expect((await runTool('screen.pickfile', { path }, stopped)).text).toContain('is older than this save');
  });
});
