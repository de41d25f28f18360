import { describe, expect, it } from 'vitest';
import { alarmsToCancel } from './cancelling.ts';
import { answerToAlarm } from './ringing.ts';
import { thoughtsIn } from './thoughts.ts';

/** A Wednesday. */
const NOW = new Date(2026, 0, 14, 10, 20).getTime();

function shown(at: number): string {
  const date = new Date(at);
  return `${date.toDateString().slice(0, 3)} ${date.getDate()} ${date.toTimeString().slice(0, 5)}`;
}

const thoughts = (said: string) =>
  thoughtsIn(said, NOW).map(({ kind, what, times }) =>
    [kind, what, ...times.map(({ at }) => shown(at))].filter(Boolean).join(' | '),
  );

describe('when to remind stands beside the request or at its end', () => {
  it.each([
    [
      "Remind me tomorrow to prepare for Friday's meeting",
      ["reminder | prepare for Friday's meeting | Thu 15 09:00"],
    ],
    [
      'Remind me at 4 to confirm the visit on Friday',
      ['reminder | confirm the visit on Friday | Wed 14 16:00'],
    ],
    ['Remind me at 5 to call Ben tomorrow', ['reminder | call Ben | Thu 15 17:00']],
    [
      'Remind me to leave half an hour before the meeting at 4',
      ['reminder | leave half an hour before the meeting at 4 | Wed 14 15:30'],
    ],
    ['Remind me to call Ben 1-3 pm', ['reminder | call Ben | Wed 14 13:00']],
    ['Remind me on Friday, 2 to 3, about the optician', ['reminder | the optician | Fri 16 14:00']],
    ['Set an alarm for 5 minutes from now', ['alarm | Wed 14 10:25']],
    ['Set a timer for 10', ['alarm | Wed 14 10:30']],
    ['Set alarms for 5 and 10 minutes', ['alarm | Wed 14 10:25 | Wed 14 10:30']],
    ['Remind me to, uh, email Um Ahmed at 5', ['reminder | email Um Ahmed | Wed 14 17:00']],
    ['Reminder: call Ben tomorrow at 5', ['reminder | call Ben | Thu 15 17:00']],
    ['Reminder to call Ben tomorrow at 5', ['reminder | call Ben | Thu 15 17:00']],
    ['Reminder emails go out on Friday', ['note | Reminder emails go out on Friday']],
    ['تذكير: أكلم بن بكرة الساعة خمسة', ['reminder | أكلم بن | Thu 15 17:00']],
    [
      'Remind me tonight to pack for the flight tomorrow',
      ['reminder | pack for the flight tomorrow | Wed 14 20:00'],
    ],
    ['ذكرني الليلة أجهز لاجتماع بكرة', ['reminder | أجهز لاجتماع بكرة | Wed 14 20:00']],
    ['Remind me again tomorrow to call Ben', ['reminder | call Ben | Thu 15 09:00']],
    ['Remind me to call Ben tomorrow before lunch', ['reminder | call Ben | Thu 15 12:00']],
    ['Remind me to call Ben. Tomorrow. At five.', ['reminder | call Ben | Thu 15 17:00']],
    ['In twenty minutes. Remind me to turn the rice.', ['reminder | turn the rice | Wed 14 10:40']],
    ['فكرني أحضر محاضرة الساعة 2 بكرة الساعة 1', ['reminder | أحضر محاضرة الساعة 2 | Thu 15 13:00']],
    [
      'Remind me on Thursday that the rent is due at five',
      ['reminder | the rent is due at five | Thu 15 09:00'],
    ],
    ['Remind me that tomorrow is bin day, tonight at 9', ['reminder | tomorrow is bin day | Wed 14 21:00']],
    ['Tomorrow at ten, remind me to feed the cat.', ['reminder | feed the cat | Thu 15 10:00']],
    [
      'I fly on Friday at ten, remind me two hours before.',
      ['reminder | I fly on Friday at ten | Fri 16 08:00'],
    ],
    ['The call moved to 3, so remind me at quarter to', ['reminder | The call moved to 3 | Wed 14 14:45']],
    [
      'Remind me to take my pills at 8 a.m. and 9 p.m.',
      ['reminder | take my pills | Thu 15 08:00 | Wed 14 21:00'],
    ],
    [
      'فكرني آخد الدوا الساعة 8 الصبح و4 العصر و12 بالليل',
      ['reminder | آخد الدوا | Thu 15 08:00 | Wed 14 16:00 | Thu 15 00:00'],
    ],
    [
      'Remind me to take the pill at 8 am and 4 pm and midnight',
      ['reminder | take the pill | Thu 15 08:00 | Wed 14 16:00 | Thu 15 00:00'],
    ],
    [
      'Remind me at noon to eat and at five to call Sam',
      ['reminder | eat | Wed 14 12:00', 'reminder | call Sam | Wed 14 17:00'],
    ],
    [
      'Remind me every Monday and Wednesday at 6 pm to swim',
      ['reminder | swim | Wed 14 18:00 | Mon 19 18:00'],
    ],
    [
      'Wake me up tomorrow at 7 and remind me at 8 to take the pill',
      ['alarm | Thu 15 07:00', 'reminder | take the pill | Thu 15 08:00'],
    ],
    ['Remind me on Tuesday and Thursday to call Ben', ['reminder | call Ben | Tue 20 09:00 | Thu 15 09:00']],
    ['Remind me at 5:30 p.m. to feed the cat', ['reminder | feed the cat | Wed 14 17:30']],
    [
      'Remind me to boil eggs for ten minutes at six',
      ['reminder | boil eggs for ten minutes | Wed 14 18:00'],
    ],
    ['Remind me to read page 4 on day 5 in ten minutes', ['reminder | read page 4 on day 5 | Wed 14 10:30']],
    ['Remind me in an hour and at six to stretch', ['reminder | stretch | Wed 14 11:20 | Wed 14 18:00']],
    ['Set a reminder for me to call Ben for six', ['reminder | call Ben | Wed 14 18:00']],
    ['Remind me about this again tomorrow', ['reminder | Thu 15 09:00']],
    ['نبهني سبع ونص آخذ الدوا', ['reminder | آخذ الدوا | Wed 14 19:30']],
    [
      'لا تخليني أنسى عزيمة خالي، يوم الجمعة بعد المغرب، ذكرني الساعة ٣',
      ['reminder | عزيمة خالي | Fri 16 15:00'],
    ],
    ['فكرني النهارده خمسة ونص إن الباص بيعدي', ['reminder | الباص بيعدي | Wed 14 17:30']],
    ['عندي دكتور الخميس الساعة ستة بالليل، ابقى فكرني', ['reminder | عندي دكتور | Thu 15 18:00']],
    ['حط لي تذكير الساعة تسع بالليل آخذ الدوا', ['reminder | آخذ الدوا | Wed 14 21:00']],
  ])('%s', (said, expected) => expect(thoughts(said)).toEqual(expected));
});

it.each([
  ['Remind me to read chapter five tomorrow', 'read chapter five | Thu 15 09:00'],
  ['Remind me to do exercise 3 tomorrow morning', 'do exercise 3 | Thu 15 09:00'],
  ['Remind me to take pill number 2 at night', 'take pill number 2 | Wed 14 20:00'],
  ['Remind me to call extension 12 tomorrow at 9', 'call extension 12 | Thu 15 09:00'],
  ['Remind me to book a table for 2 on Friday at 8 pm', 'book a table for 2 | Fri 16 20:00'],
  ['Remind me to charge my Galaxy S24 tonight', 'charge my Galaxy S24 | Wed 14 20:00'],
  ['Remind me to read pages 4 to 9 tomorrow evening', 'read pages 4 to 9 | Thu 15 18:00'],
  ["Remind me about the parents' evening on Thursday", "the parents' evening | Thu 15 09:00"],
  ['فكرني أتفرج على الحلقة 3 بالليل', 'أتفرج على الحلقة 3 | Wed 14 20:00'],
  // After any other noun a half of the day makes it an hour.
  ['Remind me to call mom 5 pm', 'call mom | Wed 14 17:00'],
  ['فكرني أكلم ماما خمسة العصر', 'أكلم ماما | Wed 14 17:00'],
])('a number that names or counts something is no hour: "%s"', (said, expected) =>
  expect(thoughts(said)).toEqual([`reminder | ${expected}`]),
);

it.each([
  ['Remind me on Tuesday to send the papers, no, on Wednesday.', 'send the papers | Wed 21 09:00'],
  ['فكرني يوم التلات أبعت المستندات، لا لا، يوم الأربع الجاي.', 'أبعت المستندات | Wed 21 09:00'],
  ['Remind me at six to call Ben. No, hang on, make it half past.', 'call Ben | Wed 14 18:30'],
  ['كل يوم قبل ما أنام، يعني الساعة حداشر، فكرني آخذ الدوا', 'آخذ الدوا | Wed 14 23:00'],
])('what was said last counts: "%s"', (said, expected) =>
  expect(thoughts(said)).toEqual([`reminder | ${expected}`]),
);

it.each([
  ['Bins go out every Tuesday night, nag me about it at eight.', ['Tue 20 20:00 weekly']],
  [
    'عندي جيم كل حد وتلات الساعة سبعة بالليل، نبهني قبلها بساعة',
    ['Sun 18 18:00 weekly', 'Tue 20 18:00 weekly'],
  ],
  ['Standup is every weekday at ten, remind me the day before', ['Wed 14 10:21 none']],
  ['Remind me to stretch every day in 10 minutes', ['Thu 15 09:00 daily']],
])('comes as often as what it is about: "%s"', (said, expected) => {
  const times = thoughtsIn(said, NOW).flatMap((thought) => thought.times);
  expect(times.map(({ at, repeat }) => `${shown(at)} ${repeat}`)).toEqual(expected);
});

it('may be one of two things that are asked for', () => {
  const [thought] = thoughtsIn('Book a table for two and remind me at five', NOW);
  expect(thought).toMatchObject({ what: 'Book a table for two', mayBeTwo: true });
});

it.each([
  ['Wake me up at 7 or 7:30', 'alarm | Thu 15 07:00'],
  ['Remind me about the 3 pm meeting', 'reminder | the 3 pm meeting | Wed 14 15:00'],
  ['Remind me to order a taxi for six', 'reminder | order a taxi for six'],
])('where it is not sure, the earliest time that was named is the guess: "%s"', (said, expected) => {
  expect(thoughts(said)).toEqual([expected]);
  expect(thoughtsIn(said, NOW)).toMatchObject([{ sure: false }]);
});

describe('a request is sure', () => {
  const isSure = (said: string) => thoughtsIn(said, NOW).every(({ sure }) => sure);
  it.each([
    'Remind me at 5 to buy milk, two pears and one more lemon, no sugar',
    'Remind me tonight to ask Ben about Thursday and Friday',
    'Remind me and Sara about the meeting at five',
    'Set alarms for 5 and 10 minutes',
    'Remind me to read for 20 minutes tonight',
    'Remind me at 5 to book a table for 6 on Saturday',
    'Remind me at 5 to call Ben today',
    'Remind me on Friday at 8 to call Ben',
    'Remind me to call extension 12 at 5',
    'Remind me tomorrow to be on time',
    'Remind me every Sunday at 7 to plan for next week',
    'صحيني قبل الفجر بنص ساعة',
    'Wake me up at 7 and wake me up at 7:30',
    'Remind me tomorrow to take the bus instead',
    'If you could, remind me tomorrow to call Ben',
    'Remind me of the meeting, please',
    'Remember to me the meeting, is the Tuesday at 16:30, tell me one hour before',
    'ذكرني بعد الغد وليس غدًا بإرسال الطلب',
    'فكرني يوم 25 يناير إن البنك أجازة، يعني أسحب فلوس قبلها بيوم',
  ])('when nothing is left that says when: "%s"', (said) => expect(isSure(said)).toBe(true));
  it.each([
    ['a second hour alone', 'الساعة خمسة نبهني عشان الولاد وستة عشان الأكل'],
    ['only the time of something else', 'Remind me to tell Ali the call moved from Monday to Thursday'],
    ['a second thing with its hour', 'الساعة اتنين فكرني أطفي على الفراخ، وأربعة أجيب الولاد'],
    ['another one', 'Start a timer for the rice, 18 minutes, and another for the eggs, 7'],
    ['a number of times', 'Remind me twice tomorrow to take the pill'],
    ['times of the day that were not said', 'Remind me twice a day to take the pill'],
    ['a time that would be too late', 'Remind me to renew the visa before the 20th'],
    ['a morning that would be too late', 'Remind me to renew the visa before Friday morning'],
    ['the time of what it has to come before', 'Remind me to pack the night before the flight on Friday'],
    ['an hour that would be too late', 'ذكرني أطلع قبل الساعة خمسة'],
    ['an event in either half of the day', 'Dinner with Sara on Friday at 8'],
    ['an event that is to be reminded of', 'Remind me about dinner on Friday at 8'],
    ['a day that may be that of the matter', 'Remind me at nine to pack for the flight tomorrow'],
    ['an alarm without an hour', 'Wake me up tomorrow morning'],
    ['an early alarm', 'صحيني بدري بكرة'],
    ['the hour at which others open', 'Remind me to call the dentist when they open at 9'],
    ['a correction', 'Tomorrow, no, the other day, at eleven, remind me to call Ben'],
    ['only the time of an event', 'My flight is tomorrow at nine, remind me to bring the charger'],
    ['a later choice', 'Remind me Wednesday week to renew the pass, or the day before'],
    ['a choice', 'Remind me Friday or Saturday to wash the car'],
    ['only the time of what is to be done', 'Remind me to order a taxi for six'],
    ['only the day of what is to be done', 'Remind me to reply to the mail from Monday'],
    ['a length and a day', 'Remind me in two weeks on Monday to call Ben'],
    ['both of them first', 'In two weeks on Monday remind me to call Ben'],
    ['a change of what was set', 'Put my alarm back an hour'],
    ['a number beside it that may be its hour', 'Remind me to lock the door 10 tonight'],
    ['a second end', 'Remind me on August 10 to August 12 to water the plants'],
    ['a time of the past', 'Remind me 2 hours ago to call Ben'],
    ['another time in its place', 'Set my alarm for 7 instead of 6'],
    ['"instead" behind it', 'Remind me about that tomorrow instead'],
    ['a time that is not meant', 'Remind me at half five, not half six, to call Ben'],
    ['a number that corrects a length', 'Set a timer for ten minutes, no wait, fifteen'],
    ['another time in what is to be done', 'Remind me that tomorrow is bin day, tonight at 9'],
    ['a number beside its day', 'Remind me to bring 3 tomorrow'],
    ['days to choose from', 'Remind me between Monday and Wednesday to call the vet'],
    ['days that no rule reads', 'Remind me in the next 3 days to call the vet'],
    ['what is only called by its hour', "Remind me about my 10 o'clock tomorrow"],
    ['a condition', 'If it rains tomorrow, remind me to take an umbrella'],
    ['a place where it is to be put', 'Add an alarm to the shopping list for Saturday'],
    ['something that is only called so', 'Schedule a reminder email to Tom for Friday at nine'],
    ['a time that no clock knows', 'Remind me to send the notes once the meeting is over'],
    ['an event that no clock knows', 'Wake me up when the bread is done'],
    ['how many days it is for', 'Remind me for the next 5 days at 9 to take the pill'],
    ['the same behind its hour', 'Wake me up at 6 for the next three days'],
    ['"in a day" that is "check in" and "a day before"', 'Remind me to check in a day before my flight'],
    ['a week that it is for', 'Remind me to take the pill at 8 for a week'],
    ['the same in Arabic', 'ذكرني كل يوم الساعة 8 لمدة أسبوع آخد الدوا'],
    ['two times before it', 'My exam is on the 20th at 9, remind me the day before and an hour before'],
    ['several days before it', 'My lectures are on Sunday and Tuesday at 9, remind me half an hour before'],
    ['either half of the day', 'The dentist is on Tuesday at seven, remind me two hours before'],
    ['a place', 'Remind me when I get home to plug in the drill'],
    ['a time that was never said', 'Remind me at the usual time to call Ben'],
    ['a time elsewhere', 'Remind me on the day to bring cake'],
    ['a time that is past', 'Remind me today at 9 a.m. to call Ben'],
  ])('but not with %s: "%s"', (_, said) => expect(isSure(said)).toBe(false));
});

describe('one breath is taken apart', () => {
  it.each([
    [
      'Remind me to call Ben on Tuesday and Sam on Thursday',
      ['reminder | call Ben | Tue 20 09:00', 'reminder | Sam | Thu 15 09:00'],
    ],
    [
      'ذكرني أرسل الفاتورة الأحد وأتصل بالعميل الاثنين',
      ['reminder | أرسل الفاتورة | Sun 18 09:00', 'reminder | أتصل بالعميل | Mon 19 09:00'],
    ],
    [
      'Set a reminder for 5 to feed the dog and another one for 9 to lock the door',
      ['reminder | feed the dog | Wed 14 17:00', 'reminder | lock the door | Wed 14 21:00'],
    ],
    [
      'Buy milk and eggs. Remind me to call the bank at 5. New note, Dr. Lee comes Friday.',
      [
        'note | Buy milk and eggs.',
        'reminder | call the bank | Wed 14 17:00',
        'note | Dr. Lee comes Friday.',
      ],
    ],
    [
      'ذكّرني يوم الخميس بالاتصال بالمحامي ويوم الأحد بتوقيع التوكيل',
      ['reminder | الاتصال بالمحامي | Thu 15 09:00', 'reminder | توقيع التوكيل | Sun 18 09:00'],
    ],
    [
      'Remind me on Thursday to call the lawyer, Sunday to sign the papers',
      ['reminder | call the lawyer | Thu 15 09:00', 'reminder | sign the papers | Sun 18 09:00'],
    ],
    [
      'The exam is on 22 January, remind me before two days to learn the signs',
      ['note | The exam is on 22 January', 'reminder | learn the signs | Tue 20 09:00'],
    ],
    [
      'Note that Ben comes on Friday, and remind me on Thursday night to tidy up',
      ['note | Note that Ben comes on Friday', 'reminder | tidy up | Thu 15 20:00'],
    ],
    [
      'ذكرني الخميس الصباح أودي السيارة للورشة وبالليل أجيبها',
      ['reminder | أودي السيارة للورشة | Thu 15 09:00', 'reminder | أجيبها | Thu 15 20:00'],
    ],
    [
      'In three days I must call the embassy, remind me of that',
      ['reminder | I must call the embassy | Sat 17 10:20'],
    ],
    ['Wake me at 6:45 on weekdays and 9 at the weekend', ['alarm | Thu 15 06:45 | Sat 17 09:00']],
    [
      'Remind me at five and again an hour later to stretch',
      ['reminder | stretch | Wed 14 17:00 | Wed 14 18:00'],
    ],
    [
      'Wake me up at 6 and remind me at 7 to take the pill',
      ['alarm | Thu 15 06:00', 'reminder | take the pill | Thu 15 07:00'],
    ],
    ['wake me up at 7 and wake me up at 7:30', ['alarm | Thu 15 07:00', 'alarm | Thu 15 07:30']],
    ['صحيني أنا وابني الساعة خمسة', ['alarm | أنا وابني | Thu 15 05:00']],
    ['wake me up at 2', ['alarm | Wed 14 14:00']],
    ['Two alarms for Friday: seven and quarter past seven', ['alarm | Fri 16 07:00 | Fri 16 07:15']],
    [
      'The dentist has moved to the 24th at half past three, remind me the day before',
      ['reminder | The dentist has moved to the 24th at half past three | Fri 23 15:30'],
    ],
    ['فكرني الجمعة الجاية الساعة وحدة ونص الظهر غدا عند عمي', ['reminder | غدا عند عمي | Fri 16 13:30']],
    ['set alarms for 6, 6:10 and 6:20', ['alarm | Wed 14 18:00 | Wed 14 18:10 | Wed 14 18:20']],
    [
      'The dog has his tablet at noon and at eight in the evening, please remind me',
      ['reminder | The dog has his tablet | Wed 14 12:00 | Wed 14 20:00'],
    ],
    [
      'Set alarms for 5 am, 5:10 and another for 5:20',
      ['alarm | Thu 15 05:00 | Thu 15 05:10 | Thu 15 05:20'],
    ],
    [
      'Remind me at 8 in the morning and 4 to take the pill',
      ['reminder | take the pill | Thu 15 08:00 | Wed 14 16:00'],
    ],
    ['Set a timer for 10 minutes', ['alarm | Wed 14 10:30']],
    ['I need to wake up at 5 tomorrow', ['alarm | Thu 15 05:00']],
    ['I have to be up by 5:45 tomorrow. Set an alarm.', ['alarm | Thu 15 05:45']],
    ['Set an alarm and wake me up at 6:30', ['alarm | Thu 15 06:30']],
    ['Set an alarm to wake me up at 7', ['alarm | Thu 15 07:00']],
    ['متخلنيش أنسى أكلم البنك بكرة الصبح', ['reminder | أكلم البنك | Thu 15 09:00']],
    ['حطلي ريمايندر الساعة اتنين', ['reminder | Wed 14 14:00']],
    ['لازم تفكرني بكرة الساعة خمسة', ['reminder | Thu 15 17:00']],
    ['مهم تفكرني بكرة أكلم خالي', ['reminder | أكلم خالي | Thu 15 09:00']],
    ['متنساش ميعاد البنك بكرة الساعة خمسة', ['reminder | ميعاد البنك | Thu 15 17:00']],
    ['متنساش تصحيني بكرة الساعة خمسة', ['alarm | Thu 15 05:00']],
    ['It would be great if you could remind me tomorrow to pay', ['reminder | pay | Thu 15 09:00']],
    ['طب فكرني بكرة أكلم خالي', ['reminder | أكلم خالي | Thu 15 09:00']],
    ['خلي بالك تفكرني بكرة أكلم خالي', ['reminder | أكلم خالي | Thu 15 09:00']],
    ['ماتنساش تفكرني بكرة أكلم خالي', ['reminder | أكلم خالي | Thu 15 09:00']],
    [
      'Remind me to book flights, plus remind me to pay rent',
      ['reminder | book flights', 'reminder | pay rent'],
    ],
    ['Start a 25 minute timer for focus', ['alarm | focus | Wed 14 10:45']],
    ['an alarm for ten past six tomorrow morning', ['alarm | Thu 15 06:10']],
    ['Please remind me to stretch. Tomorrow at 9.', ['reminder | stretch | Thu 15 09:00']],
    [
      'Buy milk. The dentist is on Friday at ten. Remind me the day before at six.',
      ['note | Buy milk.', 'reminder | The dentist is on Friday at ten | Thu 15 18:00'],
    ],
    [
      'Tomorrow I have to leave at 7, so wake me up an hour earlier',
      ['alarm | Tomorrow I have to leave at 7 | Thu 15 06:00'],
    ],
    ['New reminder. Tomorrow at two. Call the insurance.', ['reminder | Call the insurance | Thu 15 14:00']],
    ['I need to remember to call mom', ['reminder | call mom']],
    ['But remind me at 5 to pay', ['reminder | pay | Wed 14 17:00']],
    ["Doctor's appointment on the 22nd at 10:15", ["reminder | Doctor's appointment | Thu 22 10:15"]],
    [
      'كل يوم حد الساعة حداشر الصبح عندي اجتماع مع الفريق ابقى فكرني بيه',
      ['reminder | عندي اجتماع مع الفريق | Sun 18 11:00'],
    ],
    ['ايام الحد والتلات الساعة ستة فكرني بالسباحة', ['reminder | السباحة | Sun 18 18:00 | Tue 20 18:00']],
    ['ذكرني كل يوم أربعاء في الثالثة عصرا بإرسال التقرير', ['reminder | إرسال التقرير | Wed 14 15:00']],
    ['فكرني الساعة اربعة العصر لا خليها خمسة اتصل بالبنك', ['reminder | اتصل بالبنك | Wed 14 17:00']],
    ['عندي مكالمة مع البنك الساعة خمسة، متخلينيش أنساها', ['reminder | عندي مكالمة مع البنك | Wed 14 17:00']],
    ['ذكرني بعد عشر دقائق بشرب الماء', ['reminder | شرب الماء | Wed 14 10:30']],
    ['ذكرني الساعة 5 بأن أتصل بأحمد', ['reminder | أتصل بأحمد | Wed 14 17:00']],
    ['ذكرني بعد الصلاة أتصل بأحمد', ['reminder | بعد الصلاة أتصل بأحمد']],
    ['ذكرني بالعشا', ['reminder | Wed 14 20:00']],
    ['ذكرني بلال يسافر بكرة', ['reminder | بلال يسافر | Thu 15 09:00']],
    ['ذكرني بنتي عندها تطعيم بكرة', ['reminder | بنتي عندها تطعيم | Thu 15 09:00']],
    ['فكرني بكرة ببابا', ['reminder | بابا | Thu 15 09:00']],
    ['اشتري خبز وذكّرني أكلم البنك. غدًا', ['note | اشتري خبز', 'reminder | أكلم البنك | Thu 15 09:00']],
    ['اشتري خبز وبعدين فكرني أكلم البنك', ['note | اشتري خبز', 'reminder | أكلم البنك']],
  ])('%s', (said, expected) => expect(thoughts(said)).toEqual(expected));
  it.each([
    ['Buy milk and also remind me to pay', ['Buy milk', 'remind me to pay']],
    ['اشتري عيش وكمان فكرني أكلم البنك', ['اشتري عيش', 'فكرني أكلم البنك']],
  ])('the words between belong to no part: "%s"', (said, texts) =>
    expect(thoughtsIn(said, NOW).map(({ text }) => text)).toEqual(texts),
  );
});

it.each([
  "Don't wake me up tomorrow",
  'My neighbour will wake me up at 3 again',
  'Anna did not remember to send the contract',
  'I asked Sara to remind me tomorrow at 5',
  'قلت لسارة تفكرني بكرة الساعة خمسة',
  'Mum told me to set an alarm for six and I forgot',
  'Remind me what Claire said on Monday',
  "I don't need a reminder for tomorrow",
  'note to self: buy milk tomorrow at 5',
  'Count down from ten',
  'The shop opens every day at 9',
  'My neighbour plays drums every night at 11',
  'The dentist charged me on Monday at 10',
  'Note to self. I have a call on Friday at 8',
  'Make my alarm half an hour later',
  'I set an alarm for 6 and slept through it',
  'ابنه عنده امتحان يوم الخميس الساعة 9',
  'ذكّرني حديثك أمس بما جرى عام 2015',
  'دفعت للنجار يوم الحد الساعة 4',
  'متفكرنيش بموضوع الدكتور بكرة',
  'الفيلم ده فكرني بأيام زمان',
  'فكرني قلنا إيه',
  'أيقظني صوت الجيران الساعة الثالثة',
])('"%s" asks for nothing', (said) => {
  expect(thoughtsIn(said, NOW).map(({ kind }) => kind)).toEqual(['note']);
});

describe('to a ringing alarm', () => {
  it.each([
    'stop',
    'Ok, stop it please.',
    "I'm awake",
    'turn off the alarm',
    'stop the timer',
    'وقف التايمر',
    'cancel the timer',
    'shut the alarm off',
    'كفاي',
    'اسكت بقي',
    'صحيت!',
    "Stop. And don't come back in ten minutes.",
  ])('"%s" says stop', (said) => expect(answerToAlarm(said, NOW)).toEqual({ action: 'stop' }));
  it.each([
    ['snooze', 5],
    ['كمان شوية', 5],
    ['أجل ربع دقيقة', 15],
    ['snooze for eleven minutes', 11],
    ['snooze for ten', 10],
    ['snooze for 45', 45],
    ['give me 3 more minutes', 3],
    ['let me sleep till eleven', 40],
    ['snooze for two hours', 120],
    ['Ten.', 10],
    ['come back at 11:05', 45],
    ['this time tomorrow', 1440],
    ['خلني أنام شوي، عشرين دقيقة', 20],
    ['ذكرني بعد ربع ساعة', 15],
    ['أجل المنبه عشر دقايق', 10],
    ['ساعة كمان، النهاردة أجازة', 60],
  ])('"%s" puts it off by %s minutes', (said, minutes) =>
    expect(answerToAlarm(said, NOW)).toEqual({ action: 'snooze', minutes }),
  );
  it.each(['Move the call by ten minutes', 'I will send it later', 'turn it up', 'cancel the alarm'])(
    '"%s" is about something else',
    (said) => expect(answerToAlarm(said, NOW)).toBeNull(),
  );
});

describe('an alarm to cancel', () => {
  const either = { hour: 19, minute: 0, eitherHalf: true };
  it.each([
    ['cancel my 7 am alarm', { all: false, at: { hour: 7, minute: 0, eitherHalf: false } }],
    ["delete the seven o'clock alarm", { all: false, at: either }],
    ['شيل منبه الساعة سبعة', { all: false, at: either }],
    ['can you cancel all of my alarms', { all: true, at: null }],
    ['الغي المنبه لو سمحت', { all: false, at: null }],
    ['cancel my morning alarm', { all: false, at: null }],
    ['cancel the alarm set for 7 am', { all: false, at: { hour: 7, minute: 0, eitherHalf: false } }],
    ['الغي كل الالارمات', { all: true, at: null }],
    ["turn off tomorrow's 7 o'clock alarm", { all: false, at: expect.any(Object), day: expect.any(Number) }],
    ['remove the 7 am alarm for tomorrow', { all: false, at: expect.any(Object), day: expect.any(Number) }],
    ["cancel tomorrow's alarm", { all: false, at: null, day: expect.any(Number) }],
    ["cancel Saturday's alarm", { all: false, at: null, day: expect.any(Number) }],
    ['مش عايز أصحى بدري يوم الجمعة، شيل المنبه', { all: false, at: null, day: expect.any(Number) }],
  ])('is found in "%s"', (said, expected) =>
    expect(alarmsToCancel(said, NOW)).toEqual({ day: null, onlyRinging: false, ...expected }),
  );
  it.each([
    'cancel the alarm for the meeting at 5',
    'الغي المنبه بتاع الاجتماع',
    "don't cancel the alarm",
    "cancel the alarm, no, wait, don't",
    'cancel that alarm',
    'cancel the second alarm',
    'cancel the alarm, and make another for the eggs at 7',
    'turn off every alarm after eight',
    'Send the report to Sara. Cancel my alarm.',
  ])('cannot be placed in "%s", so none goes', (said) => expect(alarmsToCancel(said, NOW)).toBeNull());
});
