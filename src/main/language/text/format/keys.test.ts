import { expect, test } from 'vitest';
import { applyVoiceKeys, endsWithSubmit } from './keys.ts';

test.each([
  ['hello world, enter.', 'hello world\n', ['enter']],
  ['Send it to the team, return.', 'Send it to the team\n', ['return']],
  ['Press the enter', '\n', ['enter']],
  ['press space', ' ', ['space']],
  ['tab', '\t', ['tab']],
  [
    'is it ready question mark new line yes period',
    'is it ready?\nyes.',
    ['question mark', 'new line', 'period'],
  ],
  ['dear Sam comma new-line hi', 'dear Sam,\nhi', ['new line', 'comma']],
  ['hello space bar world', 'hello world', ['space']],
  ['Dear Sam, comma. New line. Hi, full stop.', 'Dear Sam,\nHi.', ['full stop', 'new line', 'comma']],
  ['yes open paren mostly close paren and no', 'yes (mostly) and no', ['close paren', 'open paren']],
  [
    'Is this his? Question mark. Exclamation mark. See you. Period.',
    'Is this his?! See you.',
    ['exclamation mark', 'question mark', 'period'],
  ],
  [
    '(are you sure? Close paren. How are you enter?',
    '(are you sure?) How are you\n',
    ['close paren', 'enter'],
  ],
  ['press the enter key', '\n', ['enter']],
  ['Hello world return.', 'Hello world\n', ['return']],
  ['Have you a dog question mark for the kids', 'Have you a dog? for the kids', ['question mark']],
  ['Here is the list colon.', 'Here is the list:', ['colon']],
  ['Dear Sam new line of course', 'Dear Sam\nof course', ['new line']],
  ['She is afraid of the dark period', 'She is afraid of the dark.', ['period']],
  ['تمام كده enter', 'تمام كده\n', ['enter']],
])('presses the keys in %j', (spoken, text, applied) => {
  expect(applyVoiceKeys(spoken, true)).toEqual({ text, applied });
});

test.each([
  'I had a period of calm',
  'there is no space left',
  'space is limited',
  'He lives on the International Space Station.',
  'We rent the exhibition space.',
  'We await your return.',
  'He came to a sudden full stop at the light.',
  'I filed my tax return.',
  'It flows through to my personal return.',
  'He gave her a book in return.',
  'Slash the budget by half.',
  'Dash is a good dog.',
  'Go to the Network tab.',
  'He had surgery on his colon.',
  'Press enter to continue.',
  'It was a difficult period.',
  'We stayed in the old town during that period.',
  'It is paid over a two-year period.',
  'When will you return?',
  'You may enter, and can I enter?',
  'Open a new tab.',
  'You forgot the forward slash.',
  'Enter this code, and return it to Sam.',
])('leaves %j', (text) => expect(applyVoiceKeys(text, true)).toEqual({ text, applied: [] }));

test('a verbatim dictation takes keys anywhere, and none is taken when switched off', () => {
  expect(applyVoiceKeys('echo hello comma world', true, true).text).toBe('echo hello, world');
  expect(applyVoiceKeys('a new line', false).text).toBe('a new line');
});

test('a closing enter submits', () => {
  expect(['go enter', 'go'].map((text) => endsWithSubmit(applyVoiceKeys(text, true).text))).toEqual([
    true,
    false,
  ]);
});
