import { expect, onTestFinished, test } from 'vitest';
import { countWords, rankCounted } from './bm25.ts';
import { parseDateRange } from './date-range.ts';
import { intentsOf } from './intents.ts';
import { namedPeople } from './named-people.ts';
import { looksHard, namedServices, searchWords } from './services.ts';
import { tokenize } from './tokenize.ts';

test.each([
  [
    "The meetings were scheduled; she's sending the pricing decks tomorrow.",
    'schedul send pric deck tomorrow',
  ],
  [
    "Running, walked, boxes, companies, class, analyses, it's John's",
    'runn walk box company class analyse john',
  ],
  ['الاجتماعات والمشروع بالعربي للشركة الإجتماع هبعت الملفات', 'مشروع عربي شركه هبعت ملف'],
  ['Ärger café naïve 123 e-mail', 'arger cafe naive 123 mail'],
  ['١٢٣ ٤٥ وال', '123 45 وال'],
])('%s has the tokens %s', (text, tokens) => expect(tokenize(text).join(' ')).toBe(tokens));

test('ranks by how rare and how frequent the words are, and keeps the order of equals', () => {
  const documents = ['budget note', 'rent', 'budget rent', 'budget note'].map(tokenize);
  const ranked = (...query: string[]) =>
    rankCounted(documents.map((tokens) => countWords(tokens, new Set(query)))).map(({ index }) => index);
  expect(ranked('rent', 'note')).toEqual([1, 0, 2, 3]);
  expect([ranked(), rankCounted([])]).toEqual([[], []]);
});

function inZone(zone: string): void {
  const before = process.env.TZ;
  process.env.TZ = zone;
  onTestFinished(() => void (process.env.TZ = before));
}

/** Both ends as local times. */
function spoken(question: string, now: string): string | null {
  const range = parseDateRange(question, new Date(now));
  if (!range) return null;
  const local = (ms: number) => new Date(ms).toLocaleString('sv-SE');
  return `${range.label}: ${local(range.from)} – ${local(range.to)}`;
}

test.each([
  ['what about 2026-02-30', '2026-02-30: 2026-03-02 00:00:00 – 2026-03-02 23:59:59'],
  ['what did I note tonight', 'today: 2026-02-18 00:00:00 – 2026-02-18 23:59:59'],
  ['وامبارح قلت ايه', 'yesterday: 2026-02-17 00:00:00 – 2026-02-17 23:59:59'],
  ['last 0 days', 'the last 1 days: 2026-02-18 00:00:00 – 2026-02-18 23:59:59'],
  ['the day before yesterday', 'the day before yesterday: 2026-02-16 00:00:00 – 2026-02-16 23:59:59'],
  ['أول امبارح', 'the day before yesterday: 2026-02-16 00:00:00 – 2026-02-16 23:59:59'],
  ['three days ago', '3 days ago: 2026-02-15 00:00:00 – 2026-02-15 23:59:59'],
  ['in the last two weeks', 'the last 2 weeks: 2026-02-05 00:00:00 – 2026-02-18 23:59:59'],
  ['what did I do in the past week', 'the last week: 2026-02-12 00:00:00 – 2026-02-18 23:59:59'],
  ['how does my day look tomorrow', 'on Thursday 19 Feb: 2026-02-19 00:00:00 – 2026-02-19 23:59:59'],
  ['my last few days', 'the last 5 days: 2026-02-14 00:00:00 – 2026-02-18 23:59:59'],
  ['What have I worked on lately?', 'the last 2 weeks: 2026-02-05 00:00:00 – 2026-02-18 23:59:59'],
  ['وش سويت الأسبوع اللي راح', 'last week: 2026-02-09 00:00:00 – 2026-02-15 23:59:59'],
  ['الأربعاء الماضي', 'on Wednesday 11 Feb: 2026-02-11 00:00:00 – 2026-02-11 23:59:59'],
  ['the past participle', null],
  ['since Monday', 'since Monday 16 Feb: 2026-02-16 00:00:00 – 2026-02-18 23:59:59'],
  ['what changed yesterday since I left', 'yesterday: 2026-02-17 00:00:00 – 2026-02-17 23:59:59'],
  ['آخر ٣ أيام', 'the last 3 days: 2026-02-16 00:00:00 – 2026-02-18 23:59:59'],
  ['what did we decide last week on monday', 'last week: 2026-02-09 00:00:00 – 2026-02-15 23:59:59'],
  ['الشهر اللي فات', 'last month: 2026-01-01 00:00:00 – 2026-01-31 23:59:59'],
  ['the 5th of March', '5th of march: 2025-03-05 00:00:00 – 2025-03-05 23:59:59'],
  ['قبل ثلاثة أيام', '3 days ago: 2026-02-15 00:00:00 – 2026-02-15 23:59:59'],
  ['آخر أسبوعين', 'the last 2 weeks: 2026-02-05 00:00:00 – 2026-02-18 23:59:59'],
  ['الخامس من شباط', 'الخامس من شباط: 2026-02-05 00:00:00 – 2026-02-05 23:59:59'],
  ['مارس ٥', 'مارس 5: 2025-03-05 00:00:00 – 2025-03-05 23:59:59'],
  ['in may', 'in May: 2025-05-01 00:00:00 – 2025-05-31 23:59:59'],
  ['on March 5th, 2024', 'march 5th, 2024: 2024-03-05 00:00:00 – 2024-03-05 23:59:59'],
  ['in January 2025', 'in January 2025: 2025-01-01 00:00:00 – 2025-01-31 23:59:59'],
  ['يناير ٢٠٢٥', 'in January 2025: 2025-01-01 00:00:00 – 2025-01-31 23:59:59'],
  ['مايو', 'in May: 2025-05-01 00:00:00 – 2025-05-31 23:59:59'],
  ['on Wednesday', 'on Wednesday 18 Feb: 2026-02-18 00:00:00 – 2026-02-18 23:59:59'],
  ['الخميس', 'on Thursday 12 Feb: 2026-02-12 00:00:00 – 2026-02-12 23:59:59'],
  ['may I ask', null],
  ['last Wednesday', 'on Wednesday 11 Feb: 2026-02-11 00:00:00 – 2026-02-11 23:59:59'],
  ['what did I say last night', 'last night: 2026-02-17 18:00:00 – 2026-02-18 04:59:59'],
  ['last weekend', 'last weekend: 2026-02-14 00:00:00 – 2026-02-15 23:59:59'],
  ['two weeks ago', '2 weeks ago: 2026-02-02 00:00:00 – 2026-02-08 23:59:59'],
  ['من أسبوعين', '2 weeks ago: 2026-02-02 00:00:00 – 2026-02-08 23:59:59'],
  [
    'what did I note between the 3rd and the 7th?',
    'from 3 Feb to 7 Feb: 2026-02-03 00:00:00 – 2026-02-07 23:59:59',
  ],
  ['what did we sell between May and June', 'from May to June: 2025-05-01 00:00:00 – 2025-06-30 23:59:59'],
  ['what did I say on the 31st', 'on 31 Jan: 2026-01-31 00:00:00 – 2026-01-31 23:59:59'],
  ['emails from Sara to Karim', null],
  // Questions about plans look ahead.
  ["What's on my calendar on Friday?", 'on Friday 20 Feb: 2026-02-20 00:00:00 – 2026-02-20 23:59:59'],
  [
    'When is my dentist appointment on Friday?',
    'on Friday 20 Feb: 2026-02-20 00:00:00 – 2026-02-20 23:59:59',
  ],
  ['What was on my calendar on Friday?', 'on Friday 13 Feb: 2026-02-13 00:00:00 – 2026-02-13 23:59:59'],
  ['عندي ايه الجمعة', 'on Friday 20 Feb: 2026-02-20 00:00:00 – 2026-02-20 23:59:59'],
  ['هل لدي اجتماع الجمعة', 'on Friday 20 Feb: 2026-02-20 00:00:00 – 2026-02-20 23:59:59'],
  ['the third meeting on pricing', null],
  ['When is the second draft due?', null],
  ['Am I free on the second?', 'on Monday 2 Mar: 2026-03-02 00:00:00 – 2026-03-02 23:59:59'],
])('%s means %s', (question, range) => expect(spoken(question, '2026-02-18T15:00')).toBe(range));

/** The first day, and the last one where there are several. */
function days(question: string, now: string): string | null {
  const range = parseDateRange(question, new Date(now));
  const [first, last] = [range?.from, range?.to].map((ms) => new Date(ms ?? 0).toLocaleDateString('sv-SE'));
  return range && (first === last ? `${first}` : `${first} – ${last}`);
}

test.each([
  ['What did I say on the last Friday of November?', '2026-11-27'],
  ['What did we agree on the first Monday of December?', '2026-12-07'],
  ['What did I write on Christmas Day?', '2026-12-25'],
  ["What did I say the day after New Year's Day?", '2027-01-02'],
  ['What did I say since the 1st?', '2027-03-01 – 2027-03-10'],
  ['What did I say in the second week of February?', '2027-02-08 – 2027-02-14'],
  ['What did I say from 3 to 7 February?', '2027-02-03 – 2027-02-07'],
  ['What did I say a week ago yesterday?', '2027-03-02'],
  ['What did I say in November and December?', '2026-11-01 – 2026-12-31'],
  ['What did I say on Tuesday of last week?', '2027-03-02'],
  ['What did I say the month before last?', '2027-01-01 – 2027-01-31'],
  ['What did I say about next Friday?', '2027-03-19'],
  ['What did I say in March of last year?', '2026-03-01 – 2026-03-31'],
  ['What did I say last summer?', '2026-06-01 – 2026-08-31'],
  ['What did I say early in February?', '2027-02-01 – 2027-02-09'],
  ['What did I say in the first half of January?', '2027-01-01 – 2027-01-15'],
  ['What did I say two Fridays ago?', '2027-02-26'],
  ['What did I say before Christmas?', '1970-01-01 – 2026-12-24'],
  ['What is due by Friday?', '2027-03-10 – 2027-03-12'],
  ["What did I say about Friday's dinner?", null],
  ['What did I say at first?', null],
  ['What did I say about the second draft?', null],
  ['What did third-party vendors say?', null],
  ['Who said we have two weeks to finish?', null],
  ['Am I free from Monday to Wednesday?', '2027-03-15 – 2027-03-17'],
  ["What's on, the last Friday of the month?", '2027-03-26'],
  ['قررنا إيه أول خميس في فبراير', '2027-02-04'],
  ['كتبت إيه يوم تلاتة اتنين', '2027-02-03'],
  ['كتبت إيه من يومين', '2027-03-08'],
  ['كتبت إيه شهر واحد', '2027-01-01 – 2027-01-31'],
  ['قلت إيه عن عزومة الجمعة', null],
  ['عملت إيه من يوم الأحد', '2027-03-07 – 2027-03-10'],
  ['عملت إيه آخر تلات أيام', '2027-03-08 – 2027-03-10'],
])('%s asks about %s', (question, asked) => expect(days(question, '2027-03-10T10:00')).toBe(asked));

test('moves by calendar days when the clocks change', () => {
  inZone('Europe/Berlin'); // forward on 29 March 2026, back on 25 October
  expect(spoken('yesterday', '2026-03-30T12:00')).toBe(
    'yesterday: 2026-03-29 00:00:00 – 2026-03-29 23:59:59',
  );
  expect(spoken('last week', '2026-03-31T12:00')).toBe(
    'last week: 2026-03-23 00:00:00 – 2026-03-29 23:59:59',
  );
  expect(spoken('last 2 days', '2026-10-26T12:00')).toBe(
    'the last 2 days: 2026-10-25 00:00:00 – 2026-10-26 23:59:59',
  );
});

test('begins a week when the weekend is over', () => {
  inZone('Asia/Riyadh');
  const sunday = '2026-02-22T09:00';
  expect(spoken('what did I promise last week', sunday)).toBe(
    'last week: 2026-02-15 00:00:00 – 2026-02-21 23:59:59',
  );
  expect(spoken('هالأسبوع', sunday)).toBe('this week: 2026-02-22 00:00:00 – 2026-02-28 23:59:59');
});

test.each([
  ['what follow-ups did I promise?', 'tasks mine'],
  ['Sara said we would ship. Who told Omar that I was going to call?', 'tasks mine'],
  ["What did I tell people I'd do today?", 'tasks mine'],
  ['ماذا قلت للناس إنني سأفعله اليوم؟', 'tasks mine'],
  ['ماذا تقرّر هذا الأسبوع؟', 'decisions'],
  ['can you tell me when I will see Sara', 'mine'],
  ['المطلوب مني ايه وقلت ايه', 'tasks mine'],
  ['what was settled first', 'decisions first'],
  ['how has her opinion changed', 'evolve'],
  ['رايه اتغير', 'evolve'],
  ['where is the deck', ''],
])('%s asks for: %s', (question, intents) => {
  const wanted = Object.entries(intentsOf(question)).filter(([, isWanted]) => isWanted);
  expect(wanted.map(([intent]) => intent).join(' ')).toBe(intents);
});

test('names a person by the whole name, or by a first name that nobody shares', () => {
  const names = ['Lina Haddad', 'You', 'Lina Kamel', 'Speaker 2', 'Kamel Younes'];
  expect(namedPeople('what did lina say to you and speaker 2', names)).toEqual([]);
  expect(namedPeople('what did kamel say', names)).toEqual(['Kamel Younes']);
  expect(namedPeople('what did lina kamel say', names)).toEqual(['Lina Kamel']);
});

test('tells which services a question names, its words for them, and whether it is hard', () => {
  expect(namedServices('any emails or docs about the wiki?')).toEqual(['gmail', 'drive', 'notion']);
  expect(namedServices('شوف الايميل والتقويم')).toEqual(['gmail', 'calendar']);
  expect(searchWords('any emails from Karim about the «Q3-plan» invoice.pdf, karim?')).toBe(
    'Karim Q3-plan invoice.pdf',
  );
  expect(searchWords('what did I say today?')).toBe('');
  const hard = [
    'why did we move it',
    'how are they different',
    'write an email recap',
    'لخص اليوم',
    'a'.repeat(221),
  ];
  expect(hard.filter(looksHard)).toEqual(hard);
  expect(['what are the plans', 'write it down'].filter(looksHard)).toEqual([]);
});
