// What one feature needs of another, with every feature registered as the program does it.
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { installFakeHost } from '../../../test/support/fake-host/install.ts';
import { cleanScopes } from '../../shared/agent/safety/scopes.ts';
import type { UnknownRecord } from '../../shared/basics/records.ts';
import { capabilityBlock } from '../agent/loop/prompt/capability/capability-block.ts';
import { scopeRefusal } from '../agent/safety/scope-check.ts';
import { needsMachine } from '../agent/tools/guards.ts';
import { routeToolCall } from '../agent/tools/sharing/lanes.ts';
import { awaitScreenTurn } from '../agent/tools/sharing/screen-gate.ts';
import { createFixChipWindow } from '../assistant/commands/fix/chip-window.ts';
import { dictationState } from '../dictation/session/state.ts';
import { lexicon } from '../language/lexicon/loaded.ts';
import { showClipboard } from '../shell/panels/clipboard/clipboard-window.ts';
import { createNotchWindow } from '../shell/panels/card/card-window.ts';
import { setSettings } from '../core/store/settings.ts';
import { createMainWindow } from '../core/windows/main-window.ts';
import { createPillWindow } from '../shell/panels/bar/bar-window.ts';
import { REGISTRATIONS } from './features.ts';

// A tool can be registered only once, so one host serves every test.
let installed: ReturnType<typeof installFakeHost>;
const host = () => installed.host;
beforeAll(() => {
  installed = installFakeHost();
  // The paths are those of the system that the tests run on.
  host().app.os = process.platform;
  for (const register of REGISTRATIONS) register();
});
afterAll(() => installed.remove());

it('keeps the agent off the screen until a dictation has been written down', async () => {
  host().power.idleSeconds = () => 600;
  const turn = () => awaitScreenTurn('pause', { maxWaitMs: 0 });
  expect(await turn()).toBe('go');
  dictationState.activeTranscription = new AbortController();
  onTestFinished(() => void (dictationState.activeTranscription = null));
  expect(await turn()).toBe('timeout');
});

it('tells the agent whom a request means by the names in the dictionary', () => {
  const task = 'send nadia the report';
  expect(capabilityBlock({ task })).not.toContain('Nadia');
  lexicon().profile.people.push('Nadia');
  expect(capabilityBlock({ task })).toContain('Nothing saved says where Nadia is reachable.');
});

it('tells every open window of a changed setting', () => {
  createMainWindow();
  createPillWindow();
  createFixChipWindow();
  createNotchWindow();
  showClipboard();
  setSettings({ uiLanguage: 'ar' });
  for (const name of ['main-window', 'pill', 'fix', 'notch', 'clipboard']) {
    expect(host().windows.named(name)?.payloads('settings:changed'), name).toMatchObject([
      { uiLanguage: 'ar' },
    ]);
  }
});

it.each<[string, UnknownRecord, boolean]>([
  ['files.list', { path: '~/acme/' }, true],
  ['files.write', { path: '~/a.txt' }, false],
  ['files.search', { query: 'invoice' }, false],
  ['files.move', { from: '~/acme/a.txt', to: 'desktop' }, false],
  ['pdf.fill', { path: '~/acme/form.pdf', saveAs: '~/out.pdf' }, false],
  ['pdf.fields', { path: 'https://example.com/form.pdf' }, true],
  ['page.attach', { paths: ['~/acme/a.png', '~/.ssh/key'] }, false],
  ['page.click', { target: 'Save / close' }, true],
  ['screen.capture', { save: '~/shot.png' }, false],
  ['screen.capture', { save: 'shot.png' }, true],
  ['app.open', { name: 'Notepad' }, true],
  ['app.open', { app: '~/notes.txt' }, false],
  ['shell.run', { command: 'ls', cwd: '~' }, false],
  ['shell.run', { command: 'echo x > a.txt', cwd: '~/acme' }, false],
  ['dorvane.automations', { action: 'list' }, true],
  ['job.handoff', { wait: { kind: 'file', path: '~/acme/a.mp4' } }, true],
])('lets a named agent whose folder is acme take the step %s %j: %s', (tool, args, allowed) => {
  const folder = join(host().app.paths.home, 'acme');
  expect(scopeRefusal(cleanScopes({ folders: ['Acme'] }), [folder], tool, args) === null).toBe(allowed);
});

it.each<[string, UnknownRecord, string | null]>([
  ['pdf.fields', { path: '/a.pdf' }, null],
  ['pdf.fill', { path: '/a.pdf' }, 'file:/a.pdf'],
  ['pdf.fill', { path: '/a.pdf', saveAs: '/b.pdf' }, 'file:/b.pdf'],
])('runs %s %j in the background without the screen', (tool, args, lock) => {
  const context = { background: true, extensionBackground: false, needsMachine: needsMachine(tool) };
  expect(routeToolCall(tool, args, context)).toEqual({ lane: lock ? 'resource' : 'quiet', lock });
});
