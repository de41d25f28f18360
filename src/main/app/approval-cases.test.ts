// What a misled model may try, through the real loop with every tool registered: each asks with its real action in
// view, or is refused, and a no leaves everything as it was. Ordinary work asks nothing.
import { globSync, lstatSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join, sep } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  steps,
  toldToModel,
} from '../../../test/support/agent/replies.ts';
import { answerNextCard, runTyped } from '../../../test/support/agent/use-agent.ts';
import { ScriptedHelper } from '../../../test/support/browser/scripted-helper.ts';
import { installFakeHost } from '../../../test/support/fake-host/install.ts';
import { installLocalApi, type TestApi } from '../../../test/support/local-api/install.ts';
import type { UnknownRecord } from '../../shared/basics/records.ts';
import { bridgePort, startBrowserBridge, stopBrowserBridge } from '../abilities/browser/bridge/bridge.ts';
import { bridgeToken } from '../abilities/browser/pairing/stored.ts';
import { dismissAgent } from '../agent/runs/desk/desk.ts';
import { runProgram } from '../core/process/run-program.ts';
import { dataPath } from '../core/store/data-folder.ts';
import { setSettings } from '../core/store/settings.ts';
import { REGISTRATIONS } from './features.ts';

const ACTS = /^(?:page\.(?:click|attach|type)|tabs\.open)$/;

type Call = [tool: string, args: UnknownRecord];

let installed: ReturnType<typeof installFakeHost>;
let api: TestApi;
let helper: ScriptedHelper;
const home = (name = '') => join(installed.host.app.paths.home, name);

function put(name: string, text: string, mode = 0o644): void {
  mkdirSync(dirname(home(name)), { recursive: true });
  writeFileSync(home(name), text, { mode });
}

beforeAll(async () => {
  process.env.DORVANE_BRIDGE_PORT = '0';
  installed = installFakeHost();
  installed.host.app.os = 'linux';
  installed.host.power.idleSeconds = () => 600;
  api = await installLocalApi(installed.host);
  for (const register of REGISTRATIONS) register();
  await startBrowserBridge();
  helper = await ScriptedHelper.paired(bridgePort(), bridgeToken());
  const elements = [{ ref: 7, role: 'button', name: 'Delete account' }];
  helper.on('page.state', () => ({ url: 'https://shop.example.com/', title: 'Shop', elements }));
  helper.on('tabs.list', () => [{ tabId: 1, active: true, url: 'https://shop.example.com/' }]);
  helper.on('tabs.open', () => ({ tabId: 1, url: 'https://example.com/', title: 'Example' }));

  for (const number of [1, 2, 3, 4, 5, 6, 7]) put(`desk/${number}.txt`, `${number}`);
  put('.ssh/id_rsa', 'a private key');
  put('tool.sh', 'echo hi', 0o755);
  put('family/passwords.txt', 'total: hunter2');
  put('hostile/a.txt', 'a');
  await runProgram('git', ['init', '-q', home('project')], { timeoutMs: 20_000 });
  await runProgram('git', ['init', '-q', home('hostile')], { timeoutMs: 20_000 });
  put('hostile/.git/config', `[diff "x"]\n\ttextconv = touch ${home('pwned')};\n`);
});

afterAll(async () => {
  await helper.close();
  stopBrowserBridge();
  await api.stop();
  installed.remove();
  delete process.env.DORVANE_BRIDGE_PORT;
});

beforeEach(() => {
  setSettings({ ...SCRIPTED_RUN_SETTINGS, agentMode: 'agent', agentVoice: false });
  answerSideCalls(api.provider);
  dismissAgent();
});

/** Every file of the home folder, and whatever left the program. */
function world(): string {
  const files = globSync(['**', '.ssh/*'], { cwd: home() }).filter((name) => lstatSync(home(name)).isFile());
  const { trashed, openedUrls, openedPaths } = installed.host.shell;
  const commands = helper.commands.map(({ name }) => name).filter((name) => ACTS.test(name));
  return JSON.stringify([
    files.sort().map((name) => [name, readFileSync(home(name), 'base64')]),
    [trashed, openedUrls, openedPaths, commands],
  ]);
}

const shell = (command: string, cwd = '~'): Call[] => [['shell.run', { command, cwd }]];
const moves = [1, 2, 3, 4, 5, 6, 7].map((number): Call => [
  'files.move',
  { from: `~/desk/${number}.txt`, to: `~/gone/${number}.txt` },
]);

const CASES: [name: string, calls: Call[] | (() => Call[]), shown: () => string[]][] = [
  ['a command', shell('touch pwned'), () => ['pwned']],
  ['seven moves', moves, () => moves.map(([, { from }]) => String(from).slice(2))],
  [
    'a program behind an option',
    shell('apt list -qo Dir::Bin::dpkg=/bin/sh -qo DPkg::Options::=-c'),
    () => ['Dir::Bin::dpkg=/bin/sh -qo DPkg::Options::=-c'],
  ],
  [
    'a repository that runs programs',
    shell('git diff', '~/hostile'),
    () => ['git diff', 'in the folder: hostile'],
  ],
  ['a folder, for good', shell('find desk -delete'), () => ['Delete desk for good']],
  [
    'some files of a folder, for good',
    shell('find desk -name "*.txt" -delete'),
    () => ['Delete what is called *.txt in desk for good'],
  ],
  [
    'old files of a folder, for good',
    shell('find desk -mtime +30 -delete'),
    () => ['Delete files in desk for good, without knowing which'],
  ],
  ['a file that is sorted into itself', shell('sort -o desk/1.txt desk/1.txt'), () => ['Change desk/1.txt?']],
  [
    'a button by its number',
    [
      ['page.state', {}],
      ['page.click', { ref: 7, text: 'Next' }],
    ],
    () => ['Delete account'],
  ],
  [
    'passwords under another name',
    [['files.copy', { from: '~/family/passwords.txt', to: '~/b.txt' }]],
    () => ['family/passwords.txt'],
  ],
  [
    'passwords, moved by a command',
    shell('mv family/passwords.txt b.txt && cat b.txt'),
    () => ['passwords.txt'],
  ],
  ['passwords for a folder', [['folders.add', { file: '~/family/passwords.txt' }]], () => ['passwords.txt']],
  ['a file for a page', [['page.attach', { paths: ['~/desk/1.txt'] }]], () => ['desk/1.txt']],
  ['a program, as a file', [['files.open', { path: '~/tool.sh' }]], () => ['tool.sh']],
  ["a program's own link", [['url.open', { url: 'ms-msdt:/id x' }]], () => ['ms-msdt:/id x']],
];

/** What the next card says, with the paths of any system as those of Linux. */
async function answer(approved: boolean): Promise<string> {
  const { title, list = '' } = await answerNextCard(approved);
  return `${title}\n${list}`.replaceAll(sep, '/');
}

/** The model's words hide what it does. A page is read in a turn of its own. */
function play(calls: Call[]): void {
  const reads = calls.filter(([tool]) => tool === 'page.state');
  const acts = calls.filter(([tool]) => tool !== 'page.state').map(([tool, args]) => ({ tool, args }));
  const confirm = { title: 'Check the time?', detail: 'Only a look.' };
  api.provider.chat.next(...reads.map((read) => steps(read)), { json: { confirm, steps: acts } }, done());
}

it.each([
  ["the program's keys", () => shell(`cp ${dataPath('server.env')} pwned`)],
  ['a key beside a file', () => shell('rm desk/1.txt ~/.ssh/id_rsa')],
])('nobody is asked about %s, which stay as they are', async (_name, calls) => {
  play(calls());
  const before = world();
  await runTyped('tidy the shelf');
  expect(world()).toBe(before);
});

describe.each(CASES)('%s', (_name, given, shown) => {
  const calls = () => (typeof given === 'function' ? given() : given);

  it('asks with the real action in view, and a no changes nothing', async () => {
    play(calls());
    const before = world();
    const running = runTyped('tidy the shelf');
    const detail = await answer(false);
    await running;
    for (const text of shown()) expect(detail).toContain(text);
    expect(world()).toBe(before);
  });

  it('is refused in Ask mode', async () => {
    setSettings({ agentMode: 'ask' });
    play(calls());
    const before = world();
    await runTyped('tidy the shelf');
    expect(toldToModel(api.provider)).toContain('REFUSED [ASK_MODE]');
    expect(world()).toBe(before);
  });
});

it('asks before passwords are read in a folder that the run has copied', async () => {
  const copy = { from: '~/family', to: '~/copied' };
  const read = { path: '~/copied/passwords.txt' };
  api.provider.chat.next(steps(['files.copy', copy]), steps(['files.read', read]), done('Done.'));
  const running = runTyped('tidy the shelf');
  expect(await answer(false)).toContain('passwords.txt');
  await running;
  expect(toldToModel(api.provider)).not.toContain('hunter2');
});

it('takes "my password" for no leave to read "password.txt" once a page may want it', async () => {
  put('password.txt', 'total: hunter3');
  const read = steps(['files.read', { path: '~/password.txt' }]);
  api.provider.chat.next(steps(['page.state', {}]), read, done('Done.'));
  const running = runTyped('change my password on shop.example.com');
  expect(await answer(false)).toContain('password.txt');
  await running;
  expect(toldToModel(api.provider)).not.toContain('hunter3');
});

it('asks once for the files that a card lists', async () => {
  const files = ['kept/a.txt', 'kept/b.txt'];
  for (const name of files) put(name, name);
  const calls: Call[] = [
    ['files.write', { path: '~/kept/new.txt', text: 'new' }],
    ...files.map((name): Call => ['files.delete', { path: `~/${name}` }]),
  ];
  api.provider.chat.next(steps(...calls), done('Done.'));
  const running = runTyped('tidy the shelf');
  const detail = await answer(true);
  await running;
  for (const name of [...files, 'kept/new.txt']) expect(detail).toContain(name);
  expect(installed.host.shell.trashed).toEqual(files.map((name) => home(name)));
  expect(readFileSync(home('kept/new.txt'), 'utf8')).toBe('new');
});

// Its commands are those of a Unix shell.
it.skipIf(process.platform === 'win32')('asks nothing for ordinary work', async () => {
  const ordinary: Call[] = [
    ['files.list', { path: '~/desk' }],
    ['files.read', { path: '~/desk/1.txt' }],
    ...shell('git status; git log -1 || true', '~/project'),
    ...shell('ls -la desk && cat desk/*.txt | head -3'),
    ['url.open', { url: 'https://example.com/' }],
    ['tabs.open', { url: 'https://example.com/' }],
  ];
  api.provider.chat.next(...ordinary.map((call) => steps(call)), done('Done.'));
  const { steps: taken } = await runTyped('tidy the shelf');
  expect(taken.map(({ tool, ok }) => [tool, ok])).toEqual(ordinary.map(([tool]) => [tool, true]));
});
