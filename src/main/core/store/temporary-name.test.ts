import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { putFile } from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from './data-folder.ts';
import { writeStoredJson } from './stored-json.ts';

useFakeHost();

test('what a killed writer left goes with the next write in its folder, and nothing that others are writing', async () => {
  const ended = spawnSync(process.execPath, ['--version']).pid;
  const others = [`notes.json.dorvane-${process.ppid}.tmp`, `notes.json.${ended}.tmp`, 'notes.json.tmp'];
  for (const name of [`songs.json.dorvane-${ended}.tmp`, ...others]) putFile(name, 'half of it');
  writeStoredJson(dataPath('notes.json'), {});
  await expect.poll(() => readdirSync(dataPath()).toSorted()).toEqual(['notes.json', ...others].toSorted());
});
