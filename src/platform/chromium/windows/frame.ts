// The desktop's side of a window: where it is and whether it shows. The page inside is not its business.
import type { Point, Rect } from '../../../shared/geometry/rect.ts';
import type { BrowserPage } from '../browser/browser-page.ts';

/** What the desktop did to the window by itself. */
export interface FrameListener {
  moved(bounds: Rect): void;
  focusChanged(isFocused: boolean): void;
}

export interface Frame {
  readonly isMinimized?: boolean;
  /** Opens a browser window and takes it in, unseen. Called again when the browser had to be started anew. */
  open(): Promise<BrowserPage>;
  show(options: { focus: boolean }): void | Promise<void>;
  hide(): void | Promise<void>;
  setBounds(bounds: Rect): void | Promise<void>;
  maximize?(): void;
  minimize?(): void;
  setOpacity?(opacity: number): void;
  setClickThrough?(clickThrough: boolean): void;
  raise?(): void;
  isCoveredAt?(point: Point): Promise<boolean>;
  setOnTop?(onTop: boolean): void;
  /** For a window that no window manager focuses when it is clicked. */
  takeFocus?(): Promise<void>;
  giveFocusBack?(): Promise<void>;
  dispose?(): void;
}
