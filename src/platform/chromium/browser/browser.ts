// The Chromium behind all windows. It starts with the first one unless it was launched ahead, and again if it should die.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { within } from '../../../shared/basics/time.ts';
import type { BrowserPage } from './browser-page.ts';
import { BrowserProcess } from './browser-process.ts';
import { chromiumFlags } from './command-line.ts';
import { openAppWindow, prepareProfile } from './profile.ts';

/** Only catches a hang: a cold start on a busy machine is slow. */
export const OPEN_TIMEOUT_MS = 60_000;

export interface BrowserOptions {
  profile: string;
  headless: boolean;
  /** Flags beyond those of every browser. */
  flags?: readonly string[];
  /** The address of the empty page that a window holds until it is loaded. */
  blankUrl(mark: string): string;
  /** Runs before each new browser gets its first page. */
  prepare(browser: BrowserProcess): Promise<void>;
}

/** Whatever can open a page. */
export interface PageOpener {
  openPage(): Promise<BrowserPage>;
}

export class Browser implements PageOpener {
  readonly #options: BrowserOptions;
  #launched: Promise<BrowserProcess> | undefined;
  #running: Promise<BrowserProcess> | undefined;
  #isClosed = false;

  constructor(options: BrowserOptions) {
    this.#options = options;
  }

  /** Ahead of the first page, which then opens sooner. */
  launch(): void {
    this.#launched ??= this.#launch();
    // Whoever opens the first page is told.
    this.#launched.catch(() => {});
  }

  async openPage(mark: string = crypto.randomUUID()): Promise<BrowserPage> {
    if (this.#isClosed) throw new Error('The program is closing.');
    const browser = await (this.#running ??= this.#start());
    const url = this.#options.blankUrl(mark);
    const watch = browser.watchForPage(url);
    try {
      if (this.#options.headless) await browser.session.send('Target.createTarget', { url, newWindow: true });
      else await openAppWindow(this.#options.profile, url);
      const targetId = await within(
        OPEN_TIMEOUT_MS,
        Promise.race([watch.found, browser.exited.then(() => '')]),
        '',
      );
      if (!targetId) throw new Error('Chromium did not open the window.');
      return await browser.attach(targetId);
    } finally {
      watch.stop();
    }
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    const browser = await (this.#running ?? this.#launched)?.catch(() => undefined);
    await browser?.close();
  }

  async #launch(): Promise<BrowserProcess> {
    const { profile, headless, flags } = this.#options;
    await prepareProfile(profile);
    return new BrowserProcess(chromiumFlags(profile, headless, flags), () => {
      this.#launched = undefined;
      this.#running = undefined;
    });
  }

  async #start(): Promise<BrowserProcess> {
    let browser: BrowserProcess | undefined;
    try {
      browser = await (this.#launched ??= this.#launch());
      const answered = browser.session.send('Target.setDiscoverTargets', { discover: true });
      if (!(await within(OPEN_TIMEOUT_MS, answered, false))) throw new Error('It does not answer.');
      await this.#options.prepare(browser);
      return browser;
    } catch (error) {
      await browser?.close();
      this.#launched = undefined;
      this.#running = undefined;
      throw new Error(`Chromium could not be started. ${(await browser?.exited) || errorMessage(error)}`, {
        cause: error,
      });
    }
  }
}
