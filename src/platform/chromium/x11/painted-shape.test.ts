import { EventEmitter } from 'node:events';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Size } from '../../../shared/geometry/rect.ts';
import { pictureOfPixels } from '../images.ts';
import { PaintedShape, paintedAreas } from './painted-shape.ts';
import { readAlpha } from './png-alpha.ts';

test('traces opaque pixels into few rectangles at the scale of the window, leaving out shadows', () => {
  const rows = ['##..#', '##~.#', '.~..#', '##...'];
  const alphas: Record<string, number> = { '#': 255, '~': 60, '.': 0 };
  const alpha = Uint8Array.from(rows.join(''), (mark) => alphas[mark]!);
  expect(paintedAreas({ alpha, size: { width: 5, height: 4 } }, { width: 10, height: 8 })).toEqual([
    { x: 0, y: 0, width: 4, height: 4 },
    { x: 8, y: 0, width: 2, height: 6 },
    { x: 0, y: 6, width: 4, height: 2 },
  ]);
});

test('reads the alpha channel of a PNG, whichever way its rows are filtered', async () => {
  const size = { width: 64, height: 80 };
  // The encoder chooses a filter for each row, and each band suits another.
  const bands = [
    (x: number, y: number) => x * 3 + y * y * 37,
    (x: number) => x * x * 41,
    (x: number, y: number) => 40 + x + 2 * y + ((x * 7 + y * y) % 3) * 9,
    (x: number, y: number) => (x < 32 ? x * x * 41 : y * y * 37),
    (x: number, y: number) => ((x * y) % 7 === 3 ? 255 : 0),
  ];
  const alpha = Uint8Array.from({ length: size.width * size.height }, (_, at) => {
    const row = Math.floor(at / size.width);
    return bands[row >> 4]!(at % size.width, row);
  });
  const picture = await pictureOfPixels(
    Uint8ClampedArray.from([...alpha].flatMap((value) => [0, 0, 0, value])),
    size,
  );
  expect(readAlpha(Buffer.from(await picture.toPng()))).toEqual({ size, alpha });
});

test('asks for another picture where the last one shows the window on its way to another size', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const events = new EventEmitter();
  let started = 0;
  const shape = new PaintedShape(
    {
      on: (event, listener) => {
        events.on(event, listener);
        return () => void events.off(event, listener);
      },
      tell: (method) => void (started += Number(method === 'Page.startScreencast')),
    },
    () => {},
  );
  const frame = async (picture: Size, { width, height }: Size) => {
    const pixels = new Uint8ClampedArray(picture.width * picture.height * 4);
    const png = Buffer.from(await (await pictureOfPixels(pixels, picture)).toPng());
    const metadata = { deviceWidth: width, deviceHeight: height };
    events.emit('Page.screencastFrame', { data: png.toString('base64'), metadata, sessionId: 1 });
  };
  const [small, large] = [
    { width: 46, height: 20 },
    { width: 46, height: 24 },
  ];
  shape.resized(small);
  shape.start();
  await frame(small, small);
  vi.advanceTimersByTime(10_000);
  expect(started).toBe(1);

  shape.resized(large);
  // Of the window before, and squeezed on the way.
  for (const [picture, shown] of [
    [small, small],
    [small, large],
  ] as const) {
    await frame(picture, shown);
    vi.advanceTimersByTime(1000);
  }
  const asked = started;
  expect(asked).toBeGreaterThanOrEqual(3);
  await frame(large, large);
  vi.advanceTimersByTime(60_000);
  expect(started).toBe(asked);
});
