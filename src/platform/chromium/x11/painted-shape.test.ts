import { expect, test } from 'vitest';
import { paintedAreas } from './painted-shape.ts';

test('traces opaque pixels into few rectangles at the scale of the window, leaving out shadows', () => {
  const rows = ['##..#', '##~.#', '.~..#', '##...'];
  const alphas: Record<string, number> = { '#': 255, '~': 60, '.': 0 };
  const rgba = Uint8Array.from([...rows.join('')].flatMap((mark) => [0, 0, 0, alphas[mark]!]));
  expect(paintedAreas(rgba, { width: 5, height: 4 }, { width: 10, height: 8 })).toEqual([
    { x: 0, y: 0, width: 4, height: 4 },
    { x: 8, y: 0, width: 2, height: 6 },
    { x: 0, y: 6, width: 4, height: 2 },
  ]);
});
