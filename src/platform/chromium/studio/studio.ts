// The studio's windows in its own browser, and media at the pages' origin.
import path from 'node:path';
import { changeBounds } from '../windows/window-options.ts';
import type { AppWindow, PagePolicy, WindowOptions } from '../../windows.ts';
import type {
  PaintWindow,
  PortWindow,
  PrintOptions,
  PrintWindow,
  Studio,
  StudioWindowOptions,
} from '../../studio.ts';
import { MEDIA_PATH, type MediaAnswerer } from '../pages/media-files.ts';
import type { PageServer } from '../pages/page-server.ts';
import { ChromiumWindow, type WindowServices } from '../windows/chromium-window.ts';
import { HeadlessFrame } from '../windows/headless-frame.ts';
import { PageLine } from './page-line.ts';
import { StudioBrowser } from './studio-browser.ts';

const DEFAULT_SIZE = { width: 320, height: 240 };

class StudioPainter extends ChromiumWindow implements PaintWindow {
  readonly paints = {
    kind: 'taken' as const,
    take: async () => (await this.loadedPage()).quickScreenshot(),
  };
}

class StudioPrinter extends ChromiumWindow implements PrintWindow {
  printToPdf = async (options: PrintOptions) => (await this.loadedPage()).printToPdf(options);
}

class StudioPortWindow extends ChromiumWindow implements PortWindow {
  readonly #line: PageLine;

  constructor(line: PageLine, options: WindowOptions, services: WindowServices) {
    super(options, boundsOf(options), services);
    this.#line = line;
    this.on('crashed', () => line.lose());
    this.on('closed', () => line.close());
  }

  /** The page gets its end as soon as it has loaded. */
  openPort = () => this.#line;
}

function boundsOf({ bounds }: WindowOptions) {
  return changeBounds({ x: 0, y: 0, ...DEFAULT_SIZE }, bounds);
}

function windowOptions({ name, size, isTransparent }: StudioWindowOptions): WindowOptions {
  const backgroundColor = isTransparent ? 'transparent' : undefined;
  return { name, kind: 'hidden', bridge: false, focusable: false, bounds: size, backgroundColor };
}

export class ChromiumStudio implements Studio {
  readonly #server: PageServer;
  readonly #browser: StudioBrowser;
  readonly #policy: () => PagePolicy | undefined;

  constructor(userData: string, server: PageServer, policy: () => PagePolicy | undefined) {
    this.#server = server;
    this.#policy = policy;
    this.#browser = new StudioBrowser(path.join(userData, 'chromium-studio'), (mark) =>
      server.blankUrl(mark),
    );
  }

  serveMedia = (answer: MediaAnswerer) => void (this.#server.answerMedia = answer);
  mediaAddress = (grantId: string) => `${this.#server.origin}${MEDIA_PATH}file/${grantId}`;

  openWindow(asked: StudioWindowOptions): AppWindow {
    const options = windowOptions(asked);
    return new ChromiumWindow(options, boundsOf(options), this.#services(options));
  }

  openPainter(asked: StudioWindowOptions): PaintWindow {
    const options = windowOptions(asked);
    return new StudioPainter(options, boundsOf(options), this.#services(options));
  }

  openPrinter(asked: StudioWindowOptions): PrintWindow {
    const options = windowOptions(asked);
    const services = { ...this.#services(options), runsScripts: false };
    return new StudioPrinter(options, boundsOf(options), services);
  }

  openPortWindow(asked: StudioWindowOptions): PortWindow {
    const options = windowOptions(asked);
    const line = new PageLine();
    const window = new StudioPortWindow(line, options, this.#services(options, line.secrets[0]));
    window.on('closed', this.#server.admit(line));
    return window;
  }

  close = () => this.#browser.close();

  #services(options: WindowOptions, secret?: string): WindowServices {
    return {
      server: this.#server,
      hasDisplay: false,
      receiver: () => undefined,
      policy: this.#policy,
      makeFrame: (listener) => new HeadlessFrame(this.#browser, boundsOf(options), listener),
      pageScript: this.#server.studioScript({ origin: this.#server.origin, secret }),
    };
  }
}
