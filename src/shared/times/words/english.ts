// How English says times, also as a second language.
import { DAY_NAMES } from '../../basics/time.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../language/english-numbers.ts';
import { splitWords } from '../../text/strings.ts';
import type { TimeWords } from './time-words.ts';

const MONTHS = splitWords(`
  january,jan february,feb march,mar april,apr may june,jun july,jul august,aug september,sept,sep october,oct
  november,nov december,dec`);
const BELOW_TWENTY = splitWords(`
  first second third fourth fifth sixth seventh eighth ninth tenth eleventh twelfth thirteenth fourteenth fifteenth
  sixteenth seventeenth eighteenth nineteenth`);
/** From "first" to "thirty first". */
const ORDINALS = [
  ...BELOW_TWENTY,
  'twentieth',
  ...BELOW_TWENTY.slice(0, 9).map((ordinal) => `twenty ${ordinal}`),
  'thirtieth',
  'thirty first',
];

const WEEKDAYS = DAY_NAMES.map((name) => name.toLowerCase());

export const ENGLISH: TimeWords = {
  day: [
    ['today', 0],
    ['tomorrow,tmrw', 1],
    ['day after tomorrow,the day after tomorrow,after tomorrow,overmorrow', 2],
  ],
  weekday: WEEKDAYS.map((name, day) => [name, day] as const),
  weekdayBeside: [],
  weekdays: WEEKDAYS.map((name, day) => [`${name}s`, day] as const),
  weekdayEach: [],
  month: MONTHS.map((names, month) => [names, month] as const),
  number: [...NUMBERS_BELOW_HUNDRED].map(([word, value]) => [word, value] as const),
  count: [
    ['a,an', 1],
    ['a couple,a couple of,couple of', 2],
    ['a few', 3],
  ],
  namedHour: [],
  ordinal: ORDINALS.map((ordinal, place) => [ordinal, place + 1] as const),
  fraction: [
    ['half,a half', 30],
    ['quarter,a quarter', 15],
    ['three quarters', 45],
  ],
  unit: [
    ['second,seconds,sec,secs', 'second'],
    ['minute,minutes,min,mins', 'minute'],
    ['hour,hours,hr,hrs', 'hour'],
    ['day,days', 'day'],
    ['week,weeks', 'week'],
    ['month,months', 'month'],
    ['year,years', 'year'],
  ],
  length: [
    ['fortnight,a fortnight', [2, 'week']],
    ['an hour,hour', [1, 'hour']],
  ],
  part: [
    ['first thing,the morning', 'morning'],
    ['noon,midday,lunchtime,lunch time,lunch', 'noon'],
    ['the afternoon', 'afternoon'],
    ['end of the day,end of day,the end of the day,close of business', 'closing'],
    ['the evening', 'evening'],
    ['midnight', 'midnight'],
    ['breakfast', 'breakfast'],
    ['dinner,supper', 'dinner'],
    ['bed,bedtime,going to bed,i go to bed', 'bedtime'],
  ],
  partBeside: [
    ['morning', 'morning'],
    ['afternoon', 'afternoon'],
    ['evening', 'evening'],
    ['night', 'night'],
  ],
  partToday: [
    ['this morning', 'morning'],
    ['this afternoon', 'afternoon'],
    ['this evening', 'evening'],
    ['tonight,this night', 'night'],
  ],
  prayer: [
    ['fajr,dawn', 'fajr'],
    ['dhuhr,zuhr', 'dhuhr'],
    ['asr', 'asr'],
    ['maghrib,sunset', 'maghrib'],
    ['isha', 'isha'],
  ],
  praying: 'prayer,prayers',
  halfOfDay: [
    ['am,a m', 'am'],
    ['pm,p m', 'pm'],
  ],
  period: [
    ['next week', ['week', 1]],
    ['next month', ['month', 1]],
    ['next year', ['year', 1]],
  ],
  repeat: [
    ['daily,nightly', 'day'],
    ['weekdays,on weekdays,on week days', 'workday'],
    ['weekly', 'week'],
    ['monthly', 'month'],
    ['yearly,annually', 'year'],
  ],
  at: "when it is,when it's,when the clock says,at,around,at about,at around,about,by,at exactly,at the",
  near: 'for,till,until,to,before,in the,after',
  oClock: "o'clock,oclock,o clock,h,hours,sharp,hundred",
  past: 'past,after',
  to: 'to,til,till',
  plus: '',
  plusPart: 'and',
  less: 'less,minus',
  half: 'half',
  more: 'more,extra,other',
  by: '',
  on: 'on,for,from,by,until,till,before,at,in',
  the: 'the',
  of: 'of,in',
  this: 'this,this coming',
  next: 'next',
  coming: '',
  weekend: 'weekend',
  end: 'end of,the end of,at the end of,by the end of,the last day of,on the last day of,last day of',
  start:
    'beginning of,the beginning of,start of,the start of,at the beginning of,at the start of,the first day of',
  middle: 'the middle of the month,middle of the month,mid month,in the middle of the month',
  last: 'last',
  dayNumber: 'day,the day,on day',
  inMonth: 'in,during,next,by,early in',
  gone: 'yesterday,last night,last week,last month,last year,this morning already',
  goneAfter: 'ago',
  workday: 'weekday,week day,working day,workday,work day',
  in: 'in,after,within,in another,in about',
  fromNow: 'from now,from today,time,later,from this moment',
  inMinutes: 'in',
  aBit: 'a bit,a little,a while,a little while',
  before: 'before,earlier,ahead,prior to,beforehand',
  after: 'after',
  that: 'it,that,this,then',
  except: 'except,but not,except on',
  times: [
    ['once', 1],
    ['twice', 2],
  ],
  place: [],
  one: 'one',
  timesWord: 'times',
  per: 'a,per,every,each',
  every: 'every,each,all the,every single,of every,of each',
  other: 'other,second',
  from: 'from,every,each',
  until: 'to,till,until,through',
  and: 'and,and on,and at',
  insteadOf: 'instead of,rather than,and not',
  greeting: '',
  rather: `no,no sorry,sorry,no wait,wait,actually,no make that,make that,make it,actually make that,actually make it,
    actually no,i mean,or rather,sorry i mean,no i mean,no actually`,
  purpose: 'to,that,about,for,so,because,and,please',
  noDay: 'floor,street,avenue,page,day,days,hour,hours,minutes,time,times,one,half,people',
};
