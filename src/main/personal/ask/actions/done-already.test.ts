import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { isDoneAlready } from './done-already.ts';

useFakeHost();

test.each([
  ['Call Ahmed on Monday', false],
  ['Ahmed to send the deck on Friday', false],
  ['Mohamed and Sara meet the bank on Monday', false],
  ['Fred, Monday at 5', false],
  ['Hamed and Khaled to sign on Friday', false],
  ['Get the signed lease back on Friday', false],
  ['Email signed papers to Ben on Friday', false],
  ['Feed the cat on Sunday', false],
  ['You promised to send Sam the deck on Friday', false],
  ['Ahmed signed the lease on Monday', true],
  ['You and Sam met on Monday at 3', true],
  ['Sent Sam the deck on Monday', true],
  ['Booked the hotel on Monday', true],
  ['Finished it with Sam on Monday', true],
  ['The plumber came on Tuesday', true],
])('"%s" tells what has happened: %s', (line, isDone) => expect(isDoneAlready(line)).toBe(isDone));
