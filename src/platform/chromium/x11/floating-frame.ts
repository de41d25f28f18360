// A floating panel, or a hidden window: Chromium's window inside an unmanaged one of ours, which is what gets
// shown, moved and shaped. Chromium believes its window visible all the while, so the page never slows down.
import type { Extensions, XEvent } from 'x11';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { containsPoint, type Point, type Rect } from '../../../shared/geometry/rect.ts';
import type { WindowOptions } from '../../windows.ts';
import type { BrowserPage } from '../browser/browser-page.ts';
import type { Browser } from '../browser/browser.ts';
import type { Frame, FrameListener } from '../windows/frame.ts';
import { openInside, watchFocus } from './capture-window.ts';
import { MASK, type XConnection } from './connection.ts';
import type { XDesktop } from './desktop.ts';
import { PaintedShape } from './painted-shape.ts';

const OPAQUE = 0xffffffff;
/** An X request holds 256 KB, and a rectangle takes eight bytes. */
const MOST_RECTANGLES = 30_000;
/** A place in the stack, directly beneath a sibling. */
const BELOW = 1;

/** From the lowest to the topmost. */
const shownAlerts = new Set<number>();

export class FloatingFrame implements Frame {
  readonly #x: XConnection;
  readonly #shape: Extensions['shape'];
  readonly #browser: Browser;
  readonly #holder: number;
  readonly #subscriptions: Unsubscribe[];
  readonly #isOpaque: boolean;
  #bounds: Rect;
  #window = 0;
  #page: BrowserPage | undefined;
  #tracer: PaintedShape | undefined;
  #painted: Rect[] = [];
  #opacity = 1;
  #isShown = false;
  #isClickThrough = false;
  #holdsPointer = false;
  #focusedBefore: number | undefined;

  constructor(
    { x, shape, screen }: XDesktop,
    browser: Browser,
    options: WindowOptions,
    bounds: Rect,
    listener: FrameListener,
  ) {
    this.#x = x;
    this.#shape = shape;
    this.#browser = browser;
    this.#bounds = bounds;
    this.#isOpaque = options.kind === 'alert';
    this.#holder = x.createUnmanaged(bounds);
    x.setClass(this.#holder, options.name);
    this.#cut();
    this.#subscriptions = [
      watchFocus(x, () => this.#window, listener.focusChanged),
      x.onEvent((event) => this.#keepSize(event)),
      screen.onPointerMoved((point) => this.#forwardMove(point)),
    ];
  }

  async open(): Promise<BrowserPage> {
    const { page, window } = await openInside(this.#x, this.#browser, this.#holder);
    this.#window = window;
    this.#page = page;
    this.#isShown = false;
    this.#tracer = new PaintedShape(page, (areas) => {
      this.#painted = areas;
      this.#cut();
    });
    this.setBounds(this.#bounds);
    return page;
  }

  async show({ focus }: { focus: boolean }): Promise<void> {
    if (!this.#isShown && !this.#isOpaque) this.#tracer?.start();
    this.#isShown = true;
    this.#x.client.MapWindow(this.#holder);
    this.raise();
    if (focus) await this.takeFocus();
  }

  async hide(): Promise<void> {
    this.#isShown = false;
    shownAlerts.delete(this.#holder);
    this.#tracer?.stop();
    await this.giveFocusBack();
    this.#x.client.UnmapWindow(this.#holder);
  }

  /** No window manager knows of this window, so none would hand the keyboard on. */
  async giveFocusBack(): Promise<void> {
    const before = this.#focusedBefore;
    this.#focusedBefore = undefined;
    if (before === undefined) return;
    await this.#x.followKeyboard();
    if (this.#x.keyboardOwner === this.#window) this.#x.focus(before);
  }

  async takeFocus(): Promise<void> {
    await this.#x.followKeyboard();
    const { keyboardOwner } = this.#x;
    if (keyboardOwner === this.#window) return;
    this.#focusedBefore = keyboardOwner;
    this.#x.focus(this.#window);
  }

  setBounds(bounds: Rect): void {
    const { client } = this.#x;
    this.#bounds = bounds;
    this.#tracer?.resized(bounds);
    client.ConfigureWindow(this.#holder, bounds);
    if (this.#isOpaque) this.#cut();
    client.ConfigureWindow(this.#window, { ...bounds, x: 0, y: 0 });
    // Only its parent moved, so Chromium has to be told where on the screen it now is.
    const moved = { name: 'ConfigureNotify', wid: this.#window, wid1: this.#window, ...bounds };
    client.SendEvent(this.#window, 0, MASK.StructureNotify, moved);
  }

  /** Values between 0 and 1 need a compositor; 0 works everywhere, as an empty shape. */
  setOpacity(opacity: number): void {
    this.#opacity = opacity;
    this.#x.setWords(this.#holder, '_NET_WM_WINDOW_OPACITY', 'CARDINAL', [Math.round(opacity * OPAQUE)]);
    this.#cut();
  }

  setClickThrough(clickThrough: boolean): void {
    const { Op, Kind } = this.#shape;
    this.#isClickThrough = clickThrough;
    if (clickThrough) this.#shape.Rectangles(Op.Set, Kind.Input, this.#holder, 0, 0, []);
    else this.#shape.Mask(Op.Set, Kind.Input, this.#holder, 0, 0, 0);
  }

  /** A panel goes to the top of the panels. What is due lies above them all, however often they are raised. */
  raise(): void {
    const [lowestAlert] = shownAlerts;
    if (this.#isOpaque) {
      this.#x.client.RaiseWindow(this.#holder);
      // The last one raised is the highest.
      shownAlerts.delete(this.#holder);
      if (this.#isShown) shownAlerts.add(this.#holder);
    } else if (lowestAlert === undefined) this.#x.client.RaiseWindow(this.#holder);
    else this.#x.client.ConfigureWindow(this.#holder, { sibling: lowestAlert, stackMode: BELOW });
  }

  dispose(): void {
    for (const unsubscribe of this.#subscriptions) unsubscribe();
    shownAlerts.delete(this.#holder);
    this.#x.client.DestroyWindow(this.#holder);
  }

  #cut(): void {
    const painted = this.#isOpaque ? [{ ...this.#bounds, x: 0, y: 0 }] : this.#painted;
    const areas = this.#opacity > 0 ? painted.slice(0, MOST_RECTANGLES) : [];
    const rectangles = areas.map(({ x, y, width, height }) => [x, y, width, height]);
    this.#shape.Rectangles(this.#shape.Op.Set, this.#shape.Kind.Bounding, this.#holder, 0, 0, rectangles);
  }

  /** Chromium sizes a new window as it sees fit, possibly after we have. */
  #keepSize({ name, wid1, width, height }: XEvent): void {
    if (name !== 'ConfigureNotify' || wid1 !== this.#window) return;
    if (width === this.#bounds.width && height === this.#bounds.height) return;
    this.#x.client.ConfigureWindow(this.#window, { ...this.#bounds, x: 0, y: 0 });
  }

  /** A click-through window gets no pointer events from X. The first move outside is told too, to end a hover. */
  #forwardMove(point: Point): void {
    const isInside = this.#isShown && containsPoint(this.#bounds, point);
    if (this.#isClickThrough && (isInside || this.#holdsPointer)) {
      const inPage = { x: point.x - this.#bounds.x, y: point.y - this.#bounds.y };
      this.#page?.tell('Input.dispatchMouseEvent', { type: 'mouseMoved', ...inPage });
    }
    this.#holdsPointer = isInside;
  }
}
