// One run of Chromium: its process, its pipe and its open pages.
import { type ChildProcess, spawn } from 'node:child_process';
import { Readable, Writable } from 'node:stream';
import type { Protocol } from 'puppeteer-core';
import { within } from '../../../shared/basics/time.ts';
import { BrowserPage } from './browser-page.ts';
import { findChromium } from '../../installed-chromium.ts';
import { DevToolsPipe, DevToolsSession } from './devtools.ts';

const CLOSE_TIMEOUT_MS = 5000;
const KEPT_ERROR_CHARS = 1500;

export class BrowserProcess {
  readonly session: DevToolsSession;
  /** Resolves with the last of what Chromium wrote to its error output. */
  readonly exited: Promise<string>;
  readonly #child: ChildProcess;
  readonly #pipe: DevToolsPipe;
  readonly #pages = new Map<string, BrowserPage>();

  /** `onExit` is told before the pages are, so that they can ask for a new browser at once. */
  constructor(flags: readonly string[], onExit: () => void) {
    // In a group of its own, so that Ctrl+C in the terminal reaches only us, and we quit in order.
    this.#child = spawn(findChromium(), flags, {
      detached: true,
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    });
    const [, , errors, commands, replies] = this.#child.stdio;
    if (!(commands instanceof Writable && replies instanceof Readable))
      throw new Error('Chromium has no pipe.');
    this.#pipe = new DevToolsPipe(commands, replies);
    this.session = new DevToolsSession(this.#pipe);

    let lastErrors = '';
    errors?.on(
      'data',
      (bytes: Buffer) => (lastErrors = (lastErrors + bytes.toString()).slice(-KEPT_ERROR_CHARS)),
    );
    this.exited = new Promise<string>((resolve) => {
      this.#child.once('exit', () => resolve(lastErrors.trim()));
      this.#child.once('error', (error) => resolve(error.message));
    }).finally(() => {
      onExit();
      this.#forgetAll();
    });

    this.session.on('Target.targetDestroyed', ({ targetId }) => this.#forget(targetId));
    this.session.on('Target.targetCreated', ({ targetInfo }) => this.#refuseStray(targetInfo));
  }

  /** The id of the page at `url`, once there is one. */
  watchForPage(url: string): { found: Promise<string>; stop: () => void } {
    const { promise, resolve } = Promise.withResolvers<string>();
    const examine = ({ targetInfo }: { targetInfo: Protocol.Target.TargetInfo }) => {
      if (targetInfo.type === 'page' && targetInfo.url === url) resolve(targetInfo.targetId);
    };
    const stops = [
      this.session.on('Target.targetCreated', examine),
      this.session.on('Target.targetInfoChanged', examine),
    ];
    return { found: promise, stop: () => stops.forEach((stop) => stop()) };
  }

  async attach(targetId: string): Promise<BrowserPage> {
    const { sessionId } = await this.session.send('Target.attachToTarget', { targetId, flatten: true });
    const page = new BrowserPage(this.#pipe, this.session, targetId, sessionId);
    this.#pages.set(targetId, page);
    return page;
  }

  /** Asks first, so that the pages' storage gets written. */
  async close(): Promise<void> {
    this.session.tell('Browser.close');
    await within(CLOSE_TIMEOUT_MS, this.exited, undefined);
    this.#killGroup();
  }

  /** The page script turns requests for a window away. This catches whatever got past it. */
  #refuseStray({ type, targetId, openerId }: Protocol.Target.TargetInfo): void {
    if (type === 'page' && openerId && this.#pages.has(openerId))
      this.session.tell('Target.closeTarget', { targetId });
  }

  #forget(targetId: string): void {
    this.#pages.get(targetId)?.gone('closed');
    this.#pages.delete(targetId);
  }

  #forgetAll(): void {
    this.#killGroup();
    this.session.end();
    for (const page of this.#pages.values()) page.gone('browser-exited');
    this.#pages.clear();
  }

  #killGroup(): void {
    try {
      if (this.#child.pid) process.kill(-this.#child.pid, 'SIGKILL');
    } catch {
      // Nothing of it is left.
    }
  }
}
