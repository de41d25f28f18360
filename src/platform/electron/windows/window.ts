// One of our windows as a BrowserWindow.
import { EventEmitter } from 'node:events';
import { pathToFileURL } from 'node:url';
import { isDeepStrictEqual } from 'node:util';
import { BrowserWindow, type BrowserWindowConstructorOptions, type WebContents } from 'electron';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Rect } from '../../../shared/geometry/rect.ts';
import type { Picture } from '../../images.ts';
import type { AppWindow, PageSource, WindowEvents, WindowOptions } from '../../windows.ts';
import { bundleUrl, videoPageUrl } from '../built-files.ts';
import { pictureOf } from '../desktop/images.ts';
import { wholePixels } from './window-options.ts';
import { PUSH } from '../wire.ts';

/** The network error of a load that a newer load replaced. */
const ABORTED = -3;

const shown = new Emitter<[handle: number]>();

export const onWindowShown = shown.on;

const openWindows = new Map<WebContents, ElectronWindow>();

export function allWindows(): AppWindow[] {
  return [...openWindows.values()];
}

export function windowShowing(page: WebContents): AppWindow | undefined {
  return openWindows.get(page);
}

export function nativeWindowOf(window: AppWindow | undefined): BrowserWindow | undefined {
  return window instanceof ElectronWindow ? window.native : undefined;
}

export class ElectronWindow implements AppWindow {
  readonly name: string;
  inlineUrl: string | undefined;

  readonly #window: BrowserWindow;
  readonly #floats: boolean;
  readonly #events = new EventEmitter();
  #loads = 0;
  #loading = false;
  #maximizeOnShow = false;

  constructor(
    options: Pick<WindowOptions, 'name' | 'kind' | 'excludeFromCapture'>,
    nativeOptions: BrowserWindowConstructorOptions,
  ) {
    this.name = options.name;
    this.#floats = options.kind === 'floating' || options.kind === 'alert';
    this.#window = new BrowserWindow(nativeOptions);
    if (nativeOptions.title) this.#window.on('page-title-updated', (event) => event.preventDefault());
    if (this.#floats) this.#window.setAlwaysOnTop(true, 'screen-saver');
    if (options.excludeFromCapture) this.#window.setContentProtection(true);
    this.#followWindow(this.#window.webContents);
    this.#followPage(this.#window.webContents);
  }

  /** Undefined once the window is closed, when each of its methods would throw. */
  get native(): BrowserWindow | undefined {
    return this.#window.isDestroyed() ? undefined : this.#window;
  }

  on<Event extends keyof WindowEvents>(
    event: Event,
    listener: (...args: WindowEvents[Event]) => void,
  ): Unsubscribe {
    const name: string = event;
    this.#events.on(name, listener);
    return () => void this.#events.off(name, listener);
  }

  load(page: PageSource): void {
    if (!this.native) return;
    const url = this.#addressOf(page);
    this.inlineUrl = 'html' in page ? url : undefined;
    this.#loading = true;
    // A failure also comes as an event, which is where it is reported.
    this.#window.loadURL(url).catch(() => {});
  }

  send(channel: string, args: unknown[]): void {
    this.native?.webContents.send(PUSH, channel, args);
  }

  show(): void {
    // A maximised window that shows already would lose its size.
    if (!this.isVisible()) this.native?.showInactive();
  }

  bringForward(): void {
    if (this.native?.isMinimized()) this.native.restore();
    this.#maximizeIfAsked();
    this.native?.show();
    this.native?.focus();
    if (this.native && process.platform === 'win32')
      shown.emit(this.native.getNativeWindowHandle().readUInt32LE());
  }

  /** Maximising would also show the window, so a hidden one waits until it shows. */
  maximize(): void {
    if (this.isVisible()) this.native?.maximize();
    else this.#maximizeOnShow = true;
  }

  #maximizeIfAsked(): void {
    if (this.#maximizeOnShow) this.native?.maximize();
    this.#maximizeOnShow = false;
  }

  minimize(): void {
    this.native?.minimize();
  }

  demandAttention(): void {
    if (this.#floats) {
      this.show();
      this.raise();
    } else if (!this.isVisible()) {
      // Any other way to show it would lay it over the program in front.
      this.minimize();
    }
    if (!this.isFocused()) this.native?.flashFrame(true);
  }

  hide(): void {
    this.native?.hide();
  }

  isVisible(): boolean {
    return this.native?.isVisible() === true && !this.#window.isMinimized();
  }

  setOpacity(opacity: number): void {
    this.native?.setOpacity(opacity);
  }

  /** On Windows, forwarding the moves puts a hook for the whole desktop's mouse on this thread. */
  setClickThrough(clickThrough: boolean, forwardMoves = true): void {
    this.native?.setIgnoreMouseEvents(clickThrough, {
      forward: forwardMoves && process.platform !== 'win32',
    });
  }

  setFocusable(focusable: boolean): void {
    // Even without a change, Windows would take the keyboard from the program in front.
    if (!this.native || this.native.isFocusable() === focusable) return;
    this.native.setFocusable(focusable);
    // On Windows a window that becomes focusable gets a taskbar button.
    if (this.#floats) this.native.setSkipTaskbar(true);
  }

  raise(): void {
    this.native?.setAlwaysOnTop(true, 'screen-saver');
    // Moving a hidden window to the top would show it.
    if (this.isVisible()) this.native?.moveTop();
  }

  setOnTop(onTop: boolean): void {
    if (this.#floats) return;
    this.native?.setAlwaysOnTop(onTop);
    if (onTop && this.isVisible()) this.native?.moveTop();
  }

  setBounds(bounds: Partial<Rect>): void {
    const wanted = wholePixels(bounds);
    this.native?.setBounds(wanted);
    // Windows takes the scale of the monitor that the window comes from. Once it is on the new one, the same call is right.
    const now = this.bounds();
    if (process.platform === 'win32' && !isDeepStrictEqual({ ...now, ...wanted }, now))
      this.native?.setBounds(wanted);
  }

  async pressEnter(): Promise<void> {
    const { webContents } = this.#window;
    webContents.sendInputEvent({ type: 'keyDown', keyCode: 'Return' });
    webContents.sendInputEvent({ type: 'char', keyCode: '\r' });
    webContents.sendInputEvent({ type: 'keyUp', keyCode: 'Return' });
  }

  insertText = async (text: string): Promise<void> => this.#window.webContents.insertText(text);
  evaluate = async (script: string): Promise<unknown> =>
    this.#window.webContents.executeJavaScript(script, true);
  capture = async (): Promise<Picture> => pictureOf(await this.#window.webContents.capturePage());
  isLoading = () => this.#loading;
  isCrashed = () => this.native?.webContents.isCrashed() ?? false;
  blur = () => this.native?.blur();
  showOnAllDesktops = () => this.native?.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true });
  close = () => this.native?.destroy();
  isFocused = () => this.native?.isFocused() ?? false;
  isClosed = () => !this.native;
  bounds = (): Rect => this.native?.getBounds() ?? { x: 0, y: 0, width: 0, height: 0 };

  #addressOf(page: PageSource): string {
    if ('html' in page) return inlinePageUrl(page.html);
    if ('file' in page) return pathToFileURL(page.file).href;
    if ('video' in page) return videoPageUrl(page.video);
    // An address that differs only in its fragment would not load the page afresh, hence the count.
    this.#loads += 1;
    return `${bundleUrl()}?load=${this.#loads}#${page.route}`;
  }

  #emit<Event extends keyof WindowEvents>(event: Event, ...args: WindowEvents[Event]): void {
    this.#events.emit(event, ...args);
  }

  protected pageLoaded(): void {
    this.#emit('loaded');
  }

  #followWindow(page: WebContents): void {
    openWindows.set(page, this);
    this.#window.on('ready-to-show', () => this.#emit('painted'));
    this.#window.on('unresponsive', () => this.#emit('unresponsive'));
    // The user takes it out of the taskbar.
    this.#window.on('restore', () => this.#maximizeIfAsked());
    this.#window.on('focus', () => this.#emit('focus'));
    this.#window.on('blur', () => this.#emit('blur'));
    this.#window.on('closed', () => {
      openWindows.delete(page);
      this.#emit('closed');
    });
  }

  #followPage(page: WebContents): void {
    page.on('did-navigate', () => (this.#loading = true));
    page.on('did-finish-load', () => {
      // The error page of a failed load finishes loading too.
      if (!this.#loading) return;
      this.#loading = false;
      this.pageLoaded();
    });
    page.on('did-fail-load', (_event, code, description, url, isMainFrame) => {
      if (!isMainFrame || code === ABORTED) return;
      this.#loading = false;
      this.#emit('load-failed', `${description} (${code})`, url);
    });
    page.on('render-process-gone', (_event, { reason }) => {
      this.#loading = false;
      this.#emit('crashed', reason);
    });
    page.on('console-message', ({ level, message, sourceId, lineNumber }) => {
      // The browser's own advice to developers.
      if (level === 'debug') return;
      const source = sourceId ? ` (${sourceId}:${lineNumber})` : '';
      this.#emit('console', level, message + source);
    });
    page.on('context-menu', (_event, { isEditable, selectionText, editFlags }) => {
      const { canCut, canCopy, canPaste, canSelectAll } = editFlags;
      this.#emit('context-menu', { isEditable, selectionText, canCut, canCopy, canPaste, canSelectAll });
    });
  }
}

/** In Base64, so that the page engine reports the address exactly as it was given. */
function inlinePageUrl(html: string): string {
  return `data:text/html;charset=utf-8;base64,${Buffer.from(html).toString('base64')}`;
}
