import fs from 'node:fs';
import { expect, test, vi } from 'vitest';
import {
  failingWith,
  fileJson,
  fileText,
  putFile,
  setAsideNames,
} from '../../../../test/support/data-folder.ts';
import { holdFiles } from '../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { isRecord } from '../../../shared/basics/records.ts';
import { dataPath } from './data-folder.ts';
import { readStoredJson, writeStoredJson } from './stored-json.ts';

useFakeHost();
const read = () => readStoredJson(dataPath('notes.json'), isRecord);
const write = (value: unknown) => writeStoredJson(dataPath('notes.json'), value);

test('a missing file reads as nothing, and a written one reads back, also after Notepad saved it', () => {
  expect(read()).toBeUndefined();
  write({ text: 'مرحبا' });
  putFile('notes.json', `\uFEFF${fileText('notes.json')}`);
  expect(read()).toEqual({ text: 'مرحبا' });
});

test('every damaged version is kept under a name of its own', () => {
  const damaged = ['{"text": "half', '', '[]'];
  for (const content of damaged) {
    putFile('notes.json', content);
    expect(read()).toBeUndefined();
  }
  expect(setAsideNames('notes.json').map(fileText).sort()).toEqual(damaged.sort());
});

test('a file that cannot be read now is neither empty nor written over', () => {
  write({ text: 'precious' });
  const free = holdFiles((file) => file === dataPath('notes.json'));
  expect(read).toThrow(SYSTEM_TROUBLES.own);
  free();
  expect(() => write({ text: 'new' })).toThrow(SYSTEM_TROUBLES.own);
  expect(read()).toEqual({ text: 'precious' });
  write({ text: 'new' });
  expect(setAsideNames('notes.json')).toEqual([]);

  vi.spyOn(fs, 'readFileSync').mockImplementationOnce(failingWith('EBUSY'));
  expect(read(), 'a short lock is waited out').toEqual({ text: 'new' });
});

test('what a later version of the program wrote is set aside before an earlier form takes its place', () => {
  const later = { version: 3, words: [], rhymes: ['milk'] };
  putFile('notes.json', later);
  for (const version of [2, 2, 3]) write({ version, words: read()?.words });
  expect(setAsideNames('notes.json', 'newer').map(fileJson)).toEqual([later]);
  expect(setAsideNames('notes.json')).toEqual([]);
});

test('a write waits out a short lock; a lasting failure reaches the caller and changes nothing', () => {
  const rename = vi.spyOn(fs, 'renameSync').mockImplementationOnce(failingWith('EPERM'));
  write({ version: 1 });
  rename.mockImplementation(failingWith('EPERM'));
  expect(() => write({ version: 2 })).toThrow('EPERM');
  expect(read()).toEqual({ version: 1 });
  expect(fs.readdirSync(dataPath())).not.toContainEqual(expect.stringContaining('.tmp'));
});
