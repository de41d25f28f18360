import { spawnSync } from 'node:child_process';
import { readdirSync, utimesSync } from 'node:fs';
import { expect, test } from 'vitest';
import { putFile } from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from './data-folder.ts';
import { writeStoredJson } from './stored-json.ts';

useFakeHost();

test('what a killed writer left goes with a later write in its folder, and nothing that others are writing', async () => {
  const ended = spawnSync(process.execPath, ['--version']).pid;
  const abandoned = `songs.json.dorvane-${ended}.tmp`;
  const fresh = `lists.json.dorvane-${ended}.tmp`;
  const others = [`notes.json.dorvane-${process.ppid}.tmp`, `notes.json.${ended}.tmp`, 'notes.json.tmp'];
  for (const name of [abandoned, fresh, ...others]) putFile(name, 'half of it');
  for (const name of [abandoned, ...others]) utimesSync(dataPath(name), 0, 0);
  writeStoredJson(dataPath('notes.json'), {});
  await expect
    .poll(() => readdirSync(dataPath()).toSorted())
    .toEqual(['notes.json', 'notes.json.bak', fresh, ...others].toSorted());
});
