import { expect, it } from 'vitest';
import { ipcErrorText } from './ipc-error-text.ts';

it.each<[unknown, string]>([
  [
    new Error("Error invoking remote method 'read:open': Error: TypeError: No such book.\r\n  at open"),
    'No such book.',
  ],
  [{ message: ' not allowed ' }, 'not allowed'],
  ['Error:404 is a page', 'Error:404 is a page'],
  ['Error:', 'fallback'],
  [{ message: 7 }, 'fallback'],
  [null, 'fallback'],
])('reads %j as %j', (error, text) => {
  expect(ipcErrorText(error, 'fallback')).toBe(text);
});
