// The host's windows, with the browser and the page server behind them.
import path from 'node:path';
import type { BridgeReceiver } from '../../bridge-transport.ts';
import type { Screen } from '../../screen.ts';
import type { AppWindow, PagePolicy, WindowOptions, Windows } from '../../windows.ts';
import type { BrowserProcess } from '../browser/browser-process.ts';
import { Browser } from '../browser/browser.ts';
import type { PageServer } from '../pages/page-server.ts';
import { VisitorNotices } from '../pages/visitor-notices.ts';
import type { XDesktop } from '../x11/desktop.ts';
import { FloatingFrame } from '../x11/floating-frame.ts';
import { ManagedFrame } from '../x11/managed-frame.ts';
import { ChromiumWindow } from './chromium-window.ts';
import type { Frame, FrameListener } from './frame.ts';
import { HeadlessFrame } from './headless-frame.ts';
import { firstBounds } from './window-options.ts';
import type { Rect } from '../../../shared/geometry/rect.ts';
import type { Protocol } from 'puppeteer-core';

/**
 * Chromium does not ask us when a page wants something; it is told beforehand what to grant, and denies the rest.
 * These are the policy's names for what our pages have a use for, with Chromium's.
 */
const PERMISSIONS: Record<string, Protocol.Browser.PermissionType> = {
  audioCapture: 'audioCapture',
  videoCapture: 'videoCapture',
  'display-capture': 'displayCapture',
  'clipboard-read': 'clipboardReadWrite',
  'clipboard-sanitized-write': 'clipboardSanitizedWrite',
  'speaker-selection': 'speakerSelection',
};

export interface WindowsOptions {
  userData: string;
  server: PageServer;
  screen: Screen;
  /** Undefined without a display. */
  desktop: XDesktop | undefined;
  /** Whether the terminal gets the log too. */
  showsLog: boolean;
}

export class ChromiumWindows implements Windows {
  readonly notices = new VisitorNotices();
  readonly #options: WindowsOptions;
  readonly #browser: Browser;
  readonly #open = new Set<ChromiumWindow>();
  #policy: PagePolicy | undefined;
  #receiver: BridgeReceiver | undefined;

  constructor(options: WindowsOptions) {
    this.#options = options;
    this.#browser = new Browser({
      profile: path.join(options.userData, 'chromium'),
      headless: !options.desktop,
      blankUrl: (mark) => options.server.blankUrl(mark),
      prepare: (browser) => this.#restrict(browser),
    });
  }

  get hasDisplay(): boolean {
    return this.#options.desktop !== undefined;
  }

  all = (): AppWindow[] => [...this.#open];
  bundleUrl = () => this.#options.server.bundleUrl;
  setPolicy = (policy: PagePolicy) => void (this.#policy = policy);
  policy = () => this.#policy;
  serve = (receiver: BridgeReceiver) => void (this.#receiver = receiver);
  invitation = () => [...this.#open].map((window) => window.invitation).join('');
  launchBrowser = () => this.#browser.launch();

  create(options: WindowOptions): AppWindow {
    this.#options.server.iconPath ??= options.iconPath;
    const window = this.createUnlisted(options);
    this.#open.add(window);
    window.on('closed', () => this.#open.delete(window));
    return window;
  }

  /** A window of the host's own, such as a menu or a dialog. The program does not see it. */
  createUnlisted(options: WindowOptions): ChromiumWindow {
    const bounds = firstBounds(options, this.#options.screen.primaryDisplay().workArea);
    return new ChromiumWindow(options, bounds, {
      server: this.#options.server,
      hasDisplay: this.hasDisplay,
      notices: this.notices,
      showsLog: this.#options.showsLog,
      receiver: () => this.#receiver,
      policy: this.policy,
      makeFrame: (listener) => this.#makeFrame(options, bounds, listener),
    });
  }

  async closeAll(): Promise<void> {
    for (const window of this.#open) window.close();
    await this.#browser.close();
  }

  #makeFrame(options: WindowOptions, bounds: Rect, listener: FrameListener): Frame {
    const { desktop } = this.#options;
    if (!desktop) return new HeadlessFrame(this.#browser, bounds, listener);
    if (options.kind === 'framed')
      return new ManagedFrame(desktop.x, this.#browser, options, bounds, listener);
    return new FloatingFrame(desktop, this.#browser, options, bounds, listener);
  }

  async #restrict({ session }: BrowserProcess): Promise<void> {
    const { origin, bundleUrl } = this.#options.server;
    const granted = Object.entries(PERMISSIONS).filter(([name]) => this.#policy?.mayUse(name, bundleUrl));
    await session.send('Browser.grantPermissions', { origin, permissions: granted.map(([, type]) => type) });
  }
}
