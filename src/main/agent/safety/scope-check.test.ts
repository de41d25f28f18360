import { mkdirSync, symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { cleanScopes } from '../../../shared/agent/safety/scopes.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { scopeRefusal } from './scope-check.ts';

const host = useFakeHost();
const scopes = cleanScopes({ folders: [' Acme '], apps: ['Google'], browser: 'false' });
const acme = () => join(host().app.paths.home, 'acme');

test.each<[string, UnknownRecord, boolean]>([
  ['files.read', { path: '~/acme/new/a.txt' }, true],
  ['files.list', { path: '"~/acme/"' }, true],
  ['files.read', { path: '~/acme/../secret.txt' }, false],
  ['files.read', { path: '~/acme-other/a.txt' }, false],
  ['files.read', { path: '~/acme/way-out/secret.txt' }, false],
  ['files.write', { path: '~/acme/dangling' }, false],
  ['files.move', { from: '~/acme/a.txt', to: 'desktop' }, false],
  ['doc.write', { path: 'report.docx' }, false],
  ['sheet.read', { path: '~/b.xlsx' }, false],
  ['pdf.fill', { path: '~/acme/form.pdf', saveAs: '~/out.pdf' }, false],
  ['pdf.fields', { path: 'https://example.com/form.pdf' }, true],
  ['page.attach', { paths: ['~/acme/a.png', '~/.ssh/key'] }, false],
  ['screen.capture', { save: '~/shot.png' }, false],
  ['shell.run', { command: 'ls', cwd: '~' }, false],
  ['shell.run', { command: 'echo x > ~/a.txt' }, false],
  ['outlook.mail', { to: 'ann@acme.example', folder: 'inbox' }, true],
  ['outlook.mail', { to: 'ann@acme.example', attachments: ['secret.txt'] }, false],
  ['page.click', { target: 'Save / close' }, true],
])('%s %j is within the folders: %s', (tool, args, within) => {
  mkdirSync(acme(), { recursive: true });
  symlinkSync(host().app.paths.home, join(acme(), 'way-out'), 'junction');
  symlinkSync(join(host().app.paths.home, 'not-yet'), join(acme(), 'dangling'), 'junction');
  expect(scopeRefusal(scopes, [acme()], tool, args) === null).toBe(within);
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
  expect(
    ['files.read', 'gmail.messages', 'slack.messages', 'mcp.Linear.list', 'web.search'].map(refusalOf),
  ).toEqual([
    null,
    null,
    'slack.messages: this agent may not use slack.',
    'mcp.Linear.list: this agent may not use linear.',
    'web.search: this agent may not use the browser.',
  ]);
});
