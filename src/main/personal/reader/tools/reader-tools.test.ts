import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { done, step, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { runTool } from '../../../../../test/support/browser/bridge.ts';
import { serveSite } from '../../../../../test/support/browser/site.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { createMainWindow } from '../../../core/windows/main-window.ts';
import { readerClip } from '../../../speech/synthesis/speaking/clips.ts';
import { registerReader } from '../register.ts';
import { close, readerState } from '../session/session.ts';

vi.mock('../../../speech/synthesis/speaking/clips.ts', () => ({ readerClip: vi.fn() }));

const api = useAgent();
const browsers = useUserBrowser();

beforeEach(() => {
  vi.mocked(readerClip).mockResolvedValue({ wav: '', seconds: 1 });
  onTestFinished(registerReader());
  onTestFinished(close);
  createMainWindow('/reader');
  const window = api()
    .host.windows.all()
    .find(({ name }) => name === 'main-window');
  vi.spyOn(window!, 'evaluate').mockResolvedValue('#/reader');
});

test('reads the whole of a long page that is open in the browser', async () => {
  const sentence = 'The page goes on about the river and the people who live beside it. ';
  const site = await serveSite({
    '/': `<title>The river</title><p>${sentence.repeat(900)}</p><p>The very end.</p>`,
  });
  onTestFinished(site.close);
  const browser = await browsers.paired();
  await browser.open(site.url('/', '127.0.0.1'));
  api().provider.chat.next(step('read.aloud', { source: 'page' }));
  api().provider.chat.always(done('Reading it.'));
  await runTyped('read this page to me');
  expect(toldToModel(api().provider)).toMatch(/Reading — \\?"The river\\?" — page 1 of 3\./);
  expect(readerState()).toMatchObject({ reading: true, title: 'The river' });
  expect(readerState()?.pieces).toBeGreaterThan(450);
});

test('opens what it is given, and steers the reading', async () => {
  const book = path.join(api().host.app.paths.documents, 'book.txt');
  mkdirSync(path.dirname(book), { recursive: true });
  writeFileSync(book, Array(3).fill('word '.repeat(300)).join('\n\n'));
  setSettings({ readOnOpen: false });
  const says = async (name: string, args = {}) => (await runTool(name, args)).text;

  expect(await says('read.control', { do: 'pause' })).toBe(
    'FAILED: nothing is being read. Start one with read.aloud first.',
  );
  expect(await says('read.aloud', { source: 'page' })).toMatch(
    /^FAILED: the browser extension is not connected/,
  );
  expect(await says('read.aloud')).toBe('FAILED: There is nothing on the shelf to carry on with.');
  expect(await says('read.aloud', { file: 'a.exe' })).toMatch(/^FAILED: a.exe is not a kind of file/);
  expect(await says('read.aloud', { file: ` ${book} ` })).toBe(
    'Open and ready — "book" — page 1 of 3. Press play, or say "read it", to start.',
  );
  expect(await says('read.control', { do: 'Next Page!' })).toBe('Turned forward — "book" — page 2 of 3.');
  expect(await says('read.control', { do: 'speed', speed: 1.25 })).toBe('1.25×.');
  expect(await says('read.control', { do: 'speed' })).toMatch(/^FAILED: give a number/);
  expect(await says('read.control', { do: 'resume' })).toBe('Reading — "book" — page 2 of 3 at 1.25×.');
  expect(await says('read.control', { do: 'Louder!' })).toMatch(/^FAILED: "Louder!" is not something/);
  expect(await says('read.control', { do: 'stop' })).toBe('Stopped reading "book". The place is saved.');
  expect(await says('read.aloud', { source: 'shelf' })).toMatch(/page 2 of 3/);
});

test('reads no file that the agent may not read', async () => {
  const key = path.join(api().host.app.paths.home, '.ssh/notes.txt');
  mkdirSync(path.dirname(key), { recursive: true });
  writeFileSync(key, 'A key that nobody should hear.');
  api().provider.chat.next(step('read.aloud', { file: key }));
  api().provider.chat.always(done('No.'));
  await runTyped('read my key');
  expect(toldToModel(api().provider)).toContain('is a key or credential store');
  expect(readerState()).toBeNull();
});
