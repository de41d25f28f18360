// Skill packages as Debian's zip writes them, and damaged ones.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { deflateRawSync } from 'node:zlib';
import { Readable } from 'node:stream';
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { StandInWeb } from '../../../../../test/support/browser/stand-in-web.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { skillsWorker } from '../worker.ts';
import { fetchSkillUrl } from './address.ts';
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

describe('an address', () => {
  let web: StandInWeb;
  beforeEach(async () => {
    web = await StandInWeb.start();
    vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0');
  });
  afterEach(() => {
    web.close();
    skillsWorker.stop();
  });

  it('gives the skill that is there, or says why not', async () => {
    const steps = 'Give each of them one cup of water.';
    const endless = () =>
      Readable.from(
        (function* () {
          while (true) yield Buffer.alloc(65_536, 'a');
        })(),
      );
    const files: Record<string, [type: string, body: string | Buffer | Readable]> = {
      '/plants.md': ['text/plain; charset=utf-8', steps],
      '/plants%20two.skill': ['application/octet-stream', zipOf({ 'SKILL.md': steps })],
      '/page.md': ['text/html', steps],
      '/page.zip': ['text/html', steps],
      '/data.md': ['application/octet-stream', steps],
      '/latin.md': ['text/markdown', Buffer.from([0xe9, 0x20, 0x61])],
      '/endless.md': ['text/markdown', endless()],
      '/endless.zip': ['application/zip', endless()],
    };
    web.pages = ({ pathname }) => {
      const [type, body] = files[pathname] ?? [];
      return type && body ? { type, body } : null;
    };
    const read = (path: string) =>
      fetchSkillUrl(` ${web.origin}${path} `).then(
        ({ title, body, origin }) => [title, body, origin.slice(web.origin.length)],
        (error: unknown) => errorMessage(error),
      );
    const [markdown, skill, ...refusals] = await Promise.all([...Object.keys(files), '/none.md'].map(read));
    expect([markdown, skill]).toEqual([
      ['Plants', steps, '/plants.md'],
      ['Plants two', steps, '/plants%20two.skill'],
    ]);
    expect(refusals).toEqual([
      'That address is a web page, not a skill file. Link to the raw .md file instead.',
      'That address is a web page, not a skill file. Link to the file itself instead.',
      'That address is not a plain text file.',
      'That address is not a plain text file.',
      'That file is too big for a skill (the limit is 5 MB).',
      'That file is too big for a skill (the limit is 10 MB).',
      'That address did not answer.',
    ]);
  });

  it.for<[given: string, wanted: string]>([
    ['https://github.com/a/b/blob/main/x/SKILL.md', 'https://raw.githubusercontent.com/a/b/main/x/SKILL.md'],
    ['https://github.com/a/b/blob/main', 'https://github.com/a/b/blob/main'],
  ])('%s is fetched from %s', async ([given, wanted]) => {
    const asked = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('offline'));
    await expect(fetchSkillUrl(given)).rejects.toThrow('That address did not answer.');
    expect(asked).toHaveBeenCalledWith(new URL(wanted), expect.anything());
    asked.mockRestore();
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
