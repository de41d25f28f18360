// The host for unit tests: the desktop in memory, while folders, pictures and worker processes are real.
import path from 'node:path';
import { findWorkers } from '../../../scripts/build/find-workers.ts';
import type { BridgeReceiver, BridgeTransport } from '../../../src/platform/bridge-transport.ts';
import { skiaImages } from '../../../src/platform/chromium/images.ts';
import { forkWorker } from '../../../src/platform/chromium/node-worker.ts';
import type { Platform } from '../../../src/platform/platform.ts';
import type { PagePolicy, WindowOptions, Windows } from '../../../src/platform/windows.ts';
import type { WorkerOptions, WorkerProcess, Workers } from '../../../src/platform/workers.ts';
import type { PageBridge } from '../../../src/shared/bridge/contract.ts';
import { buildPageBridge } from '../../../src/shared/bridge/page-bridge.ts';
import { FakeApp } from './fake-app.ts';
import * as desktop from './fake-desktop.ts';
import { FakeStudio } from './fake-studio.ts';
import { FakeWindow } from './fake-window.ts';

const AS_ELECTRON = path.join(import.meta.dirname, '../electron/utility-process.ts');

class FakeWindows implements Windows {
  readonly created: FakeWindow[] = [];
  policy: PagePolicy | undefined;
  all = () => this.created.filter((window) => !window.isClosed());
  named = (name: string) => this.all().find((window) => window.name === name);
  bundleUrl = () => 'file:///dorvane/dist/pages/index.html';
  setPolicy = (policy: PagePolicy) => void (this.policy = policy);

  create(options: WindowOptions): FakeWindow {
    const window = new FakeWindow(options);
    this.created.push(window);
    return window;
  }
}

class SourceWorkers implements Workers {
  readonly spawned: WorkerProcess[] = [];
  /** Worker name to source file. A test may point a name at a file of its own. */
  readonly files = findWorkers();

  spawn(name: string, options?: WorkerOptions): WorkerProcess {
    const file = this.files[name];
    if (!file) throw new Error(`There is no ${name}.worker.ts.`);
    const worker = forkWorker(file, options, AS_ELECTRON);
    this.spawned.push(worker);
    return worker;
  }
}

export class FakeHost implements Platform {
  readonly app: FakeApp;
  readonly clipboard = new desktop.FakeClipboard();
  readonly dialogs = new desktop.FakeDialogs();
  readonly encryption = new desktop.FakeEncryption();
  readonly images = skiaImages;
  readonly menus = new desktop.FakeMenus();
  readonly network = new desktop.FakeNetwork();
  readonly notifications = new desktop.FakeNotifications();
  readonly power = new desktop.FakePower();
  readonly screen = new desktop.FakeScreen();
  readonly shell = new desktop.FakeShell();
  readonly studio = new FakeStudio();
  readonly windows = new FakeWindows();
  readonly workers = new SourceWorkers();
  readonly bridge: BridgeTransport = { serve: (receiver) => void (this.#receiver = receiver) };
  #receiver: BridgeReceiver | undefined;

  /** Every folder of the host lies under `folder`. */
  constructor(folder: string) {
    this.app = new FakeApp(folder);
  }

  /** The `dorvane` object of a page in `window`, or in a new window. */
  openPage(window = this.windows.create({ name: 'test-page', kind: 'framed' })): PageBridge {
    const sender = { url: `${this.windows.bundleUrl()}#/`, window };
    return buildPageBridge({
      call: async (channel, args) =>
        structuredClone(await this.#receiver?.call(sender, channel, structuredClone(args))),
      send: (channel, args) => this.#receiver?.send(sender, channel, structuredClone(args)),
      subscribe: (channel, listener) => window.pushes.on((name, args) => name === channel && listener(args)),
    });
  }

  dispose(): void {
    for (const worker of this.workers.spawned) worker.kill();
    for (const window of this.windows.all()) window.close();
  }
}
