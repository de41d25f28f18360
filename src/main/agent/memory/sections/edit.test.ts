// Edits of the memory, their reports, and taking them back.
import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { listBackups, restoreMemoryBackup } from './backups.ts';
import { editMemory, type MemoryEditOp } from './edit.ts';
import { listAllFacts, memoryOverview } from './overview.ts';
import { saveFacts } from './save.ts';

useFakeHost();

let dir: string;
beforeEach(() => {
  dir = dataPath('memory');
  const facts = [
    ['people', 'Nora', 'Nora runs the shop'],
    ['people', 'Nora', 'Nora paints on Sundays'],
    ['people', 'Omar', 'Omar plays the cello'],
    ['tools', 'Figma', 'Draws posters in it'],
  ] as const;
  saveFacts(
    dir,
    facts.map(([category, about, text]) => ({ category, about, text, source: 'typed' })),
  );
});

const apply = (...ops: MemoryEditOp[]) => editMemory(dir, ops, { source: 'run:7' });
const places = () => listAllFacts(dir).map(({ category, title, text }) => `${category}/${title}: ${text}`);

test('facts are rewritten, removed and moved, and one undo brings all of it back', () => {
  const before = places();
  const result = apply(
    { op: 'Rewrite', fact: 'runs the', text: 'Nora sold the shop' },
    { op: 'forget', fact: 'omar plays the cello.' },
    { op: 'move', fact: 'Nora sold the shop', category: ' Tools ', section: 'figma' },
    { op: 'move', fact: 'posters', section: 'Printing' },
    { op: 'rename', section: 'nora', title: 'Nora Hill' },
  );
  expect(result).toMatchObject({
    changed: true,
    refused: [],
    removed: ['Omar plays the cello'],
    changes: [
      'edited (people › Nora): "Nora runs the shop" → "Nora sold the shop"',
      'removed (people › Omar): "Omar plays the cello"',
      'moved "Nora sold the shop": people › Nora → tools › Figma',
      'moved "Draws posters in it": tools › Figma → tools › Printing',
      'renamed section (people): "Nora" → "Nora Hill"',
    ],
  });
  expect(places()).toEqual([
    'people/Nora Hill: Nora paints on Sundays',
    'tools/Figma: Nora sold the shop',
    'tools/Printing: Draws posters in it',
  ]);
  const after = places();
  expect(restoreMemoryBackup(dir)).toBe(result.backup);
  expect(places()).toEqual(before);
  restoreMemoryBackup(dir);
  expect(places()).toEqual(after);
});

test('sections of one name are merged, and duplicates dropped with their sources kept', () => {
  saveFacts(dir, [{ text: 'Omar plays the cello', about: 'Band', category: 'projects', source: 'typed' }]);
  const people = path.join(dir, 'projects.md');
  fs.writeFileSync(people, '## Band\n- Omar plays the cello\n  <!-- source: import:claude -->\n');
  expect(
    apply({ op: 'dedupe' }, { op: 'clean' }, { op: 'rename', section: 'Omar', title: 'NORA' }).changes,
  ).toEqual([
    'removed a duplicate (projects › Band): "Omar plays the cello"',
    'no duplicate facts found',
    'merged section "Omar" into "Nora" (people, 1 fact)',
  ]);
  expect(listAllFacts(dir).find(({ text }) => text.startsWith('Omar'))?.sources).toEqual([
    'typed',
    'import:claude',
  ]);
});

test('what cannot be done is explained, changes nothing and takes no backup', () => {
  saveFacts(dir, [{ text: 'Another thing', about: 'Omar', category: 'tools', source: 'typed' }]);
  fs.appendFileSync(path.join(dir, 'projects.md'), '## Omar\n- A duet\n');
  const before = places();
  const { changed, changes, refused } = apply(
    { op: 'edit', text: 'x' },
    { op: 'edit', fact: 'nora', text: 'Left' },
    { op: 'remove', fact: 'nobody' },
    { op: 'edit', fact: 'posters', text: '' },
    { op: 'edit', fact: 'posters', text: 'The password is hunter2' },
    { op: 'edit', fact: 'posters', text: 'Draws posters in it' },
    { op: 'move', fact: 'posters', category: 'work' },
    { op: 'rename', section: 'Zoe', title: 'Zed' },
    { op: 'rename', section: 'Omar', title: 'Zed' },
    { op: 'rename', section: 'Omar' },
    { op: 'constructor' },
  );
  expect({ changed, changes }).toEqual({ changed: false, changes: [] });
  expect(refused).toEqual([
    'edit: no fact was named',
    'edit: 2 facts contain "nora" — use the exact text of one: "Nora runs the shop", "Nora paints on Sundays"',
    'remove: no fact reads "nobody"',
    'edit "Draws posters in it": the new text is empty — use remove to take a fact out',
    'edit "Draws posters in it": the new text looks like a password, which is never written down',
    'move "Draws posters in it": "work" is not a memory file — use one of profile, business, people, projects, tools, preferences, personal',
    'rename: no section is called "Zoe"',
    'rename "Omar": 2 sections have that title (people, projects) — move their facts instead',
    'rename "Omar": no new title given',
    '"constructor" is not an edit — use edit, remove, move, rename or dedupe',
  ]);
  expect(places()).toEqual(before);
  expect(listBackups(dir)).toEqual([]);
  expect(restoreMemoryBackup(dir)).toBeNull();
});

test('ten backups are kept', () => {
  for (let number = 0; number < 12; number++)
    apply({ op: 'edit', fact: 'posters', text: `Draws ${number} posters` });
  expect(listBackups(dir)).toHaveLength(10);
});

test('the overview leaves out what is too long, and says so', () => {
  const long = Array.from({ length: 3 }, (_, number) => `${number} ${'word '.repeat(70)}`);
  saveFacts(
    dir,
    long.map((text) => ({ text, about: 'Long', category: 'business', source: 'typed' })),
  );
  const { text, ...counts } = memoryOverview(dir, { maxChars: 100 });
  expect(counts).toEqual({ sections: 3, facts: 4, truncated: true });
  expect(text).toContain('# People (people)\n## Nora\n- Nora runs the shop\n');
  expect(text).toMatch(
    /\n\(Not shown, to keep this short: 1 section in business\. Ask for one file .* "category"\.\)$/,
  );
});
