import { expect, it } from 'vitest';
import { ipcErrorText } from './ipc-error-text.ts';

it.each<[unknown, string]>([
  [
    new Error("Error invoking remote method 'read:open': Error: TypeError: No such book.\r\n  at open"),
    'No such book.',
  ],
  [{ message: ' not allowed ' }, 'not allowed'],
  ['Error:404 is a page', 'Error:404 is a page'],
  [
    "Error invoking remote method 'notes:add': Error: ENOSPC: no space left on device, write",
    'The disk is full. Free some space, then try again.',
  ],
  [
    new Error("EPERM, Permission denied: 'C:\\held.txt'"),
    'That file or folder cannot be changed. It may be open in another program, or only for reading.',
  ],
  [new TypeError('fetch failed'), 'The connection failed. Try again in a moment.'],
  [
    new Error('getaddrinfo ENOTFOUND acme.example'),
    'There is no connection. Check the internet, then try again.',
  ],
  ['Error:', 'fallback'],
  [{ message: 7 }, 'fallback'],
  [null, 'fallback'],
])('reads %j as %j', (error, text) => {
  expect(ipcErrorText(error, 'fallback')).toBe(text);
});
