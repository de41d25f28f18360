// A second Chromium for the studio's pages, so that a long export can neither stall nor crash the user's windows. It
// starts with its first page and goes with its last, and its profile with it.
import { rm } from 'node:fs/promises';
import type { BrowserPage } from '../browser/browser-page.ts';
import { Browser, type BrowserOptions, type PageOpener } from '../browser/browser.ts';
import { STUDIO_FLAGS } from '../browser/command-line.ts';

interface Run {
  browser: Browser;
  pages: number;
}

export class StudioBrowser implements PageOpener {
  readonly #profile: string;
  readonly #blankUrl: BrowserOptions['blankUrl'];
  #run: Run | undefined;
  #cleared: Promise<unknown> = Promise.resolve();
  #isClosed = false;

  constructor(profile: string, blankUrl: BrowserOptions['blankUrl']) {
    this.#profile = profile;
    this.#blankUrl = blankUrl;
  }

  async openPage(): Promise<BrowserPage> {
    if (this.#isClosed) throw new Error('The program is closing.');
    const run = (this.#run ??= this.#begin());
    run.pages++;
    try {
      // A run that has just ended may still be writing to the profile.
      await this.#cleared;
      const page = await run.browser.openPage();
      page.onGone(() => this.#leave(run));
      return page;
    } catch (error) {
      this.#leave(run);
      throw error;
    }
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    if (this.#run) this.#end(this.#run);
    await this.#cleared;
  }

  #begin(): Run {
    const browser = new Browser({
      profile: this.#profile,
      headless: true,
      flags: STUDIO_FLAGS,
      blankUrl: this.#blankUrl,
      // None is granted, and so all are refused.
      prepare: ({ session }) => session.send('Browser.grantPermissions', { permissions: [] }),
    });
    return { browser, pages: 0 };
  }

  #leave(run: Run): void {
    run.pages--;
    if (run.pages === 0 && run === this.#run) this.#end(run);
  }

  #end({ browser }: Run): void {
    this.#run = undefined;
    this.#cleared = this.#cleared
      .then(() => browser.close())
      .then(() => rm(this.#profile, { recursive: true, force: true, maxRetries: 5 }))
      .catch((error: unknown) => console.warn('[chromium] the studio left files behind:', error));
  }
}
