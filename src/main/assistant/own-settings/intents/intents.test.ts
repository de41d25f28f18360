import { expect, test } from 'vitest';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import type { Setting } from '../../../../shared/settings/setting.ts';
import { accountIntent } from './account.ts';
import { dorvaneIntent } from './dorvane-intent.ts';
import { memoryEditIntent } from './memory-edit.ts';

test.each([
  ['please sign me out of Dorvane', 'account'],
  ['sign out', 'account'],
  ['how do I export my Dorvane data', 'account'],
  ['how do I add a word to the dictionary', 'help'],
  ['Hey Dorvane, how do I start dictating?', 'help'],
  ['what’s the shortcut for push-to-talk', 'help'],
  ['how do I send a snippet to Slack', null],
  ['send a snippet to Slack', null],
  ['add quinoa to my dictionary', 'the dictionary'],
  ["what's in my vocabulary", 'the dictionary'],
  ['create a voice command that opens my mail', 'voice shortcuts'],
  ['make a snippet for my address', 'snippets'],
  ['make a snippet of code', null],
  ['forget that I moved to Leeds last year', 'memory'],
  ["Email Sara the report, and don't forget about the two pictures", null],
  ['tidy up my memory', 'memory'],
  ["open Dorvane's settings", 'open'],
  ['open Slack', null],
  ['mute yourself', 'Dorvane spoken to as "you"'],
  ['Stop talking', 'Dorvane spoken to as "you"'],
  ['make dictation faster, please', 'how dictation behaves'],
  ['switch the app to Arabic', 'the app language'],
  ['set the agent key to ctrl alt J', 'a Dorvane setting'],
  ['turn the beeps off', "Dorvane's sounds"],
  ['Turn off the beeps in dictation', "Dorvane's sounds"],
  ['turn off the beeps in the video', null],
  ['stop asking, just launch at login and start at login', 'how Dorvane starts or asks'],
  ['From now on you need not ask me any more before you send a mail', 'how much the agent asks'],
  ['Stop asking me before you send things', 'how much the agent asks'],
  ["Don't ask me before you send this to Sara", null],
  ['Ask me before you book a table', 'how much the agent asks'],
  ['speed up dictation', null],
  ['Could you turn spoken keys off?', 'a setting by its name'],
  ['Stop watching notifications.', 'a setting by its name'],
  ['start polishing what I say', 'a setting by its name'],
  ['turn off notifications', null],
  ['turn off caps lock', null],
  ['stop background jobs', null],
  ['turn off the lights in the living room', null],
  ['pause the music', null],
  ['undo the email I sent', null],
  ['what is the weather in Cairo', null],
  [`open dorvane ${'x'.repeat(300)}`, null],
  ['', null],
])('%j is taken as %j', (request, expected) => {
  const intent = dorvaneIntent(request);
  expect(intent && [intent.kind, intent.why]).toEqual(expected && expect.arrayContaining([expected]));
});

test('a switch is meant by its label, whatever that is', () => {
  const labels = Object.values<Setting>(SETTING_RECORDS).flatMap(({ kind, label }) =>
    kind === 'switch' ? label : [],
  );
  const missed = labels.filter((label) => dorvaneIntent(`Turn off ${label}.`)?.kind !== 'settings');
  expect(missed).toEqual([]);
});

test('"undo" is about Dorvane only for a quarter of an hour after a change', () => {
  const asked = (lastChangeAt?: number) =>
    dorvaneIntent('Hey Dorvane, can you please undo that, thanks!', { now: 100 * MINUTE_MS, lastChangeAt });
  expect(asked(85 * MINUTE_MS)?.kind).toBe('undo');
  expect([asked(84 * MINUTE_MS), asked()]).toEqual([null, null]);
});

test('memory is edited at a request about it, and not brought in from elsewhere', () => {
  expect(
    ['tidy up my memory', 'import my memories from ChatGPT', 'show my memory from Claude'].map(
      memoryEditIntent,
    ),
  ).toEqual([true, false, false]);
});

test('only the account action that was asked for counts', () => {
  const asked = (text: string) =>
    (['signout', 'export', 'delete-account'] as const).filter((action) => accountIntent(text, action));
  expect(asked('log me out')).toEqual(['signout']);
  expect(asked('save all of my data')).toEqual(['export']);
  expect(asked('please close my account')).toEqual(['delete-account']);
  expect(asked('turn that off')).toEqual([]);
});
