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

test('puts the grammar right where that is asked for', () => {
  const heard = 'we should of left a hour ago';
  expect([false, true].map((grammar) => repairText(heard, { grammar }).text)).toEqual([
    heard,
    'we should have left an hour ago',
  ]);
});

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
])('repairs %j', (heard, repaired) => {
  expect(repairText(heard).text).toBe(repaired);
});

test.each([
  'Mohamed Mohamed saw it from the bottom of a well than from here',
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
  expect(describeRepairs(repairText('the grog is zxq vrk plmt').changes)).toBe(
    'cut 12 chars (hallucination), put right (term)',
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
  expect(resolvePerson('مرفت', ['ميرفت'])).toBe('ميرفت');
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
  ['سمير', 'سميرة'],
  ['منار', 'منير'],
])('%s is no misheard %s', (word, name) => {
  expect(resolvePerson(word, [name])).toBeUndefined();
});
