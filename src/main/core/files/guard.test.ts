import { execFileSync } from 'node:child_process';
import {
  existsSync,
  linkSync,
  mkdirSync,
  readFileSync,
  realpathSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { join, resolve } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { callFileTool, inHome, putFile } from '../../../../test/support/agent/files.ts';
import { dataPath } from '../store/data-folder.ts';
import { effectPlace } from '../../agent/safety/shell/effect-place.ts';
import { searchContent } from '../../abilities/files/browsing/search.ts';
import { guardFolder, mayBeShown, refuse, refuseAsWhole, refuseChange } from './guard.ts';
import { resolvePath } from './resolve-path.ts';
import { SECRET_FOLDERS, SECRET_NAMES } from './secret-files.ts';

const host = useFakeHost();

it.each([
  ['c:/WINDOWS/notepad.exe', 'part of Windows', true],
  ['\\\\?\\C:\\Windows. ', 'part of Windows', true],
  ['/proc/self/environ', 'part of Linux', true],
  ['\\\\localhost\\C$\\Windows\\notepad.exe', 'part of Windows', true],
  ['//127.0.0.1/admin$/notepad.exe', 'part of Windows', true],
  ['\\\\?\\UNC\\localhost\\c$\\a\\.env', 'environment file', false],
  ['\\\\.\\PhysicalDrive0', 'a device', true],
  ['\\\\?\\GLOBALROOT\\Device\\Harddisk0', 'a device', true],
  ['C:\\', 'whole drive', true],
  ['/', 'whole drive', true],
  ['C:\\PROGRA~1\\x', '8.3 name', false],
  ['C:\\a\\.env.local', 'environment file', false],
  ['C:\\a\\.env::$DATA', 'alternate data stream', false],
  ['C:\\keys\\server.PEM.', 'credential store', false],
  ['\\\\host\\share\\.ssh\\config', 'credential store', false],
  ['C:\\a\\.git-credentials', 'credential store', false],
  ['C:\\a\\aws-credentials.md', 'credential store', false],
  ['C:\\Users\\a\\AppData\\Roaming\\Microsoft\\Protect\\S-1\\x', 'credential store', false],
  ['~/.config/gh/hosts.yml', 'credential store', false],
  ['C:\\a\\Keeper\\notes.txt', 'vault', false],
  ['C:\\a\\Login Data', 'browser profile', false],
])('refuses %s', (path, why, inBothModes) => {
  expect(refuse(path)).toContain(why);
  expect(refuse(path, { strict: false }) !== null).toBe(inBothModes);
});

it.each([
  'D:\\Windows\\x',
  'E:\\',
  'C:\\Windows.old\\x',
  'C:\\Users',
  '\\\\nas\\films\\a.mp4',
  '\\\\nas\\c\\a.txt',
  'C:\\a\\credentialsmanager.txt',
  'C:\\a\\credentials.ts',
  '/srv/ansible/hosts.yml',
  '/etcetera/a',
])('allows %s', (path) => {
  expect(refuse(path)).toBeNull();
});

it('lets files be put on a stick, and none of its drive be moved or deleted', () => {
  expect([refuseChange('E:\\'), refuseAsWhole('E:\\a.txt')]).toEqual([null, null]);
  for (const drive of ['E:\\', 'e:', 'E:/', 'E:\\.']) expect(refuseAsWhole(drive)).toContain('whole drive');
});

it.each(['~/notes/a.txt', '$HOME/notes/a.txt', '%NOTES%/a.txt', '$env:NOTES/a.txt', '${NOTES}/a.txt'])(
  'finds %s in the folder that it names',
  (written) => {
    vi.stubEnv('NOTES', inHome('notes'));
    vi.stubEnv('SECRET', 'no-folder');
    expect(resolvePath(written)).toBe(inHome('notes/a.txt'));
    for (const name of ['%SECRET%', '%nowhere%', '$list.txt'])
      expect(resolvePath(inHome(name))).toBe(inHome(name));
    expect(resolvePath('%SECRET%/a.txt')).toContain('%SECRET%');
  },
);

it('looks for the desktop where OneDrive has moved it, and not in the folder that it leaves behind', () => {
  putFile('Desktop/left.txt');
  const desktop = (host().app.paths.desktop = inHome('OneDrive/Desktop'));
  for (const written of ['desktop', '~/Desktop', '~/Desktop/']) expect(resolvePath(written)).toBe(desktop);
  expect(resolvePath('~/Desktop/new.txt')).toBe(join(desktop, 'new.txt'));
  expect(resolvePath('~/Desktop/left.txt')).toBe(inHome('Desktop/left.txt'));
});

it('takes the full name of a folder that Windows has shortened in a variable', () => {
  mkdirSync(inHome('Ahmed Mohamed'));
  symlinkSync(inHome('Ahmed Mohamed'), inHome('AHMEDM~1'));
  vi.stubEnv('SHORT', inHome('AHMEDM~1'));
  host().app.os = 'win32';
  const full = realpathSync(inHome('Ahmed Mohamed'));
  expect(resolvePath('%SHORT%/a.txt')).toBe(join(full, 'a.txt'));
  expect(effectPlace('%SHORT%/a.txt', '/')).toBe(join(full, 'a.txt'));
});

it('lets nothing be written under a name that Windows would take for another', () => {
  const names = [
    String.raw`C:\a\Q3: rent.docx`,
    String.raw`C:\a\why?.txt`,
    String.raw`\\?\C:\a\b.txt`,
    'C:\\a\\تقرير.txt',
  ];
  expect(names.map((name) => refuseChange(name))).toEqual([null, null, null, null]);
  host().app.os = 'win32';
  expect(names.map((name) => refuseChange(name) !== null)).toEqual([true, true, false, false]);
});

it('leaves out what Windows drops at the end of a name, which Node keeps', () => {
  const written = '~/Documents/Acme Ltd./a. .b/.../offer v1. ';
  expect(resolvePath(written)).toBe(inHome('Documents/Acme Ltd./a. .b/.../offer v1.'));
  host().app.os = 'win32';
  expect(resolvePath(written)).toBe(inHome('Documents/Acme Ltd/a. .b/.../offer v1'));
});

it('knows one place on a drive of Windows, however it is written', () => {
  host().app.os = 'win32';
  const places = ['c:shop', String.raw`c:\shop`, 'C:/shop', 'file:///C:/shop'].map(resolvePath);
  expect(places).toEqual(places.map(() => resolve(String.raw`C:\shop`)));
});

it('no tool reaches a guarded file, by its name, through "..", or through a link', async () => {
  onTestFinished(guardFolder(inHome('memory'), 'is private', [inHome('memory/imports')]));
  const own = ['server.env', 'local-api/a.html', 'github.bin'].map((name) => dataPath(name));
  const guarded = [...own, '.ssh/a.png', 'memory/a.pdf'].map((name) => putFile(name, 'the-secret'));
  putFile('memory/imports/open.txt');
  symlinkSync(dataPath(), inHome('data'));
  const links = guarded.map((target, index) => {
    const link = inHome(`link${index}.${target.split('.').at(-1)}`);
    symlinkSync(target, link);
    return link;
  });
  const tools = [
    'read',
    'outline',
    'chunk',
    'find',
    'image',
    'markdown',
    'open',
    'write',
    'move',
    'delete',
  ].map((verb) => `files.${verb}`);
  for (const path of [...guarded, ...links, '~/data/server.env', '~/memory/imports/../a.pdf']) {
    for (const tool of [...tools, 'pdf.fields']) {
      const { text } = await callFileTool(tool, { path, from: path, to: '~/out.md', question: 'secret' });
      expect(text, `${tool} ${path}`).toMatch(
        /^FAILED: .* (?:off limits|is private|credential store|environment file)/,
      );
    }
  }
  expect(guarded.map((path) => readFileSync(path, 'utf8'))).toEqual(guarded.map(() => 'the-secret'));
  expect((await callFileTool('files.read', { path: '~/memory/imports/open.txt' })).ok).toBe(true);
  expect((await callFileTool('files.list', { path: '~/data' })).text).not.toMatch(/server\.env|local-api/);
  expect((await callFileTool('files.list', { path: 'home' })).text).toContain(
    '(7 withheld: credential or secret files)',
  );
  expect((await searchContent('~', 'the-secret')).text).toContain('nothing under');
});

it('what Dorvane runs on is read but never changed, by whatever name', async () => {
  const settings = putFile(dataPath('settings.json'), '{}');
  symlinkSync(dataPath(), inHome('data'));
  expect((await callFileTool('files.read', { path: settings })).ok).toBe(true);
  for (const path of [settings, '~/data/settings.json', dataPath('new.json'), dataPath('updates/new.exe')]) {
    const answers = [
      await callFileTool('files.write', { path, text: '{"agentSecurity":"balanced"}' }),
      await callFileTool('files.move', { from: putFile('a.json', '{}'), to: path }),
    ];
    for (const { text } of answers) expect(text).toContain('that Dorvane itself runs on');
  }
  expect((await callFileTool('files.delete', { path: settings })).ok).toBe(false);
  expect(readFileSync(settings, 'utf8')).toBe('{}');
});

it("a network path's links are not looked up before the verdict", () => {
  const lookUp = vi.spyOn(realpathSync, 'native');
  onTestFinished(() => lookUp.mockRestore());
  host().app.os = 'win32';
  expect(refuse('//nas/films/a.mp4')).toBeNull();
  expect(lookUp.mock.calls.map(([path]) => path)).not.toContain('//nas/films/a.mp4');
});

it('a guarded file cannot be created through a dangling link, nor carried off with its folder', async () => {
  symlinkSync(dataPath('server.env'), inHome('notes.txt'));
  expect((await callFileTool('files.write', { path: '~/notes.txt', text: 'x' })).ok).toBe(false);
  expect(existsSync(dataPath('server.env'))).toBe(false);
  expect((await callFileTool('files.move', { from: dataPath(), to: '~/loot' })).text).toContain(
    'holds files that are off limits',
  );
  expect((await callFileTool('files.delete', { path: dataPath() })).ok).toBe(false);
});

it('refuses a hard link to keys under any name', () => {
  const { home } = host().app.paths;
  mkdirSync(join(home, '.ssh'), { recursive: true });
  mkdirSync(join(home, 'project'));
  writeFileSync(join(home, '.ssh/id_work'), 'key');
  writeFileSync(join(home, 'project/own.txt'), 'x');
  linkSync(join(home, 'project/own.txt'), join(home, 'project/also-own.txt'));
  linkSync(join(home, '.ssh/id_work'), join(home, 'project/notes.txt'));
  expect(refuse(join(home, 'project/notes.txt'))).toContain('another name of a file that is off limits');
  expect(refuse(join(home, 'project/also-own.txt'))).toBeNull();
  expect(mayBeShown(join(home, 'project/notes.txt'))).toBe(false);
});

it('keeps git from showing what is in the files that hold keys', () => {
  const attributes = join(import.meta.dirname, '../../../../resources/git-attributes');
  const names = [
    ...SECRET_NAMES,
    '.env.local',
    'prod.env',
    'a.pem',
    'my-credentials.json',
    ...SECRET_FOLDERS.map((name) => `${name}/x`),
  ];
  const { home } = host().app.paths;
  const check = (name: string) =>
    execFileSync('git', ['-c', `core.attributesFile=${attributes}`, 'check-attr', 'diff', '--', name], {
      cwd: home,
      encoding: 'utf8',
    });
  execFileSync('git', ['init', '-q'], { cwd: home });
  expect(names.filter((name) => !/: unset\s*$/.test(check(name)))).toEqual([]);
  expect(check('credentials.ts')).toMatch(/: unspecified\s*$/);
});
