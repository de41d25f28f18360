// Where a new fact goes, and what it may take the place of.
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { listAllFacts } from './overview.ts';
import { saveFacts, type MemoryFactInput } from './save.ts';
import { guessCategory, leadingWords, subjectOf } from './subjects.ts';

useFakeHost();

const save = (...inputs: (Partial<MemoryFactInput> & { text: string })[]) =>
  saveFacts(
    dataPath('memory'),
    inputs.map((input) => ({ source: 'typed', ...input })),
  );
const actions = (...inputs: Parameters<typeof save>) => save(...inputs).map(({ action }) => action);
const places = () => listAllFacts(dataPath('memory')).map(({ text, title }) => `${title}: ${text}`);

test('a fact that is known gains a source, and one that restates another takes its place', () => {
  const text = 'Omar plays the cello in Leeds';
  expect(actions({ text }, { text: `${text}!` }, { text, source: 'dictation' })).toEqual([
    'added',
    'unchanged',
    'updated',
  ]);
  save({ text: 'Omar plays the cello in London', source: 'run:7' });
  expect(listAllFacts(dataPath('memory'))).toMatchObject([
    { title: 'Omar', text: 'Omar plays the cello in London', sources: ['typed', 'dictation', 'run:7'] },
  ]);
});

test('what was noted last stands last, also where it takes the place of another', () => {
  save({ text: 'Omar plays the cello in Leeds' }, { text: 'Omar moved his concerts to York' });
  save({ text: 'Omar plays the cello in London' });
  expect(places()).toEqual(['Omar: Omar moved his concerts to York', 'Omar: Omar plays the cello in London']);
});

test.each([
  ['by its subject', { about: 'Omar' }, { about: 'Sara' }],
  ['by how it begins', {}, {}],
  ['in a section of their own', { about: 'Studio', category: 'business' }, {}],
])('a fact about one person leaves the like-worded one about another: %s', (_how, first, second) => {
  const omar = 'Omar is a senior designer at the studio since May';
  save({ text: omar, ...first });
  expect(actions({ text: omar.replace('Omar', 'Sara'), ...second })).toEqual(['added']);
  expect(places()).toHaveLength(2);
});

test.each([
  ['The user lives in Paris', 'The user lives in London', 'updated'],
  ['The user likes short answers', 'The user likes long answers', 'updated'],
  ['The user is allergic to nuts', 'The user is allergic to penicillin', 'added'],
  ['The user uses Figma', 'The user uses Notion', 'added'],
  ['Their office is on the third floor', 'Their flat is on the third floor', 'added'],
  ['عنده حساسية من المكسرات', 'عنده حساسية من البنسلين', 'added'],
])('after "%s", "%s" is %s', (known, text, action) => {
  save({ text: known, sensitiveOk: true });
  expect(actions({ text, sensitiveOk: true })).toEqual([action]);
});

test.each([
  ['My manager is Omar', 'unchanged'],
  ['My manager Omar runs sales', 'updated'],
  ['The gym opens at 7', 'unchanged'],
  ['The gym opens at 8', 'updated'],
  ['I eat red meat', 'updated'],
])('"%s" leaves a fuller fact as it is, and corrects one that differs: %s', (text, action) => {
  const known = [
    'My manager is Omar Farouk, who runs the design team',
    'The gym opens at 7 in the harbour',
    "I don't eat red meat",
  ];
  save(...known.map((fact) => ({ text: fact, about: 'Work' })));
  expect(save({ text, about: 'Work' })).toMatchObject([{ action }]);
  const facts = listAllFacts(dataPath('memory')).map((fact) => fact.text);
  if (action === 'unchanged') expect(facts).toEqual(known);
  else expect(facts).toContain(text);
  expect(facts).toHaveLength(known.length);
});

test('a fact joins the section of its subject, or the one whose title it names', () => {
  save(
    { text: 'Nora Hill teaches pottery', about: 'Nora Hill', category: 'people' },
    { text: 'Nora runs the shop', about: 'Nora', category: 'people' },
    { text: 'Pays the rent on Mondays', about: 'nora!', category: 'business' },
    { text: 'On Fridays the shop of Nora closes early' },
    { text: 'Every summer Nora Hill rents a boat' },
  );
  expect(places().map((place) => place.split(':')[0])).toEqual([
    ...Array.from({ length: 2 }, () => 'Nora Hill'),
    ...Array.from({ length: 3 }, () => 'Nora'),
  ]);
});

test('what must not be kept is refused with its reason', () => {
  const reasons = save(
    { text: ' a ' },
    { text: 'Likes tea', source: 'Typed!' },
    { text: 'The password is hunter2', sensitiveOk: true },
    { text: 'Was diagnosed in May' },
    { text: 'Was diagnosed in May', sensitiveOk: true },
  ).map(({ reason }) => reason);
  expect(reasons).toEqual([
    'there was nothing to remember',
    '"Typed!" is not a source this store knows',
    'it looks like a password, and those are never written down',
    'it is about health, which is only kept when the user says it themselves',
    undefined,
  ]);
});

test.each([
  ['Her sister lives in Leeds', 'personal', 'Leeds'],
  ['Works with Omar Hill Saleh Ali', 'people', 'Omar Hill Saleh'],
  ['Wants answers to be short', 'preferences', null],
  ['Reads Shop.Example.com daily', 'tools', 'shop.example.com'],
  ['Dashboards are open all day', 'profile', null],
  ["Nora's studio", 'profile', 'Nora'],
] as const)('%j belongs to %s, about %j', (text, category, subject) => {
  expect([guessCategory(text), subjectOf(text)]).toEqual([category, subject]);
});

test('a fact without a name is titled by its first words', () => {
  expect(leadingWords('coffee black, no sugar')).toBe('Coffee black sugar');
  expect(leadingWords('it is, if not')).toBe('General');
});
