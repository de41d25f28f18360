import { expect, it } from 'vitest';
import { mayTypeRecovered } from './type-back.ts';

const ADDRESS = { hwnd: 7, process: 'notepad', isPassword: false, endedAt: 1000 };

it.each([
  [ADDRESS, 7, 1000, 181_000, 'the same field is in front and nothing was typed since'],
  [ADDRESS, 7, 0, 181_001, 'it is too long since it was spoken'],
  [ADDRESS, 7, 0, 999, 'it is too long since it was spoken'],
  [ADDRESS, 7, 1001, 2000, 'a key was pressed since'],
  [ADDRESS, 8, 0, 2000, 'a different window is in front now'],
  [ADDRESS, 0, 0, 2000, 'the window in front could not be read'],
  [{ ...ADDRESS, isPassword: true }, 7, 0, 2000, 'it was spoken into a password field'],
  [null, 7, 0, 2000, 'it had no field to go back to'],
])('judges %j with window %i in front, a key at %i, at %i: %s', (address, hwnd, lastKeyAt, now, why) => {
  expect(mayTypeRecovered(address, { hwnd }, lastKeyAt, now)).toEqual({
    ok: why.startsWith('the same'),
    why,
  });
});
