// The built program, running on a test's desktop under the Chromium host.
import type { ChildProcess } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { type Browser, chromium, type Page } from '@playwright/test';
import { ALLOCATOR } from '../../../scripts/allocator.ts';
import { textOf } from '../../../src/main/core/store/file-facts.ts';
import { within } from '../../../src/shared/basics/time.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';
import { type Desktop, NO_OUTSIDE_HOSTS } from './desktop.ts';
import { endProcess, hasEnded, spawnTied, until } from './processes.ts';

export interface RunOptions {
  /** Another entry file than the built program's. */
  main?: string;
  args?: string[];
  /** Added to the desktop's environment. `DISPLAY: ''` runs without a display. */
  env?: Record<string, string>;
  /** A WAV file that the microphone plays once each time it is opened. Without one, the microphone beeps. */
  microphone?: string;
  loopMicrophone?: boolean;
  /** Uses the sound devices of the desktop, which then has to have some. */
  realSound?: boolean;
}

const MAIN = path.join(PROJECT_ROOT, 'dist/chromium/main.js');
const PAGE_ANSWER_MS = 2000;

function soundArgs({ microphone, loopMicrophone, realSound }: RunOptions): string[] {
  if (realSound) return [];
  const file = microphone && `${path.resolve(microphone)}${loopMicrophone ? '' : '%noloop'}`;
  return [
    '--mute-audio',
    '--use-fake-device-for-media-stream',
    ...(file ? [`--use-file-for-fake-audio-capture=${file}`] : []),
  ];
}

export function testChromiumArgs(options: RunOptions = {}): string {
  return ['--remote-debugging-port=0', '--disable-gpu', NO_OUTSIDE_HOSTS, ...soundArgs(options)].join(' ');
}

/** Playwright's view of the windows of the host whose data folder is `userData`. */
export class WindowPages {
  readonly #portFile: string;
  readonly #check: () => void;
  #browser: Browser | undefined;

  /** `check` throws when there is no point in waiting any longer. */
  constructor(userData: string, check = () => {}) {
    this.#portFile = path.join(userData, 'chromium/DevToolsActivePort');
    this.#check = check;
  }

  /** The page of the window of that name, once there is one and it has loaded. */
  async named(name: string): Promise<Page> {
    const page = await until(`the ${name} window`, async () => {
      this.#check();
      const pages = (await this.#connect())?.contexts()[0]?.pages() ?? [];
      const names = pages.map((each) =>
        within(
          PAGE_ANSWER_MS,
          each.evaluate('window.name').catch(() => ''),
          '',
        ),
      );
      return pages[(await Promise.all(names)).lastIndexOf(name)];
    });
    await page.waitForLoadState();
    return page;
  }

  async disconnect(): Promise<void> {
    await this.#browser?.close().catch(() => {});
  }

  async #connect(): Promise<Browser | undefined> {
    if (this.#browser?.isConnected()) return this.#browser;
    // A browser that starts deletes the file of the last one.
    const [port, route] = textOf(this.#portFile).split('\n');
    if (!route) return undefined;
    // Fails while the file is still that of an earlier run.
    this.#browser = await chromium.connectOverCDP(`ws://127.0.0.1:${port}${route}`).catch(() => undefined);
    this.#browser?.contexts()[0]?.setDefaultTimeout(30_000);
    return this.#browser;
  }
}

export class RunningApp {
  readonly process: ChildProcess;
  readonly userData: string;
  /** All that the program has printed. */
  output = '';
  readonly #pages: WindowPages;

  constructor(desktop: Desktop, options: RunOptions = {}) {
    if (!existsSync(MAIN))
      throw new Error('The program is not built. Run `npm run build -- chromium` first.');
    this.userData = desktop.userData;
    const env = {
      ...ALLOCATOR,
      ...desktop.env,
      DORVANE_CHROMIUM_ARGS: testChromiumArgs(options),
      ...options.env,
    };
    this.process = spawnTied(process.execPath, [options.main ?? MAIN, ...(options.args ?? [])], {
      env,
      cwd: desktop.home,
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    for (const stream of [this.process.stdout, this.process.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => (this.output += text));
    }
    this.#pages = new WindowPages(this.userData, () => {
      if (hasEnded(this.process)) throw new Error(`The program has exited:\n${this.output}`);
    });
  }

  /** The page of the window of that name: "main-window", "pill" and so on. Waits for it. */
  page(name = 'main-window'): Promise<Page> {
    return this.#pages.named(name);
  }

  /** Playwright gives up on a page that has crashed. After this, `page` finds it afresh. */
  forgetPages(): Promise<void> {
    return this.#pages.disconnect();
  }

  /** Waits until the program hears the keys. Those that are pressed before are lost. */
  async hearsKeys(): Promise<void> {
    await until('the keys', () => this.output.includes('system-wide keyboard hook started'));
  }

  /** The program's log file so far. */
  log(): string {
    const file = path.join(this.userData, 'dorvane.log');
    return existsSync(file) ? readFileSync(file, 'utf8') : '';
  }

  /** Throws when a feature did not register as a whole. The program only logs that, and goes on without it. */
  checkFeatures(): void {
    const failure = /\[app\] register\w* failed:.*/.exec(this.output);
    if (failure) throw new Error(failure[0]);
  }

  /** Waits until the program has exited by itself, and gives its exit code. */
  async exited(): Promise<number | null> {
    await until('the program to exit', () => hasEnded(this.process));
    return this.process.exitCode;
  }

  /** Quits in order, or with "SIGKILL" ends it at once. A later launch on the same desktop finds its data. */
  async quit(signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
    await endProcess(this.process, signal);
    await this.#pages.disconnect();
  }
}
