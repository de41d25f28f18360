// One page of the browser, from its opening until it or the browser has gone.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { type DevToolsPipe, DevToolsSession } from './devtools.ts';

const CLOSE_AGAIN_MS = 200;

export type PageEnd = 'closed' | 'browser-exited';

export class BrowserPage extends DevToolsSession {
  /** Also the id of its main frame. */
  readonly targetId: string;
  readonly #browser: DevToolsSession;
  readonly #ends = new Emitter<[PageEnd]>();
  #hasGone = false;

  readonly onGone = this.#ends.on;

  constructor(pipe: DevToolsPipe, browser: DevToolsSession, targetId: string, sessionId: string) {
    super(pipe, sessionId);
    this.#browser = browser;
    this.targetId = targetId;
  }

  /** Chromium accepts the request and then forgets it when a navigation commits meanwhile, so it is repeated. */
  close(): void {
    if (this.#hasGone) return;
    this.#browser.tell('Target.closeTarget', { targetId: this.targetId });
    setTimeout(() => this.close(), CLOSE_AGAIN_MS).unref();
  }

  gone(how: PageEnd): void {
    this.#hasGone = true;
    this.end();
    this.#ends.emit(how);
  }
}
