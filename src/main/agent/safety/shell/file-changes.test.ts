import { mkdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { onlyAddsCopies, shellFileChanges } from './file-changes.ts';

useFakeHost();

test('a copy to where nothing is yet can be undone by the user, and no other change', () => {
  const from = putFile('Documents/cv.docx');
  for (const name of ['Documents/list.txt', 'Desktop/list.txt', '.ssh/id_rsa', 'tool.sh']) putFile(name);
  mkdirSync(inHome('Documents/Photos'));
  const path = inHome('Desktop/cv.docx');
  expect(shellFileChanges('cp Documents/cv.docx Desktop', inHome(''))).toEqual([
    { action: 'write', path, from },
  ]);

  const adds = (command: string) => onlyAddsCopies(command, inHome(''));
  const harmless = [
    'cp Documents/cv.docx Desktop',
    'Copy-Item -LiteralPath "Documents/cv.docx" -Destination Desktop/new.docx',
    'cp -r Documents/Photos Desktop',
  ];
  const others = [
    'cp Documents/list.txt Desktop',
    'cp Documents/*.txt Desktop',
    'cp Documents/cv.docx Desktop; reboot',
    'cp Documents/cv.docx .config/autostart.desktop',
    'cp tool.sh Desktop',
    'cp -r . /mnt/stick',
    'cp .ssh/id_rsa Desktop',
    'mv Documents/cv.docx Desktop',
    'robocopy Documents/Photos Desktop/Photos /MOVE',
  ];
  expect(harmless.filter((command) => !adds(command))).toEqual([]);
  expect(others.filter(adds)).toEqual([]);
});
