// The life cycle of a program that never really exits. Its facts are writable, for tests to set.
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import manifest from '../../../package.json' with { type: 'json' };
import type { App, AppPaths, LoginItem } from '../../../src/platform/app.ts';
import { Emitter } from '../../../src/shared/basics/emitter.ts';

export const PROJECT_ROOT = path.resolve(import.meta.dirname, '../../..');

function pathsUnder(folder: string): AppPaths {
  const made = (name: string) => {
    const place = path.join(folder, name);
    mkdirSync(place, { recursive: true });
    return place;
  };
  return {
    userData: made('config/Dorvane'),
    appData: made('config'),
    home: made('home'),
    temp: made('temp'),
    desktop: made('home/Desktop'),
    documents: made('home/Documents'),
    downloads: made('home/Downloads'),
    pictures: made('home/Pictures'),
    videos: made('home/Videos'),
    music: made('home/Music'),
    exe: process.execPath,
    root: PROJECT_ROOT,
  };
}

export class FakeApp implements App {
  readonly host = 'fake';
  readonly paths: AppPaths;
  readonly secondInstances = new Emitter<[string[]]>();
  readonly urlSchemes: string[] = [];
  os: NodeJS.Platform = 'linux';
  version = manifest.version;
  isPackaged = false;
  args: string[] = [];
  appId = '';
  login: LoginItem = { openAtLogin: false, args: [] };
  exitCode: number | undefined;
  relaunchArgs: string[] | undefined;
  readonly #quitListeners = new Set<() => void | Promise<void>>();

  constructor(folder: string) {
    this.paths = pathsUnder(folder);
  }

  loginItem: App['loginItem'] = { get: () => this.login, set: (item) => void (this.login = item) };
  microphoneAccess: App['microphoneAccess'] = () => 'granted';
  locale = () => 'en-US';
  whenReady = async () => {};
  requestSingleInstance = async () => true;
  onSecondInstance = this.secondInstances.on;
  registerUrlScheme = (scheme: string) => this.urlSchemes.push(scheme) > 0;
  setAppId = (id: string) => void (this.appId = id);
  exit = (code: number) => void (this.exitCode = code);
  relaunch = (args: string[] = []) => void (this.relaunchArgs = args);
  quit = () => void this.#quitInOrder();

  onQuit(listener: () => void | Promise<void>) {
    this.#quitListeners.add(listener);
    return () => void this.#quitListeners.delete(listener);
  }

  async #quitInOrder(): Promise<void> {
    for (const listener of this.#quitListeners) await listener();
    this.exit(0);
  }
}
