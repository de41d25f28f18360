// A panel on Windows, where one that was hidden and shown again is reported to take no more clicks. Once shown, it stays
// open: instead of hiding it turns invisible, lets clicks through, and its page draws nothing.
import { AWAY_ATTRIBUTE } from '../../../shared/bridge/resting.ts';
import { ElectronWindow } from './window.ts';

export class LastingPanel extends ElectronWindow {
  #isAway = false;
  /** What it is to look and act like while it shows. */
  #opacity = 1;
  #clickThrough = false;

  override isVisible(): boolean {
    return !this.#isAway && super.isVisible();
  }

  override hide(): void {
    if (this.isVisible()) this.#setAway(true);
  }

  override show(): void {
    if (this.#isAway) this.#setAway(false);
    else super.show();
  }

  override bringForward(): void {
    if (this.#isAway) this.#setAway(false);
    super.bringForward();
  }

  override setOpacity(opacity: number): void {
    this.#opacity = opacity;
    if (!this.#isAway) super.setOpacity(opacity);
  }

  override setClickThrough(clickThrough: boolean): void {
    this.#clickThrough = clickThrough;
    if (!this.#isAway) super.setClickThrough(clickThrough);
  }

  #setAway(isAway: boolean): void {
    this.#isAway = isAway;
    this.#markPage();
    super.setOpacity(isAway ? 0 : this.#opacity);
    super.setClickThrough(isAway || this.#clickThrough);
  }

  protected override pageLoaded(): void {
    if (this.#isAway) this.#markPage();
    super.pageLoaded();
  }

  /** A page that is gone is marked when it is loaded again. */
  #markPage(): void {
    const script = `document.documentElement.toggleAttribute('${AWAY_ATTRIBUTE}', ${this.#isAway})`;
    this.evaluate(script).catch(() => {});
  }
}
