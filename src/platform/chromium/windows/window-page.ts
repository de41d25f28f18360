// The page inside a window: loads it, guards where it goes, and turns what the browser says into window events.
import type { Protocol } from 'puppeteer-core';
import { type PrintOptions, printSettings } from '../../studio.ts';
import type { PagePolicy, WindowEvents } from '../../windows.ts';
import type { BrowserPage } from '../browser/browser-page.ts';
import { HELD_FILES, type PageReport, REPORT_BINDING } from '../pages/page-protocol.ts';

export interface PageOwner {
  emit<Event extends keyof WindowEvents>(event: Event, ...args: WindowEvents[Event]): void;
  /** The page is being replaced, by us or by itself. */
  loading(): void;
  pressed(): void;
  isBlank(url: string): boolean;
  policy: Pick<PagePolicy, 'mayNavigate' | 'onWindowRequest'>;
}

type Level = WindowEvents['console'][0];

const A4_INCHES = { paperWidth: 8.27, paperHeight: 11.69 };

/** What has none is the browser's own advice to developers. */
const LEVELS: Record<string, Level | undefined> = {
  log: 'info',
  info: 'info',
  warning: 'warning',
  error: 'error',
  assert: 'error',
};

function describe({ value, description }: Protocol.Runtime.RemoteObject): string {
  return description ?? String(value);
}

function exceptionText({ exception, text }: Protocol.Runtime.ExceptionDetails): string {
  return exception ? describe(exception) : text;
}

function withSource(message: string, source?: { url?: string; lineNumber?: number }): string {
  return source?.url ? `${message} (${source.url}:${(source.lineNumber ?? 0) + 1})` : message;
}

export class WindowPage {
  readonly tab: BrowserPage;
  readonly #owner: PageOwner;
  /** The one navigation that we asked for, and that the policy therefore is not asked about. */
  #ownLoad: string | undefined;
  #showsContent = false;

  constructor(tab: BrowserPage, owner: PageOwner) {
    this.tab = tab;
    this.#owner = owner;
    this.#followLoads();
    this.#followConsole();
    tab.on('Fetch.requestPaused', (request) => this.#guard(request));
    tab.on('Page.windowOpen', ({ url }) => owner.policy.onWindowRequest(url));
    tab.on(
      'Runtime.bindingCalled',
      ({ name, payload }) => name === REPORT_BINDING && this.#hear(JSON.parse(payload)),
    );
  }

  async prepare(script: string, background: Protocol.DOM.RGBA | undefined): Promise<void> {
    const { tab } = this;
    // Dates and times as the rest of the program writes them. The browser may have been installed in English alone. Pages
    // that share a process share this too, and are told so by an error.
    tab.tell('Emulation.setLocaleOverride', { locale: new Intl.DateTimeFormat().resolvedOptions().locale });
    await Promise.all([
      tab.send('Page.enable'),
      tab.send('Runtime.enable'),
      tab.send('Log.enable'),
      tab.send('Inspector.enable'),
      tab.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }),
      tab.send('Runtime.addBinding', { name: REPORT_BINDING }),
      tab.send('Page.addScriptToEvaluateOnNewDocument', { source: script }),
      tab.send('Emulation.setDefaultBackgroundColorOverride', { color: background }),
    ]);
  }

  async stopScripts(): Promise<void> {
    await this.tab.send('Emulation.setScriptExecutionDisabled', { value: true });
  }

  async load(url: string): Promise<void> {
    this.#ownLoad = url.split('#')[0];
    this.#showsContent = false;
    const { errorText } = await this.tab.send('Page.navigate', { url });
    if (errorText) throw new Error(errorText);
    // Otherwise the mouse's back button would lead to the blank page.
    this.tab.tell('Page.resetNavigationHistory');
  }

  async evaluate(expression: string): Promise<unknown> {
    const asked = { expression, awaitPromise: true, returnByValue: true, userGesture: true };
    const { result, exceptionDetails } = await this.tab.send('Runtime.evaluate', asked);
    if (exceptionDetails) throw new Error(exceptionText(exceptionDetails).split('\n')[0]);
    return result.value;
  }

  async screenshot(): Promise<Buffer> {
    return Buffer.from((await this.tab.send('Page.captureScreenshot')).data, 'base64');
  }

  /** Compressed for speed, not for size. */
  async quickScreenshot(): Promise<Buffer> {
    const { data } = await this.tab.send('Page.captureScreenshot', { format: 'png', optimizeForSpeed: true });
    return Buffer.from(data, 'base64');
  }

  async printToPdf(options: PrintOptions): Promise<Buffer> {
    const { data } = await this.tab.send('Page.printToPDF', { ...A4_INCHES, ...printSettings(options) });
    return Buffer.from(data, 'base64');
  }

  #followLoads(): void {
    const owner = this.#owner;
    this.tab.on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return;
      this.#showsContent = !frame.unreachableUrl && !owner.isBlank(frame.url);
      if (this.#showsContent) owner.loading();
    });
    this.tab.on('Page.loadEventFired', () => this.#showsContent && owner.emit('loaded'));
    this.tab.on('Inspector.targetCrashed', () => {
      this.tab.abandonRequests();
      owner.emit('crashed', 'crashed');
    });
  }

  #followConsole(): void {
    const say = (name: string, message: string) => {
      const level = LEVELS[name];
      if (level) this.#owner.emit('console', level, message);
    };
    this.tab.on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) =>
      say(type, withSource(args.map(describe).join(' '), stackTrace?.callFrames[0])),
    );
    this.tab.on('Runtime.exceptionThrown', ({ exceptionDetails }) =>
      say('error', withSource(`Uncaught ${exceptionText(exceptionDetails)}`, exceptionDetails)),
    );
    this.tab.on('Log.entryAdded', ({ entry }) => say(entry.level, withSource(entry.text, entry)));
  }

  /** An aborted navigation leaves the page where it was. */
  #guard({ requestId, request }: Protocol.Fetch.RequestPausedEvent): void {
    const isOwn = request.url === this.#ownLoad || this.#owner.isBlank(request.url);
    if (isOwn || this.#owner.policy.mayNavigate(request.url + (request.urlFragment ?? ''))) {
      this.tab.tell('Fetch.continueRequest', { requestId });
    } else {
      this.tab.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    }
  }

  #hear(report: PageReport): void {
    if (report.kind === 'window-request') this.#owner.policy.onWindowRequest(report.url);
    else if (report.kind === 'context-menu') this.#owner.emit('context-menu', report.request);
    else if (report.kind === 'files') void this.#tellPaths(report.id, report.count);
    else this.#owner.pressed();
  }

  /** A pasted picture is a file without a path. */
  async #tellPaths(id: number, count: number): Promise<void> {
    const held = `${HELD_FILES}.get(${id})`;
    const pathOf = async (index: number) => {
      const { result } = await this.tab.send('Runtime.evaluate', {
        expression: `${held}.files[${index}]`,
        objectGroup: HELD_FILES,
      });
      return (await this.tab.send('DOM.getFileInfo', { objectId: result.objectId ?? '' })).path;
    };
    const paths = await Promise.all(
      Array.from({ length: count }, (_, index) => pathOf(index).catch(() => '')),
    );
    this.tab.tell('Runtime.evaluate', { expression: `${held}.release(${JSON.stringify(paths)})` });
    this.tab.tell('Runtime.releaseObjectGroup', { objectGroup: HELD_FILES });
  }
}
