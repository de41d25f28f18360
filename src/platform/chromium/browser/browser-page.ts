// One page of the browser, from its opening until it or the browser has gone.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { type DevToolsPipe, DevToolsSession } from './devtools.ts';

export type PageEnd = 'closed' | 'browser-exited';

export class BrowserPage extends DevToolsSession {
  /** Also the id of its main frame. */
  readonly targetId: string;
  readonly #browser: DevToolsSession;
  readonly #ends = new Emitter<[PageEnd]>();

  readonly onGone = this.#ends.on;

  constructor(pipe: DevToolsPipe, browser: DevToolsSession, targetId: string, sessionId: string) {
    super(pipe, sessionId);
    this.#browser = browser;
    this.targetId = targetId;
  }

  close(): void {
    this.#browser.tell('Target.closeTarget', { targetId: this.targetId });
  }

  gone(how: PageEnd): void {
    this.end();
    this.#ends.emit(how);
  }
}
