// A window without a display: its page runs and has a size, and nobody sees it.
import type { Rect } from '../../../shared/geometry/rect.ts';
import type { BrowserPage } from '../browser/browser-page.ts';
import type { PageOpener } from '../browser/browser.ts';
import type { Frame, FrameListener } from './frame.ts';

export class HeadlessFrame implements Frame {
  readonly #browser: PageOpener;
  readonly #listener: FrameListener;
  #bounds: Rect;
  #page: BrowserPage | undefined;

  constructor(browser: PageOpener, bounds: Rect, listener: FrameListener) {
    this.#browser = browser;
    this.#bounds = bounds;
    this.#listener = listener;
  }

  async open(): Promise<BrowserPage> {
    this.#page = await this.#browser.openPage();
    await this.setBounds(this.#bounds);
    return this.#page;
  }

  show({ focus }: { focus: boolean }): void {
    if (focus) this.#listener.focusChanged(true);
  }

  hide(): void {
    this.#listener.focusChanged(false);
  }

  async setBounds(bounds: Rect): Promise<void> {
    this.#bounds = bounds;
    const { width, height } = bounds;
    await this.#page?.send('Emulation.setDeviceMetricsOverride', {
      width,
      height,
      deviceScaleFactor: 1,
      mobile: false,
    });
  }
}
