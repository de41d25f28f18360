import { describe, expect, it, onTestFinished } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { decodeHelperArg, GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { driveFileDialog, getUiTree, uiSetValue } from './controls.ts';
import { getFieldInfo, getFocusContext, rectIsFullscreen } from './focus.ts';
import { HELPER_DOWN_MESSAGE } from './helper.ts';
import { holdModifiers, pressBackspace, pressKeys, typeText } from './keys.ts';
import { focusApp, launchTarget, setPreferredBrowser } from './launch.ts';
import { classifySurface } from './surface.ts';

const host = useFakeHost();

describe('on Windows', () => {
  const peer = useHelperPeer();

  it('judges the field and the anchor of a focus reading', async () => {
    const read = (controlType: string, h: number, source: string, w = 100) => {
      const rect = { x: 5, y: 5, w, h };
      peer().next('ctx', {
        focus: { controlType, rect },
        anchor: { ...rect, source },
        window: { w: 800, h: 500 },
      });
      return getFocusContext();
    };
    expect(await read('Edit', 64, 'element')).toMatchObject({ singleLine: true, anchor: { h: 64 } });
    expect(await read('Edit', 65, 'element')).toMatchObject({ singleLine: false, cursor: { x: 0, y: 0 } });
    expect(await read('Document', 30, 'element')).toMatchObject({ singleLine: false });
    expect(await read('Edit', 401, 'element')).toMatchObject({ anchor: null });
    expect(await read('Edit', 300, 'element', 560)).toMatchObject({ anchor: null });
    expect(await read('Edit', 500, 'caret', 800)).toMatchObject({ anchor: { source: 'caret' } });
  });

  it('keeps "not known" apart from "no", and a failed read from an empty one', async () => {
    peer().next('field', { hwnd: 7 }, { editable: false }, { ok: false, error: 'no window' });
    expect(await getFieldInfo()).toMatchObject({ hwnd: 7, editable: null, title: '' });
    expect(await getFieldInfo()).toMatchObject({ editable: false });
    expect(await getFieldInfo()).toBeNull();
  });

  it('reads controls, and says so when the helper is silent', async () => {
    peer().next('uitree', { elements: { ref: 1, role: 'Button', name: 'OK' } }, GARBLED);
    expect(await getUiTree()).toMatchObject({ elements: [{ ref: 1, name: 'OK', disabled: false }] });
    expect(await getUiTree(12)).toEqual({ error: 'the Windows helper did not answer' });
    await uiSetValue({ name: 'V', ref: -3, hwnd: 12.4 }, '', 'get');
    expect(peer().sent('uivalue')).toEqual(['get|0|VgA=|12|']);
    peer().next('filedlg', GARBLED);
    expect(await driveFileDialog({ names: 'a', overwrite: true })).toEqual({
      ok: false,
      error: HELPER_DOWN_MESSAGE,
    });
    expect(peer().sent('filedlg')).toEqual(['|YQA=||1']);
    peer().next('focusapp', GARBLED);
    expect(await focusApp('Word')).toEqual({ ok: false, running: false, unavailable: true });
  });

  it('asks nothing for nothing, and holds a repeat to its range', async () => {
    const empty = [typeText(''), pressBackspace(0), holdModifiers(['meta'], true), pressKeys('')];
    expect(await Promise.all(empty)).toEqual([true, true, true, false]);
    for (const repeat of [500, 0, 2.6]) await pressKeys('tab', repeat);
    expect(peer().requests.map(({ argument }) => argument)).toEqual(['200|tab', '1|tab', '3|tab']);
  });

  it('opens a link in the preferred browser, and falls back to the default', async () => {
    const lines = consoleLines();
    setPreferredBrowser(' Brave ');
    onTestFinished(() => setPreferredBrowser(''));
    peer().next('launch', { ok: false, error: 'not installed' });
    expect(await launchTarget('https://example.com')).toMatchObject({ ok: true });
    await launchTarget('https://example.com', '--kiosk');
    expect(
      peer()
        .sent('launch')
        .map((argument) => argument.split('|').map(decodeHelperArg)),
    ).toEqual([
      ['Brave', 'https://example.com'],
      ['https://example.com', ''],
      ['https://example.com', '--kiosk'],
    ]);
    expect(lines.at(-1)).toContain('in "Brave" (not installed) — using the Windows default');

    await launchTarget('https://example.com/" --gpu-launcher=calc');
    expect(decodeHelperArg(peer().sent('launch')[3]!.split('|')[1]!)).toBe(
      'https://example.com/%22%20--gpu-launcher=calc',
    );
  });
});

it('opens addresses and absolute paths elsewhere, and nothing else', async () => {
  expect(await launchTarget(' mailto:a@example.com ')).toMatchObject({ ok: true, via: 'shell' });
  expect(await launchTarget('/srv/a.pdf')).toMatchObject({ ok: true });
  expect((await launchTarget('Calculator')).error).toContain('is not on Linux yet');
  expect(host().shell).toMatchObject({ openedUrls: ['mailto:a@example.com'], openedPaths: ['/srv/a.pdf'] });
});

it.each([
  ['explorer', '', 'File name', 'files'],
  ['Chrome', 'Inbox - Gmail', 'Search', 'email'],
  ['chrome', 'News', 'Search', 'search'],
  ['chrome', 'News', 'Comment', 'browser'],
  ['zen', 'GitHub', 'Comment', 'code'],
  ['PyCharm64', 'shop', '', 'code'],
  ['warp', 'shop', '', 'terminal'],
  ['WhatsApp.Root', 'WhatsApp', '', 'chat'],
  ['olk', 'Inbox', '', 'email'],
  ['paint', 'github', 'Comment', 'unknown'],
])('classifies %s, "%s", field "%s" as %s', (process, title, fieldName, kind) => {
  expect(classifySurface({ process, title, fieldName, singleLine: true })).toBe(kind);
});

it('takes a window for full screen by its real size', () => {
  const sized = (right: number, bottom: number) => ({ left: 0, top: 0, right, bottom });
  expect(rectIsFullscreen(sized(1916, 1076))).toBe(true);
  expect(rectIsFullscreen(sized(1915, 1080))).toBe(false);
  expect(rectIsFullscreen(sized(1920, 1080), true)).toBe(false);
  host().screen.attached[0].scaleFactor = 2;
  expect(rectIsFullscreen(sized(2000, 1200))).toBe(false);
  expect(rectIsFullscreen(sized(3840, 2160))).toBe(true);
});
