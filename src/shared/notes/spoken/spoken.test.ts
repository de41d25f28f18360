import { expect, it } from 'vitest';
import { alarmLabel, parseSpoken } from './thought.ts';
import { parseWhen } from './when.ts';

/** A Wednesday. */
const at = (hour: number, minute = 0) => new Date(2025, 0, 15, hour, minute).getTime();
const NOW = at(10);

function shown(time: number | null | undefined): string {
  if (!time) return 'no time';
  const date = new Date(time);
  return `${date.toDateString().slice(0, 10)} ${date.toTimeString().slice(0, 5)}`;
}

function when(said: string, now = NOW, soonest = false): string {
  const time = parseWhen(said, now, { soonest });
  return `${shown(time?.at)}${time && time.repeat !== 'none' ? ` ${time.repeat}` : ''}`;
}

it.each([
  ['in 10 minutes', 'Wed Jan 15 10:10'],
  ['in an hour', 'Wed Jan 15 11:00'],
  ['in 2 days', 'Fri Jan 17 10:00'],
  ['in half an hour', 'Wed Jan 15 10:30'],
  ['in an hour and a half', 'Wed Jan 15 11:30'],
  ['in two and a half hours', 'Wed Jan 15 12:30'],
  ['in 1 hour and 20 minutes', 'Wed Jan 15 11:20'],
  ['in forty-five minutes', 'Wed Jan 15 10:45'],
  ['in two hours and fifteen minutes', 'Wed Jan 15 12:15'],
  ['in an hour and a quarter', 'Wed Jan 15 11:15'],
  ['in a couple of hours', 'Wed Jan 15 12:00'],
  ['a week from now', 'Wed Jan 22 10:00'],
  ['in a month', 'Sat Feb 15 10:00'],
  ['at 3', 'Wed Jan 15 15:00'],
  ['at 8', 'Wed Jan 15 20:00'],
  ['at 9 tomorrow', 'Thu Jan 16 09:00'],
  ['at 7 p.m.', 'Wed Jan 15 19:00'],
  ['7am', 'Thu Jan 16 07:00'],
  ['half past 4', 'Wed Jan 15 16:30'],
  ['quarter to 9', 'Wed Jan 15 20:45'],
  ['quarter to one', 'Wed Jan 15 12:45'],
  ['at ten to five', 'Wed Jan 15 16:50'],
  ['at 5 past 8', 'Wed Jan 15 20:05'],
  ['at seven forty-five', 'Wed Jan 15 19:45'],
  ['at 24', 'Thu Jan 16 00:00'],
  ['at 25', 'no time'],
  ['at seven thirty', 'Wed Jan 15 19:30'],
  ['tonight', 'Wed Jan 15 20:00'],
  ['tomorrow night', 'Thu Jan 16 20:00'],
  ['this morning', 'Thu Jan 16 09:00'],
  ['on friday', 'Fri Jan 17 09:00'],
  ['next friday', 'Fri Jan 24 09:00'],
  ['on wednesday', 'Wed Jan 22 09:00'],
  ['every day at 8', 'Thu Jan 16 08:00 daily'],
  ['every weekday', 'Thu Jan 16 09:00 weekdays'],
  ['every monday at 5', 'Mon Jan 20 17:00 weekly'],
  ['every day in 10 minutes', 'Thu Jan 16 09:00 daily'],
  ['next week', 'no time'],
  ['on the 20th at 8', 'Mon Jan 20 08:00'],
  ['at 9 on the first of March', 'Sat Mar 01 09:00'],
  ['on the 10th', 'Mon Feb 10 09:00'],
  ['on January 10', 'Sat Jan 10 09:00'],
  ['every month on the 31st', 'Fri Jan 31 09:00 monthly'],
  ['on Monday the 27th', 'Mon Jan 27 09:00'],
  ['tomorrow prepare the June 3 meeting', 'Thu Jan 16 09:00'],
  ['at 5 call about the 20th of May deadline', 'Wed Jan 15 17:00'],
  ['in two days at six', 'Fri Jan 17 18:00'],
  ['on February 30', 'no time'],
  ['at 5 on the 2nd floor', 'Wed Jan 15 17:00'],
  ['بعد ربع ساعة', 'Wed Jan 15 10:15'],
  ['كمان ساعتين', 'Wed Jan 15 12:00'],
  ['بعد ساعة ونص', 'Wed Jan 15 11:30'],
  ['الساعة ٥ ونص بالليل', 'Wed Jan 15 17:30'],
  ['الساعة 5 و 10 دقايق الصبح', 'Thu Jan 16 05:10'],
  ['الساعة سبعة إلا ربع', 'Wed Jan 15 18:45'],
  ['الساعة 12 بالليل', 'Thu Jan 16 00:00'],
  ['بعد بكرة', 'Fri Jan 17 09:00'],
  ['كلم البنك بكرة الساعة 8 الصبح.', 'Thu Jan 16 08:00'],
  ['بكرة بالليل', 'Thu Jan 16 20:00'],
  ['يوم الجمعة الساعة 5', 'Fri Jan 17 17:00'],
  ['كل يوم الساعة 8', 'Thu Jan 16 08:00 daily'],
  ['كل يوم جمعة', 'Fri Jan 17 09:00 weekly'],
  ['كل شهر يوم ٢٠', 'Mon Jan 20 09:00 monthly'],
  ['يوم ١ مارس الساعة ٩', 'Sat Mar 01 09:00'],
  ['بعد ساعة إلا ربع', 'Wed Jan 15 10:45'],
  ['بعد ساعتين وعشر دقايق', 'Wed Jan 15 12:10'],
  ['بعد خمسة وأربعين دقيقة', 'Wed Jan 15 10:45'],
  ['بعد يومين', 'Fri Jan 17 10:00'],
  ['الساعة سبعة إلا خمسة', 'Wed Jan 15 18:55'],
  ['غدا الساعة الخامسة مساء', 'Thu Jan 16 17:00'],
  ['بالليل', 'Wed Jan 15 20:00'],
  ['الساعة الرابعة والنصف مساءً', 'Wed Jan 15 16:30'],
  ['الساعة السابعة إلا ربعًا في الصباح', 'Thu Jan 16 06:45'],
  ['الساعة سبعة ونص إلا خمسة', 'Wed Jan 15 19:25'],
  ['بعد خمس عشرة دقيقة', 'Wed Jan 15 10:15'],
  ['باكر الساعة ثمان الصبح', 'Thu Jan 16 08:00'],
  ['غدا في السادسة مساء', 'Thu Jan 16 18:00'],
  ['الثلاثاء القادم الساعة ١١', 'Tue Jan 21 11:00'],
  ['اجتماع الاتنين الساعة 11', 'Mon Jan 20 11:00'],
  ['٣ شباط الساعة ٥', 'Mon Feb 03 17:00'],
  ['في الخامس من غشت', 'Tue Aug 05 09:00'],
  ['يوم 15/3 الساعة 5', 'Sat Mar 15 17:00'],
  ['بكرا ٨ ونص الصبح', 'Thu Jan 16 08:30'],
  ['كل اثنين الساعة ٩', 'Mon Jan 20 09:00 weekly'],
  ['بعد الظهر', 'Wed Jan 15 14:00'],
  ['يوم ١٠ رمضان', 'no time'],
  ['وافق على ثلاثة عقود', 'no time'],
  ['صباح الخير فكرني اكلم ماما', 'no time'],
])('"%s" is %s', (said, expected) => expect(when(said)).toBe(expected));

it('takes the half of the day from the words beside the hour', () => {
  expect(when('tonight at 9', at(8))).toBe('Wed Jan 15 21:00');
  expect(when('tomorrow morning at 6')).toBe('Thu Jan 16 06:00');
  expect(when('at 6 in the morning')).toBe('Thu Jan 16 06:00');
  expect(when('every evening at 7')).toBe('Wed Jan 15 19:00 daily');
  expect(when('every night at 9')).toBe('Wed Jan 15 21:00 daily');
  expect(when('at 2 tonight')).toBe('Wed Jan 15 14:00');
  expect(when('at 3 call about the morning shift')).toBe('Wed Jan 15 15:00');
  expect(when('wake me up at 9 this evening', at(8), true)).toBe('Wed Jan 15 21:00');
});

it('takes the next such hour on the clock for an alarm', () => {
  expect(when('alarm at 7', NOW, true)).toBe('Wed Jan 15 19:00');
  expect(when('alarm at 7', at(22), true)).toBe('Thu Jan 16 07:00');
  expect(when('set an alarm for 6:30.', NOW, true)).toBe('Wed Jan 15 18:30');
  expect(when('for 10 minutes', NOW, true)).toBe('Wed Jan 15 10:10');
  expect(when('a table for 2 people', NOW, true)).toBe('no time');
});

it.each([
  ['remind me to call the bank at 5', 'reminder', 'to call the bank', 'Wed Jan 15 17:00', false],
  ['note to self: buy milk tomorrow', 'note', 'buy milk tomorrow', 'no time', false],
  ['wake me up at 6', 'reminder', 'wake me up at 6', 'Wed Jan 15 18:00', true],
  ['water the plants every day at 8', 'routine', 'water the plants', 'Thu Jan 16 08:00', false],
  ['remind me every monday to call mom', 'routine', 'remind me to call mom', 'Mon Jan 20 09:00', false],
  ['remind me at flat 3 at 3', 'reminder', 'at flat 3', 'Wed Jan 15 15:00', false],
  ['buy milk', 'note', 'buy milk', 'no time', false],
  ['فكرني أكلم البنك بكرة', 'reminder', 'اكلم البنك', 'Thu Jan 16 09:00', false],
  ['ممكن تذكّرني بكرا بالدواء', 'reminder', 'بالدواء', 'Thu Jan 16 09:00', false],
  ['صحيني الساعة 7 الصبح', 'reminder', 'صحيني الساعة 7 الصبح', 'Thu Jan 16 07:00', true],
])('"%s" is a %s', (said, kind, text, due, alarm) => {
  const thought = parseSpoken(said, NOW);
  expect([thought.kind, thought.text, shown(thought.dueAt), thought.alarm]).toEqual([kind, text, due, alarm]);
});

it.each([
  ['please wake me up at 6 to go running', 'go running'],
  ['set an alarm for 7.', ''],
  ['alarm at 7 please', ''],
  ['wake me at 6 tomorrow', ''],
  ['wake me up in the morning', ''],
  ['set an alarm for 7 am to run', 'run'],
  ['set an alarm for 6 in the evening for the call', 'for the call'],
])('"%s" names the alarm "%s"', (said, label) => expect(alarmLabel(said, NOW)).toBe(label));
