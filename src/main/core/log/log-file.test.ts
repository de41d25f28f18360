import fs from 'node:fs';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { failingWith, fileText, putFile } from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { capturePrivacyScope, setIncognito } from '../store/incognito.ts';
import { getLogPath, onProblemLogged, revealLog, startLogging, stopLogging } from './log-file.ts';

const host = useFakeHost();
afterEach(stopLogging);

const STAMP = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3} /gm;
const logged = () => fileText('dorvane.log').replace(STAMP, '@').split('\n').slice(1, -1);

test('the console stays as it is, and the file gets each line stamped and scrubbed', async () => {
  const shown = consoleLines();
  startLogging();
  startLogging();
  console.log(
    '[agent] heard "transfer the money"',
    { step: 1, said: 'She "paid the rent" on time' },
    2n,
    undefined,
  );
  console.error('[update] failed:', Object.assign(new Error('no space'), { stack: 'at install' }));
  process.listeners('unhandledRejection').at(-1)?.('lost', Promise.resolve());

  expect(fileText('dorvane.log')).toContain(`INFO  [log] Dorvane ${host().app.version} starting — linux`);
  expect(logged()).toEqual([
    '@INFO  [agent] heard "…(18 chars)" {"step":1,"said":"…(27 chars)"} 2 undefined',
    '@ERROR [update] failed: no space',
    'at install',
    '@ERROR unhandled rejection: lost',
  ]);
  expect(shown[1]).toContain('"transfer the money"');
  await revealLog();
  expect(host().shell.revealed).toEqual([getLogPath()]);
});

test('nothing is kept while incognito is on, nor afterwards from work that it touched', async () => {
  const problems: string[] = [];
  onTestFinished(onProblemLogged((_level, text) => problems.push(text)));
  startLogging();
  console.log('[agent] before');
  const gate = Promise.withResolvers<void>();
  const work = capturePrivacyScope()(() => gate.promise.then(() => console.warn('[agent] late secret')));
  setIncognito(true);
  console.warn('[agent] secret');
  setIncognito(false);
  gate.resolve();
  await work;
  console.warn('[net] after');
  expect(logged()).toEqual(['@INFO  [agent] before', '@INFO  [incognito] off', '@WARN  [net] after']);
  expect(problems).toEqual(['[net] after']);
});

test.for([
  [2_097_151, false],
  [2_097_152, true],
] as const)('a log of %i bytes is rotated: %s', ([size, rotated]) => {
  putFile('dorvane.log', 'x'.repeat(size));
  startLogging();
  expect([fs.existsSync(`${getLogPath()}.1`), fs.statSync(getLogPath()).size < size]).toEqual([
    rotated,
    rotated,
  ]);
});

test('it is rotated while the program runs, too', () => {
  startLogging();
  const line = 'x'.repeat(100_000);
  for (let count = 0; count < 22; count++) console.error(line);
  expect(fs.statSync(`${getLogPath()}.1`).size).toBeGreaterThan(2_000_000);
  expect(logged().length).toBeLessThan(3);
});

test('a log that cannot be opened leaves the console alone', () => {
  const shown = consoleLines();
  const { warn } = console;
  vi.spyOn(fs, 'openSync').mockImplementationOnce(failingWith('EBUSY'));
  startLogging();
  expect(console.warn).toBe(warn);
  expect(shown).toEqual([expect.stringContaining('[log] could not open the log file:')]);
});
