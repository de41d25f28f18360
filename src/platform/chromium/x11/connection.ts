// The connection to the X server, with promises for the requests that have replies.
import x11, { type Client, type Display, type Extensions, type Property, type Reply, type XEvent } from 'x11';
import { Emitter } from '../../../shared/basics/emitter.ts';
import type { Rect } from '../../../shared/geometry/rect.ts';

export const MASK = x11.eventMask;

const ATOM_NAMES = [
  'ATOM',
  'CARDINAL',
  'CLIPBOARD',
  'DORVANE_TRANSFER',
  'INCR',
  'STRING',
  'TARGETS',
  'UTF8_STRING',
  'WM_CLASS',
  'WM_NAME',
  'WM_HINTS',
  'WM_NORMAL_HINTS',
  'WM_SIZE_HINTS',
  'WM_STATE',
  '_NET_ACTIVE_WINDOW',
  '_NET_CLIENT_LIST',
  '_NET_CLIENT_LIST_STACKING',
  '_NET_WM_NAME',
  '_NET_WM_PID',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_MAXIMIZED_HORZ',
  '_NET_WM_STATE_MAXIMIZED_VERT',
  '_NET_WM_WINDOW_TYPE',
  '_NET_WM_WINDOW_TYPE_COMBO',
  '_NET_WM_WINDOW_TYPE_DROPDOWN_MENU',
  '_NET_WM_WINDOW_TYPE_MENU',
  '_NET_WM_WINDOW_TYPE_POPUP_MENU',
  'WM_CHANGE_STATE',
  '_NET_WM_USER_TIME',
  '_NET_WM_WINDOW_OPACITY',
  '_NET_WORKAREA',
] as const;

export type AtomName = (typeof ATOM_NAMES)[number];

export const REPLACE = 0;
const ANY_TYPE = 0;
const WHOLE_PROPERTY_WORDS = 0x1fffffff;
const INPUT_OUTPUT = 1;
const REVERT_TO_POINTER_ROOT = 1;
const VIEWABLE = 2;

export function wordsOf(data: Buffer): number[] {
  return Array.from({ length: data.length >> 2 }, (_, index) => data.readUInt32LE(index * 4));
}

export class XConnection {
  readonly client: Client;
  readonly root: number;
  readonly #atoms = new Map<string, number>();
  readonly #masks = new Map<number, number>();
  readonly #events = new Emitter<[XEvent]>();
  readonly #losses = new Emitter();
  #isOpen = true;
  #keyboardOwner = REVERT_TO_POINTER_ROOT;

  /** Windows that the manager may give the keyboard before we have taken them from it. */
  readonly newcomers = new Set<number>();
  readonly onEvent = this.#events.on;
  /** The X server went away, as it does when the user logs out. */
  readonly onLost = this.#losses.on;

  /** Rejects when no X server answers at `name`. */
  static async open(name: string): Promise<XConnection> {
    const display = await new Promise<Display>((resolve, reject) => {
      const client = x11.createClient({ display: name, shm: false }, (error, opened) =>
        error ? reject(error) : resolve(opened),
      );
      // Stays for good: a request about a window that has just gone fails by itself, and that is routine.
      client.on('error', reject);
    });
    const connection = new XConnection(display);
    await Promise.all(ATOM_NAMES.map((atom) => connection.intern(atom)));
    return connection;
  }

  private constructor(display: Display) {
    this.client = display.client;
    // The library shares one cache of atoms among all connections, though each server numbers its own.
    this.client.atoms = {};
    this.client.atom_names = {};
    this.root = display.screen[0].root;
    this.client.on('event', (event) => this.#events.emit(event));
    this.onEvent(({ name, wid }) => {
      if (name !== 'DestroyNotify') return;
      this.#masks.delete(wid);
      this.newcomers.delete(wid);
    });
    // A server that is killed may break the connection without ending it.
    this.client.stream.on('close', () => this.#end());
    this.addWatch(this.root, MASK.StructureNotify | MASK.SubstructureNotify | MASK.PropertyChange);
  }

  ask<T>(request: (reply: Reply<T>) => void): Promise<T> {
    return new Promise((resolve, reject) => {
      const fail = () => reject(new Error('The display has gone.'));
      if (!this.#isOpen) return fail();
      const stopWatching = this.onLost(fail);
      request((error, value) => {
        stopWatching();
        if (error) reject(error);
        else resolve(value);
        return true;
      });
    });
  }

  extension<Name extends keyof Extensions>(name: Name): Promise<Extensions[Name]> {
    return this.ask((reply) => this.client.require(name, reply));
  }

  atom(name: AtomName): number {
    return this.#atoms.get(name) ?? 0;
  }

  async intern(name: string): Promise<number> {
    const atom = await this.ask<number>((reply) => this.client.InternAtom(false, name, reply));
    this.#atoms.set(name, atom);
    return atom;
  }

  property(window: number, name: AtomName): Promise<Property> {
    return this.ask((reply) =>
      this.client.GetProperty(0, window, this.atom(name), ANY_TYPE, 0, WHOLE_PROPERTY_WORDS, reply),
    );
  }

  setWords(window: number, name: AtomName, type: AtomName, words: number[]): void {
    this.client.ChangeProperty(REPLACE, window, this.atom(name), this.atom(type), 32, words);
  }

  /** The names by which the desktop groups a window, and tools find it. */
  setClass(window: number, name: string): void {
    const names = Buffer.from(`${name}\0Dorvane\0`, 'latin1');
    this.client.ChangeProperty(REPLACE, window, this.atom('WM_CLASS'), this.atom('STRING'), 8, names);
  }

  /** Asks for more kinds of a window's events. The server keeps one mask for us, so it is added up here. */
  addWatch(window: number, mask: number): void {
    const eventMask = mask | (this.#masks.get(window) ?? 0);
    this.#masks.set(window, eventMask);
    this.client.ChangeWindowAttributes(window, { eventMask });
  }

  /** A window that the window manager never sees: it gets no frame, no focus and no place in the taskbar. */
  createUnmanaged({ x, y, width, height }: Rect): number {
    const window = this.client.AllocID();
    this.client.CreateWindow(window, this.root, x, y, width, height, 0, 0, INPUT_OUTPUT, 0, {
      overrideRedirect: 1,
    });
    return window;
  }

  /** Takes a window off the screen and away from the window manager. */
  withdraw(window: number): void {
    this.client.UnmapWindow(window);
    const toManager = MASK.SubstructureRedirect | MASK.SubstructureNotify;
    this.client.SendEvent(this.root, 0, toManager, { name: 'UnmapNotify', event: this.root, wid: window });
  }

  async parentOf(window: number): Promise<number> {
    return (await this.ask<{ parent: number }>((reply) => this.client.QueryTree(window, reply))).parent;
  }

  /** The lowest first. */
  async childrenOf(window: number): Promise<number[]> {
    return (await this.ask<{ children: number[] }>((reply) => this.client.QueryTree(window, reply))).children;
  }

  async titleOf(window: number): Promise<string> {
    const [name, oldName] = await Promise.all([
      this.property(window, '_NET_WM_NAME'),
      this.property(window, 'WM_NAME'),
    ]);
    return name.data.toString() || oldName.data.toString('latin1');
  }

  /** False for one that is minimised or on another virtual desktop. */
  async isShown(window: number): Promise<boolean> {
    const { mapState } = await this.ask<{ mapState: number }>((reply) =>
      this.client.GetWindowAttributes(window, reply),
    );
    return mapState === VIEWABLE;
  }

  async areaOf(window: number): Promise<Rect> {
    const [{ width, height }, { destX, destY }] = await Promise.all([
      this.ask<{ width: number; height: number }>((reply) => this.client.GetGeometry(window, reply)),
      this.ask<{ destX: number; destY: number }>((reply) =>
        this.client.TranslateCoordinates(window, this.root, 0, 0, reply),
      ),
    ]);
    return { x: destX, y: destY, width, height };
  }

  async focusedWindow(): Promise<number> {
    return (await this.ask<{ focus: number }>((reply) => this.client.GetInputFocus(reply))).focus;
  }

  /**
   * The window that had the keyboard at the last `followKeyboard`, or got it from us since. Read it only when it is
   * needed: what was read before a wait may be out of date.
   */
  get keyboardOwner(): number {
    return this.#keyboardOwner;
  }

  /** Leaves out newcomers, which have the keyboard only in passing. */
  async followKeyboard(): Promise<void> {
    const known = this.#keyboardOwner;
    const focused = await this.focusedWindow();
    // What we gave the keyboard meanwhile is news that the answer lacks.
    if (known === this.#keyboardOwner && !this.newcomers.has(focused)) this.#keyboardOwner = focused;
  }

  /** The process id of the program that has the keyboard; 0 where it does not say. Often a window within its own has the focus. */
  async focusedProgram(): Promise<number> {
    let window = await this.focusedWindow();
    while (window > REVERT_TO_POINTER_ROOT && window !== this.root) {
      const [pid = 0] = wordsOf((await this.property(window, '_NET_WM_PID')).data);
      if (pid > 0) return pid;
      window = await this.parentOf(window);
    }
    return 0;
  }

  focus(window: number): void {
    this.#keyboardOwner = window;
    this.client.SetInputFocus(window, REVERT_TO_POINTER_ROOT);
  }

  close(): void {
    if (this.#isOpen) this.client.terminate();
    this.#isOpen = false;
  }

  #end(): void {
    if (!this.#isOpen) return;
    this.#isOpen = false;
    this.#losses.emit();
  }
}
