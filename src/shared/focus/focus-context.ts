// What is in front on the desktop, as the Windows helper reads it. Every position is in physical screen pixels.
import type { Point } from '../geometry/rect.ts';
import type { SurfaceKind } from '../text/format-mode.ts';

export interface ScreenBox extends Point {
  w: number;
  h: number;
}

export interface WindowEdges {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export interface CaretAnchor extends ScreenBox {
  /** "caret" for the text caret itself; any other word means the focused element's rectangle. */
  source: string;
}

export interface FocusContext {
  /** Without ".exe". */
  process: string;
  exePath: string;
  title: string;
  windowClass: string;
  fieldName: string;
  controlType: string;
  isPassword: boolean;
  singleLine: boolean;
  /** Where the dictation bar may be placed. */
  anchor: CaretAnchor | null;
  cursor: Point;
  window: ScreenBox;
  kind: SurfaceKind;
}

export interface FieldInfo {
  hwnd: number;
  pid: number;
  process: string;
  title: string;
  controlType: string;
  fieldName: string;
  className: string;
  isPassword: boolean;
  hasCaret: boolean;
  /** Null when Windows cannot tell. */
  editable: boolean | null;
  rect: ScreenBox | null;
}

export interface ForegroundWindow {
  hwnd: number;
  pid: number;
  process: string;
  title: string;
  rect: WindowEdges | null;
  maximized: boolean;
}
