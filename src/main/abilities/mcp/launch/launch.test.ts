import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, afterEach, expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { said } from '../../../../shared/language/said.ts';
import {
  browserArgs,
  browserExePaths,
  chooseBrowser,
  launchBrowserAt,
  setPreferredAgentBrowser,
} from './browsers.ts';
import { BUILTIN_SERVERS, seedBuiltins } from './builtins.ts';
import { resolve } from './launch-plan.ts';
import { findNode, nodeIsNewEnough } from './node-runtime.ts';
import { startCommand } from './server-process.ts';

const PROJECT = process.cwd();

const host = useFakeHost();
afterEach(() => setPreferredAgentBrowser(null));

const server = (command: string, args: string[] = []) => ({
  id: 'a',
  name: 'a',
  enabled: true,
  command,
  args,
});

test('a deleted built-in server comes back switched off, and a changed one stays as it is', () => {
  const mine = { ...server('npx'), id: 'mine' };
  const seeded = seedBuiltins([mine]);
  expect(seeded).toEqual([mine, { ...BUILTIN_SERVERS[0], enabled: false }]);
  const changed = seeded.map((config) => ({ ...config, enabled: true }));
  expect(seedBuiltins(changed)).toEqual(changed);
  // Written into the settings file by hand.
  expect(seedBuiltins([null, { command: 'npx', tools: { a: {} } }])[0]).toEqual({
    ...server('npx'),
    id: 'mcp-1',
    name: '',
    enabled: false,
    tools: { a: {} },
  });
});

test("a user's command goes through the shell on Windows only", async () => {
  expect(await resolve(server('npx', ['-y', 'x']))).toMatchObject({
    command: 'npx',
    args: ['-y', 'x'],
    shell: false,
  });
  host().app.os = 'win32';
  expect(await resolve(server('npx'))).toMatchObject({ shell: true });
});

test('the shell leaves an address with several parameters, and a path with a blank, as they are', async () => {
  const args = ['https://mcp.example/?a=1&b=2', 'C:/My Docs (old)'];
  const echo = ['-e', 'console.log(process.argv.slice(1).join())', '--', ...args];
  const { output } = startCommand(process.execPath, echo, { shell: true });
  expect(output && (await text(output))).toBe(`${args.join()}\n`);
});

test('a built-in server that cannot run says why', async () => {
  expect(await resolve(server('dorvane:nothing'))).toMatchObject({
    reason: said('Dorvane has no built-in server called "{name}".', { name: 'nothing' }),
  });
  host().app.paths.root = host().app.paths.temp;
  expect(await resolve(server('dorvane:chrome-devtools'))).toMatchObject({
    reason: said('the bundled Chrome DevTools server is missing from this installation.'),
  });
});

const APPS = mkdtempSync(path.join(tmpdir(), 'dorvane-apps-'));
afterAll(() => rmSync(APPS, { recursive: true, force: true }));

/** Stands in for installed browsers. On Linux a Windows path is one odd file name. */
function install(...browsers: Parameters<typeof browserExePaths>[0][]): NodeJS.ProcessEnv {
  process.chdir(APPS);
  onTestFinished(() => process.chdir(PROJECT));
  const environment = { LOCALAPPDATA: 'local', ProgramFiles: 'files', 'ProgramFiles(x86)': 'x86' };
  for (const browser of browsers) {
    const program = browserExePaths(browser, environment).at(-1)!;
    mkdirSync(path.dirname(program), { recursive: true });
    writeFileSync(program, '');
  }
  return environment;
}

test('the browser of the DevTools server is the preferred one, Chrome, or the next that is installed', () => {
  host().app.os = 'win32';
  expect(chooseBrowser(install())).toEqual({ kind: 'none' });
  const edge = chooseBrowser(install('msedge', 'opera'));
  expect(edge).toMatchObject({ kind: 'other', name: 'Microsoft Edge' });
  expect(browserArgs(edge)).toEqual([expect.stringMatching(/^--executablePath=local.*msedge\.exe$/)]);
  const all = install('chrome', 'brave');
  expect([chooseBrowser(all), browserArgs({ kind: 'none' })]).toEqual([{ kind: 'chrome' }, null]);
  setPreferredAgentBrowser('brave');
  expect(chooseBrowser(all)).toMatchObject({ name: 'Brave' });
  setPreferredAgentBrowser('opera');
  expect(chooseBrowser(all)).toEqual({ kind: 'chrome' });
});

test('no browser is started for an address that it could take for a switch', async () => {
  expect(await launchBrowserAt('chrome', '--no-sandbox')).toBe(false);
  expect(await launchBrowserAt('netscape', 'https://a.example')).toBe(false);
});

test('a new enough Node.js is told by its version, and found', async () => {
  const versions = ['v20.18.3', 'v20.19.0', '22.0.0', '19.99.9', 'node 21'];
  expect(versions.map(nodeIsNewEnough)).toEqual([false, true, true, false, false]);
  expect(nodeIsNewEnough((await findNode())?.version ?? '')).toBe(true);
});
