import { expect, it } from 'vitest';
import { openPanel, panelKey } from './picker.ts';

it('lists auto, then the own languages, then the rest, and starts on the pin', () => {
  const { options, index, scope } = openPanel(['ar', 'xx', 'en', 'ar'], { code: 'fr', scope: 'once' });
  expect(options.map(({ value, yours }) => value + (yours ? '*' : '')).join(' ')).toBe(
    'auto* ar* en* es fr de zh ja hi',
  );
  expect([index, scope]).toEqual([4, 'once']);
});

it.each([
  [['ArrowUp', 'Enter'], { kind: 'choose', value: 'hi', scope: 'sticky' }],
  [['End', 'ArrowDown', 'Tab', ' '], { kind: 'choose', value: 'auto', scope: 'once' }],
  [['End', 'Home', 'ArrowDown', 'Enter'], { kind: 'choose', value: 'ar', scope: 'sticky' }],
  [['3'], { kind: 'choose', value: 'en', scope: 'sticky' }],
  [['Escape'], { kind: 'cancel' }],
])('the keys %j end in %j', (keys, result) => {
  let last: ReturnType<typeof panelKey> = { state: openPanel(['ar', 'en'], null) };
  for (const key of keys) last = panelKey(last.state, key);
  expect(last.result).toEqual(result);
});

it('leaves other keys alone', () => {
  const state = openPanel(['en'], null);
  for (const key of ['a', '0', 'F1']) expect(panelKey(state, key).state).toBe(state);
});
