// Starts the whole program in this process, signed in, on a fake Windows desktop with a scripted provider.
import { mkdirSync, mkdtempSync, readFileSync, realpathSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { startDorvane } from '../../src/main/app/start-up.ts';
import { stopLogging } from '../../src/main/core/log/log-file.ts';
import { markAiReviewed } from '../../src/main/core/store/data/markers.ts';
import { setSettings } from '../../src/main/core/store/settings.ts';
import { isContextAvailable, setHelperCommand } from '../../src/main/core/win32/helper.ts';
import { warmWords } from '../../src/main/language/text/words/warm.ts';
import type { WorkerProcess } from '../../src/platform/workers.ts';
import { answerSideCalls, SCRIPTED_RUN_SETTINGS } from '../../test/support/agent/replies.ts';
import { Outside } from '../../test/support/e2e/outside.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { SETTLED_IN } from '../../test/support/e2e/routes.ts';
import { PROJECT_ROOT } from '../../test/support/fake-host/fake-app.ts';
import type { FakeHost } from '../../test/support/fake-host/fake-host.ts';
import type { FakeWindow } from '../../test/support/fake-host/fake-window.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { seedProviders, seedSignIn } from '../../test/support/local-api/data-folder.ts';
import {
  startScriptedProvider,
  type ScriptedProvider,
} from '../../test/support/local-api/scripted-provider.ts';
import { installToyVoices } from '../../test/support/speech/toy-voices.ts';
import { BarPage } from './bar-page.ts';
import { ScriptedDesktop } from './desktop.ts';
import { replaceNativeLibraries } from './native-libraries.ts';
import { ProviderScript } from './provider-script.ts';

const TASK_SERVER = path.join(PROJECT_ROOT, 'test/support/mcp/task-server.ts');

type WorkerName = 'local-api' | 'grammar' | 'documents';

export interface Program {
  folder: string;
  host: FakeHost;
  desktop: ScriptedDesktop;
  provider: ScriptedProvider;
  script: ProviderScript;
  bar: BarPage;
  window(name: 'main-window' | 'notch'): Promise<FakeWindow>;
  /** The latest process of that worker. */
  worker(name: WorkerName): WorkerProcess | undefined;
  apiWasDownSince(time: number): boolean;
  /** What the tool server was asked to file, oldest first. */
  filedTasks(): string[];
  quit(options: { keepFolder: boolean }): Promise<void>;
}

/** No request leaves this machine, no program of this machine's is run, and the log goes to its file only. */
function isolate(outside: Outside): void {
  for (const name of Object.keys(process.env))
    if (/^DORVANE_|^DISPLAY$|_proxy$/i.test(name)) delete process.env[name];
  Object.assign(process.env, { DORVANE_OUTSIDE_ORIGIN: outside.origin, DORVANE_BRIDGE_PORT: '0', PATH: '' });
  console.log = console.warn = console.error = () => {};
  replaceNativeLibraries();
}

function watchWorkers({ workers }: FakeHost): Pick<Program, 'worker' | 'apiWasDownSince'> {
  const latest = new Map<string, WorkerProcess>();
  let apiUpSince = Infinity;
  const spawn = workers.spawn.bind(workers);
  workers.spawn = (name, options) => {
    const worker = spawn(name, options);
    latest.set(name, worker);
    if (name === 'local-api') {
      // Its first message says where it listens.
      worker.onMessage(() => (apiUpSince = Math.min(apiUpSince, Date.now())));
      worker.onExit(() => (apiUpSince = Infinity));
    }
    return worker;
  };
  return { worker: (name) => latest.get(name), apiWasDownSince: (time) => apiUpSince > time };
}

/** A tool server of the user's, a process made with the official SDK. */
function addTaskServer(folder: string): Program['filedTasks'] {
  mkdirSync(folder);
  writeFileSync(path.join(folder, 'calls'), '');
  writeFileSync(path.join(folder, 'allow-all'), '');
  const command = { command: process.execPath, args: [TASK_SERVER, folder, 'file'] };
  setSettings({ mcpServers: [{ id: 'tasks', name: 'Tasks', enabled: true, ...command }] });
  return () => readFileSync(path.join(folder, 'calls'), 'utf8').split('\n').filter(Boolean);
}

function settleIn(host: FakeHost, provider: ScriptedProvider): void {
  seedProviders(host.app.paths.userData, provider);
  seedSignIn(host.app.paths.userData, host.encryption);
  markAiReviewed();
  setSettings({ ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, transcription: 'cloud', agentBackground: false });
}

export async function startProgram(): Promise<Program> {
  const [outside, provider] = await Promise.all([Outside.start(), startScriptedProvider()]);
  isolate(outside);
  const folder = realpathSync(mkdtempSync(path.join(tmpdir(), 'dorvane-endurance-')));
  const { host, remove } = installFakeHost(folder);
  host.app.os = 'win32';
  const workers = watchWorkers(host);
  const desktop = new ScriptedDesktop(host);
  const script = new ProviderScript(provider);
  answerSideCalls(provider);
  setHelperCommand(await desktop.helper.listen());
  settleIn(host, provider);
  installToyVoices(host.app.paths.userData);
  const filedTasks = addTaskServer(path.join(folder, 'tasks'));

  await startDorvane(host);
  const window = (name: string) => until(`the ${name} window`, () => host.windows.named(name));
  const main = await window('main-window');
  // The user dictates into another program meanwhile.
  main.bringForward = main.show;
  const bar = await BarPage.open(host, await window('pill'));
  await until('the Windows helper', isContextAvailable);
  await warmWords();

  async function quit({ keepFolder }: { keepFolder: boolean }): Promise<void> {
    host.app.quit();
    await until('the program to quit', () => host.app.exitCode !== undefined);
    stopLogging();
    if (keepFolder) host.dispose();
    else remove();
    desktop.helper.close();
    outside.stop();
    await provider.close();
  }
  return { folder, host, desktop, provider, script, bar, window, ...workers, filedTasks, quit };
}
