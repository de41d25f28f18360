import { expect, test } from 'vitest';
import { emptyState, type LexiconEntry, type LexiconState } from '../../../../shared/data/lexicon.ts';
import { findNamedPeople, knownPeople, resolvePerson } from './people.ts';
import { describeRepairs, repairText } from './repair-text.ts';

function lexiconOf(...entries: Partial<LexiconEntry>[]): LexiconState {
  const blank = {
    id: '',
    canonical: '',
    variants: [],
    blocked: [],
    hits: 0,
    fixes: 0,
    createdAt: '',
    lastSeenAt: '',
  };
  const whole = (entry: Partial<LexiconEntry>): LexiconEntry => ({
    ...blank,
    kind: 'name',
    source: 'manual',
    autoFix: true,
    locked: false,
    ...entry,
  });
  return { ...emptyState(), entries: entries.map(whole) };
}

test.each([
  ['we moved to the grog endpoint', 'we moved to the Groq endpoint'],
  ['Quen is on hugging face, with an Api', 'Qwen is on Hugging Face, with an API'],
  ['switch to dark mood, or to silent mood', 'switch to dark mode, or to silent mode'],
  ['the mood button', 'the mode button'],
  ['all the moods', 'all the modes'],
  ['faster then before', 'faster than before'],
  ['Ofcourse we recieve the infrastructu', 'Of course we receive the infrastructure'],
  ['send me your adress, it helps alot', 'send me your address, it helps a lot'],
  ['send it zxq vrk plmt. see you', 'Send it. See you'],
  ['we met zxq vrk plmt on the day qwrt blrg at noon', 'We met on the day at noon'],
  ['zxq vrk plmt', ''],
  ['could of done it', 'could have done it'],
  [
    'He speak well, I hope she like it, and the children was happy',
    'He speaks well, I hope she likes it, and the children were happy',
  ],
  ['Does she has a car, and can he speaks French?', 'Does she have a car, and can he speak French?'],
  ["He didn't told me, and I have never saw it", "He didn't tell me, and I have never seen it"],
  ['There is many people, and everyone have a plan', 'There are many people, and everyone has a plan'],
  ["My brother don't know, and she doesn't likes it", "My brother doesn't know, and she doesn't like it"],
  ['The documents was signed, but the tests passes', 'The documents were signed, but the tests pass'],
  [
    'The patient complain of pain. Do you can help? My brother has buy a car',
    'The patient complains of pain. Can you help? My brother has bought a car',
  ],
  [
    'We are agree, so send me the informations and some advices',
    'We agree, so send me the information and some advice',
  ],
  ['This tests are long, and the childrens are late', 'These tests are long, and the children are late'],
  [
    'We discussed about it, and I look forward to hear from you',
    'We discussed it, and I look forward to hearing from you',
  ],
  ['I look forward to lunch with you', 'I look forward to lunch with you'],
  [
    "The printer don't work, and the old windows was open",
    "The printer doesn't work, and the old windows were open",
  ],
  [
    'My father own a shop, she cook very well, but the teacher explain the rules',
    'My father owns a shop, she cooks very well, but the teacher explains the rules',
  ],
  ['Is they home? Do your brother live here?', 'Are they home? Does your brother live here?'],
  [
    'My colleague and I was late, the results of the test is negative, and one of my friends have a boat',
    'My colleague and I were late, the results of the test are negative, and one of my friends has a boat',
  ],
  [
    'The soup taste strange, the app crash when I open it, and she never answer',
    'The soup tastes strange, the app crashes when I open it, and she never answers',
  ],
  [
    'He lives in Cairo and his wife have a shop, but she work there and live here',
    'He lives in Cairo and his wife has a shop, but she works there and lives here',
  ],
  [
    'Does your parents live here? The patient have no pain and take no pills. The lawyer say it is fine',
    'Do your parents live here? The patient has no pain and takes no pills. The lawyer says it is fine',
  ],
  ['There are a problem, and Ahmed want to see it', 'There is a problem, and Ahmed wants to see it'],
  ['I must to go', 'I must go'],
  [
    'One of the printer is new. Each students has three brother. Every children need it every days',
    'One of the printers is new. Each student has three brothers. Every child needs it every day',
  ],
  [
    'These test is long. This contracts is void. All my friend are here. The homeworks are due',
    'This test is long. This contract is void. All my friends are here. The homework is due',
  ],
  [
    'Where you are going? How much it costs? What you did yesterday? Why he is late?',
    'Where are you going? How much does it cost? What did you do yesterday? Why is he late?',
  ],
  [
    'Does your son needs extra help? He was admit yesterday',
    'Does your son need extra help? He was admitted yesterday',
  ],
  [
    'This is more better than the most cheapest one, and makes it more easier',
    'This is better than the cheapest one, and makes it easier',
  ],
  ['It depends of you, who is responsible of it', 'It depends on you, who is responsible for it'],
  ['I went to home, as I live here since three years', 'I went home, as I live here for three years'],
  [
    'Please explain me the plan, I am interesting in it',
    'Please explain to me the plan, I am interested in it',
  ],
  [
    'The files that was sent are late, and one was wrote today',
    'The files that were sent are late, and one was written today',
  ],
  ["I have fix the bug, and she didn't received it", "I have fixed the bug, and she didn't receive it"],
  ['he may of left', 'he may have left'],
  ['Their is a problem', 'There is a problem'],
  ['their going home', "they're going home"],
  ['I left it over their.', 'I left it over there.'],
  ["there own way, they're own way", 'their own way, their own way'],
  ['your welcome.', "you're welcome."],
  ["its a good idea with it's own engine", "it's a good idea with its own engine"],
  ['to much', 'too much'],
  ['it is to late to call', 'it is too late to call'],
  ['we have to many meetings', 'we have too many meetings'],
  ['and than we left', 'and then we left'],
  ["don't loose it", "don't lose it"],
  ['the affect will effect us', 'the effect will affect us'],
  ['weather or not', 'whether or not'],
  ['I wonder weather this works', 'I wonder whether this works'],
  ['whose going', "who's going"],
  ['for are team', 'for our team'],
  ['we did it with are team', 'we did it with our team'],
  ['how our you', 'how are you'],
  ['A apple, an user, a hour, a FAQ, an university', 'An apple, a user, an hour, an FAQ, a university'],
  ['a hdmi port, an hr issue, a npm module', 'an hdmi port, an hr issue, an npm module'],
  ['I went to to. Fine', 'I went to. Fine'],
])('repairs %j', (heard, repaired) => {
  expect(repairText(heard).text).toBe(repaired);
});

test.each([
  'GROG and THEIR IS',
  'your welcome message and its engine',
  'the. The plan, and the, the plan',
  'A dog, an uninstaller, a 8 ball, option a or b',
  'An unidentified man, an unanswered call, an onerous task, a euphemism',
  'I told you you could log in in the morning',
  'As soon as I can you can start, and what I do you can do',
  'Do it will help you, and how do you can tomatoes?',
  'The man I know of has work the next day, and the customer need of help is clear',
  'the constructor of the class',
  'the weather this week',
  'I recommend that he see it, everybody come in, and we saw it happen',
  'One of my friends is here, and what does he want?',
  'Does everyone have a key, and let my brother have one',
  'There is ten percent off',
  'The team have won, the rich have more, and two hours is enough',
  'The project plan for March, the price list that we sent, and the meeting this week',
  'The email Sara sends is short, and the results last year were better',
  'If the bus were late, she put the box down, and it sort of works',
  'The milk, the eggs, and the bread are here, and you kids have no idea',
  "We discussed about twenty cases, the feedback's good, and these are the children's",
  'The bus stop the driver missed',
  'We need more cheaper flats, and I will tell you more later',
  'It depends of course on you, and I have lived here since two years ago',
  'I told the boys that was enough, and they have double the work the next day',
  'She has a clock and a phone that do not ring',
  'Theirs is late, he thrust it in, and no news means no delay',
  'No one of his judgement, a four drawer, metal cabinet, and at most one while another runs is fine',
  'All he did was admit it',
  'The reason these exist is that each needs several application and context names',
  'What you need is a break? Where you live. What you are saying is that he left?',
  'The dice are hot, there are a few left, and the state it reports is new',
  'Every nested list and the outer list are closed, and a packet still open is dropped',
  'She makes him laugh and cry, and he helps people think and learn',
  'A queue of 2,500 lines is sent at once',
  'The validator reads your ~/.vimrc in a chroot',
  "Our customers' needs come first, the client work is late, and my brother like me loves tea",
  'My brother and sister have a car, and there is many a slip',
  'Mohamed Mohamed saw it from the bottom of a well than from here',
  'in may of last year, and May of 2020',
  'went to high school',
  'it rose from low to high.',
  'The things we talked about are problems',
  'see C:\\zxq\\vrk\\plmt and https://x.io/?zxq=vrk&plmt=recieve',
  'my name is J O H N N Y',
  'My postcode is S W 1 A 1 A A.',
  'Put it in your .env file, not in your unix home.',
  'the news on the B B C',
  'open paren',
  'a urine test and a SWAT team',
  'Starlink is back',
  'Johansen asked Selina for it',
  'Mr. Abernathy and Francesca called',
  'write to sara, charles, marcus and mariam',
  'كلمت beatriz و claudia امبارح',
  "Anya called. Ross and Kate are late for Jax's party.",
  'the owner Philip K. Wrigley led it',
  'See Donoghue v Stevenson and Carlill v Carbolic Smoke Ball Co.',
  'Continue apixaban, bisoprolol, spironolactone, empagliflozin and sacubitril valsartan.',
  'The maxim is sic utere tuo ut alienum non laedas.',
  'Press q, then w, then e.',
  'Width is in px, pt, cm or mm.',
  'Mens rea and actus reus must both be shown, he said, hola amigo.',
  'Can you upvote this shoutout?',
  'Atwell is out.',
  'Grazie mille, ci vediamo domani.',
  'The mood was tense, and I am in a writing mood.',
  'A herb garden on an historic day',
  "where are you goin' with my matcha",
  '  ازيك يا صاحبي عامل ايه النهارده في الشغل ',
])('leaves %j', (text) => {
  expect(repairText(text)).toEqual({ text, changes: [] });
});

test('the options narrow what is repaired', () => {
  expect(repairText('the the grog zxq vrk plmt', { corrections: false }).text).toBe('The the grog');
  expect(repairText('zxq vrk plmt', { enabled: false }).text).toBe('zxq vrk plmt');
  const spanish = 'necesitamos terminar nuestro proyecto cuando podamos hacerlo';
  expect(repairText(spanish, { language: 'es' }).text).toBe(spanish);
});

test("the user's words win, and a known person is snapped to in mid-sentence", () => {
  const lexicon = lexiconOf(
    { canonical: 'grog', kind: 'term' },
    { canonical: 'Pitorch' },
    { canonical: 'John' },
  );
  expect(repairText('Jon said grog and Pitorch go to Jon', { lexicon }).text).toBe(
    'Jon said grog and Pitorch go to John',
  );
});

test('describes the changes step by step', () => {
  expect(describeRepairs(repairText('the the grog is zxq vrk plmt').changes)).toBe(
    'cut 12 chars (hallucination), put right (term), cut 3 chars (grammar)',
  );
});

test('known people are the ones that the user vouched for', () => {
  const lexicon = lexiconOf(
    { canonical: 'Once', source: 'learned', hits: 1 },
    { canonical: 'Tariq Aziz', source: 'learned', hits: 2 },
  );
  Object.assign(lexicon.profile, { fullName: 'Nadia Karam', nicknames: ['Na'] });
  expect(knownPeople(lexicon)).toEqual(['Nadia Karam', 'Nadia', 'Karam', 'Tariq Aziz', 'Tariq', 'Aziz']);
});

test('finds the people that a text names', () => {
  expect(findNamedPeople("I spoke with Nadia and Tariq said yes, then I met Mariam's team")).toEqual([
    'Nadia',
    'Mariam',
    'Tariq',
  ]);
  expect(findNamedPeople('Spoke to Nadia, called Monday, asked Cursor, asked Claude')).toEqual([]);
});

test('a misheard name resolves only to a single candidate', () => {
  expect(resolvePerson('Maryam', ['Mariam', 'Mariam Adel'])).toBe('Mariam');
  expect(resolvePerson('Jonn', ['Jon', 'John'])).toBeUndefined();
  expect(resolvePerson('Jon', ['Jon', 'John'])).toBeUndefined();
  expect(resolvePerson('Muhammad', ['Mohamed'])).toBe('Mohamed');
});

test.each([
  ['Monday', 'Mandy'],
  ['Friday', 'Farida'],
  ['May', 'Maya'],
  ['San', 'Sean'],
  ['Paul', 'Paula'],
  ['Georgia', 'George'],
  ['Jane', 'Jon'],
  ['Hassan', 'Hussein'],
])('%s is no misheard %s', (word, name) => {
  expect(resolvePerson(word, [name])).toBeUndefined();
});
