import { describe, expect, it, vi } from 'vitest';
import { timesIn } from './grammar/said-time.ts';
import { momentOf } from './moment.ts';

/** A Wednesday. */
const NOW = '2026-01-14T10:20';

function when(said: string, now = NOW, alarm = false): string {
  const [time] = timesIn(said);
  const moment = time && momentOf(time.said, { now: new Date(now).getTime(), alarm });
  if (!moment) return 'no time';
  const date = new Date(moment.at);
  const facts = [moment.repeat === 'none' ? '' : moment.repeat, moment.onlyOnce ? 'once' : ''];
  return [date.toDateString().slice(0, 10), date.toTimeString().slice(0, 5), ...facts]
    .filter(Boolean)
    .join(' ');
}

describe('a time', () => {
  it.each([
    ['in 10 minutes', 'Wed Jan 14 10:30'],
    ['in an hour and a half', 'Wed Jan 14 11:50'],
    ['in two and a half hours', 'Wed Jan 14 12:50'],
    ['in 1 hour and 20 minutes', 'Wed Jan 14 11:40'],
    ['for one hour twenty', 'Wed Jan 14 11:40'],
    ['in five or ten minutes', 'Wed Jan 14 10:25'],
    ['in half an hour or so', 'Wed Jan 14 10:50'],
    ["in an hour's time", 'Wed Jan 14 11:20'],
    ['a week from now', 'Wed Jan 21 10:20'],
    ['in two days at six', 'Fri Jan 16 18:00'],
    ['at 8', 'Wed Jan 14 20:00'],
    ['around 4', 'Wed Jan 14 16:00'],
    ['at 7 p.m.', 'Wed Jan 14 19:00'],
    ['7am', 'Thu Jan 15 07:00'],
    ['at ten past six', 'Wed Jan 14 18:10'],
    ['quarter to one', 'Wed Jan 14 12:45'],
    ['tomorrow at ten to two', 'Thu Jan 15 13:50'],
    ['tomorrow, 9:00 to 12:00', 'Thu Jan 15 09:00'],
    ['11 to 2 pm', 'Wed Jan 14 11:00'],
    ['this evening at 12', 'Thu Jan 15 00:00'],
    ['on the second Friday', 'Fri Feb 13 09:00'],
    ['on the last day in March', 'Tue Mar 31 09:00'],
    ['in 2028', 'Sat Jan 01 09:00'],
    ['in the last week of March', 'Wed Mar 25 09:00'],
    ['Monday the 27th', 'no time'],
    ['a week after tomorrow', 'Thu Jan 22 09:00'],
    ['at half four', 'Wed Jan 14 16:30'],
    ['at seven forty-five', 'Wed Jan 14 19:45'],
    ['at 07:30', 'Thu Jan 15 07:30'],
    ['at 1740', 'Wed Jan 14 17:40'],
    ['the morning of the 20th', 'Tue Jan 20 09:00'],
    ['at 14h30', 'Wed Jan 14 14:30'],
    ['at quarter past', 'Wed Jan 14 11:15'],
    ['at 20 past', 'Wed Jan 14 11:20'],
    ['quarter to noon', 'Wed Jan 14 11:45'],
    ['ten past midnight', 'Thu Jan 15 00:10'],
    ['730 in the evening', 'Wed Jan 14 19:30'],
    ['in 2 hours, 15 minutes', 'Wed Jan 14 12:35'],
    ['from 2 to 3 pm tomorrow', 'Thu Jan 15 14:00'],
    ['Monday early in the morning', 'Mon Jan 19 09:00'],
    ['on Friday of next week at 3', 'Fri Jan 23 15:00'],
    ['Monday 26th at 3', 'Mon Jan 26 15:00'],
    ['April 14, 2027', 'Wed Apr 14 09:00'],
    ['two days before April 14', 'Sun Apr 12 09:00'],
    ['this time tomorrow', 'Thu Jan 15 10:20'],
    ['today at 9 a.m.', 'no time'],
    ['this morning at 8', 'no time'],
    ['at 25', 'no time'],
    ['at 2 tonight', 'Thu Jan 15 02:00'],
    ['at midnight', 'Thu Jan 15 00:00'],
    ['tomorrow morning at 6', 'Thu Jan 15 06:00'],
    ['next Monday at ten past two', 'Mon Jan 19 14:10'],
    ['a week on Friday', 'Fri Jan 23 09:00'],
    ['next week on Thursday', 'Thu Jan 22 09:00'],
    ['Tuesday 20 at 16:30', 'Tue Jan 20 16:30'],
    ['on the 10th', 'Tue Feb 10 09:00'],
    ['at 9 on the first of March', 'Sun Mar 01 09:00'],
    ['on February 30', 'no time'],
    ['the 28 of this month', 'Wed Jan 28 09:00'],
    ['on the 20th of the next month', 'Fri Feb 20 09:00'],
    ['the first Monday of March 2028', 'Mon Mar 06 09:00'],
    ['the first Monday of March 2025', 'no time'],
    ['2026/3/5 at 5', 'Thu Mar 05 17:00'],
    ['in March', 'Sun Mar 01 09:00'],
    ['mid February', 'Sun Feb 15 09:00'],
    ['at the end of February', 'Sat Feb 28 09:00'],
    ['at Christmas', 'Fri Dec 25 09:00'],
    ['the Monday after next', 'Mon Jan 26 09:00'],
    ['two weeks from Friday', 'Fri Jan 30 09:00'],
    ['in two Fridays', 'Fri Jan 23 09:00'],
    ['a week tomorrow', 'Thu Jan 22 09:00'],
    ['next month on the 3rd', 'Tue Feb 03 09:00'],
    ['the next working day', 'Thu Jan 15 09:00'],
    ['on the first working day of next month', 'Mon Feb 02 09:00'],
    ['at the end of the month', 'Sat Jan 31 09:00'],
    ['the last Friday of the month', 'Fri Jan 30 09:00'],
    ['this weekend', 'Sat Jan 17 09:00'],
    ['the day before the 20th', 'Mon Jan 19 09:00'],
    ['a week before Christmas', 'Fri Dec 18 09:00'],
    ['after the weekend', 'Mon Jan 19 09:00'],
    ['Monday between nine and eleven', 'Mon Jan 19 09:00'],
    ['an hour before the party tomorrow', 'no time'],
    ['half an hour after midnight', 'Thu Jan 15 00:30'],
    ['the evening before the 20th', 'Mon Jan 19 18:00'],
    ['at four, no sorry, five', 'Wed Jan 14 17:00'],
    ['at five, no, six', 'Wed Jan 14 18:00'],
    ['الساعة خمسة لا ستة أكلم أحمد', 'Wed Jan 14 18:00'],
    ['يوم الخميس الخامس عشر من هذا الشهر', 'Thu Jan 15 09:00'],
    ['yesterday at six', 'no time'],
    ['you may call 5 times', 'no time'],
    ['every night', 'Wed Jan 14 20:00 daily'],
    ['every weekday at 8', 'Thu Jan 15 08:00 weekdays'],
    ['Monday to Friday at 8', 'Thu Jan 15 08:00 weekdays'],
    ['every school day at 8', 'Thu Jan 15 08:00 weekdays'],
    ['كل يوم مدرسة الساعة 2', 'Wed Jan 14 14:00 weekdays'],
    ['on Mondays', 'Mon Jan 19 09:00 weekly'],
    ['Sunday mornings', 'Sun Jan 18 09:00 weekly'],
    ['from Monday every day at 8', 'Mon Jan 19 08:00 daily'],
    ['this time next week', 'Wed Jan 21 10:20'],
    ['on weekday mornings', 'Thu Jan 15 09:00 weekdays'],
    ['every first of the month', 'Sun Feb 01 09:00 monthly'],
    ['every half hour', 'Wed Jan 14 10:50 once'],
    ['every day at 8 pm until Friday', 'Wed Jan 14 20:00 daily'],
    ['every Thursday starting next week', 'Thu Jan 22 09:00 weekly'],
    ['at the end of every month', 'Sat Jan 31 09:00 monthly'],
    ['every month on the last day', 'Sat Jan 31 09:00 monthly'],
    ['on the 31st of every month', 'Sat Jan 31 09:00 monthly'],
    ['every third day', 'Sat Jan 17 09:00 once'],
    ['the 3rd Friday of every month', 'Fri Jan 16 09:00 once'],
    ['hourly', 'Wed Jan 14 11:20 once'],
    ['every two hours', 'Wed Jan 14 12:20 once'],
    ['every eight hours starting at 2 pm', 'Wed Jan 14 14:00 once'],
    ["at nine o'clock of the evening", 'Wed Jan 14 21:00'],
    ['twice a day', 'Wed Jan 14 22:20 once'],
    ['the first Monday of every month', 'Mon Feb 02 09:00 once'],
    ['every day except Saturday and Sunday', 'Thu Jan 15 09:00 weekdays'],
    ['every day at 8, but not at the weekend', 'Thu Jan 15 08:00 weekdays'],
    ['every other Friday', 'Fri Jan 16 09:00 fortnightly'],
    ['every second Friday', 'Fri Jan 16 09:00 fortnightly'],
    ['every two weeks', 'Wed Jan 28 09:00 fortnightly'],
    ['every second Friday of the month', 'Fri Feb 13 09:00 once'],
    ['الساعة ٥ ونص بالليل', 'Wed Jan 14 17:30'],
    ['الساعة سبعة ونص إلا خمسة', 'Wed Jan 14 19:25'],
    ['في الخامسة إلا ربعًا', 'Wed Jan 14 16:45'],
    ['بكرا عالتسعة الصبح', 'Thu Jan 15 09:00'],
    ['باجر العصر', 'Thu Jan 15 16:00'],
    ['باچر الساعة 4', 'Thu Jan 15 16:00'],
    ['يوم الخميس الأسبوع الجاي الساعة 3', 'Thu Jan 22 15:00'],
    ['الساعة الثانية عشر', 'Wed Jan 14 12:00'],
    ['١٤ أبريل سنة ٢٠٢٧', 'Wed Apr 14 09:00'],
    ['بعد تلت ساعة', 'Wed Jan 14 10:40'],
    ['بعد تلت ساعات', 'Wed Jan 14 13:20'],
    ['بعد ساعة وعشرة', 'Wed Jan 14 11:30'],
    ['لمدة ساعة وعشرين دقيقة', 'Wed Jan 14 11:40'],
    ['بعد خمسطعش دقيقة', 'Wed Jan 14 10:35'],
    ['كمان ساعتين ونص', 'Wed Jan 14 12:50'],
    ['الجمعة 3 الفجر', 'Fri Jan 16 03:00'],
    ['الأربعاء الجاي', 'Wed Jan 21 09:00'],
    ['يوم خمسة وعشرين', 'Sun Jan 25 09:00'],
    ['يوم عشرين تلاتة الساعة ستة', 'Fri Mar 20 18:00'],
    ['يوم عشرين على تلاتة', 'Fri Mar 20 09:00'],
    ['يوم 20-3', 'Fri Mar 20 09:00'],
    ['يوم عشرين عشرة الصبح', 'Tue Jan 20 10:00'],
    ['الخميس الأخير من شهر أبريل', 'Thu Apr 30 09:00'],
    ['يوم ١ مارس الساعة ٩', 'Sun Mar 01 09:00'],
    ['يوم عشرة في كل شهر', 'Tue Feb 10 09:00 monthly'],
    ['قبل الاجتماع بربع ساعة', 'no time'],
    ['كل اتنين الساعة ٩', 'Mon Jan 19 09:00 weekly'],
    ['يوم ١٠ رمضان', 'Fri Feb 27 09:00'],
    ['قبل العيد بأسبوع', 'Fri Mar 13 09:00'],
    ['بعد العيد بأسبوع', 'Fri Mar 27 09:00'],
    ['قبل رمضان بأسبوعين', 'Wed Feb 04 09:00'],
    ['قبل ميعاد الساعة اتنين بعشر دقايق', 'Wed Jan 14 13:50'],
    ['بعد ساعة ونص وخمسة', 'Wed Jan 14 11:55'],
    ['بالليل قبل ما أنام', 'Wed Jan 14 22:00'],
    ['الثلاثاء في الرابعة عصرًا قبل الموعد بساعة', 'Tue Jan 20 15:00'],
    ['الأحد العصر الساعة خمس', 'Sun Jan 18 17:00'],
    ['نص الشهر الجاي', 'Sun Feb 15 09:00'],
    ['ليلة العيد', 'Thu Mar 19 20:00'],
    ['تاني يوم العيد', 'Sat Mar 21 09:00'],
    ['الساعة تسعة يوم الجمعة', 'Fri Jan 16 09:00'],
    ['يوم الاثنين ١٩ يناير الضهر', 'Mon Jan 19 12:00'],
    ['الجمعة بعد الصلاة', 'Fri Jan 16 12:00'],
    ['قبل يوم عشرين', 'Tue Jan 20 09:00'],
    ['الساعة إحدى عشر بالليل', 'Wed Jan 14 23:00'],
    ['بعد صلاة الجمعة', 'Fri Jan 16 12:00'],
    ['آخر يوم عمل في الشهر', 'Fri Jan 30 09:00'],
    ['الجمعة اللي بعد الجاية', 'Fri Jan 23 09:00'],
    ['زي دلوقتي بكرة', 'Thu Jan 15 10:20'],
    ['وافق على ثلاثة عقود', 'no time'],
    ['صباح الخير', 'no time'],
  ])('"%s" is %s', (said, expected) => expect(when(said)).toBe(expected));

  it.each([
    ['today', '2026-01-14T10:20', 'Wed Jan 14 11:20'],
    ['this afternoon', '2026-01-14T14:15', 'Wed Jan 14 15:15'],
    ['tonight', '2026-01-14T21:00', 'Wed Jan 14 22:00'],
    ['tonight', '2026-01-14T23:30', 'Wed Jan 14 23:59'],
    ['at one', '2026-01-14T23:50', 'Thu Jan 15 01:00'],
    ['next Monday', '2026-01-18T17:30', 'Mon Jan 19 09:00'],
    ['on Wednesday', '2026-01-14T10:20', 'Wed Jan 21 09:00'],
    ['tomorrow at 7', '2026-01-15T00:40', 'Thu Jan 15 07:00'],
    ['tomorrow at 9', '2026-01-15T03:49', 'Fri Jan 16 09:00'],
  ])('"%s" said at %s stays on the day that was meant: %s', (said, now, expected) => {
    expect(when(said, now)).toBe(expected);
  });

  it('without its half of the day is the next one on the clock for an alarm', () => {
    expect(when('at 7', '2026-01-14T22:00', true)).toBe('Thu Jan 15 07:00');
    expect(when('at 5 on Friday', NOW, true)).toBe('Fri Jan 16 05:00');
    expect(when('at 5 on Friday')).toBe('Fri Jan 16 17:00');
  });
});

it('knows the weekend and the prayers of where the user lives', () => {
  vi.stubEnv('TZ', 'Africa/Cairo');
  expect(when('كل أيام العمل الساعة ٨', '2026-01-15T10:00')).toBe('Sun Jan 18 08:00 weekdays');
  expect(when('من الأحد للخميس')).toBe('Thu Jan 15 09:00 weekdays');
  expect(when('أول ما يبدأ الدوام الأسبوع الجاي')).toBe('Sun Jan 18 09:00');
  expect(when('نهاية الأسبوع')).toBe('Thu Jan 15 09:00');
  expect(when('بعد العصر بربع ساعة')).toBe('Wed Jan 14 15:12');
  expect(when('قبل لا يأذن المغرب بعشر دقايق')).toBe('Wed Jan 14 17:06');
  expect(when('بعد العصر', '2026-07-14T10:20')).toBe('Tue Jul 14 16:37');
  // Ramadan, and a day of no fasting
  expect(when('بعد الفطار بنص ساعة', '2026-02-25T10:20')).toBe('Wed Feb 25 18:21');
  expect(when('الساعة تسعة بعد الفطار', '2026-02-25T10:20')).toBe('Wed Feb 25 21:00');
  expect(when('بعد الفطار')).toBe('Thu Jan 15 09:00');
  vi.stubEnv('TZ', 'Europe/London');
  expect(when('الفجر')).toBe('Thu Jan 15 05:00');
});
