// Displays, pointer, idle time and capture on X. Chromium is run at a scale of 1, so logical pixels are physical.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import { containsPoint, type Point, type Rect, type Size } from '../../../shared/geometry/rect.ts';
import type { Picture } from '../../images.ts';
import type { CaptureSource, Display, Screen, WindowUnder } from '../../screen.ts';
import { pictureOfPixels } from '../images.ts';
import { type AtomName, wordsOf, type XConnection } from './connection.ts';
import { InputWatch } from './input-watch.ts';

const PIXEL_ROWS = 2;
const ALL_PLANES = 0xffffffff;
/** What programs say of the menus that they open, which the window manager leaves alone. */
const MENU_TYPES = [
  '_NET_WM_WINDOW_TYPE_MENU',
  '_NET_WM_WINDOW_TYPE_DROPDOWN_MENU',
  '_NET_WM_WINDOW_TYPE_POPUP_MENU',
  '_NET_WM_WINDOW_TYPE_COMBO',
] as const;

function overlap(first: Rect, second: Rect): Rect | undefined {
  const x = Math.max(first.x, second.x);
  const y = Math.max(first.y, second.y);
  const width = Math.min(first.x + first.width, second.x + second.width) - x;
  const height = Math.min(first.y + first.height, second.y + second.height) - y;
  return width > 0 && height > 0 ? { x, y, width, height } : undefined;
}

function distanceTo({ x, y, width, height }: Rect, point: Point): number {
  return Math.hypot(point.x - clamp(point.x, x, x + width - 1), point.y - clamp(point.y, y, y + height - 1));
}

function scaledToFit(picture: Picture, limit: Size): Picture {
  const { width, height } = picture.size;
  const scale = Math.min(limit.width / width, limit.height / height);
  if (scale === 1) return picture;
  return picture.resize({
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  });
}

async function readDisplays(x: XConnection): Promise<[Display, ...Display[]]> {
  const [whole, workAreas, monitors] = await Promise.all([
    x.areaOf(x.root),
    x.property(x.root, '_NET_WORKAREA'),
    x.extension('xinerama').then(
      (xinerama) => x.ask<Rect[]>((reply) => xinerama.QueryScreens(reply)),
      () => [],
    ),
  ]);
  const [left = 0, top = 0, width = whole.width, height = whole.height] = wordsOf(workAreas.data);
  const display = (bounds: Rect, id: number): Display => ({
    id,
    bounds,
    workArea: overlap(bounds, { x: left, y: top, width, height }) ?? bounds,
    scaleFactor: 1,
  });
  const [primary = whole, ...others] = monitors;
  return [display(primary, 1), ...others.map((bounds, index) => display(bounds, index + 2))];
}

export class XScreen implements Screen {
  readonly #x: XConnection;
  readonly #changes = new Emitter();
  readonly #input: InputWatch;
  #displays: [Display, ...Display[]];
  #inFront: number | null = null;

  readonly onDisplaysChanged = this.#changes.on;
  readonly listsMinimised = true;

  static async open(x: XConnection): Promise<XScreen> {
    return new XScreen(x, ...(await Promise.all([readDisplays(x), InputWatch.start(x)])));
  }

  private constructor(x: XConnection, displays: [Display, ...Display[]], input: InputWatch) {
    this.#x = x;
    this.#displays = displays;
    this.#input = input;
    x.onEvent(({ name, wid, wid1, atom }) => {
      const isResized = name === 'ConfigureNotify' && wid1 === x.root;
      const tells = (property: AtomName) =>
        name === 'PropertyNotify' && wid === x.root && atom === x.atom(property);
      if (isResized || tells('_NET_WORKAREA')) this.#readDisplays().catch(() => {});
      if (tells('_NET_ACTIVE_WINDOW')) this.#readFront().catch(() => {});
    });
    this.#readFront().catch(() => {});
  }

  displays = () => structuredClone(this.#displays);
  primaryDisplay = () => structuredClone(this.#displays[0]);
  pointer = () => this.#input.pointer();
  windowInFront = () => this.#inFront;
  onPointerMoved = (listener: (point: Point) => void) => this.#input.onPointerMoved(listener);
  idleSeconds = () => this.#input.idleSeconds();
  toLogical = (point: Point) => point;
  toPhysical = (point: Point) => point;

  displayNearest(point: Point): Display {
    return this.displays().reduce((nearest, display) =>
      distanceTo(display.bounds, point) < distanceTo(nearest.bounds, point) ? display : nearest,
    );
  }

  async captureSources(kinds: ('screen' | 'window')[], thumbnailSize?: Size): Promise<CaptureSource[]> {
    const screens = (kinds.includes('screen') ? this.#displays : []).map(async ({ id, bounds }) => ({
      id: `screen:${id - 1}:0`,
      name: this.#displays.length > 1 ? `Screen ${id}` : 'Entire screen',
      displayId: id,
      thumbnail: thumbnailSize ? scaledToFit(await this.#grab(bounds), thumbnailSize) : null,
    }));
    const clients = kinds.includes('window')
      ? await this.#x.property(this.#x.root, '_NET_CLIENT_LIST')
      : undefined;
    // A window can close between the listing and the look at it.
    const windows = (clients ? wordsOf(clients.data) : []).map((window) =>
      this.#windowSource(window, thumbnailSize).catch(() => []),
    );
    return (await Promise.all([...screens, ...windows])).flat();
  }

  async windowAt(point: Point): Promise<WindowUnder | null> {
    const x = this.#x;
    const [listed, active, all] = await Promise.all([
      x.property(x.root, '_NET_CLIENT_LIST_STACKING'),
      x.property(x.root, '_NET_ACTIVE_WINDOW'),
      x.childrenOf(x.root),
    ]);
    const [menu] = await this.#thoseAt(point, all, (window) => this.#isMenu(window));
    const [window] = menu ? wordsOf(active.data) : await this.#thoseAt(point, wordsOf(listed.data));
    if (!window) return null;
    const [names, title] = await Promise.all([x.property(window, 'WM_CLASS'), x.titleOf(window)]);
    const [instance = '', app = instance] = names.data.toString('latin1').split('\0');
    return { app, title, inMenu: menu !== undefined };
  }

  stop(): void {
    this.#input.stop();
  }

  /** The topmost first. A window that closes meanwhile is left out. */
  async #thoseAt(
    point: Point,
    windows: readonly number[],
    counts: (window: number) => Promise<boolean> = async () => true,
  ): Promise<number[]> {
    const x = this.#x;
    const isThere = async (window: number) =>
      (await x.isShown(window)) && containsPoint(await x.areaOf(window), point) && (await counts(window));
    const there = await Promise.all(windows.map((window) => isThere(window).catch(() => false)));
    return windows.filter((_, at) => there[at]).toReversed();
  }

  async #isMenu(window: number): Promise<boolean> {
    const types = wordsOf((await this.#x.property(window, '_NET_WM_WINDOW_TYPE')).data);
    return MENU_TYPES.some((type) => types.includes(this.#x.atom(type)));
  }

  /** Its thumbnail is what the screen shows at its place, with whatever lies over it. */
  async #windowSource(window: number, thumbnailSize?: Size): Promise<CaptureSource> {
    const x = this.#x;
    const [name, area, whole] = await Promise.all([x.titleOf(window), x.areaOf(window), x.areaOf(x.root)]);
    const onScreen = overlap(area, whole);
    return {
      id: `window:${window}:0`,
      name,
      thumbnail: thumbnailSize && onScreen ? scaledToFit(await this.#grab(onScreen), thumbnailSize) : null,
    };
  }

  async #grab({ x, y, width, height }: Rect): Promise<Picture> {
    const { client, root } = this.#x;
    const { data } = await this.#x.ask<{ data: Buffer }>((reply) =>
      client.GetImage(PIXEL_ROWS, root, x, y, width, height, ALL_PLANES, reply),
    );
    if (data.length < width * height * 4) throw new Error('Only a display of 24-bit colour can be captured.');
    // X gives blue, green, red and a spare byte.
    const rgba = new Uint8ClampedArray(width * height * 4);
    for (let at = 0; at < rgba.length; at += 4) {
      rgba[at] = data[at + 2] ?? 0;
      rgba[at + 1] = data[at + 1] ?? 0;
      rgba[at + 2] = data[at] ?? 0;
      rgba[at + 3] = 255;
    }
    return pictureOfPixels(rgba, { width, height });
  }

  async #readFront(): Promise<void> {
    const [window] = wordsOf((await this.#x.property(this.#x.root, '_NET_ACTIVE_WINDOW')).data);
    this.#inFront = window || null;
  }

  async #readDisplays(): Promise<void> {
    const displays = await readDisplays(this.#x);
    if (JSON.stringify(displays) === JSON.stringify(this.#displays)) return;
    this.#displays = displays;
    this.#changes.emit();
  }
}
