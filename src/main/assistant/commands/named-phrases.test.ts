// What the pages tell people to say, taken from their texts in both languages, must be understood as it stands there.
import { expect, test } from 'vitest';
import type { ArabicRows } from '../../../ui/kit/language/phrase.ts';
import agentRows from '../../../ui/agent/agent-page/agent-page.ar.ts';
import scheduledRows from '../../../ui/agent/scheduled/scheduled.ar.ts';
import helpRows from '../../../ui/general/settings/help/help.ar.ts';
import meetingRows from '../../../ui/personal/meetings/page/meetings-page.ar.ts';
import noteRows from '../../../ui/personal/notes/notes.ar.ts';
import readerRows from '../../../ui/personal/reader/reader.ar.ts';
import settingsRows from '../../../ui/shell/settings/settings.ar.ts';
import { readPolishCue } from '../../language/text/cues/polish.ts';
import { meetCommand } from '../../personal/meetings/spoken/meet-command.ts';
import { matchReadControl, matchReadTrigger } from '../../personal/reader/spoken/match.ts';
import { looksScheduled } from '../../work/routines/spoken/cues.ts';
import { isRealtimeStop } from '../agent-voice/live/phrases.ts';
import { parseAction } from './recognise/decide.ts';

const NOTEPAD = { process: 'notepad', title: '', surface: '' };
const MESSAGES = [
  'see you at the office tomorrow',
  'أراك غدا في المكتب',
  'أنا بكرة مش هاجي الشغل عشان تعبان',
];

const polishes = (said: string) =>
  MESSAGES.every((message) =>
    [`${said} ${message}`, `${message} ${said}`].every((text) => {
      const { wanted, body } = readPolishCue(text);
      return wanted && body === message;
    }),
  );
const sendsAfterWords = (said: string) =>
  MESSAGES.every((message) => {
    const plan = parseAction(`${message} ${said}`, NOTEPAD);
    return plan?.label === 'Sent' && plan.precedingText === message;
  });
const isCommand = (said: string) => parseAction(said, NOTEPAD) !== null;

test.each<[textWith: string, rows: ArabicRows, understood: (said: string) => boolean]>([
  ['say “polish this”', settingsRows, polishes],
  ['only if you end with', settingsRows, sendsAfterWords],
  ['Say “open WhatsApp”', settingsRows, isCommand],
  ['also at the end of a dictation', helpRows, sendsAfterWords],
  ['say “take notes”', meetingRows, (said) => meetCommand(said) === 'start'],
  ['No alarms. Say', noteRows, isCommand],
  ['becomes a reminder', noteRows, isCommand],
  ['while talking to the agent', scheduledRows, (said) => looksScheduled(`${said} check my mail`)],
  ['Live voice: talk', agentRows, isRealtimeStop],
  ['say “continue reading”', readerRows, (said) => Boolean(matchReadControl(said) ?? matchReadTrigger(said))],
])('understands what the page names: %s', (textWith, rows, understood) => {
  const row = Object.entries(rows).find(([english]) => english.includes(textWith));
  // The name of a choice, and the bare key, which is pressed as a spoken key, are no commands.
  const named = (row ?? []).flatMap((text) =>
    [...String(text).matchAll(/[“«]([^”»]+)[”»]/g)].map(([, said = '']) => said),
  );
  const commands = named.filter((said) => !/^(?:when i say so|حين أطلب|enter)$/i.test(said));
  expect(commands.length).toBeGreaterThan(0);
  expect(commands.filter((said) => !understood(said.replace(/…$/, '')))).toEqual([]);
});
