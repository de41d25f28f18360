import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { makeProject } from '../../../../../test/support/project-folder.ts';
import { quilletContext } from '../context.ts';
import { resolveFileMentions } from '../speech/file-mentions.ts';
import { parseEditorTitle } from './editor-title.ts';
import { buildNameIndex, nameIndexFor } from './name-index.ts';
import { entriesFor, filePathIn } from './project-files.ts';

const host = useFakeHost();

const contextOf = (process: string, title: string, more = {}) =>
  quilletContext({ process, title, fieldName: '', isPassword: false, singleLine: false, ...more });

it.each([
  [
    '● main.py - shop - Visual Studio Code',
    { file: 'main.py', workspace: 'shop', app: 'Visual Studio Code' },
  ],
  ['main.py - shop (Workspace) - Visual Studio Code - Insiders', { file: 'main.py', workspace: 'shop' }],
  [
    'C:\\my work\\app.py (shop) - Sublime Text',
    { file: 'app.py', workspace: 'shop', fullPath: 'C:\\my work\\app.py' },
  ],
  ['shop [C:\\work\\shop] – src/app.py', { file: 'src/app.py', workspace: 'shop', app: '' }],
  ['notes.pdf - shop - Visual Studio Code', { file: '', workspace: 'shop' }],
])('reads the title "%s"', (title, parsed) => {
  expect(parseEditorTitle(title)).toMatchObject(parsed);
});

it.each([
  ['Code', 'a.ts - shop - Visual Studio Code', {}, 'code path'],
  ['notepad', 'plan.txt - Notepad', {}, 'doc path'],
  ['Cursor.exe', 'a.ts - shop - Cursor', { fieldName: 'Composer' }, 'chat at-name'],
  ['code', 'a.ts - shop - Visual Studio Code', { fieldName: 'Terminal 1, aider' }, 'chat at-path'],
  ['WindowsTerminal', '✳ Fixing tests', {}, 'chat at-path'],
  ['chrome', 'ChatGPT', {}, 'chat path'],
  ['chrome', 'ChatGPT', { singleLine: true }, null],
  ['code', 'a.ts - shop - Visual Studio Code', { fieldName: 'Terminal 1, pwsh' }, null],
  ['code', 'a.ts - shop - Visual Studio Code', { isPassword: true }, null],
  ['devenv', 'Solution1 - Microsoft Visual Studio', {}, null],
  ['outlook', 'About a.ts - Message', {}, null],
])('serves %s at "%s" %j as %s', (process, title, field, expected) => {
  const context = contextOf(process, title, field);
  expect(context && `${context.mode} ${context.style}`).toBe(expected);
});

it('indexes what git lists, less the folders that are never entered, and resolves a spoken name', async () => {
  const skipped = ['.gitignore', 'src/.gitignore', '.github/ci.yml', 'Vendor/lib.go'];
  const files = `.env #notes a.log keep.log generated/keep.txt docs/api/x.md web/docs/api/x.md web/generated
    src/a.gen.go src/x/b.gen.go lib/c.gen.go src/x/debug.log src/UserCard.tsx src/local.ts src/x/local.ts
    a1.bak ab.bak img/a/b/c.png c.png`.split(/\s+/);
  const root = makeProject([...files, ...skipped], {
    '.gitignore':
      '# comment\r\n\\#notes\n*.log  \n!keep.log\n!src\ngenerated/\n!generated/keep.txt\ndocs/api\na[0-9].bak\nimg/**/*.png\n',
    'src/.gitignore': '*.gen.go\n/local.ts\n',
  });
  const git = (...args: string[]) =>
    execFileSync('git', ['-c', 'core.excludesFile=', ...args], {
      cwd: root,
      encoding: 'utf8',
      stdio: 'pipe',
    });
  git('init');
  git('add', '.');
  const listed = git('ls-files').trim().split('\n');

  const { entries, partial } = await buildNameIndex(root, { budgetMs: Infinity });
  expect(entries.map((entry) => entry.path).toSorted()).toEqual(
    listed.filter((file) => !skipped.includes(file)),
  );
  expect([entries.length, partial]).toEqual([9, false]);
  expect(resolveFileMentions('fix the user card component', entries, 'path').text).toBe(
    'fix `src/UserCard.tsx`',
  );
});

it('keeps the files nearest the root when it meets a limit', async () => {
  const root = makeProject(['a/b/deep.ts', 'a/near.ts', 'top.ts']);
  for (const limit of [{ maxFiles: 2 }, { maxDepth: 1 }]) {
    expect(await buildNameIndex(root, limit)).toMatchObject({
      partial: true,
      entries: [{ name: 'top.ts' }, { name: 'near.ts' }],
    });
  }
});

it('serves an old index while it is rebuilt', async () => {
  const root = makeProject(['a.ts']);
  expect(await nameIndexFor(root, 0)).toBeNull();
  const first = await nameIndexFor(root, 10_000);
  fs.writeFileSync(path.join(root, 'b.ts'), '');
  const later = { now: () => Date.now() + 4 * 60_000 };
  expect(await nameIndexFor(root, 10_000, later)).toBe(first);
  await vi.waitFor(async () => expect((await nameIndexFor(root, 0))?.entries).toHaveLength(2));
});

it("finds a workspace through the editor's state, and the focused file among its namesakes", async () => {
  const root = path.join(makeProject(['my shop/a/utils.py', 'my shop/lib/utils.py']), 'my shop');
  const storage = path.join(host().app.paths.appData, 'Cursor/User/workspaceStorage/1');
  fs.mkdirSync(storage, { recursive: true });
  fs.writeFileSync(
    path.join(storage, 'workspace.json'),
    JSON.stringify({ folder: pathToFileURL(root).href }),
  );
  fs.utimesSync(path.join(root, 'a/utils.py'), 1, 1);

  const context = contextOf('cursor', 'utils.py - My Shop - Cursor')!;
  expect(await filePathIn(context, await entriesFor(context, 10_000))).toBe('lib/utils.py');
  expect((await entriesFor(contextOf('cursor', 'utils.py - other - Cursor')!)).root).toBe('');
  expect((await entriesFor(contextOf('chatgpt', 'ChatGPT')!)).root).toBe(root);
});
