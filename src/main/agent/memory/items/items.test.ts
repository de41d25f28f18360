// The review items: how facts come in, merge and are decided about, and what a failing disk or incognito does.
import fs from 'node:fs';
import { expect, test } from 'vitest';
import { fillDisk } from '../../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { parseJson } from '../../../../shared/basics/records.ts';
import type { ImportRecord } from '../../../../shared/memory/items.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { draftsToItems, withoutKnown } from './dedupe.ts';
import type { MemoryDraft } from './drafts.ts';
import { exportJson, exportMarkdown } from './export.ts';
import {
  addFact,
  addItems,
  confirmedItems,
  confirmItems,
  deleteAllMemory,
  deleteItem,
  listImports,
  listItems,
  pendingItems,
  proposeLearnedFact,
  recordImport,
  rejectItems,
  resolveReview,
  searchItems,
  updateImport,
  updateItem,
} from './store.ts';

useFakeHost();

const file = () => fs.readFileSync(dataPath('memory.json'), 'utf8');
const draft = (text: string, extra: Partial<MemoryDraft> = {}): MemoryDraft => ({
  group: 'people',
  text,
  confidence: 0.8,
  sensitive: null,
  ...extra,
});
const importRecord = (id: string): ImportRecord => ({
  id,
  sources: [],
  method: {},
  itemsFound: 0,
  itemsKept: 0,
  status: 'running',
  startedAt: null,
  finishedAt: null,
  errors: {},
});

test('a fact said twice is one item, and only the user decides about it', () => {
  const { added } = proposeLearnedFact('Meets Nora on Mondays', { kind: 'job', ref: 'ask:1' });
  rejectItems([added!.id]);
  expect(proposeLearnedFact('Meets Nora on Monday', { kind: 'meeting', ref: 'm' })).toMatchObject({
    duplicate: true,
    added: { status: 'rejected', source: 'learned_job', text: 'Meets Nora on Mondays' },
  });
  expect(addFact('Meets Nora on Mondays at ten')).toMatchObject({ duplicate: true });
  for (let time = 0; time < 8; time++) addFact('Meets Nora on Mondays at ten', 'routines');
  expect(listItems()).toMatchObject([
    {
      group: 'routines',
      status: 'confirmed',
      source: 'user_told',
      confidence: 1,
      evidence: Array.from({ length: 8 }, () => ({ ref: 'typed' })),
    },
  ]);
  expect(searchItems(' NORA ')).toHaveLength(1);
  expect(searchItems(' ')).toEqual([]);
});

test('what waits for the user stays when they say something like it, and what they had forgotten does not come back', () => {
  const ask = { kind: 'job', ref: 'ask:1' } as const;
  proposeLearnedFact('I work at a bakery in Leeds', ask);
  const { added } = addFact('I work in Leeds');
  expect(pendingItems()).toMatchObject([{ text: 'I work at a bakery in Leeds' }]);
  rejectItems([added!.id]);
  expect(listItems()).toMatchObject([{ status: 'pending' }]);
  expect(proposeLearnedFact('I work in Leeds', ask)).toMatchObject({ added: null, blocked: null });
});

test('two facts that both hold stay beside each other', () => {
  const facts = ['Allergic to nuts', 'Allergic to penicillin', 'My office is on the third floor'];
  for (const fact of [...facts, 'My flat is on the third floor']) {
    expect(addFact(fact, 'people')).toMatchObject({ duplicate: false });
  }
});

test('a credential is never stored, by whatever way it comes', () => {
  const id = addFact('Meets Nora').added!.id;
  const before = file();
  expect(addFact('The password is hunter2')).toMatchObject({ added: null, blocked: 'a password' });
  expect(updateItem(id, { text: 'The password is hunter2' })).toEqual(listItems());
  expect(updateItem(id, { text: ' ok ' })).toEqual(listItems());
  expect(file()).toBe(before);
  expect(updateItem(id, { text: 'Meets Omar' })).toMatchObject([{ text: 'Meets Omar' }]);
});

test('an import is reviewed by itself, and what was decided is not asked again', () => {
  recordImport(importRecord('a'));
  const drafts = [draft('Nora runs the shop'), draft('Omar plays the cello')];
  const sourced = drafts.map((each) => ({ ...each, source: 'import_chatgpt' as const }));
  const items = addItems([...draftsToItems(sourced, 'a'), ...draftsToItems(sourced, 'b')]);
  expect(pendingItems('a')).toHaveLength(2);
  expect(resolveReview('a', [items[0]!.id])).toEqual({ kept: 1, rejected: 1 });
  expect(listImports()).toMatchObject([{ status: 'completed', itemsKept: 1 }]);
  expect(withoutKnown([...drafts, draft('Sara paints')], listItems())).toEqual([draft('Sara paints')]);
  // The other import found the same, which the user has kept.
  expect(resolveReview(undefined, [])).toEqual({ kept: 0, rejected: 1 });

  for (let number = 0; number < 20; number++) recordImport(importRecord(`${number}`));
  expect(listImports()).toHaveLength(20);
  expect(updateImport('a', {})).toBeNull();
});

test('what is exported is confirmed', () => {
  expect(exportMarkdown()).toBe('# What Dorvane knows about me\n\n_Nothing saved yet._\n');
  const { added } = addFact('Nora runs the shop', 'people');
  addFact('Sleeps late', 'routines');
  proposeLearnedFact('Nora paints', { kind: 'job', ref: 'x' }, 'people');
  expect(exportMarkdown()).toBe(
    '# What Dorvane knows about me\n\n## People\n\n- Nora runs the shop _(You told me)_\n\n## Routines\n\n- Sleeps late _(You told me)_\n',
  );
  expect(parseJson(exportJson())).toMatchObject({
    items: [{ id: added!.id, sensitive_category: null }, {}],
    imports: [],
  });
});

test('incognito changes nothing, and neither does a disk that cannot be written', () => {
  const id = addFact('Nora runs the shop').added!.id;
  const before = [file(), listItems()];
  setIncognito(true);
  expect(addFact('Omar paints').blocked).toBe('Memory is read-only in Incognito.');
  const attempts = [() => deleteItem(id), () => rejectItems([id]), () => updateItem(id, { text: 'Left' })];
  for (const attempt of attempts) expect(attempt()).toEqual(before[1]);
  expect(resolveReview(undefined, [])).toEqual({ kept: 0, rejected: 0 });
  deleteAllMemory();
  setIncognito(false);
  expect([file(), listItems()]).toEqual(before);

  fillDisk(dataPath('memory.json'));
  expect(() => proposeLearnedFact('Omar paints', { kind: 'job', ref: 'x' })).toThrow();
  expect(() => confirmItems([id])).not.toThrow(TypeError);
  expect(confirmedItems()).toEqual(before[1]);
  // A fact that was told is kept in the sections.
  expect(addFact('Sara sings')).toMatchObject({ blocked: null, added: { text: 'Sara sings' } });
});
