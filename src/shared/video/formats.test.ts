import { expect, test } from 'vitest';
import { parseFormat, resolveFormat } from './formats.ts';
import { STORYBOARD_TEMPLATE_IDS } from './scenes/templates.ts';

test.each([
  [' 16 : 9 ', '16:9'],
  ['1920 X 1080', '1920x1080'],
  ['1081×1351', '1080x1350'],
  ['50*99999', '240x3840'],
  ['5x100', null],
  ['123456x100', null],
  [undefined, null],
])('%j is the format %j', (written, id) => {
  expect(parseFormat(written)).toBe(id);
});

test('a format has its size and orientation, and an unreadable one is portrait', () => {
  expect(resolveFormat('1000x1060').orientation).toBe('square');
  expect(resolveFormat('1000x1100').orientation).toBe('portrait');
  expect(resolveFormat('nonsense')).toEqual({
    id: '9:16',
    width: 1080,
    height: 1920,
    fps: 30,
    aspect: 0.5625,
    orientation: 'portrait',
  });
});

test('a storyboard may not use what is drawn over footage', () => {
  expect(STORYBOARD_TEMPLATE_IDS).not.toContain('end_card');
});
