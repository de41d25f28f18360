import { afterEach, expect, test } from 'vitest';
import { isCommonWord } from '../../text/words/common-words.ts';
import {
  applyLibraryRules,
  applyServedLibrary,
  isLibraryTerm,
  libraryHintTerms,
  libraryMishearings,
  libraryPromptTerms,
  libraryTerms,
  resetServedRules,
  servedLibraryVersion,
} from './library.ts';

afterEach(resetServedRules);

test('a served library adds, retires and refuses item by item, and the next one replaces it', () => {
  expect([libraryTerms().length, libraryMishearings().size]).toEqual([106, 49]);
  const served = {
    version: '3',
    add: [
      { term: 'Zorvek', tier: 'core' },
      { term: 'react', prompt: 'always' },
      { term: '.vue' },
      { term: 'Qwen' },
      null,
    ],
    retire: ['QWEN', 7],
    mishearings: { Zorveck: 'zorvek', 'the table': 'Zorvek', plamon: 'Plamun', seven: 7 },
  };
  expect(applyServedLibrary(served, isCommonWord)).toEqual({
    version: 3,
    added: 1,
    retired: 1,
    mishearings: 1,
    refused: ['.vue', 'Qwen', '', 'the table -> Zorvek', 'plamon -> Plamun'],
  });
  expect(libraryHintTerms(16).slice(-2)).toEqual(['Zorvek', 'Claude']);
  expect(libraryPromptTerms(isCommonWord)).toContain('React');
  expect([libraryMishearings().get('zorveck'), libraryMishearings().get('quen')]).toEqual(['Zorvek', 'Qwen']);
  expect(applyLibraryRules('plamon').text).toBe('Plamun');

  applyServedLibrary({ version: 4 }, isCommonWord);
  expect([isLibraryTerm('zorvek'), isLibraryTerm('qwen'), applyLibraryRules('plamon').text]).toEqual([
    false,
    true,
    'plamon',
  ]);
  expect(libraryPromptTerms(isCommonWord)).not.toContain('React');
});

test.each([null, [], { version: 0 }, { version: 1.5 }, { version: true }, { version: 9, mishearings: 'x' }])(
  '%j changes nothing',
  (malformed) => {
    applyServedLibrary({ version: 2, add: [{ term: 'Zorvek' }] }, isCommonWord);
    expect(applyServedLibrary(malformed, isCommonWord)).toMatchObject({ version: 2, added: 0 });
    expect([servedLibraryVersion(), isLibraryTerm('Zorvek')]).toEqual([2, true]);
  },
);

test.each([
  ['ask Clode.', 'ask Claude.', ['Clode. -> Claude.']],
  ['clode   desk, clode', 'Claude Desktop, Claude', ['clode   desk, -> Claude Desktop,', 'clode -> Claude']],
  ['cursor code and Cursor Agent', 'Cursor Agent code and Cursor Agent', ['cursor -> Cursor Agent']],
  ['use postgress', 'use Postgres', ['postgress -> Postgres']],
  ['see c++ (x', 'see $& cpp', ['c++ (x -> $& cpp']],
  ['exclode clodes clode.md my_clode', 'exclode clodes clode.md my_clode', []],
])('served rules on %j', (heard, text, changes) => {
  const mishearings = {
    clode: 'Claude',
    'clode desk!': 'Claude Desktop',
    cursor: 'Cursor Agent',
    postgress: 'Postgres',
    'c++ (x': '$& cpp',
  };
  applyServedLibrary({ version: 1, mishearings }, isCommonWord);
  expect(applyLibraryRules(heard)).toEqual({ text, changes });
});
