// Which folder a coding job is for.
import { describe, expect, it, test } from 'vitest';
import { editorFolders, fileUriToPath, type ProjectCandidate } from './candidates.ts';
import { askText, chooseProject, matchScore } from './choose-project.ts';

const folder = (path: string, more: Partial<ProjectCandidate> = {}): ProjectCandidate => ({
  path,
  source: 'vscode',
  marker: '.git',
  ...more,
});
const found = (path: string) => folder(path, { source: 'on-disk' });
const open = (path: string) => folder(path, { source: 'open-editor', at: 1 });

function choose(request: string, candidates: ProjectCandidate[] = [], given = '', isNew = false) {
  const there = new Set(['/work', '/work/there']);
  const choice = chooseProject({
    request,
    asked: request,
    isNew,
    given,
    candidates,
    exists: (path) => there.has(path),
    markerOf: () => null,
    newFolder: '/new',
    os: 'linux',
  });
  return choice.kind === 'ask'
    ? `ask ${choice.options.map(({ path }) => path).join(' ')}`.trim()
    : `${choice.kind} ${choice.path}`;
}

test.each<[string, ProjectCandidate[], string, string]>([
  ['fix the bug', [], '/work/there', 'use /work/there'],
  ['add a test to this project', [open('/a'), folder('/shop')], '', 'use /a'],
  ['fix this project', [open('/a'), open('/b')], '', 'ask /a /b'],
  ['fix my app', [folder('/my-app')], '', 'use /my-app'],
  ['add CSV export to the invoice thing', [folder('/invoice-tool')], '', 'ask /invoice-tool'],
  ['in shop-web and shop-api', [folder('/shop-web'), folder('/shop-api')], '', 'ask /shop-web /shop-api'],
  ['fix the bug in my project', [folder('/plain', { marker: null }), folder('/shop')], '', 'ask /shop'],
  ['أصلح المشروع', [folder('/shop')], '', 'ask /shop'],
  ['add a page to my bakery website', [found('/bakery-website'), found('/art')], '', 'use /bakery-website'],
  ['fix my bakery website', [found('/home/bakery-website')], '/bakery-website', 'use /home/bakery-website'],
  ['fix the page of my bakery site', [found('/shop-site'), found('/bakery')], '/guessed', 'use /bakery'],
  ['make a new page for the todo app', [found('/code/todo')], '', 'use /code/todo'],
  // A new program would replace what is there.
  ['Build me a new todo app', [found('/code/todo')], '', 'ask /code/todo'],
  ['اعمل لي تطبيق todo جديد', [found('/code/todo')], '', 'ask /code/todo'],
  ['اعمل لي صفحة جديدة في تطبيق todo', [found('/code/todo')], '', 'use /code/todo'],
  ['write a test for shop-web and run it', [found('/code/shop-web')], '', 'use /code/shop-web'],
  ['make the todo app faster', [found('/code/todo')], '', 'use /code/todo'],
  // Whoever writes a path means that path.
  ['Update the docs in /code/site2', [found('/code/docs')], '/code/site2', 'ask /code/docs'],
  ['fix /work/shop', [found('/old/shop')], '/work/shop', 'ask /old/shop'],
])('%s, with %j and "%s": %s', (request, candidates, given, choice) => {
  expect(choose(request, candidates, given)).toBe(choice);
});

test.each<[string, ProjectCandidate[], string, string]>([
  ['build me a budget tracker', [found('/code/budget')], '', 'new /new'],
  ['build a new app', [], '/work/fresh', 'new /work/fresh'],
  ['build a new app', [], '/nowhere/fresh', 'ask'],
  ['build a new app', [folder('/old/shop')], '/work/shop', 'ask /old/shop'],
])('what the model calls new: %s, with %j and "%s": %s', (request, candidates, given, choice) => {
  expect(choose(request, candidates, given, true)).toBe(choice);
});

it('scores a name by its telling words', () => {
  expect(matchScore('work on my-app', '/x/my-app')).toBe(3);
  expect(matchScore('the invoice thing', 'D:\\projects\\invoice-tool')).toBe(1);
  expect(matchScore('make it go', '/x/go')).toBe(2);
  expect(matchScore('new web project', '/x/webApp')).toBe(0);
  expect(matchScore('the webapp', '/x/webApp')).toBe(3);
  expect(matchScore('a link on the start page', '/x/art')).toBe(0);
});

it('asks with the folders numbered', () => {
  const options = [folder('/a'), folder('/b', { marker: null })];
  expect(askText({ kind: 'ask', why: 'why', options })).toContain('1. /a; 2. /b (not a project folder). ');
  expect(askText({ kind: 'ask', why: 'why', options: [] })).toContain(
    "Ask the person for the project's folder.",
  );
});

describe("an editor's recent folders", () => {
  test.each([
    ['file:///c%3A/Users/Me/Code/', 'win32', 'C:\\Users\\Me\\Code'],
    ['file:///C:', 'win32', 'C:\\'],
    ['file://server/share', 'win32', null],
    ['file:///home/me/%D9%85/', 'linux', '/home/me/م'],
    ['vscode-remote://x/y', 'linux', null],
    ['file:///%E0%A4%A', 'linux', null],
  ])('%s on %s is %s', (uri, os, path) => {
    expect(fileUriToPath(uri, os)).toBe(path);
  });

  it('are read from all places of its storage file, each once', () => {
    const stored = {
      windowsState: {
        lastActiveWindow: { folder: 'file:///a' },
        openedWindows: [{ folder: 'file:///b/' }, 3],
      },
      backupWorkspaces: { folders: ['file:///a/', { folderUri: 'file:///c' }] },
      openedPathsList: { entries: [{ folderUri: 'file:///d' }, null], workspaces3: ['file:///e', { id: 1 }] },
    };
    expect(editorFolders(JSON.stringify(stored), 'linux')).toEqual(['/a', '/b', '/c', '/d', '/e']);
    expect(editorFolders('{"windowsState":', 'linux')).toEqual([]);
  });
});
