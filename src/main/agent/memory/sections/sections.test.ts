// The memory's Markdown files: what a person may do to them in an editor, and what recall reads of them.
import fs from 'node:fs';
import path from 'node:path';
import { Parser, type Node } from 'commonmark';
import { beforeEach, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { withoutCopies } from '../../../core/store/second-copy.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { ensureIndex, loadIndex } from './files.ts';
import { listAllFacts, memoryOverview } from './overview.ts';
import { sectionIdFor } from './records.ts';
import { querySections, readSection, recallBlock, recallSections } from './recall.ts';
import { removeFact, saveFacts, type MemoryFactInput } from './save.ts';

useFakeHost();

let dir: string;
beforeEach(() => {
  dir = dataPath('memory');
});

const HEADER =
  '<!-- Dorvane memory. One section per subject. Edit freely, but keep the id comments: they are how a section is found. -->';
const AT = new Date(2026, 2, 2);

const save = (...inputs: (Partial<MemoryFactInput> & { text: string })[]) =>
  saveFacts(
    dir,
    inputs.map((input) => ({ source: 'typed', ...input })),
    AT,
  );
const file = (name: string) => path.join(dir, name);
const read = (name: string) => fs.readFileSync(file(name), 'utf8');
const texts = () => listAllFacts(dir).map(({ text }) => text);

function write(name: string, content: string | Buffer): void {
  fs.mkdirSync(dir, { recursive: true });
  fs.writeFileSync(file(name), content);
}

test('a file has one heading for each section and one item for each fact', () => {
  save(
    { text: 'Nora runs the shop in Leeds', about: 'Nora', category: 'people' },
    { text: 'Nora is allergic to <nuts> & *dust*', about: 'Nora', category: 'people', sensitiveOk: true },
    { text: 'سارة تدير متجر القاهرة', about: 'سارة', category: 'people' },
  );
  const id = sectionIdFor('people', 'NORA');
  expect(read('people.md')).toContain(
    `# People\n\n${HEADER}\n\n## Nora\n<!-- id: ${id} -->\n- Nora runs the shop in Leeds\n  <!-- source: typed; at: 2026-03-02 -->\n`,
  );
  const nodes: Node[] = [];
  const walker = new Parser().parse(read('people.md')).walker();
  for (let event = walker.next(); event; event = walker.next()) if (event.entering) nodes.push(event.node);
  const count = (type: string, level?: number) =>
    nodes.filter((node) => node.type === type && (level === undefined || node.level === level)).length;
  expect([count('heading', 1), count('heading', 2), count('item')]).toEqual([1, 2, 3]);
});

test('what a person wrote by hand is put in order, and nothing of it is lost', () => {
  const prose = 'Call her before noon.';
  write(
    'people.md',
    `\uFEFF# People\r\n\r\n## Nora ##\r\n* Runs the shop\r\n${prose}\r\n* Likes <!-- tea -->\r\n### Old\r\n## C#\r\n- A study group\r\n`,
  );
  write('tools.md', Buffer.from('\uFEFF## Figma\n- Draws the posters in it\n', 'utf16le'));
  ensureIndex(dir);

  const id = /id: (s-[\da-f]{10}) -->/.exec(read('people.md'))?.[1];
  expect(read('people.md')).toContain(
    [
      `# People\n\n${HEADER}\n\n## Nora\n<!-- id: ${id} -->`,
      '- Runs the shop\n  <!-- source: unknown -->',
      `- Likes tea\n  <!-- source: unknown -->\n${prose}\n### Old\n\n## C#\n`,
    ].join('\n'),
  );
  expect(recallBlock(recallSections(dir, 'figma posters'))).toContain('Draws the posters in it');
  expect(withoutCopies(fs.readdirSync(dir)).toSorted()).toEqual(['index.json', 'people.md', 'tools.md']);

  // Of the same length as before, so only its time tells.
  write('people.md', read('people.md').replace('Runs the shop', 'Sold the shop'));
  fs.utimesSync(file('people.md'), new Date(), new Date(Date.now() + 1000));
  ensureIndex(dir);
  expect(recallBlock(recallSections(dir, 'Nora'))).toContain('Sold the shop');
});

test('text that has no place in the form is kept in a copy beside the file', () => {
  write('people.md', '# People\n* Nora is my sister\n');
  write('tools.md', `My own words\n## Figma\n- ${'long '.repeat(100)}\n<!-- a thought -->\n`);
  const before = ['people.md', 'tools.md'].map(read);
  ensureIndex(dir);
  ensureIndex(dir);
  const copies = fs.readdirSync(dir).filter((name) => name.includes('.kept-'));
  expect(copies.toSorted().map(read)).toEqual(before);
  expect(fs.existsSync(file('people.md'))).toBe(false);
});

test('a file that is not UTF-8 is left alone, and the rest of the memory works', () => {
  const bytes = Buffer.from('## Caf\xE9\n- Opens at nine\n', 'latin1');
  write('people.md', bytes);
  ensureIndex(dir);
  save({ text: 'Draws posters in Figma', about: 'Figma', category: 'tools' });
  expect(() => save({ text: 'Nora runs the shop', about: 'Nora', category: 'people' })).toThrow('people.md');
  expect(fs.readFileSync(file('people.md'))).toEqual(bytes);
  expect(texts()).toEqual(['Draws posters in Figma']);
});

test('a crash between a file and the index, or a damaged index, costs no fact', () => {
  save({ text: 'Nora runs the shop', about: 'Nora', category: 'people' });
  const index = read('index.json');
  save({ text: 'Omar paints the walls', about: 'Omar', category: 'people' });
  save({ text: 'Draws posters in Figma', about: 'Figma', category: 'tools' });
  for (const left of [index, '{']) {
    write('index.json', left);
    fs.utimesSync(file('index.json'), AT, AT);
    ensureIndex(dir);
    const { sections } = recallSections(dir, 'Nora, Omar and Figma');
    expect(sections.map(({ entry }) => entry.title).toSorted()).toEqual(['Figma', 'Nora', 'Omar']);
  }
  // A save mends the index of the other files as well.
  write('index.json', '{');
  save({ text: 'Omar plays the cello', about: 'Omar' });
  expect(querySections(loadIndex(dir), 'Figma Nora')).toHaveLength(2);
});

test('recall takes the best sections that the budget holds, and names the others', () => {
  save(
    { text: 'Nora runs the shop', about: 'Nora', category: 'people' },
    ...[...'abcdef'].map((letter) => ({ text: letter.repeat(150), about: 'Shop', category: 'business' })),
    { text: 'Draws posters', about: 'Figma', category: 'tools' },
  );
  const recall = recallSections(dir, 'the shop', { budgetTokens: 200 });
  expect(recall.sections.map(({ entry, truncated }) => [entry.title, truncated])).toEqual([['Shop', true]]);
  const block = recallBlock(recall);
  expect(block).toMatch(/## Shop \(business, noted \d{4}-\d\d-\d\d\)\n- aaa/);
  expect(block).toContain(
    '\n- … (more in memory; memory.search reads it)\n\nTheir memory also has sections on: ',
  );
  expect(block).not.toContain('<!--');
  expect(recallBlock(recallSections(dir, 'what is it'))).toBe(
    '\n\nTheir memory has sections on: Shop, Nora, Figma. If this task depends on one of those, memory.search reads it.',
  );
  const exclude = new Set(recall.sections.map(({ entry }) => entry.section));
  expect(recallSections(dir, 'shop', { exclude, budgetTokens: 0 })).toEqual({
    sections: [],
    others: ['Nora', 'Figma'],
  });

  const { entry } = recall.sections[0]!;
  write('business.md', read('business.md').replace('# Business', '#  Business'));
  expect(readSection(dir, entry)).toBeNull();
});

test('the last fact takes its section and its file with it', () => {
  save({ text: 'Nora runs the shop', about: 'Nora', category: 'people' });
  expect(removeFact(dir, 'Nora paints')).toBe(false);
  expect(removeFact(dir, 'nora runs the SHOP!')).toBe(true);
  expect(fs.existsSync(file('people.md'))).toBe(false);
  expect(loadIndex(dir)).toEqual({ version: 1, files: {}, entries: {} });
  expect(memoryOverview(dir)).toEqual({ text: 'Memory is empty.', sections: 0, facts: 0, truncated: false });
  expect(memoryOverview(dir, { category: ' People' }).text).toBe('Nothing in people.');
});
