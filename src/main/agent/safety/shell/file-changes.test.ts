import { mkdirSync } from 'node:fs';
import { parse } from 'node:path';
import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { onlyAddsFiles, shellFileChanges } from './file-changes.ts';

useFakeHost();

test('a copy to where nothing is yet can be undone by the user, and no other change', () => {
  const from = putFile('Documents/cv.docx');
  for (const name of ['Documents/list.txt', 'Desktop/list.txt', '.ssh/id_rsa', 'tool.sh']) putFile(name);
  mkdirSync(inHome('Documents/Photos'));
  const path = inHome('Desktop/cv.docx');
  expect(shellFileChanges('cp Documents/cv.docx Desktop', inHome(''))).toEqual([
    { action: 'write', path, from },
  ]);

  const adds = (command: string) =>
    onlyAddsFiles({ command, powershell: command.startsWith('Copy-Item') }, inHome(''));
  const harmless = [
    'cp Documents/cv.docx Desktop',
    'Copy-Item -LiteralPath "Documents/cv.docx" -Destination Desktop/new.docx',
    'cp -r Documents/Photos Desktop',
    'test ! -e Desktop/all.pdf && cd Documents && pdfunite cv.docx list.txt ../Desktop/all.pdf',
    "cd Documents && convert cv.docx -auto-orient -resize '800x>' -quality 85 'small cv.jpg'",
    'mkdir -p Desktop/new/old && cp Documents/cv.docx Desktop/new/old/ && ls -la Desktop/new',
  ];
  const others = [
    'cp Documents/list.txt Desktop',
    'cp Documents/*.txt Desktop',
    'cp -t .config Documents/cv.docx',
    'pdfunite Documents/cv.docx Desktop/list.txt',
    'convert msl:Documents/cv.docx Desktop/a.jpg',
    'convert Documents/cv.docx -write Documents/list.txt Desktop/a.jpg',
    'mkdir -p .config/autostart',
    'mkdir -m 777 Desktop/open',
    'cp Documents/cv.docx "$(rm tool.sh)"',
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

test('packing and unpacking to where nothing is yet can be undone too', () => {
  putFile('Documents/Tax 2026/january.pdf');
  putFile('Documents/old.zip');
  putFile('Pictures/hall.jpg');
  const archive = (name: string, ...parts: string[]) =>
    putFile(name, writeArchive(parts.map((part) => ({ name: part, data: Buffer.from('x') }))));
  archive('Downloads/الفرح.zip', 'العروسة.jpg', 'more/cake.jpg');
  archive('Downloads/again.zip', 'cake.jpg', 'hall.jpg');
  archive('Downloads/game.zip', 'readme.txt', 'setup.exe');
  archive('Downloads/sly.zip', '../.bashrc');
  putFile('Downloads/damaged.zip', 'PK');

  const asks = (line: string) => {
    const [shell = '', command = ''] = line.split(/@ (.*)/s);
    return !onlyAddsFiles({ command, powershell: shell === 'ps' }, inHome(''));
  };
  const harmless = [
    `ps@ Compress-Archive -LiteralPath '${inHome('Documents/Tax 2026')}' -DestinationPath Desktop/Tax.zip`,
    'ps@ Compress-Archive "$HOME/Documents/Tax 2026/*", Documents/old.zip Desktop/Tax.zip; Get-Item Desktop/Tax.zip',
    `ps@ $to = 'Pictures'; Expand-Archive -Path Downloads/الفرح.zip -DestinationPath $to -Force | Out-Null`,
    'ps@ Expand-Archive Downloads/again.zip',
    `ps@ Add-Type -AssemblyName System.IO.Compression, System.IO.Compression.FileSystem
      [IO.Compression.ZipFile]::CreateFromDirectory('Documents/Tax 2026', 'Desktop/a.zip', 'Optimal', $true)`,
    `ps@ [System.IO.Compression.ZipFile]::ExtractToDirectory('Downloads/الفرح.zip', 'Pictures')`,
    'sh@ tar -a -c -f Desktop/Tax.zip -C Documents "Tax 2026"',
    'sh@ tar xf Downloads/الفرح.zip -C Pictures',
    'sh@ zip -rq Desktop/Tax.zip "Documents/Tax 2026"',
    'sh@ unzip Downloads/الفرح.zip -d Pictures',
    'sh@ cd Downloads && unzip -n الفرح.zip -d wedding && ls wedding',
  ];
  const others = [
    'ps@ Compress-Archive "Documents/Tax 2026" Documents/old.zip -Force',
    'ps@ Compress-Archive .ssh Desktop/keys.zip',
    'ps@ Compress-Archive Documents Desktop/all.zip; Remove-Item Documents',
    'ps@ Compress-Archive $found Desktop/all.zip',
    'ps@ Expand-Archive Downloads/again.zip Pictures -Force',
    'ps@ Expand-Archive Downloads/game.zip Desktop',
    'ps@ Expand-Archive Downloads/damaged.zip Desktop',
    'ps@ Expand-Archive Downloads/missing.zip Desktop',
    'sh@ unzip Downloads/sly.zip -d Pictures',
    'sh@ zip -rm Desktop/Tax.zip Documents',
    'sh@ tar -cf Desktop/Tax.zip --remove-files Documents',
    `sh@ tar -xf Downloads/الفرح.zip -C ${parse(inHome('')).root.replaceAll('\\', '/')}`,
    'sh@ zip -r Desktop/Tax.zip Documents; reboot',
  ];
  expect(harmless.filter(asks)).toEqual([]);
  expect(others.filter((line) => !asks(line))).toEqual([]);
});
