import fs from 'node:fs';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { materialise } from '../../abilities/documents/materialise.ts';
import { dataPath } from '../store/data-folder.ts';
import { setIncognito } from '../store/incognito.ts';
import { removeScratch } from './scratch.ts';

const host = useFakeHost();

test('what was read in incognito is gone after the next start, also when the program was killed', async () => {
  const { temp } = host().app.paths;
  fs.writeFileSync(`${temp}/of another program.txt`, '');
  const letter = dataPath('letter.txt');
  fs.writeFileSync(letter, Buffer.from('\uFEFFprivate words', 'utf16le'));
  setIncognito(true);
  const { path } = await materialise(letter, dataPath('texts'));
  setIncognito(false);
  expect(fs.readFileSync(path, 'utf8')).toContain('private words');
  removeScratch();
  expect(fs.readdirSync(temp)).toEqual(['of another program.txt']);
});
