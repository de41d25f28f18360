import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import fs from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { callFileTool, inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { holdFiles } from '../../../../../test/support/failing-disk.ts';
import { usePowershell } from '../../../../../test/support/powershell/use-powershell.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { backupFolder } from '../../../core/files/backup-folder.ts';
import { backupBeforeOverwrite } from './backups.ts';
import { madeNames, noteMade } from '../../../agent/store/made-files.ts';
import { fileTools } from '../tools/file-tools.ts';
import { confirmShellFileEffects } from './shell-effects.ts';

const host = useFakeHost();
usePowershell();
const textOf = (path: string) => readFileSync(path, 'utf8');

it('creates a file, and keeps the old bytes when it overwrites one', async () => {
  const path = inHome('new/a.txt');
  expect(await callFileTool('files.write', { path: '"~/new/a.txt"', text: 'قديم' })).toMatchObject({
    ok: true,
    text: `wrote 4 characters (1 word) to ${path} (8 bytes on disk).`,
    file: { path, name: 'a.txt', bytes: 8 },
  });
  const { text } = await callFileTool('files.write', { path, text: 'new' });
  expect([textOf(path), textOf(/copied to (.*) first/.exec(text)![1]!)]).toEqual(['new', 'قديم']);
});

it('marks on Windows what its programs would read in an old code page otherwise', async () => {
  host().app.os = 'win32';
  for (const [name, text] of [
    ['a.csv', 'الاسم'],
    ['b.ps1', 'echo hi'],
    ['c.txt', 'الاسم'],
  ] as const) {
    const path = inHome(name);
    await callFileTool('files.write', { path, text });
    expect(textOf(path)).toBe(name === 'a.csv' ? `\uFEFF${text}` : text);
  }
});

it.each([
  ['notes.txt', 'one\r\ntwo\r\n', 'one\r\nthree\r\n'],
  ['notes.txt', 'one\ntwo\n', 'one\nthree\n'],
  ['backup.bat', '', 'one\r\nthree\r\n'],
  ['backup.sh', '', 'one\nthree\n'],
])('ends the lines of %s (%j) as its programs expect', async (name, before, after) => {
  const path = putFile(name, before);
  await callFileTool('files.write', { path, text: 'one\nthree\n' });
  expect(textOf(path)).toBe(after);
});

it.each([
  ['caf\xe9\r\nno accents, then\r\n', 'crème\ncafé', 'cr\xe8me\r\ncaf\xe9', 'still windows-1252'],
  ['\xff\xfea\0\r\0\n\0', 'b\nc', '\xff\xfeb\0\r\0\n\0c\0', 'still utf-16le'],
  ['\xef\xbb\xbfa', 'b', '\xef\xbb\xbfb', ' on disk)'],
  ['caf\xe9', 'é→', '\xc3\xa9\xe2\x86\x92', 'it is UTF-8 now'],
])('keeps the encoding of the file that it replaces (%j)', async (before, text, after, note) => {
  const path = putFile('todo.txt', '');
  writeFileSync(path, before, 'latin1');
  expect((await callFileTool('files.write', { path, text })).text).toContain(note);
  expect(readFileSync(path, 'latin1')).toBe(after);

  await callFileTool('files.write', { path, text: 'é', utf8: true });
  expect(textOf(path).replace('\uFEFF', '')).toBe('é');
});

it('writes no text under the name of a document, which nothing could open then', async () => {
  const path = putFile('report.docx', 'mine');
  expect((await callFileTool('files.write', { path, text: '# Report' })).text).toContain('with doc.write');
  expect(textOf(path)).toBe('mine');
});

it('leaves a file as it is when the new text does not fit on the disk', async () => {
  const path = putFile('a.txt', 'mine');
  const disk = await fs.statfs(path);
  vi.spyOn(fs, 'statfs').mockResolvedValueOnce({ ...disk, blocks: 100, bavail: 0 });
  const { ok, text } = await callFileTool('files.write', { path, text: 'longer than it was' });
  expect([ok, text, textOf(path)]).toEqual([false, expect.stringContaining('the disk is full'), 'mine']);
});

it.each([
  [async () => false, 'that was declined'],
  [undefined, 'nothing here to confirm with'],
])('changes nothing without a yes (%#)', async (confirmFile, why) => {
  const path = putFile('a.txt', 'mine');
  for (const tool of ['files.write', 'files.move', 'files.copy', 'files.delete']) {
    expect(
      (await callFileTool(tool, { path, text: '', from: path, to: '~/b.txt' }, { confirmFile })).text,
    ).toContain(why);
  }
  expect([textOf(path), existsSync(backupFolder())]).toEqual(['mine', false]);
});

it('vets the path again after the answer', async () => {
  const key = putFile('.ssh/config', 'kept');
  const confirmFile = async () => (symlinkSync(key, inHome('a.txt')), true);
  expect((await callFileTool('files.write', { path: '~/a.txt', text: '' }, { confirmFile })).ok).toBe(false);
  expect(textOf(key)).toBe('kept');
});

it('moves without ever replacing, and deletes to the Recycle Bin', async () => {
  const [from, taken] = [putFile('a.txt', 'a'), putFile('b.txt', 'b')];
  expect((await callFileTool('files.move', { from, to: taken })).text).toContain('already exists');
  const confirmFile = async () => Boolean(putFile('late.txt', 'late'));
  expect((await callFileTool('files.move', { from, to: '~/late.txt' }, { confirmFile })).ok).toBe(false);
  expect((await callFileTool('files.move', { from, to: '~/x/y.txt' })).file?.name).toBe('y.txt');
  expect((await callFileTool('files.delete', { path: from })).text).toContain('does not exist');
  await callFileTool('files.delete', { path: '~/x' });
  expect([host().shell.trashed, textOf(taken)]).toEqual([[inHome('x')], 'b']);
});

it('copies a file or a whole folder to where nothing is yet, and says how much it was', async () => {
  const photo = putFile('Photos/May/hall.jpg', 'hall');
  putFile('Photos/cake.jpg', 'cake!');
  const copy = async (from: string, to: string) => (await callFileTool('files.copy', { from, to })).text;
  expect(await copy('~/Photos', '~/stick/new/Photos')).toContain('(2 files, 9 B)');
  expect([textOf(inHome('stick/new/Photos/May/hall.jpg')), textOf(photo)]).toEqual(['hall', 'hall']);
  for (const taken of [photo, '~/stick']) expect(await copy(photo, taken)).toContain('already exists');
  expect(await copy('~/Photos', '~/Photos/Photos')).toMatch(/^FAILED/);
  putFile('.ssh/id_rsa');
  for (const [from, to] of [
    ['~/.ssh', '~/keys'],
    ['~/.ssh/id_rsa', '~/a.txt'],
    [photo, '~/.ssh/id_rsa'],
  ] as const)
    expect(await copy(from, to)).toMatch(/^FAILED/);
  expect(readdirSync(inHome('')).toSorted()).not.toContain('keys');
});

it('copies over a file only where that is asked for, and keeps the version that was there', async () => {
  const [from, to] = [putFile('Documents/new.txt', 'new'), putFile('Documents/letter.txt', 'old')];
  const refusal = expect.stringContaining('"replace": true');
  const tool = fileTools.find(({ name }) => name === 'files.copy')!;
  expect([await tool.refuses!({ from, to }), (await callFileTool('files.copy', { from, to })).text]).toEqual([
    refusal,
    refusal,
  ]);
  const copy = async (args: object) => (await callFileTool('files.copy', { replace: true, ...args })).text;
  const kept = /copied to (.*) first/.exec(await copy({ from, to }))![1]!;
  expect([textOf(to), textOf(kept)]).toEqual(['new', 'old']);
  expect(await copy({ from: kept, to })).toContain('The previous version was copied to');
  expect(textOf(to)).toBe('old');
  for (const wrong of [to, '~/Documents', '~/missing.txt'])
    expect(await copy({ from: wrong, to })).toMatch(/^FAILED/);
  rmSync(backupFolder(), { recursive: true });
  writeFileSync(backupFolder(), 'in the way');
  expect(await copy({ from, to })).toContain('no copy of it could be kept');
  expect(textOf(to)).toBe('old');
});

it.runIf(process.platform === 'win32')('names the drive that is not plugged in', async () => {
  const from = putFile('a.txt');
  for (const tool of ['files.copy', 'files.move', 'files.write', 'files.list', 'files.read'])
    expect(
      (await callFileTool(tool, { from, path: 'Q:/new/b.txt', to: 'Q:/new/b.txt', text: 'b' })).text,
    ).toContain('Q:\\ cannot be reached now');
});

it('moves a folder to another drive', async () => {
  const from = putFile('bills/may.txt', 'may').replace(/.may\.txt$/, '');
  vi.spyOn(fs, 'rename').mockRejectedValueOnce(Object.assign(new Error('another drive'), { code: 'EXDEV' }));
  expect((await callFileTool('files.move', { from, to: '~/stick/bills' })).ok).toBe(true);
  expect([textOf(inHome('stick/bills/may.txt')), existsSync(from)]).toEqual(['may', false]);
});

it('says in words that a file which is to be read is held', async () => {
  const path = putFile('letter.txt', 'old');
  holdFiles((file) => file === path);
  expect((await callFileTool('files.read', { path })).text).toMatch(/letter\.txt.* Another program is using/);
});

it.each([
  ['files.copy', 'rename', 'EPERM: operation not permitted, rename', 'could not be copied to'],
  ['files.move', 'rename', 'EBUSY: resource busy or locked, rename', 'could not be moved to'],
  ['files.write', 'access', 'EPERM: operation not permitted, access', 'could not be written'],
] as const)('%s says in words that a file is held or only for reading', async (tool, call, says, failure) => {
  const [from, path] = [putFile('new.txt', 'new'), putFile('letter.txt', 'old')];
  const to = tool === 'files.copy' ? path : inHome('moved.txt');
  const spy = vi.spyOn(fs, call).mockRejectedValue(new Error(says));
  onTestFinished(() => spy.mockRestore());
  const { ok, text } = await callFileTool(tool, { from, to, path, text: 'new', replace: true });
  expect([ok, text]).toEqual([false, expect.stringMatching(new RegExp(`${failure}.*another program`, 'i'))]);
  expect(text).not.toContain(says);
  expect([textOf(from), textOf(path)]).toEqual(['new', 'old']);
});

it('keeps a backup also of a file whose name has no room for the time', async () => {
  const path = putFile(`${'ل'.repeat(125)}.txt`, 'mine');
  expect(await backupBeforeOverwrite(path)).toEqual({ path: expect.stringContaining('ل') });
});

it('keeps one copy for all that a run changes in a file, and another of what somebody changes meanwhile', async () => {
  const path = putFile('a.txt', 'mine');
  const write = (text: string, runId = 'r1') => callFileTool('files.write', { path, text }, { runId });
  const copies = () =>
    readdirSync(backupFolder(), { recursive: true, encoding: 'utf8' })
      .filter((name) => name.endsWith('.txt'))
      .map((name) => textOf(join(backupFolder(), name)))
      .sort();
  await write('one');
  expect((await write('two')).text).toContain('The previous version was copied');
  expect(copies()).toEqual(['mine']);
  putFile('a.txt', 'mine again');
  expect((await write('three')).text).toContain('saved by someone else meanwhile');
  expect(textOf(path)).toBe('mine again');
  await write('four', 'r2');
  await write('five', 'r3');
  expect(copies()).toEqual(['four', 'mine', 'mine again']);
});

it('keeps two backups of one second, and prunes only days past their time', async () => {
  for (const name of ['2025-03-07', '2025-03-08', 'old'])
    mkdirSync(join(backupFolder(), name), { recursive: true });
  const when = new Date(2025, 2, 21, 10, 5, 9);
  await Promise.all(
    ['one', 'two'].map((folder) => backupBeforeOverwrite(putFile(`${folder}/a.tar.gz`, folder), { when })),
  );
  const day = join(backupFolder(), '2025-03-21');
  expect(readdirSync(day)).toEqual(['a.tar.100509 (2).gz', 'a.tar.100509.gz']);
  expect(
    readdirSync(day)
      .map((name) => textOf(join(day, name)))
      .sort(),
  ).toEqual(['one', 'two']);
  await vi.waitFor(() => expect(readdirSync(backupFolder())).toEqual(['2025-03-08', '2025-03-21', 'old']));
});

it.each([
  ['echo hi', null],
  ['echo hi > %OUT_FOLDER%/yes.txt', null],
  ['echo a > yes.txt && echo b > no.txt', 'FAILED [DECLINED]: that was declined'],
  ['echo a > .env', 'environment file'],
  ['rm yes.txt ~/.ssh/id_rsa', 'credential store'],
  ['mv yes.txt ~/.ssh/authorized_keys', 'credential store'],
  ['cp ~/.ssh/id_rsa yes.txt', 'credential store'],
  ['rm yes.txt', null],
  ['del *.txt', 'cannot be read before it runs'],
  ['rm *.txt', 'cannot be read before it runs'],
  ['echo hi > new.txt; mkdir new; mv new.txt new', null],
  ['echo > a; echo > b; echo > c; echo > d', 'changes 4 files'],
  ['rm $HOME/yes.txt', null],
  ['F=yes.txt; rm "$F"', null],
  ['F=$(ls | tail -1); rm "$F"', 'cannot be read before it runs'],
  ["$a = 'yes.txt'; Remove-Item -LiteralPath $a", null],
  ["$a = 'yes.txt'; if (Test-Path b) { $a = 'no.txt' }; Remove-Item $a", 'cannot be read before it runs'],
])('vets the command %s', async (command, refusal) => {
  vi.stubEnv('OUT_FOLDER', inHome(''));
  if (/%|del /.test(command)) host().app.os = 'win32';
  for (const name of ['yes.txt', 'no.txt', 'a', 'b', 'c', 'd']) putFile(name);
  const result = await confirmShellFileEffects(
    { command, powershell: command.includes('-Item') },
    inHome(''),
    {
      confirmFile: async ({ path }) => path === inHome('yes.txt'),
    },
  );
  expect(result?.text ?? null).toEqual(refusal && expect.stringContaining(refusal));
});

it('keeps the version that a command replaces when it puts an earlier one back, and asks nobody', async () => {
  const path = putFile('Documents/letter.txt', 'old');
  const backup = await backupBeforeOverwrite(path);
  putFile('Documents/letter.txt', 'new');
  const kept = backup && 'path' in backup ? backup.path : '';
  const confirmFile = vi.fn();
  const copy = { command: `cp "${kept}" letter.txt`, powershell: false };
  expect(await confirmShellFileEffects(copy, dirname(path), { confirmFile })).toBeNull();
  expect(readdirSync(dirname(kept))).toHaveLength(1);
  const told = vi.fn();
  expect(await confirmShellFileEffects(copy, dirname(path), { confirmFile, kept: told })).toBeNull();
  expect(told.mock.calls).toEqual([[expect.stringContaining('The previous version was copied to')]]);
  const versions = readdirSync(dirname(kept)).map((name) => textOf(join(dirname(kept), name)));
  expect([versions.toSorted(), confirmFile.mock.calls]).toEqual([['new', 'old'], []]);
});

it('lists the files that a run made while they exist, and stores none made while incognito', () => {
  for (const name of ['a.txt', 'b.txt', 'gone.txt', 'a.txt']) noteMade('run', putFile(name));
  rmSync(inHome('gone.txt'));
  setIncognito(true);
  noteMade('private', putFile('p.txt'));
  setIncognito(false);
  expect([madeNames('run'), madeNames('private')]).toEqual([['b.txt', 'a.txt'], ['p.txt']]);
  expect(Object.keys(JSON.parse(textOf(dataPath('madefiles.json'))))).toEqual(['run']);
});
