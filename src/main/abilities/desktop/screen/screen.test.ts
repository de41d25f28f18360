import { readFileSync, writeFileSync } from 'node:fs';
import { basename, join, relative, sep } from 'node:path';
import { expect, it } from 'vitest';
import { blankPicture } from '../../../../../test/support/fake-host/blank-picture.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { pictureOfPixels } from '../../../../platform/chromium/images.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { createFloatingWindow } from '../../../shell/panels/floating/floating-window.ts';
import { captureTarget } from './capture-paths.ts';
import { captureAroundPointer, captureScreenFrame } from './capture.ts';
import { compare, sample, type ScreenSample } from './change.ts';
import { frameToDesktop } from './frame.ts';
import { saveCapture } from './save-capture.ts';
import { captureWindowTool, pickWindow } from './window-capture.ts';

const host = useFakeHost();

it('pictures the display under the pointer without our own windows, and maps back to it', async () => {
  const { screen } = host();
  const bounds = { x: -2560, y: 100, width: 2560, height: 1600 };
  screen.attached.push({ id: 2, bounds, workArea: bounds, scaleFactor: 1.5 });
  screen.pointerAt = { x: -10, y: 110 };
  const bar = createFloatingWindow({ name: 'pill', route: '/pill' });
  bar.show();
  const opacities: unknown[] = [];
  const { captureSources } = screen;
  screen.captureSources = (...args) => (opacities.push(Reflect.get(bar, 'opacity')), captureSources(...args));

  expect(await captureScreenFrame()).toMatchObject({ width: 1280, height: 800, bounds });
  expect([...opacities, Reflect.get(bar, 'opacity')]).toEqual([0, 1]);
  expect(frameToDesktop(640, 400)).toEqual({ x: -1280, y: 900 });
  expect((await captureAroundPointer(screen.pointerAt))?.box).toEqual({
    x: 1000,
    y: 0,
    width: 280,
    height: 280,
  });
});

it('sees a small change only near the target, and does not compare looks of two sizes', () => {
  const bounds = { x: 0, y: 0, width: 1920, height: 1080 };
  const before: ScreenSample = { pixels: new Uint8Array(480 * 270), width: 480, height: 270, bounds };
  const after = { ...before, pixels: before.pixels.slice().fill(255, 0, 8) };
  expect(compare(before, after)).toMatchObject({ changed: false, frameDelta: 0.02, localDelta: null });
  expect(compare(before, after, { x: 0, y: 0 })).toMatchObject({ changed: true, localDelta: 1.27 });
  expect(compare(before, after, { x: -900, y: 0 })).toMatchObject({ changed: false, localDelta: 0 });
  const ticked = { ...before, pixels: before.pixels.slice() };
  for (const row of [133, 134, 135, 136]) ticked.pixels.fill(130, row * 480 + 238, row * 480 + 242);
  expect(compare(before, ticked, { x: 960, y: 540 })).toMatchObject({ changed: true, localDelta: 0.33 });
  expect(compare(before, { ...after, height: 300 })).toMatchObject({
    changed: true,
    unavailable: expect.any(String),
  });
});

it('keeps the picture after a tick, and not once the rows of a short list have moved up', () => {
  const bounds = { x: 0, y: 0, width: 1440, height: 900 };
  const blank: ScreenSample = { pixels: new Uint8Array(480 * 300), width: 480, height: 300, bounds };
  const painted = (tops: number[], to: number) => {
    const pixels = blank.pixels.slice();
    for (const top of tops)
      for (const row of [0, 1, 2, 3]) pixels.fill(130, (top + row) * 480 + 238, (top + row) * 480 + to);
    return { ...blank, pixels };
  };
  const pressed = { x: 720, y: 450 };
  expect(compare(blank, painted([148], 242), pressed)).toMatchObject({ changed: true, moved: false });
  const afterDelete = compare(painted([148, 160, 172], 270), painted([148, 160], 270), pressed);
  expect(afterDelete).toMatchObject({ changed: true, moved: true });
});

it("does not take the overlay's moving edge for a change", async () => {
  const before = await sample();
  const size = { width: 480, height: 270 };
  const rgba = new Uint8ClampedArray(size.width * size.height * 4).fill(255);
  for (let row = 2; row < size.height - 2; row++)
    rgba.fill(0, (row * size.width + 2) * 4, ((row + 1) * size.width - 2) * 4);
  const thumbnail = await pictureOfPixels(rgba, size);
  host().screen.captureSources = async () => [{ id: 'screen:1:0', name: 'Entire screen', thumbnail }];
  expect(compare(before, await sample(), { x: 0, y: 0 })).toMatchObject({
    changed: false,
    frameDelta: 0,
    localDelta: 0,
  });
});

const JOB = '/docs/Dorvane/Jobs/2025-03-01 run7f3a9';
const NAME = 'Window - a b 2025-03-01 142233.png';
it.each([
  [false, null],
  [7, null],
  [' Yes ', `${JOB}/${NAME}`],
  ['shot', `${JOB}/shot.png`],
  ['~/pictures/', `/home/pictures/${NAME}`],
  ['/a/b.JPG', '/a/b.JPG'],
])('keeps a capture with save %j at %s', (save, path) => {
  const place = {
    runId: 'run-7f3a_99b2c1',
    documents: '/docs',
    home: '/home',
    at: new Date(2025, 2, 1, 14, 22, 33),
  };
  const target = captureTarget(save, { ...place, kind: 'window', label: ' a:/\tb. ', extension: 'png' });
  expect(target?.replaceAll(sep, '/') ?? null).toBe(path);
});

it('never saves over a file, nor where the guard forbids', async () => {
  const taken = join(host().app.paths.desktop, 'photo.png');
  writeFileSync(taken, 'precious');
  const save = (to: string) => saveCapture('data:image/png;base64,AAAA', to, { kind: 'page' });
  expect(await save(taken)).toMatchObject({ ok: true, file: { name: 'photo (2).png', bytes: 3 } });
  expect(readFileSync(taken, 'utf8')).toBe('precious');
  const { desktop } = host().app.paths;
  const climbing = [desktop, relative(desktop, dataPath('local-api', 'x'))].join(sep);
  expect(await save(climbing)).toMatchObject({ text: expect.stringContaining('off limits') });
});

it('pictures the window that a name means, and never one of ours', async () => {
  const windows = [
    { id: '1', name: 'Excel tips - Google Chrome', thumbnail: null },
    {
      id: '2',
      name: 'Budget 2023.xlsx - Excel',
      thumbnail: await blankPicture({ width: 1600, height: 900 }),
    },
    { id: '3', name: 'Dorvane', thumbnail: null },
  ];
  expect(
    ['excel budget 2024', 'the tips window', 'dorvane', ''].map((query) => pickWindow(windows, query)?.id),
  ).toEqual(['2', '1', undefined, undefined]);
  host().screen.captureSources = async () => windows;
  expect(basename((await captureWindowTool('budget', undefined)).file!.path)).toMatch(
    /^Window - Budget 2023/,
  );
  expect((await captureWindowTool('budget', false)).file).toBeUndefined();
  expect((await captureWindowTool('chrome', true)).text).toContain('is minimised');
});
