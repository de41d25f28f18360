// The program's identity and life cycle as a plain Node process.
import { spawn } from 'node:child_process';
import type { Server } from 'node:net';
import manifest from '../../../../package.json' with { type: 'json' };
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { App, AppPaths } from '../../app.ts';
import { claimInstance } from './single-instance.ts';

type QuitListener = () => void | Promise<void>;

export interface AppOptions {
  paths: AppPaths;
  args: readonly string[];
  /** Runs once this is known to be the only instance. */
  begin(): void;
  /** Where a browser opens it, for the terminal; or the empty text. */
  invitation(): string;
  /** Closes every window, and lets go of the desktop. */
  shutDown(): Promise<void>;
  exit(code: number): void;
}

export class ChromiumApp implements App {
  readonly host = 'chromium';
  readonly os = process.platform;
  readonly version = manifest.version;
  readonly isPackaged = false;
  readonly loginItem = null;
  readonly args: readonly string[];
  readonly paths: AppPaths;
  readonly #options: AppOptions;
  readonly #secondInstances = new Emitter<[string[]]>();
  readonly #quitListeners = new Set<QuitListener>();
  #lock: Server | undefined;
  #relaunchArgs: readonly string[] | undefined;
  #isQuitting = false;

  readonly onSecondInstance = this.#secondInstances.on;

  constructor(options: AppOptions) {
    this.#options = options;
    this.args = options.args;
    this.paths = options.paths;
  }

  locale = () => Intl.DateTimeFormat().resolvedOptions().locale;
  /** The host is ready by the time it has been made. */
  whenReady = async () => this.#options.begin();
  microphoneAccess = () => 'granted' as const;
  relaunch = (args: readonly string[] = this.args) => void (this.#relaunchArgs = args);

  async requestSingleInstance(): Promise<boolean> {
    this.#lock ??= await claimInstance(this.paths.userData, this.args, (args) => {
      this.#secondInstances.emit(args);
      return `Dorvane is running already.\n${this.#options.invitation()}`;
    });
    return this.#lock !== undefined;
  }

  onQuit(listener: QuitListener): Unsubscribe {
    this.#quitListeners.add(listener);
    return () => void this.#quitListeners.delete(listener);
  }

  quit(): void {
    if (!this.#isQuitting) void this.#quitInOrder();
  }

  exit(code: number): void {
    this.#lock?.close();
    if (this.#relaunchArgs) {
      const command = [...process.argv.slice(1, 2), ...this.#relaunchArgs];
      spawn(process.execPath, command, { detached: true, stdio: 'inherit' }).unref();
    }
    this.#options.exit(code);
  }

  async #quitInOrder(): Promise<void> {
    this.#isQuitting = true;
    for (const step of [...this.#quitListeners, this.#options.shutDown]) {
      try {
        await step();
      } catch (error) {
        console.error('[quit] a listener failed:', error);
      }
    }
    this.exit(0);
  }
}
