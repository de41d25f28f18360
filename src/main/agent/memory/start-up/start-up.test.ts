// The one-time moves of what earlier versions remembered, and what a damaged or missing file does to them.
import fs from 'node:fs';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath, oldDataPath } from '../../../core/store/data-folder.ts';
import { readStoredJson } from '../../../core/store/stored-json.ts';
import { isRecord } from '../../../../shared/basics/records.ts';
import { forgetMemoryFile } from '../items/memory-file.ts';
import { listItems } from '../items/store.ts';
import { listAllFacts } from '../sections/overview.ts';
import { startMemory } from '../register.ts';
import { addMemoryFact, forgetMemoryFact, memoryFacts } from '../service/page-facts.ts';

useFakeHost();

const write = (file: string, content: unknown) =>
  fs.writeFileSync(file, typeof content === 'string' ? content : JSON.stringify(content));
const marker = () => readStoredJson(dataPath('memory/migration.json'), isRecord);
const facts = () =>
  listAllFacts(dataPath('memory')).map(({ category, text, sources }) => [category, text, sources]);

test('older facts and confirmed items end in the sections, once', () => {
  const long = `Prefers ${'very '.repeat(50)}short answers`;
  write(dataPath('agent.json'), {
    memory: [
      { id: 'a', text: long, tags: ['manual'], createdAt: '2026-01-01T00:00:00.000Z' },
      { id: 'b', text: 'Was diagnosed in May', source: 'learned' },
      { id: 'c', text: 'Likes tea', forgotten: true },
      { id: 'd', text: 'The password is hunter2' },
      { id: 'e' },
    ],
  });
  write(dataPath('memory.json'), {
    items: [
      { id: 'f', text: 'Nora runs the shop', group: 'people', source: 'import_both', status: 'confirmed' },
      { id: 'g', text: 'Omar paints', group: 'people', status: 'pending' },
    ],
  });
  startMemory();
  expect(listItems().slice(2)).toMatchObject([
    {
      group: 'preferences',
      status: 'confirmed',
      evidence: [{ ref: 'a' }],
      confirmedAt: '2026-01-01T00:00:00.000Z',
    },
    { text: 'Was diagnosed in May', status: 'confirmed', sensitiveCategory: 'health' },
  ]);
  expect(listItems()[2]).toHaveProperty('text', long);
  expect(facts()).toEqual(
    expect.arrayContaining([
      ['preferences', long, ['typed', 'dictation']],
      ['people', 'Nora runs the shop', ['import:chatgpt', 'import:claude']],
      ['profile', 'Was diagnosed in May', ['learned']],
    ]),
  );
  expect(fs.readdirSync(dataPath('memory/backup'))).toEqual(['agent.json.bak', 'memory.json.bak']);

  const [before, items] = [facts(), listItems()];
  write(dataPath('agent.json'), { memory: [{ id: 'z', text: 'Sings in a choir' }] });
  startMemory();
  expect([facts(), listItems()]).toEqual([before, items]);
});

test('confirmed items that never came into the sections do so once, but for what was corrected or forgotten', () => {
  startMemory();
  const forget = (fact: string) => forgetMemoryFact(memoryFacts().find(({ text }) => text === fact)!.id);
  addMemoryFact('My flight to Berlin leaves on Friday');
  addMemoryFact('My gym is in the harbour');
  addMemoryFact('My manager is Omar');
  forget('My gym is in the harbour');
  const confirmed = (text: string) => ({ id: text, text, group: 'you', status: 'confirmed' });
  write(dataPath('memory.json'), {
    items: [
      confirmed('My flight to Berlin leaves on Thursday'),
      confirmed('My gym is in the harbour'),
      confirmed('My manager is Omar Farouk, who runs the design team'),
      confirmed('Plays the piano'),
    ],
    migratedFacts: true,
  });
  forgetMemoryFile();
  startMemory();
  const known = [
    'My flight to Berlin leaves on Friday',
    'My manager is Omar Farouk, who runs the design team',
    'Plays the piano',
  ];
  expect(facts().map(([, text]) => text)).toEqual(expect.arrayContaining(known));
  expect(listItems().map(({ text }) => text)).toEqual(expect.arrayContaining(known));
  forget('Plays the piano');
  startMemory();
  expect(listItems().map(({ text }) => text)).not.toContain('Plays the piano');
});

test('what may still come or be readable later is tried again', () => {
  fs.mkdirSync(oldDataPath(), { recursive: true });
  write(oldDataPath('agent.json'), {});
  startMemory();
  expect(marker()).toEqual({ memory: expect.any(String) });

  write(dataPath('agent.json'), '{');
  startMemory();
  expect(marker()).not.toHaveProperty('agent');

  write(dataPath('agent.json'), { memory: [{ id: 'z', text: 'Sings in a choir' }] });
  startMemory();
  expect(facts()).toEqual([['profile', 'Sings in a choir', ['dictation']]]);
  expect(marker()).toHaveProperty('agent');
});
