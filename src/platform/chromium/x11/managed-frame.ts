// An ordinary window, framed by the window manager.
import type { XEvent } from 'x11';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { containsPoint, type Point, type Rect, type Size } from '../../../shared/geometry/rect.ts';
import type { WindowOptions } from '../../windows.ts';
import type { BrowserPage } from '../browser/browser-page.ts';
import type { Browser } from '../browser/browser.ts';
import type { Frame, FrameListener } from '../windows/frame.ts';
import { openInside, watchFocus } from './capture-window.ts';
import { wordsOf, type XConnection } from './connection.ts';

const HINT = { userPosition: 1, userSize: 2, minimumSize: 16, gravity: 512 };
/** Positions then mean the page's corner, not the frame's, so that bounds read back as they were set. */
const STATIC_GRAVITY = 10;
const NORMAL = 1;
const ICONIC = 3;
const HINT_INPUT = 1;
const HINT_STATE = 2;
const REMOVE_STATE = 0;
const ADD_STATE = 1;
/** Says that the user asked, which no window manager refuses. */
const FROM_PAGER = 2;

function sizeHints({ x, y, width, height }: Rect, minimum: Size = { width: 1, height: 1 }): number[] {
  const flags = HINT.userPosition | HINT.userSize | HINT.minimumSize | HINT.gravity;
  const unused = Array.from({ length: 10 }, () => 0);
  return [flags, x >>> 0, y >>> 0, width, height, minimum.width, minimum.height, ...unused, STATIC_GRAVITY];
}

export class ManagedFrame implements Frame {
  readonly #x: XConnection;
  readonly #browser: Browser;
  readonly #options: WindowOptions;
  readonly #listener: FrameListener;
  readonly #holder: number;
  readonly #subscriptions: Unsubscribe[];
  #bounds: Rect;
  #window = 0;
  #place: 'held' | 'shown' | 'withdrawn' = 'held';
  #isMaximized = false;
  #isMinimized = false;

  constructor(
    x: XConnection,
    browser: Browser,
    options: WindowOptions,
    bounds: Rect,
    listener: FrameListener,
  ) {
    this.#x = x;
    this.#browser = browser;
    this.#options = options;
    this.#bounds = bounds;
    this.#listener = listener;
    this.#holder = x.createUnmanaged(bounds);
    this.#subscriptions = [
      watchFocus(x, () => this.#window, listener.focusChanged),
      x.onEvent((event) => this.#follow(event)),
    ];
  }

  get isMinimized(): boolean {
    return this.#isMinimized;
  }

  async open(): Promise<BrowserPage> {
    const { page, window } = await openInside(this.#x, this.#browser, this.#holder);
    this.#window = window;
    this.#place = 'held';
    this.#x.setClass(window, this.#options.name);
    this.setBounds(this.#bounds);
    return page;
  }

  show({ focus }: { focus: boolean }): void {
    const x = this.#x;
    this.#isMinimized = false;
    this.#map(focus);
    if (focus)
      x.client.SendClientMessage(x.root, this.#window, x.atom('_NET_ACTIVE_WINDOW'), 32, [FROM_PAGER]);
  }

  hide(): void {
    if (this.#place !== 'shown') return;
    this.#place = 'withdrawn';
    this.#x.withdraw(this.#window);
  }

  setBounds(bounds: Rect): void {
    this.#bounds = bounds;
    this.#x.client.ConfigureWindow(this.#window, bounds);
  }

  maximize(): void {
    this.#isMaximized = true;
    this.#askForState(ADD_STATE, this.#maximizedStates());
  }

  setOnTop(onTop: boolean): void {
    this.#askForState(onTop ? ADD_STATE : REMOVE_STATE, [this.#x.atom('_NET_WM_STATE_ABOVE')]);
  }

  async isCoveredAt(point: Point): Promise<boolean> {
    const x = this.#x;
    // From the lowest to the topmost.
    const stack = wordsOf((await x.property(x.root, '_NET_CLIENT_LIST_STACKING')).data);
    if (!stack.includes(this.#window)) return false;
    const above = stack.slice(stack.indexOf(this.#window) + 1).map(async (window) => {
      const [isShown, area] = await Promise.all([x.isShown(window), x.areaOf(window)]);
      return isShown && containsPoint(area, point);
    });
    // One that was closed meanwhile covers nothing.
    return (await Promise.all(above.map((covers) => covers.catch(() => false)))).includes(true);
  }

  minimize(): void {
    const x = this.#x;
    this.#isMinimized = true;
    if (this.#place !== 'shown') return this.#map(false);
    x.client.SendClientMessage(x.root, this.#window, x.atom('WM_CHANGE_STATE'), 32, [ICONIC]);
  }

  dispose(): void {
    for (const unsubscribe of this.#subscriptions) unsubscribe();
    this.#x.client.DestroyWindow(this.#holder);
  }

  #map(focus: boolean): void {
    const x = this.#x;
    if (this.#place === 'held') {
      x.client.UnmapWindow(this.#window);
      x.client.ReparentWindow(this.#window, x.root, this.#bounds.x, this.#bounds.y);
      x.client.ChangeWindowAttributes(this.#window, { overrideRedirect: 0 });
    }
    if (this.#place !== 'shown') this.#prepareToMap(focus);
    this.#place = 'shown';
    x.client.MapWindow(this.#window);
  }

  #askForState(change: number, states: number[]): void {
    const x = this.#x;
    x.client.SendClientMessage(x.root, this.#window, x.atom('_NET_WM_STATE'), 32, [change, ...states]);
  }

  #maximizedStates(): number[] {
    return [this.#x.atom('_NET_WM_STATE_MAXIMIZED_HORZ'), this.#x.atom('_NET_WM_STATE_MAXIMIZED_VERT')];
  }

  /** The manager reads these when it takes the window over. */
  #prepareToMap(focus: boolean): void {
    const x = this.#x;
    x.client.ConfigureWindow(this.#window, this.#bounds);
    x.setWords(
      this.#window,
      'WM_NORMAL_HINTS',
      'WM_SIZE_HINTS',
      sizeHints(this.#bounds, this.#options.minimumSize),
    );
    const state = this.#isMinimized ? ICONIC : NORMAL;
    x.setWords(this.#window, 'WM_HINTS', 'WM_HINTS', [HINT_INPUT | HINT_STATE, 1, state, 0, 0, 0, 0, 0, 0]);
    x.setWords(this.#window, '_NET_WM_STATE', 'ATOM', this.#isMaximized ? this.#maximizedStates() : []);
    if (focus) x.client.DeleteProperty(this.#window, x.atom('_NET_WM_USER_TIME'));
    else x.setWords(this.#window, '_NET_WM_USER_TIME', 'CARDINAL', [0]);
  }

  #follow({ name, wid, wid1, atom }: XEvent): void {
    if (name === 'PropertyNotify' && wid === this.#window && atom === this.#x.atom('WM_STATE')) {
      this.#x.property(wid, 'WM_STATE').then(
        ({ data }) => (this.#isMinimized = wordsOf(data)[0] === ICONIC),
        () => {},
      );
    }
    if (this.#place !== 'shown' || name !== 'ConfigureNotify' || wid1 !== this.#window) return;
    this.#x.areaOf(this.#window).then(
      (bounds) => {
        this.#bounds = bounds;
        this.#listener.moved(bounds);
      },
      // It was closed meanwhile.
      () => {},
    );
  }
}
