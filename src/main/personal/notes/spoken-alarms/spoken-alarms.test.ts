import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { decodeHelperArg, type HelperPeer } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { hourMinute, MINUTE_MS } from '../../../../shared/basics/time.ts';
import {
  alarmIsRinging,
  duckAlarm,
  giveAlarmKeyboard,
  ringAlarm,
  ringingAlarm,
  stopAlarm,
} from '../alarm/ringer.ts';
import { stopNotes } from '../register.ts';
import { listAlarms } from '../reminders/due.ts';
import { saveQuickNote } from '../quick/quick-note.ts';
import { tickReminders } from '../reminders/tick.ts';
import { createReminder, findReminder, listReminders } from '../store/reminders.ts';
import { matchAlarmCommand } from './command.ts';
import { handleSpokenAlarm, handleSpokenReminder } from './run.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

const host = useFakeHost();

/** A Wednesday morning. */
const NOW = new Date(2025, 0, 15, 10).getTime();

beforeEach(() => void vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(async () => {
  vi.useRealTimers();
  await stopNotes();
});

const alarmWindow = () => host().windows.named('alarm');
const match = (said: string, ringing = false) => matchAlarmCommand(said, NOW, { ringing });
const wakeAt = (hour: number, minute = 0) =>
  createReminder({ text: '', dueAt: new Date(2025, 0, 15, hour, minute).getTime(), alarm: true });

function ringNow(text = '') {
  const alarm = createReminder({ text, dueAt: NOW, alarm: true });
  tickReminders();
  return alarm;
}

describe('a request for more than the alarm', () => {
  it.each([
    'wake me at 6:30 and remind me at nine to take the chicken out',
    'set an alarm for 7 and then open Spotify',
    'صحيني بكرة الساعة ستة ونص الصبح وفكرني بكرة الساعة تسعة بالليل أطلع الفراخ من الفريزر',
    'صحيني الساعة 7 وافتح سبوتيفاي',
  ])('"%s" is handed on whole', (said) => expect(match(said)).toBeNull());
});

describe('cancelling', () => {
  it('takes away the alarm at that time, the soonest, or all', () => {
    expect(handleSpokenAlarm('cancel my alarms')).toEqual({ ok: false, text: 'You have no alarms' });
    for (const hour of [13, 14, 15, 16]) wakeAt(hour);
    expect(handleSpokenAlarm('cancel the alarm at 9 pm')?.text).toMatch(/^There is no alarm at 9:00.PM$/);
    expect(handleSpokenAlarm('cancel my 3 pm alarm')?.text).toMatch(/^Cancelled the 3:00.PM alarm$/);
    handleSpokenAlarm('cancel my alarm');
    expect(listAlarms().map(({ nextAt }) => new Date(nextAt).getHours())).toEqual([14, 16]);
    wakeAt(31);
    expect(handleSpokenAlarm('شيل منبه الساعة سبعة')?.text).toBe('أُلغي منبّه 7:00\u00a0ص');
    expect(handleSpokenAlarm('الغي كل المنبهات')).toEqual({ ok: true, text: 'أُلغي منبّهان' });
  });

  it('takes a timer for what was set to come after a while, and an alarm for no timer', () => {
    wakeAt(13);
    expect(handleSpokenAlarm('cancel the timer')).toEqual({ ok: false, text: 'No timer is running' });
    handleSpokenAlarm('set a timer for 6 hours');
    expect(handleSpokenAlarm('وقف التايمر')?.ok).toBe(true);
    expect(listAlarms().map(({ nextAt }) => new Date(nextAt).getHours())).toEqual([13]);
    expect(match('cancel the 10 minute timer')).toBeNull();
  });

  it('leaves open whether "my alarm" is the timer that runs or the one for the morning', () => {
    wakeAt(31);
    handleSpokenAlarm('set a timer for 10 minutes');
    for (const said of ['cancel my alarm', 'make my alarm half an hour later'])
      expect(handleSpokenAlarm(said)).toBeNull();
    expect(handleSpokenAlarm("cancel tomorrow's alarm")?.ok).toBe(true);
    expect(handleSpokenAlarm('cancel my alarm')?.ok).toBe(true);
    expect(listAlarms()).toEqual([]);
  });

  it('takes away the one that was just named, and sets what is asked for instead', () => {
    for (const hour of [13, 14, 15]) wakeAt(hour);
    handleSpokenAlarm("I don't need my alarm any more, cancel it.");
    handleSpokenAlarm('I have an alarm at 3 pm, turn it off please');
    expect(handleSpokenAlarm('Cancel the alarm at 2 and wake me at 4 pm instead.')?.text).toMatch(
      /^Cancelled the 2:00.PM alarm\. Alarm: today 4:00.PM$/,
    );
    expect(listAlarms().map(({ nextAt }) => new Date(nextAt).getHours())).toEqual([16]);
    for (const said of [
      'The bike has an alarm, cancel it',
      "I don't need the alarm company any more, cancel it",
    ])
      expect(match(said)).toBeNull();
  });
});

it.each([
  ['Cancel my 8 am alarm and set one for 9', '17 09:00'],
  ['Cancel the 8 a.m. alarm, and set another one for half past seven.', '17 07:30'],
  ['Cancel my alarm on Friday and wake me at 9 instead', '17 09:00'],
  ['شيل منبه الساعة ثمانية وحط واحد تاني الساعة سبعة ونص', '17 07:30'],
  ['Cancel my 6 am alarm and set one for 7', '16 07:00'],
])('"%s" sets the new one in the place of the old', (said, expected) => {
  createReminder({ text: '', dueAt: new Date(2025, 0, 17, 8).getTime(), alarm: true });
  handleSpokenAlarm(said);
  const times = listAlarms().map(({ nextAt }) => `${new Date(nextAt).getDate()} ${hourMinute(nextAt)}`);
  expect(times).toContain(expected);
  expect(times.includes('17 08:00')).toBe(expected.startsWith('16'));
});

it.each([
  ['Change my alarm from 9 to 9:30', '21:30'],
  ["Move today's 9 o'clock alarm to 9.30", '21:30'],
  ['Make my 3:30 alarm 4:20', '16:20'],
  ['Make my alarm half an hour later', '16:00'],
  ['Set my alarm for 4 instead of 3:30', '16:00'],
  ['خلي المنبه الساعة 8 بدل 9', '20:00'],
  ['قدم المنبه ربع ساعة', '15:15'],
])('"%s" moves the alarm that is set to %s', (said, moved) => {
  const alarms = [wakeAt(15, 30), wakeAt(21)];
  expect(handleSpokenAlarm(said)?.ok).toBe(true);
  const times = listAlarms().map(({ nextAt }) => hourMinute(nextAt));
  expect(times).toHaveLength(alarms.length);
  expect(times).toContain(moved);
});

it('moves one day of a series alone', () => {
  createReminder({ text: '', dueAt: new Date(2025, 0, 16, 7).getTime(), repeat: 'daily', alarm: true });
  expect(handleSpokenAlarm("Move tomorrow's alarm to 6")?.text).toMatch(
    /^Alarm moved to 6:00.AM this once. It rings again Friday 7:00.AM$/,
  );
  expect(listAlarms().map(({ nextAt }) => hourMinute(nextAt))).toEqual(['06:00', '07:00']);
});

it('only ends what rings when told to stop, and leaves one day out of a series', () => {
  createReminder({ text: '', dueAt: new Date(2025, 0, 16, 7).getTime(), repeat: 'daily', alarm: true });
  expect(handleSpokenAlarm('Stop the alarm')).toEqual({ ok: false, text: 'No alarm is ringing' });
  // Only its next time can be left out.
  expect(handleSpokenAlarm('Cancel my alarm on Saturday')).toBeNull();
  expect(handleSpokenAlarm("Cancel tomorrow's alarm")?.text).toMatch(
    /^Cancelled the 7:00.AM alarm this once. It rings again Friday 7:00.AM$/,
  );
  expect(listAlarms().map(({ nextAt }) => new Date(nextAt).getDate())).toEqual([17]);
});

describe('setting', () => {
  it('answers with the time, how often, and how soon', () => {
    expect(handleSpokenAlarm('can you wake me up in 45 minutes')?.text).toMatch(
      /^Alarm set for 10:45.AM — in 45 minutes$/,
    );
    expect(handleSpokenAlarm('Set an alarm to wake me up every weekday at 7.')?.text).toMatch(
      /^Alarm set for 7:00.AM, on weekdays$/,
    );
    expect(handleSpokenAlarm('صحيني الساعة 7 الصبح')?.text).toBe('ضُبط المنبّه على 7:00\u00a0ص');
    expect(listReminders()).toHaveLength(3);
  });

  it.each([
    'i was thinking wake me up at 7',
    'قعدنا نستنى ساعة وربع',
    'صحينا الساعة سبعة',
    'صحيني ابني الساعة خمسة',
    'set an alarm',
    `wake me up at 7 ${'and '.repeat(13)}`,
    'Start one timer for the rice, 18 minutes, and another for the eggs, 7.',
  ])('"%s" is no command', (said) => expect(match(said)).toBeNull());

  it('takes a plain request for a reminder, and leaves every other to the agent', () => {
    expect(handleSpokenReminder('Remind me on Friday to call Ben')?.text).toMatch(
      /^Reminder: call Ben, Friday 9:00.AM$/,
    );
    for (const said of [
      'In the open page, which is the last train tomorrow before noon? Remind me an hour before it leaves',
      'في الصفحة المفتوحة، إيه آخر قطر بكرة قبل الساعة 12 الضهر؟ وفكرني قبل ما يقوم بساعة ونص',
      'remind me to call Ben',
      'The dentist is tomorrow at 5',
      'wake me up at 7',
      'Make the reminder about Sara half past two',
      'خلي التذكير بتاع بن الساعة خمسة',
    ])
      expect(handleSpokenReminder(said), said).toBeNull();
  });

  it('moves a reminder that is set, and sets no second one', async () => {
    handleSpokenReminder('Remind me on Friday at 3 pm to call Ben');
    const moves = [
      ['Make the reminder about Ben half past two', new Date(2025, 0, 17, 14, 30)],
      ['Set the reminder for Saturday at 5 pm', new Date(2025, 0, 18, 17)],
    ] as const;
    for (const [said, at] of moves) {
      expect(handleSpokenReminder(said)?.text).toContain('Reminder: call Ben');
      expect(listReminders().map(({ dueAt }) => dueAt)).toEqual([+at]);
    }
    await saveQuickNote('make the reminder six in the evening');
    expect(listReminders().map(({ dueAt }) => dueAt)).toEqual([+new Date(2025, 0, 18, 18)]);
  });
});

it('rings over everything until it is stopped, one alarm after the other', () => {
  const first = ringNow('first');
  const second = createReminder({ text: 'second', dueAt: NOW, repeat: 'daily', alarm: true });
  tickReminders();
  ringAlarm({ id: second.id, text: '', dueAt: NOW, lateMs: 0 });
  const window = alarmWindow();
  expect(window).toMatchObject({ options: { kind: 'alert', bounds: { width: 1920, height: 1080 } } });
  window?.emit('painted');
  expect(window).toMatchObject({ isFlashing: true });
  expect([window?.isVisible(), window?.isFocused()]).toEqual([true, false]);
  giveAlarmKeyboard();
  expect(window?.isFocused()).toBe(true);
  duckAlarm(true);
  expect(window?.payloads('alarm:duck')).toEqual([true]);

  expect(handleSpokenAlarm('snooze')?.text).toBe('Snoozed for 5 minutes');
  expect(window?.isClosed()).toBe(true);
  expect(findReminder(first.id)?.snoozedUntil).toBe(NOW + 5 * MINUTE_MS);
  expect(ringingAlarm()?.id).toBe(second.id);
  expect(host().power.displayHolds).toBe(1);

  expect(handleSpokenAlarm('cancel the alarm')?.text).toBe('Alarm cancelled');
  expect([alarmIsRinging(), host().power.displayHolds, alarmWindow()]).toEqual([false, 0, undefined]);
  expect(listReminders()).toHaveLength(1);
});

it('comes back when its page engine is lost', () => {
  ringNow();
  alarmWindow()?.close();
  expect(alarmWindow()?.page).toEqual({ route: '/alarm' });
  stopAlarm();
  expect(listReminders()).toMatchObject([{ status: 'done' }]);
});

describe('the volume', () => {
  const peer = useHelperPeer();

  /** Speakers that obey, each request after a moment. */
  function speakers(volume: number, muted = false) {
    const state = { volume, muted };
    peer().always('media', async ({ argument }) => {
      const [action = '', points = '0'] = decodeHelperArg(argument).split(':');
      await new Promise((resolve) => setTimeout(resolve, 5));
      if (action === 'volumeup') state.volume += Number(points);
      if (action === 'volumedown') state.volume -= Number(points);
      if (action === 'mute' || action === 'unmute') state.muted = action === 'mute';
      return { ok: true, supported: true, ...state };
    });
    return state;
  }

  const requests = (from: HelperPeer) => from.sent('media').map(decodeHelperArg);

  it.each([
    { name: 'quiet', volume: 30, muted: false, loud: 80 },
    { name: 'loud', volume: 90, muted: false, loud: 90 },
    { name: 'muted', volume: 50, muted: true, loud: 80 },
    { name: 'loud and muted', volume: 85, muted: true, loud: 85 },
  ])('of $name speakers is raised, and comes back', async ({ volume, muted, loud }) => {
    const state = speakers(volume, muted);
    ringNow();
    await vi.waitUntil(() => state.volume === loud && !state.muted);
    stopAlarm();
    await vi.waitUntil(() => state.volume === volume && state.muted === muted);
  });

  it('comes back although the stop overtook the rise, and at a quit', async () => {
    const state = speakers(30);
    ringNow();
    stopAlarm();
    await vi.waitUntil(() => requests(peer()).includes('volumedown:50'));
    await vi.waitUntil(() => state.volume === 30);
    ringNow('again');
    await vi.waitUntil(() => state.volume === 80);
    await stopNotes();
    expect(state.volume).toBe(30);
    expect(alarmWindow()).toBeUndefined();
  });

  it('is left as the user has set it meanwhile', async () => {
    const state = speakers(50, true);
    ringNow();
    await vi.waitUntil(() => state.volume === 80);
    state.volume = 60;
    await stopNotes();
    expect(state).toEqual({ volume: 60, muted: false });
  });
});
