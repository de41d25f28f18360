// Which life a task is about, and whose a section is.
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { loadIndex } from '../sections/files.ts';
import { saveFacts } from '../sections/save.ts';
import { forRoute } from '../../../core/routes/server-prompts.ts';
import { isWritingTask, styleSentinelFor, voiceReady } from '../writing-tasks.ts';
import { emptyContextFile, pinContext, type ContextFile } from './contexts-file.ts';
import { chooseContext, contextLine, lifeMap, rememberChoice, resolveLife } from './life-context.ts';
import { findVentures, looksLikeVenture, ventureKey } from './ventures.ts';

useFakeHost();

/** Two businesses with a person each, a sister, and a tool that everything shares. */
function memory() {
  const dir = dataPath('memory');
  const facts = [
    ['business', 'Blue Finch', 'Prints posters and postcards for bluefinch.com'],
    ['business', 'Redwood (Leeds)', 'Rents out canoes, also called زوارق القاهرة'],
    ['people', 'Nora Hill', 'Designs the catalogue of BlueFinch'],
    ['people', 'Omar', 'Repairs the canoes of Redwood'],
    ['personal', 'Amy', 'Is the younger sister'],
    ['tools', 'Figma', 'Everything is drawn there'],
  ] as const;
  saveFacts(
    dir,
    facts.map(([category, about, text]) => ({ category, about, text, source: 'typed' })),
  );
  return loadIndex(dir);
}

const sectionOf = (index: ReturnType<typeof memory>, title: string) =>
  Object.values(index.entries).find((entry) => entry.title === title)?.section ?? '';

test.each([
  ['Notes (Q3)', false],
  ['Blue Finch', true],
  ['BLUE FINCH DESIGN LAB', false],
  ['bluefinch.com', true],
  ['متجر القاهرة', false],
  ['The "Finch"', false],
])('the title %j names a business: %s', (title, isVenture) =>
  expect(looksLikeVenture(title)).toBe(isVenture),
);

test('a business goes by many spellings', () => {
  expect(['Blue Finch', 'BLUE-FINCH', 'blue_finch', 'BlueFinch.com'].map(ventureKey)).toEqual(
    Array.from({ length: 4 }, () => 'bluefinch'),
  );
  const ventures = findVentures(memory(), {
    ventures: [
      { name: 'blue finch', aliases: ['BF Prints'] },
      { name: 'Oakline', domains: ['OAK.example.io'] },
    ],
    ignore: ['REDWOOD'],
  });
  expect(ventures).toMatchObject([
    { id: 'bluefinch', name: 'Blue Finch', aliases: ['BF Prints'], domains: ['bluefinch.com'] },
    { id: 'oakline' },
  ]);
  const names = ['my life', 'Me', 'شخصي', 'bf-prints', 'bluefinch.com', 'shared', '!'];
  expect(names.map((name) => resolveLife(name, ventures))).toEqual([
    'personal',
    'personal',
    'personal',
    'bluefinch',
    'bluefinch',
    null,
    null,
  ]);
});

test.each([
  ['Send the price list of Blue-Finch', 'bluefinch'],
  ['Ask whether Nora is in', null],
  ['Ask Nora Hill about the postcards', 'bluefinch'],
  ['Compare Redwood with Blue Finch', null],
  ["Buy groceries for my wife's birthday dinner", 'personal'],
  ['احجزلي عند الدكتور وبعدين الصيدلية', 'personal'],
  ['كام سعر زوارق القاهره و canoes؟', 'redwood'],
  ['Open the calculator', null],
  [' ', null],
])('%j is about %s', (task, id) => expect(chooseContext(memory(), { task }).id).toBe(id));

test('a business leaves out the others, and the personal life leaves out them all', () => {
  const index = memory();
  const excluded = (task: string) => [...chooseContext(index, { task }).excluded].toSorted();
  const sections = (...titles: string[]) => titles.map((title) => sectionOf(index, title)).toSorted();
  expect(excluded('Price list of Blue Finch')).toEqual(sections('Redwood (Leeds)', 'Omar'));
  expect(excluded('Book the dentist and the gym')).toEqual(
    sections('Redwood (Leeds)', 'Omar', 'Blue Finch', 'Nora Hill'),
  );
  expect(contextLine(chooseContext(index, { task: 'Price list of Blue Finch' }))).toBe(
    "This task is about Blue Finch. Memory from the user's other businesses is left out; do not mix their clients, prices or people into it.",
  );
});

test('what was last worked on, and what the user set, count as well', () => {
  const index = memory();
  const now = Date.now();
  const choose = (input: object, file: ContextFile = emptyContextFile()) =>
    chooseContext(index, { task: 'Answer the mail', now, ...input }, {}, file);
  const last = { id: 'redwood', at: now - MINUTE_MS };
  expect(choose({ task: 'Answer Blue Finch', last }).id).toBe('bluefinch');
  expect([choose({ task: 'Repair a canoe' }).id, choose({ task: 'Repair a canoe', last }).id]).toEqual([
    null,
    'redwood',
  ]);

  const pinned = pinContext(emptyContextFile(), 'personal', now, 1);
  expect(choose({ task: 'Answer Blue Finch' }, pinned).id).toBe('personal');
  expect(choose({ task: 'Answer Blue Finch', now: now + 5 * MINUTE_MS }, pinned).id).toBe('bluefinch');
});

test('what a run saves is filed under its life, unless it names another', () => {
  const index = memory();
  const choice = chooseContext(index, { task: 'Blue Finch posters' });
  const saved = [
    { section: 's-1', text: 'Orders paper on Mondays' },
    { section: 's-2', text: 'Redwood orders paint' },
  ];
  const file = rememberChoice(emptyContextFile(), choice, saved, findVentures(index));
  expect(file.assignments).toEqual({ 's-1': 'bluefinch' });
  const figma = sectionOf(index, 'Figma');
  const lives = lifeMap(index, {}, { ...file, assignments: { [figma]: 'redwood', 's-9': 'gone' } });
  expect(lives.map(({ name, sections }) => [name, sections.map(({ title }) => title)])).toEqual([
    ['Personal', ['Amy']],
    ['Blue Finch', ['Blue Finch', 'Nora Hill']],
    ['Redwood', ['Redwood (Leeds)', 'Omar', 'Figma']],
    ['Shared', []],
  ]);
});

test.each([
  ['Reply to the landlord on WhatsApp', true],
  ['Summarise this text for me', true],
  ['A LinkedIn thing, then post it', true],
  ['Make it sound as if I were me', true],
  ['اكتبلي رسالة لأحمد', true],
  ['What is the weather?', false],
])("%j is writing in the user's name: %s", (task, isWriting) => {
  expect(isWritingTask(task)).toBe(isWriting);
});

test('the writing voice is asked for only once the server holds it', () => {
  expect(styleSentinelFor('Write to Omar', true)).toBe('');
  const undo = voiceReady.override(() => true);
  const asked = [styleSentinelFor('Write to Omar'), styleSentinelFor('x'), styleSentinelFor('x', true)];
  expect(asked.map(forRoute)).toEqual(['\n\n<<dorvane:style>>', '', '\n\n<<dorvane:style>>']);
  undo();
});
