// Windows, each showing one page.
import type { Unsubscribe } from '../shared/basics/emitter.ts';
import type { Point, Rect, Size } from '../shared/geometry/rect.ts';
import type { Picture } from './images.ts';
import type { CaptureSource } from './screen.ts';

export interface WindowOptions {
  /** Names the window in the log and in tests: "main-window", "pill" and so on. */
  name: string;
  /**
   * - framed: an ordinary window.
   * - floating: frameless, transparent, on top, and absent from the taskbar.
   * - alert: frameless and opaque, on top of full-screen programs too; the user can neither move nor close it.
   * - hidden: never shown; its page runs at full speed and may record.
   */
  kind: 'framed' | 'floating' | 'alert' | 'hidden';
  bounds?: Size & Partial<Point>;
  minimumSize?: Size;
  /** Stands against the page's own. */
  title?: string;
  backgroundColor?: string;
  iconPath?: string;
  /** Defaults to true for a framed window and an alert, and to false for a floating window. */
  focusable?: boolean;
  /** Whether the user may drag a floating window by its page. Any other kind decides for itself. */
  movable?: boolean;
  /** False for a utility page that gets no `dorvane` object. */
  bridge?: boolean;
  excludeFromCapture?: boolean;
}

/** What the video page does: draw frames, encode them, or read a recording. */
export type VideoRole = 'render' | 'encode' | 'read';

/**
 * A route of the page bundle, such as "/pill", the bundle's page for videos, or a small page of the main process's own.
 * One that captures the screen must come from a file.
 */
export type PageSource = { route: string } | { video: VideoRole } | { html: string } | { file: string };

export interface ContextMenuRequest {
  isEditable: boolean;
  selectionText: string;
  canCut: boolean;
  canCopy: boolean;
  canPaste: boolean;
  canSelectAll: boolean;
}

export interface WindowEvents {
  /** The first frame is drawn, so the window can be shown without a flash. Not every host can tell. */
  painted: [];
  loaded: [];
  'load-failed': [reason: string, url?: string];
  crashed: [reason: string];
  unresponsive: [];
  console: [level: 'info' | 'warning' | 'error', message: string];
  'context-menu': [request: ContextMenuRequest];
  focus: [];
  blur: [];
  closed: [];
}

/** A window starts hidden and empty. Commands take effect in order, and do nothing once it is closed. */
export interface AppWindow {
  readonly name: string;
  /** The address of the `{ html }` page that the main process loaded into this window, while it shows one. */
  readonly inlineUrl?: string;
  on<Event extends keyof WindowEvents>(
    event: Event,
    listener: (...args: WindowEvents[Event]) => void,
  ): Unsubscribe;

  /** Loads the page afresh, also after a crash. The outcome comes as "loaded" or "load-failed". */
  load(page: PageSource): void;
  isLoading(): boolean;
  isCrashed(): boolean;
  /** Use `push` of the bridge, which checks the channel and its payload. */
  send(channel: string, args: unknown[]): void;
  /** Runs an expression in the page, as if the user had asked for it, and awaits its value. */
  evaluate(script: string): Promise<unknown>;
  /** Puts text into the page's focused element, as committed input. */
  insertText(text: string): Promise<void>;
  /** Presses Enter in the page, whichever window has the keyboard. */
  pressEnter(): Promise<void>;
  capture(): Promise<Picture>;

  /** Shows it. Whichever program has the keyboard keeps it. */
  show(): void;
  /** Shows, restores and focuses it: for a window that the person has just asked for, and for no other. */
  bringForward(): void;
  hide(): void;
  maximize(): void;
  /** `bringForward` brings it back. */
  minimize(): void;
  close(): void;
  /** False while minimised. */
  isVisible(): boolean;
  isFocused(): boolean;
  isClosed(): boolean;

  bounds(): Rect;
  /** Whether another window lies over it at that point of the screen. Absent on a host that cannot tell. */
  isCoveredAt?(point: Point): Promise<boolean>;
  setBounds(bounds: Partial<Rect>): void;
  setOpacity(opacity: number): void;
  setFocusable(focusable: boolean): void;
  /**
   * Clicks fall through to what lies beneath, while the page still sees the pointer move unless told not to. On Windows
   * it never does: its owner follows the global hook.
   */
  setClickThrough(clickThrough: boolean, forwardMoves?: boolean): void;
  /** Puts a floating window back above every other, full-screen ones included. */
  raise(): void;
  /** Keeps an ordinary window above the others, or stops doing so. A floating one always is. */
  setOnTop(onTop: boolean): void;
  /** Hands the keyboard to the window behind. Absent on a host that only runs where the agent cannot type. */
  blur?(): void;
  /**
   * For what nobody has just asked for, and must not be missed: its taskbar button flashes. An alert comes before everything
   * else, and an ordinary window waits behind the program in front. That program keeps the keyboard.
   */
  demandAttention(): void;
  /** Keeps it in view on every virtual desktop. Absent on a host whose floating windows always are. */
  showOnAllDesktops?(): void;
}

/** What pages may do. The host asks; the main process decides. */
export interface PagePolicy {
  mayNavigate(url: string, window?: AppWindow): boolean;
  mayUse(permission: string, url: string): boolean;
  /** A page wants to record what the computer plays, which comes with the picture of a screen. Null refuses it. */
  displaySource?(): Promise<Pick<CaptureSource, 'id' | 'name'> | null>;
  /** A page asked for a new window. It never gets one. */
  onWindowRequest(url: string): void;
  /** A page tried to embed a web view. It never gets one. */
  onEmbedRequest?(): void;
}

export interface Windows {
  create(options: WindowOptions): AppWindow;
  all(): AppWindow[];
  /** The page bundle's address, without a fragment. */
  bundleUrl(): string;
  setPolicy(policy: PagePolicy): void;
  /**
   * Told of each window that was brought forward to have the keyboard, by its handle. Only on Windows, which may leave the keyboard
   * with the program in front.
   */
  onShown?(listener: (handle: number) => void): Unsubscribe;
}
