import { describe, expect, test } from 'vitest';
import type { StoryboardStyle } from '../storyboard.ts';
import { routeRestyle } from './route-restyle.ts';

const style: StoryboardStyle = {
  preset: 'glossy_grid',
  mode: 'light',
  seed: null,
  energy: 2,
  alts: ['midnight', 'clean_product'],
};
const route = (text: string, current = style) =>
  routeRestyle(text, current, { format: '9:16', target_sec: 40 });

describe('a restyle', () => {
  test.each([
    ['make it blue', 'seed:#2f6bff'],
    ['change the red to light blue', 'seed:#12a4d9'],
    ['أزرق غامق', 'seed:#2f6bff, mode:dark'],
    ['dark  blue, please', 'seed:#1e3a8a'],
    ['black and white', 'mode:dark'],
    ['a blue background', null],
    ['another style', 'preset:midnight, mode:dark'],
    ['خليه مربع و٣٠ ثانية', 'format:1:1, target_sec:30'],
    ['square, 30 seconds', 'format:1:1, target_sec:30'],
    ['shorter', 'target_sec:30'],
    ['longer', 'target_sec:55'],
    ['make it 1.5 minutes', 'target_sec:90'],
    ['20 minutes', 'target_sec:600'],
    ['2 minutes 30 seconds', 'target_sec:150'],
    ['make it 10 seconds shorter', 'target_sec:30'],
    ['make it 40 seconds shorter', 'target_sec:5'],
    ['shorten it to 20 seconds', 'target_sec:20'],
    ['خليه أطول ٥ ثواني', 'target_sec:45'],
    ['make it vertical', ''],
    ['بالنمط الدافئ', null],
    ['make it blue and add a chart', null],
    ['make it', null],
    ['it is too dark', null],
  ])('%j changes %j', (text, changes) => {
    const { handled, changes: made } = route(text);
    expect(handled ? made.join(', ') : null).toBe(changes);
  });

  test('offers the look that was left', () => {
    expect(route('another style').style.alts).toEqual(['clean_product', 'glossy_grid']);
  });
});
