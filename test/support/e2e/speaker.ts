// Somebody who dictates into the built program, with real keys and a microphone that plays a file.
import { expect, type Page } from '@playwright/test';
import type { TranscriptEntry } from '../../../src/shared/data/transcript.ts';
import type { Desktop } from './desktop.ts';
import type { RunningApp } from './running-app.ts';

/** The last of what start-up does in the background, which would compete with the microphone. */
const WORDS_INDEXED = '[symspell] index ready';
const PATIENCE_MS = 60_000;

export const HOTKEY = 'ctrl+space';

export class Speaker {
  readonly app: RunningApp;
  readonly bar: Page;
  readonly #desktop: Desktop;

  /** Once the keys are heard, the bar is ready, and the main window has taken the focus that it takes at start. */
  static async at(app: RunningApp, desktop: Desktop): Promise<Speaker> {
    await app.page();
    const bar = await app.page('pill');
    await app.hearsKeys();
    await expect.poll(() => app.output, { timeout: PATIENCE_MS }).toContain(WORDS_INDEXED);
    const speaker = new Speaker(app, bar, desktop);
    await speaker.finished();
    return speaker;
  }

  private constructor(app: RunningApp, bar: Page, desktop: Desktop) {
    this.app = app;
    this.bar = bar;
    this.#desktop = desktop;
  }

  /** Waits until the recording has run for that long, by the bar's own clock. */
  async speakFor(seconds: number): Promise<void> {
    await expect
      .poll(() => this.#secondsRecorded(), { timeout: PATIENCE_MS + seconds * 1000, intervals: [100] })
      .toBeGreaterThanOrEqual(seconds);
  }

  /** In the default mode: a press starts, the next one stops. */
  async dictate(seconds: number): Promise<void> {
    await this.#desktop.xdotool('key', HOTKEY);
    await this.speakFor(seconds);
    await this.#desktop.xdotool('key', HOTKEY);
  }

  /**
   * Waits until the bar is at rest, and so ready for the next dictation. A recogniser on a busy computer may write for
   * minutes, so only the test's limit tells that it hangs.
   */
  finished(): Promise<void> {
    return this.bar.locator('[data-state=idle]').waitFor({ state: 'attached', timeout: 0 });
  }

  history(): Promise<TranscriptEntry[]> {
    return this.bar.evaluate('dorvane.history.list()');
  }

  async #secondsRecorded(): Promise<number> {
    const clock = /(\d+):(\d\d)/.exec((await this.bar.getByRole('timer').allTextContents()).join());
    return clock ? Number(clock[1]) * 60 + Number(clock[2]) : -1;
  }
}
