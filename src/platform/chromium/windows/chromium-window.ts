// One of our windows. Callers command it without waiting, while the browser and X answer later: so it keeps the
// state that was asked for, and carries the commands out one after another.
import { EventEmitter } from 'node:events';
import { readFileSync } from 'node:fs';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { Point, Rect } from '../../../shared/geometry/rect.ts';
import type { BridgeReceiver } from '../../bridge-transport.ts';
import type { Picture } from '../../images.ts';
import type { AppWindow, PagePolicy, PageSource, WindowEvents, WindowOptions } from '../../windows.ts';
import type { PageEnd } from '../browser/browser-page.ts';
import { skiaImages } from '../images.ts';
import { BridgeLine } from '../pages/bridge-line.ts';
import type { PageServer } from '../pages/page-server.ts';
import type { VisitorNotices } from '../pages/visitor-notices.ts';
import type { Frame, FrameListener } from './frame.ts';
import { backgroundOf, changeBounds } from './window-options.ts';
import { WindowPage } from './window-page.ts';

/** How long the program goes on logging its start. */
const START_LOGGED_MS = 10_000;

export interface WindowServices {
  server: PageServer;
  hasDisplay: boolean;
  /** Absent where no visitor comes. */
  notices?: VisitorNotices;
  showsLog?: boolean;
  receiver(): BridgeReceiver | undefined;
  policy(): PagePolicy | undefined;
  makeFrame(listener: FrameListener): Frame;
  /** What runs in the page before its own scripts, in place of the bridge. */
  pageScript?: string;
  /** True when left out. */
  runsScripts?: boolean;
}

export class ChromiumWindow implements AppWindow {
  readonly name: string;
  inlineUrl: string | undefined;

  readonly #options: WindowOptions;
  readonly #services: WindowServices;
  readonly #events = new EventEmitter();
  readonly #frame: Frame;
  readonly #line: BridgeLine;
  readonly #dismissLine: Unsubscribe;
  #withdrawInline: Unsubscribe | undefined;
  #invitation: { url: string; withdraw: Unsubscribe } | undefined;
  #commands: Promise<unknown> = Promise.resolve();
  #page: WindowPage | undefined;
  #route: string | undefined;
  #loads = 0;
  #loadsToStart = 0;
  #state: 'idle' | 'loading' | 'crashed' | 'closed' = 'idle';
  #bounds: Rect;
  #hasLostBrowser = false;
  #isVisible = false;
  #isFocused = false;
  #isFocusable: boolean;

  constructor(options: WindowOptions, bounds: Rect, services: WindowServices) {
    this.name = options.name;
    this.#options = options;
    this.#services = services;
    this.#bounds = bounds;
    this.#isFocusable = options.focusable ?? (options.kind === 'framed' || options.kind === 'alert');
    this.#line = new BridgeLine(services.receiver, (url) => ({ url, window: this }), services.notices);
    this.#dismissLine = services.server.admit(this.#line);
    this.#frame = services.makeFrame({
      moved: (moved) => (this.#bounds = moved),
      focusChanged: (isFocused) => this.#setFocused(isFocused),
    });
  }

  on<Event extends keyof WindowEvents>(
    event: Event,
    listener: (...args: WindowEvents[Event]) => void,
  ): Unsubscribe {
    const name: string = event;
    this.#events.on(name, listener);
    return () => void this.#events.off(name, listener);
  }

  load(source: PageSource): void {
    if (this.isClosed()) return;
    const url = this.#addressOf(source);
    this.#state = 'loading';
    this.#loadsToStart++;
    this.#line.forgetPage();
    this.#inTurn(async () => {
      const page = await this.#openPage().finally(() => this.#loadsToStart--);
      if (!this.isClosed()) await page.load(url);
    }).catch((error: unknown) => this.#emit('load-failed', errorMessage(error), url));
  }

  send(channel: string, args: unknown[]): void {
    if (!this.isClosed()) this.#line.push(channel, args);
  }

  async evaluate(script: string): Promise<unknown> {
    return (await this.loadedPage()).evaluate(script);
  }

  async insertText(text: string): Promise<void> {
    await (await this.loadedPage()).tab.send('Input.insertText', { text });
  }

  async pressEnter(): Promise<void> {
    const { tab } = await this.loadedPage();
    const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13 };
    await tab.send('Input.dispatchKeyEvent', { ...enter, type: 'keyDown', text: '\r' });
    await tab.send('Input.dispatchKeyEvent', { ...enter, type: 'keyUp' });
  }

  async capture(): Promise<Picture> {
    const picture = await skiaImages.decode(await (await this.loadedPage()).screenshot());
    if (!picture) throw new Error(`The ${this.name} window could not be captured.`);
    return picture;
  }

  /** The page, once a load that is under way has ended. */
  async loadedPage(): Promise<WindowPage> {
    while (this.isLoading()) await new Promise((resolve) => this.#events.once('settled', resolve));
    return this.#inTurn(() => this.#openPage());
  }

  show = () => this.#show(false);
  bringForward = () => this.#show(this.#isFocusable);

  /** Nothing flashes: many a window manager has no taskbar. */
  demandAttention(): void {
    if (this.#options.kind !== 'framed' || !this.#services.hasDisplay) this.#show(false);
    else if (!this.isVisible()) this.minimize();
  }

  hide(): void {
    this.#isVisible = false;
    this.#command(() => this.#frame.hide());
  }

  close(): void {
    if (this.isClosed()) return;
    this.#isVisible = false;
    this.#isFocused = false;
    for (const undo of [this.#dismissLine, this.#withdrawInline, this.#invitation?.withdraw]) undo?.();
    this.#line.close();
    this.#emit('closed');
    this.#commands = this.#commands.then(() => this.#destroy());
  }

  setBounds(change: Partial<Rect>): void {
    if (this.isClosed()) return;
    const bounds = (this.#bounds = changeBounds(this.#bounds, change));
    this.#command(() => this.#frame.setBounds(bounds));
  }

  maximize = () => this.#command(() => this.#frame.maximize?.());
  minimize = () =>
    this.#command(async () => {
      await this.#openPage();
      this.#isVisible = true;
      this.#frame.minimize?.();
    });
  raise = () => this.#command(() => this.#frame.raise?.());
  setOnTop = (onTop: boolean) => this.#command(() => this.#frame.setOnTop?.(onTop));
  setOpacity = (opacity: number) => this.#command(() => this.#frame.setOpacity?.(opacity));
  setClickThrough = (clickThrough: boolean) =>
    this.#command(() => this.#frame.setClickThrough?.(clickThrough));
  setFocusable = (focusable: boolean) => {
    this.#isFocusable = focusable;
    if (!focusable) this.#command(() => this.#frame.giveFocusBack?.());
  };
  bounds = () => ({ ...this.#bounds });
  isCoveredAt = async (point: Point) => (await this.#frame.isCoveredAt?.(point)) ?? false;
  isLoading = () => this.#state === 'loading';
  isCrashed = () => this.#state === 'crashed';
  isClosed = () => this.#state === 'closed';
  isVisible = () => this.#isVisible && !this.#frame.isMinimized;
  isFocused = () => this.#isFocused;

  #addressOf(source: PageSource): string {
    const { server } = this.#services;
    this.#withdrawInline?.();
    const html = 'file' in source ? readFileSync(source.file, 'utf8') : 'html' in source && source.html;
    const inline = html === false ? undefined : server.publish(html);
    this.#withdrawInline = inline?.withdraw;
    this.inlineUrl = inline?.url;
    this.#route = 'route' in source ? source.route : undefined;
    if ('video' in source) return server.videoPageUrl(source.video);
    // An address that differs only in its fragment would not load the page afresh, hence the count.
    return inline?.url ?? `${server.bundleUrl}?load=${++this.#loads}#${this.#route}`;
  }

  #show(focus: boolean): void {
    if (this.isClosed() || this.#options.kind === 'hidden') return;
    this.#isVisible = true;
    this.#command(async () => {
      await this.#openPage();
      await this.#frame.show({ focus });
      if (!this.#services.hasDisplay && this.#options.kind === 'framed') this.#invite();
    });
  }

  /** For the terminal: the address stands last, on a line of its own. */
  get invitation(): string {
    return this.#invitation
      ? `\nThere is no display. Until it quits, Dorvane opens in a browser at this address:\n\n${this.#invitation.url}\n\n`
      : '';
  }

  #invite(): void {
    if (this.#route === undefined || this.#options.bridge === false || this.#line.hasVisitor) return;
    this.#invitation ??= this.#services.server.invite(this.#line, this.#route);
    // Past the console, which is copied into the log: whoever has this address has the program.
    process.stdout.write(this.invitation);
    if (!this.#services.showsLog) return;
    // What the start logs has pushed it up by then.
    setTimeout(() => {
      if (!this.isClosed() && !this.#line.hasVisitor) process.stdout.write(this.invitation);
    }, START_LOGGED_MS).unref();
  }

  #inTurn<T>(work: () => T | Promise<T>): Promise<T> {
    const result = this.#commands.then(() => {
      if (this.isClosed()) throw new Error(`The ${this.name} window is closed.`);
      return work();
    });
    this.#commands = result.catch(() => {});
    return result;
  }

  #command(work: () => void | Promise<void>): void {
    this.#inTurn(work).catch((error: unknown) => {
      if (!this.isClosed()) console.warn(`[chromium] the ${this.name} window failed: ${errorMessage(error)}`);
    });
  }

  async #openPage(): Promise<WindowPage> {
    if (this.#page) return this.#page;
    const { server, policy, pageScript, runsScripts = true } = this.#services;
    const tab = await this.#frame.open();
    const page = (this.#page = new WindowPage(tab, {
      emit: (event, ...args) => this.#emit(event, ...args),
      loading: () => void (this.#state = this.isClosed() ? 'closed' : 'loading'),
      pressed: () => this.#isFocusable && this.#command(() => this.#frame.takeFocus?.()),
      isBlank: (url) => server.isBlank(url),
      policy: {
        mayNavigate: (url) => policy()?.mayNavigate(url, this) ?? false,
        onWindowRequest: (url) => policy()?.onWindowRequest(url),
      },
    }));
    tab.onGone((how) => this.#losePage(how));
    const { title, bridge } = this.#options;
    const secret = bridge === false ? undefined : this.#line.secret;
    await page.prepare(
      pageScript ?? server.windowScript({ name: this.name, title, origin: server.origin, secret }),
      backgroundOf(this.#options),
    );
    if (!runsScripts) await page.stopScripts();
    if (this.#hasLostBrowser && this.#isVisible) await this.#frame.show({ focus: false });
    return page;
  }

  #losePage(how: PageEnd): void {
    this.#page = undefined;
    if (how === 'closed') return this.close();
    this.#hasLostBrowser = true;
    this.#emit('crashed', 'killed');
  }

  /** The frame goes last: Chromium does not like its X window being destroyed under it. */
  async #destroy(): Promise<void> {
    await Promise.resolve(this.#frame.hide()).catch(() => {});
    const tab = this.#page?.tab;
    if (!tab) return this.#frame.dispose?.();
    tab.onGone(() => this.#frame.dispose?.());
    tab.close();
  }

  #setFocused(isFocused: boolean): void {
    if (isFocused === this.#isFocused) return;
    this.#isFocused = isFocused;
    this.#emit(isFocused ? 'focus' : 'blur');
  }

  #emit<Event extends keyof WindowEvents>(event: Event, ...args: WindowEvents[Event]): void {
    const isOutcome = event === 'loaded' || event === 'load-failed';
    // The outcome of a load that a newer one is about to replace is of no interest.
    if (this.isClosed() || (isOutcome && this.#loadsToStart > 0)) return;
    if (isOutcome && this.isLoading()) this.#state = 'idle';
    if (event === 'crashed') this.#state = 'crashed';
    if (event === 'closed') this.#state = 'closed';
    this.#events.emit('settled');
    try {
      this.#events.emit(event, ...args);
    } catch (error) {
      console.error(`[chromium] a listener of the ${this.name} window failed:`, error);
    }
  }
}
