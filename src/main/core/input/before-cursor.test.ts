import { expect, it } from 'vitest';
import { afterKey, type Before } from './before-cursor.ts';

const FIRST: Before = { text: 'We won.', trust: 'sure', undone: { text: '', trust: 'lost' } };
const SECOND: Before = { text: ' Come over.', trust: 'sure', undone: FIRST };

it.each([
  ['a copy, a save and keys that do nothing', 'ctrl+c ctrl+s ctrl+space escape f8', ' Come over.', 'sure'],
  ['an undo', 'ctrl+z', 'We won.', 'likely'],
  ['an undo that is taken back', 'ctrl+z ctrl+y', ' Come over.', 'sure'],
  ['an undo of the first text', 'ctrl+z ctrl+z', '', 'lost'],
  ['an undo of typed words', 'a n d ctrl+z', ' Come over.', 'likely'],
  ['a typed word', 'backspace comma space a n d', ' Come over, xxx', 'sure'],
  ['a new line', 'a enter', ' Come over.x\n', 'sure'],
  ['a click', 'click', ' Come over.', 'likely'],
  ['a cursor that was moved', 'left', ' Come over.', 'lost'],
  ['what is typed at a moved cursor', 'left a', 'x', 'sure'],
  ['a click once more, or white space', 'left a left b enter', ' Come over.', 'lost'],
  ['a move to the end', 'up end', 'x', 'sure'],
  ['a move to the end of a new line', 'enter end', ' Come over.\n', 'likely'],
  ['an undo after the cursor was moved', 'left ctrl+z', 'We won.', 'likely'],
  ['the volume', 'volumeup', ' Come over.', 'sure'],
  ['a chord that nobody knows', 'ctrl+k', ' Come over.', 'lost'],
])('after %s', (_, keys, text, trust) => {
  const after = keys.split(' ').reduce<Before>((before, key) => afterKey(before, key), SECOND);
  expect(after).toMatchObject({ text, trust });
});
