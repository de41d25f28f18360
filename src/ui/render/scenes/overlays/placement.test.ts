import { expect, test } from 'vitest';
import { overlayPosition } from './placement.ts';

test('a place that was asked for is the same in every language, and the usual one mirrors', () => {
  const at = (pos: string, rtl: boolean) => overlayPosition({ slots: { pos }, rtl }, 'bottom_left');
  expect([at('Top left', true), at('auto', true), at('auto', false)]).toEqual([
    'top_left',
    'bottom_right',
    'bottom_left',
  ]);
});
