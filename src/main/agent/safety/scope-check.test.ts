import { mkdirSync, symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { messageTools } from '../../../../test/support/agent/message-tools.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { cleanScopes } from '../../../shared/agent/safety/scopes.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { scopeRefusal } from './scope-check.ts';

// The paths are those of the system that the tests run on.
const host = useFakeHost({ os: process.platform });
const scopes = cleanScopes({ folders: [' Acme '], apps: ['Google'], browser: 'false' });
const acme = () => join(host().app.paths.home, 'acme');

beforeEach(() =>
  withTools(
    ...messageTools,
    testTool('files.read', { paths: ['path'] }),
    testTool('files.move', { paths: ['from', 'to'] }),
    testTool('files.search', { paths: ({ folder = '~' }) => [folder] }),
    testTool('outlook.mail', { paths: ['attachments'] }),
    testTool('shell.run', { reachesAnyFile: true }),
    testTool('settings.change', { loosens: () => undefined }),
    testTool('web.search', { app: 'browser' }),
  ),
);

test.each<[string, UnknownRecord, boolean]>([
  ['files.read', { path: '~/acme/new/a.txt' }, true],
  ['files.read', { path: '"~/acme/"' }, true],
  ['files.read', { path: '~/acme/../secret.txt' }, false],
  ['files.read', { path: '~/acme-other/a.txt' }, false],
  ['files.read', { path: 'report.docx' }, false],
  ['files.read', { path: 'https://example.com/form.pdf' }, true],
  ['files.read', { path: 'https://example.com/../../form.pdf' }, false],
  ['files.read', { other: '~/b.txt' }, true],
  ['files.move', { from: '~/acme/a.txt', to: 'desktop' }, false],
  ['files.search', {}, false],
  ['outlook.mail', { to: 'ann@acme.example', folder: 'inbox' }, true],
  ['outlook.mail', { to: 'ann@acme.example', attachments: ['~/acme/a.txt', 'secret.txt'] }, false],
  ['mcp.google.upload', { files: ['~/acme/a.txt', 'secret.txt'] }, false],
  ['mcp.google.upload', { path: '/etc/hosts' }, false],
  ['mcp.google.upload', { file_path: 'secret.txt' }, false],
  ['mcp.google.upload', { uri: 'file:///etc/hosts' }, false],
  ['mcp.google.upload', { parts: [{ source: { at: '~/secret.txt' } }] }, false],
  ['mcp.google.upload', { message: 'First\n/and then' }, true],
  ['mcp.google.upload', { path: 'reports', target: 'Save / close' }, true],
])('%s %j is within the folders: %s', (tool, args, within) => {
  expect(scopeRefusal(scopes, [acme()], tool, args) === null).toBe(within);
});

test.each([
  ['way-out', '', 'way-out/secret.txt'],
  ['dangling', 'not-yet', 'dangling'],
])('a link out of the folders leads to nothing: %s', (link, target, path) => {
  mkdirSync(acme(), { recursive: true });
  symlinkSync(join(host().app.paths.home, target), join(acme(), link), 'junction');
  expect(scopeRefusal(scopes, [acme()], 'files.read', { path: `~/acme/${path}` })).toContain('is outside');
});

test('on Windows case and the kind of slash do not matter', () => {
  host().app.os = 'win32';
  expect(
    scopeRefusal(scopes, ['C:/Clients/Acme'], 'files.read', { path: 'c:\\clients\\ACME\\a\\' }),
  ).toBeNull();
  expect(scopeRefusal(scopes, ['C:/Clients/Acme'], 'files.read', { path: 'C:\\Clients\\Acme\\..\\b' })).toBe(
    `files.read: "C:\\Clients\\Acme\\..\\b" is outside this agent's folders (Acme).`,
  );
});

test('apps, the browser, and an agent that may open any file', () => {
  const refusalOf = (tool: string) =>
    scopeRefusal({ ...scopes, files: true, browser: false }, [], tool, { path: '/a' });
  expect(scopeRefusal(scopes, [], 'shell.run', { command: 'cat ~/a' })).toContain('may not run commands');
  expect(refusalOf('shell.run')).toBeNull();
  expect(refusalOf('settings.change')).toContain('may not change settings');
  const tools = ['files.read', 'gmail.messages', 'slack.messages', 'mcp.Linear.list', 'mcp.none.list'];
  expect([...tools, 'web.search'].map(refusalOf)).toEqual([
    null,
    null,
    'slack.messages: this agent may not use slack.',
    'mcp.Linear.list: this agent may not use linear.',
    'mcp.none.list: this agent may not use none.',
    'web.search: this agent may not use the browser.',
  ]);
});
