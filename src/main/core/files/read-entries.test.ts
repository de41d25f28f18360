import { symlinkSync } from 'node:fs';
import fs from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { readEntries } from './read-entries.ts';

const host = useFakeHost();

it('tells the files and folders that OneDrive keeps from links', async () => {
  const { documents } = host().app.paths;
  await fs.mkdir(join(documents, 'folder'), { recursive: true });
  await fs.writeFile(join(documents, 'file'), '');
  symlinkSync(join(documents, 'folder'), join(documents, 'link'), 'junction');
  const entries = await fs.readdir(documents, { withFileTypes: true });
  for (const entry of entries) {
    entry.isFile = entry.isDirectory = () => false;
    entry.isSymbolicLink = () => true;
  }
  vi.spyOn(fs, 'readdir').mockResolvedValueOnce(entries as never);

  const kinds = (await readEntries(documents)).map((entry) => [
    entry.name,
    entry.isFile(),
    entry.isDirectory(),
    entry.isSymbolicLink(),
  ]);
  expect(kinds).toHaveLength(3);
  expect(kinds).toEqual(
    expect.arrayContaining([
      ['file', true, false, false],
      ['folder', false, true, false],
      ['link', false, false, true],
    ]),
  );
});
