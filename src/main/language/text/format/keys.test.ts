import { expect, test } from 'vitest';
import { applyVoiceKeys, endsWithSubmit } from './keys.ts';

test.each([
  ['hello world, enter.', 'hello world\n', ['enter']],
  ['hello world enter', 'hello world\n', ['enter']],
  ['See you at six. Press enter.', 'See you at six.\n', ['enter']],
  ['Press the enter', '\n', ['enter']],
  ['press the enter key', '\n', ['enter']],
  ['press space', ' ', ['space']],
  ['tab', '\t', ['tab']],
  ['hello space bar world', 'hello world', ['space']],
  ['Fix the login bug, press enter.', 'Fix the login bug\n', ['enter']],
  ['Send the invoice to Nadia, enter.', 'Send the invoice to Nadia\n', ['enter']],
  ['Sam, press tab, Cairo press the tab key Egypt', 'Sam\tCairo\tEgypt', ['tab', 'tab']],
  ['Send him the file, press enter, please.', 'Send him the file\n', ['enter']],
  ['Summarize this page and press enter.', 'Summarize this page\n', ['enter']],
  ["I can't talk, press enter", "I can't talk\n", ['enter']],
  ['تمام كده، enter', 'تمام كده\n', ['enter']],
])('presses the keys in %j', (spoken, text, applied) => {
  expect(applyVoiceKeys(spoken, true)).toEqual({ text, applied });
});

test.each([
  'there is no space left',
  'Coworking space in Cairo',
  'We await your return.',
  'I filed my tax return.',
  'He gave her a book in return.',
  'Go to the Network tab.',
  'Press enter to continue.',
  'You see a box, press enter to continue.',
  'Our users press enter constantly.',
  'Type your name, press tab, and wait.',
  'When I press the tab key, the form jumps.',
  "Don't press enter",
  'I forgot to hit enter.',
  'After each name, press return.',
  'All you do is press enter.',
  'Why did you hit enter?',
  'Type your name and press enter.',
  'Type your password, press enter.',
  'To send it, press enter.',
  'When will you return?',
  'You may enter',
  'You may now enter.',
  'Come in, enter.',
  'Let him enter.',
  'Tom, press enter.',
  'Write your name and press enter.',
  'Enter this code, and return it to Sam.',
  'ال function دي مش بتعمل return',
  'ابعتلي ال quote',
])('leaves %j', (text) => expect(applyVoiceKeys(text, true)).toEqual({ text, applied: [] }));

test('a verbatim dictation takes keys anywhere, and none is taken when switched off', () => {
  expect(applyVoiceKeys('echo hello comma world', true, true).text).toBe('echo hello, world');
  expect(applyVoiceKeys('list open bracket 0 close bracket', true, true).text).toBe('list [0]');
  expect(applyVoiceKeys('The dash is missing', true, true).text).toBe('The dash is missing');
  expect(applyVoiceKeys('hello, enter', false).text).toBe('hello, enter');
});

test('a closing enter submits', () => {
  expect(['go enter', 'go'].map((text) => endsWithSubmit(applyVoiceKeys(text, true).text))).toEqual([
    true,
    false,
  ]);
});
