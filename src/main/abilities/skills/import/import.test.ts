// Skill packages as Debian's zip writes them, and damaged ones.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { deflateRawSync } from 'node:zlib';
import { expect, it, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { packageToMarkdown } from './package-markdown.ts';
import { readSkillPackage } from './read-skill.ts';

useFakeHost();

function zipOf(files: Record<string, string | Uint8Array>, ...options: string[]): Buffer {
  const folder = dataPath('to-pack');
  for (const [name, content] of Object.entries(files)) {
    mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    writeFileSync(path.join(folder, name), content);
  }
  execFileSync('zip', ['-q', '-r', ...options, '../made.zip', '.'], { cwd: folder });
  return readFileSync(dataPath('made.zip'));
}

it('puts the SKILL.md and its readable files into one text', () => {
  const bytes = zipOf({
    'pdf-tools/SKILL.md': '\uFEFFOpen the file.\r\nPress the button.  \n',
    'pdf-tools/run.py': 'print("```")\n',
    'pdf-tools/notes.txt': 'Keep ``` as it is.',
    'pdf-tools/logo.png': new Uint8Array([0, 1]),
    'pdf-tools/.hidden': 'x',
    'pdf-tools/deep/SKILL.md': 'not this one',
    '__MACOSX/pdf-tools/SKILL.md': 'nor this',
    'other.txt': 'outside',
  });
  const made = packageToMarkdown(bytes);
  expect(made).toMatchObject({ skillFile: 'pdf-tools/SKILL.md', resources: 3, skipped: ['logo.png'] });
  expect(made.markdown).toBe(
    [
      'Open the file.\nPress the button.',
      '## Resource: deep/SKILL.md\n\nnot this one',
      '## Resource: notes.txt\n\nKeep ``` as it is.',
      '## Resource: run.py\n\n```py\nprint("ʼʼʼ")\n```',
      '## Files in the package not included\n\n- logo.png\n',
    ].join('\n\n'),
  );
  expect(readSkillPackage({ bytes, fileName: 'x.skill' })).toMatchObject({
    title: 'Pdf tools',
    origin: 'x.skill',
  });
});

/** An archive whose only entry says and holds what it likes. */
function handMade(data: Uint8Array, { count = 1, size = data.length } = {}): Buffer {
  const name = Buffer.from('SKILL.md');
  const local = Buffer.alloc(30);
  local.writeUInt32LE(0x04034b50);
  local.writeUInt16LE(name.length, 26);
  const central = Buffer.alloc(46);
  central.writeUInt32LE(0x02014b50);
  central.writeUInt16LE(8, 10);
  central.writeUInt32LE(data.length, 20);
  central.writeUInt32LE(size, 24);
  central.writeUInt16LE(name.length, 28);
  const end = Buffer.alloc(22);
  end.writeUInt32LE(0x06054b50);
  end.writeUInt16LE(count, 10);
  end.writeUInt32LE(local.length + name.length + data.length, 16);
  return Buffer.concat([local, name, data, central, name, end]);
}

test('What is no sound package is refused with its sentence', () => {
  const refusal = (bytes: Buffer) => {
    try {
      return packageToMarkdown(bytes).markdown;
    } catch (error) {
      return String(error);
    }
  };
  const sound = zipOf({ 'SKILL.md': 'Steps' });
  expect(refusal(zipOf({ 'SKILL.md': 'Steps' }, '-P', 'secret'))).toContain('password-protected');
  expect(refusal(sound.subarray(0, 40))).toContain('not a zip file');
  expect(refusal(sound.subarray(9))).toContain('damaged');
  expect(refusal(Buffer.alloc(10 * 1024 ** 2 + 1))).toContain('too big (the limit is 10 MB)');
  expect(refusal(handMade(deflateRawSync('x'), { count: 501 }))).toContain('too many files (501)');
  // It says that it is small, and unpacks to more than is allowed.
  expect(refusal(handMade(deflateRawSync(Buffer.alloc(6 * 1024 ** 2)), { size: 5 }))).toContain(
    'no SKILL.md',
  );
  expect(refusal(handMade(deflateRawSync(Buffer.from([0, 1]))))).toContain('not plain text');
});
