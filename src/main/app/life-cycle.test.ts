import fs from 'node:fs';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../test/support/console-lines.ts';
import { fileText, putFile, storedText } from '../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { serveOnLoopback } from '../../../test/support/local-api/loopback-server.ts';
import { standInProgram } from '../../../test/support/processes/stand-in-program.ts';
import { transcript } from '../../../test/support/dictation/transcripts.ts';
import { HOUR_MS } from '../../shared/basics/time.ts';
import { parseWorkerMode } from '../core/lifecycle/launch-mode.ts';
import { keyboardHook, reminderToasts, uploadsAtQuit } from '../core/lifecycle/slots.ts';
import { stopLogging } from '../core/log/log-file.ts';
import { dataPath } from '../core/store/data-folder.ts';
import { upsertTranscript } from '../core/store/data/history.ts';
import { REGISTRATIONS } from './features.ts';
import { countInstallOnce } from './launch/install-count.ts';
import { migrateFromOldName } from './launch/old-folder.ts';
import { answerLaunchToast, handleSecondLaunch } from './launch/second-launch.ts';
import { QUIT_STEPS } from './quit-steps.ts';
import { quitInOrder } from './quit.ts';
import { START_STEPS } from './start-steps.ts';
import { startDorvane } from './start-up.ts';
import { runSteps } from './steps.ts';

const host = useFakeHost();

afterEach(() => void vi.useRealTimers());

const never = () => new Promise<void>(() => {});

it('goes on past a step that throws, rejects or never ends', async () => {
  const lines = consoleLines();
  const last = vi.fn();
  function startBroken() {
    throw new Error('at once');
  }
  void runSteps([startBroken, never, () => Promise.reject(new Error('later')), last]);
  expect(last).toHaveBeenCalled();
  await expect
    .poll(() => lines)
    .toEqual([
      expect.stringContaining('[app] startBroken failed: Error: at once'),
      expect.stringContaining('later'),
    ]);
});

it('starts nothing in a launch that hands over to a staged update', async () => {
  onTestFinished(stopLogging);
  Object.assign(host().app, { os: 'win32', isPackaged: true });
  const runs = standInProgram('powershell.exe', `echo > '${dataPath('update-result.json')}'`);
  fs.mkdirSync(dataPath('updates'));
  putFile('updates/Dorvane Setup 99.0.0.exe', 'MZ');
  putFile('update-state.json', { staged: { version: '99.0.0', size: 2, source: 'feed' } });

  await startDorvane(host());
  await expect.poll(() => host().app.exitCode).toBe(0);
  await expect.poll(runs).toHaveLength(1);
  expect([host().windows.created, host().menus.tray, host().workers.spawned]).toEqual([[], undefined, []]);
});

describe('a quit', () => {
  it('saves the data that was waiting to be written', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    for (const id of ['first', 'last']) upsertTranscript(transcript(id));
    await quitInOrder(QUIT_STEPS)();
    expect(fileText('flow-data.json')).toContain('"last"');
  });

  it('is held by a stuck upload for its grace, and by a stuck step for the next', async () => {
    vi.useFakeTimers();
    onTestFinished(uploadsAtQuit.fill({ pending: () => true, drain: never }));
    const save = vi.fn();
    host().app.onQuit(quitInOrder([never, save]));

    host().app.quit();
    await vi.advanceTimersByTimeAsync(2499);
    expect(save).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect([save.mock.calls.length, host().app.exitCode]).toEqual([1, undefined]);
    await vi.advanceTimersByTimeAsync(1500);
    expect(host().app.exitCode).toBe(0);
  });

  it('is not held a second time, and tears down once', async () => {
    vi.useFakeTimers();
    onTestFinished(uploadsAtQuit.fill({ pending: () => true, drain: never }));
    const save = vi.fn();
    const request = quitInOrder([save]);
    void request();
    await request();
    await vi.advanceTimersByTimeAsync(2500);
    expect(save).toHaveBeenCalledOnce();
  });
});

it.each([
  [['--worker', '--workspace= w1 '], { DORVANE_WORKSPACE_ID: 'w2' }, true, 'w1'],
  [['--worker', '--workspace='], { DORVANE_WORKSPACE_ID: 'w2' }, true, null],
  [[], { DORVANE_WORKER_MODE: 'ON', DORVANE_WORKSPACE_ID: 'w2' }, true, 'w2'],
  [['--workspace=w1'], { DORVANE_WORKER_MODE: 'only' }, false, null],
])('reads worker mode from %j and %j', (args, env, enabled, workspaceId) => {
  expect(parseWorkerMode(args, env)).toMatchObject({ enabled, workspaceId });
});

it("acts on a toast's button without a window, and otherwise repairs the hook and shows one", async () => {
  const [snoozeReminder, restartNow] = [vi.fn(), vi.fn()];
  const parseActivation = (url: string) =>
    url === 'snooze' ? ({ id: 'r1', action: 'snooze' } as const) : null;
  onTestFinished(reminderToasts.fill({ parseActivation, snoozeReminder, markDone() {} }));
  onTestFinished(keyboardHook.fill({ isDown: () => true, isImpossible: () => false, restartNow }));

  await handleSecondLaunch(['--flag', 'snooze']);
  expect(snoozeReminder).toHaveBeenCalledWith('r1', 10);
  host().app.args = ['snooze'];
  answerLaunchToast();
  expect(snoozeReminder, 'the first launch').toHaveBeenCalledTimes(2);
  expect(host().windows.all()).toEqual([]);
  await handleSecondLaunch(['dorvane://unknown']);
  expect(restartNow).toHaveBeenCalledOnce();
  expect(host().windows.named('main-window')?.page).toEqual({ route: '/' });
});

it('counts an install once, trying again only after a fault of the server', async () => {
  const bodies: string[] = [];
  const api = await serveOnLoopback(async (request, response) => {
    response.writeHead(bodies.push(await text(request)) === 1 ? 503 : 404).end();
  });
  onTestFinished(api.close);
  vi.stubEnv('DORVANE_API_ORIGIN', api.origin);

  await countInstallOnce([0, 0]);
  await expect.poll(() => fs.existsSync(dataPath('install-counted'))).toBe(true);
  await countInstallOnce();
  expect(bodies).toEqual(Array(2).fill(`{"k":"install","p":"/app","v":"${host().app.version}"}`));
});

function putOld(name: string, content: string): void {
  const file = path.join(host().app.paths.appData, 'pervik', name);
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(file, content);
}

it('copies the settings of the old folder last, and all else although one file cannot be copied', () => {
  for (const name of ['blocked', 'settings.json', 'songs.json']) putOld(name, 'old');
  fs.mkdirSync(dataPath('blocked'));
  const copy = vi.spyOn(fs, 'cpSync');
  migrateFromOldName();
  expect(copy.mock.calls.map(([from]) => path.basename(String(from)))).toEqual([
    'blocked',
    'songs.json',
    'settings.json',
  ]);
  expect([fileText('songs.json'), fileText('settings.json')]).toEqual(['old', 'old']);
});

it('copies the old folder once, without its voice caches and without overwriting', () => {
  for (const name of ['settings.json', 'kept', 'a/b', 'a/voice-cache/c']) putOld(name, 'old');
  putFile('kept', 'new');
  migrateFromOldName();
  putOld('later', 'old');
  migrateFromOldName();

  expect(fs.readdirSync(dataPath(), { recursive: true, encoding: 'utf8' }).toSorted()).toEqual([
    'a',
    path.join('a', 'b'),
    'kept',
    'settings.json',
  ]);
  expect(fileText('kept')).toBe('new');
});

/** Both are read by every store: one that was cut off, and one of a later program, which may have been rolled back. */
const DAMAGE = [
  (mark: string) => `{"${mark}": [`,
  (mark: string) => JSON.stringify({ version: 99, v: 99, later: mark }),
];

/** These hold nothing of the user's that another start would miss, or keep what they do not know. */
const MAY_GO = ['telegram-inflight.sealed', 'unfinished-files.sealed', 'settings.json'];

/** The names that the code gives to its files. Most lie in the data folder itself, where the others do no harm. */
function storedNames(): string[] {
  const main = path.join(import.meta.dirname, '..');
  const code = fs
    .globSync('**/*.ts', { cwd: main, exclude: ['**/*.test.ts'] })
    .map((file) => fs.readFileSync(path.join(main, file), 'utf8'))
    .join('\n');
  const names = code.matchAll(/'([\w-]+\.(?:json|jsonl|ndjson|sealed|bin))'/g);
  return [...new Set(Array.from(names, ([, name = '']) => name))].sort();
}

it('starts over damaged files, and loses none of them to what is written next', async () => {
  vi.stubEnv('DORVANE_API_ORIGIN', 'http://127.0.0.1:9');
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', 'http://127.0.0.1:9');
  vi.stubEnv('DORVANE_BRIDGE_PORT', '0');
  vi.stubEnv('PATH', '');
  vi.stubEnv('DISPLAY', undefined);
  const names = storedNames();
  expect(names).toContain('notes.json');
  const planted = new Map(names.map((name, at) => [name, DAMAGE[at % DAMAGE.length]!(name)]));
  for (const [name, content] of planted) putFile(name, content);

  const lines = consoleLines();
  await runSteps([...REGISTRATIONS, ...START_STEPS]);
  const page = host().openPage();
  await page.notes.add('Buy milk', 'typed');
  await page.reminders.add({ text: 'Stretch', dueAt: Date.now() + HOUR_MS });
  await page.memory.addFact('I drink tea');
  await page.snippets.add('my address', '12 Elm Road');
  await page.grow.setGoal('serious');
  await runSteps(QUIT_STEPS);

  const left = storedText();
  const lost = [...planted].filter(([name, content]) => !MAY_GO.includes(name) && !left.includes(content));
  expect(lost.map(([name]) => name)).toEqual([]);
  expect(lines.filter((line) => line.startsWith('[app]') && line.includes('failed'))).toEqual([]);
});
