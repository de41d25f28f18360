// Displays, the pointer and screen capture. Positions are in logical pixels.
import type { Unsubscribe } from '../shared/basics/emitter.ts';
import type { Point, Rect, Size } from '../shared/geometry/rect.ts';
import type { Picture } from './images.ts';

export interface Display {
  id: number;
  bounds: Rect;
  workArea: Rect;
  scaleFactor: number;
}

export interface CaptureSource {
  id: string;
  name: string;
  /** Set for a screen, absent for a window. */
  displayId?: number;
  thumbnail: Picture | null;
}

/** A window of any program. */
export interface WindowUnder {
  /** What the desktop knows the program by. */
  app: string;
  title: string;
  /** The point lies in a menu that the program has opened. */
  inMenu: boolean;
}

export interface Screen {
  displays(): Display[];
  primaryDisplay(): Display;
  displayNearest(point: Point): Display;
  onDisplaysChanged(listener: () => void): Unsubscribe;
  pointer(): Point;
  /** Absent where the host cannot read the system's animation settings. */
  prefersReducedMotion?(): boolean;
  /** The window that a click there reaches; null where there is none. Absent on a host that cannot tell. */
  windowAt?(point: Point): Promise<WindowUnder | null>;
  /** Names the window that has the keyboard; null where none has it. Absent on a host that cannot tell at once. */
  windowInFront?(): number | null;
  /** The global hook and the input library speak in physical pixels. */
  toLogical(physical: Point): Point;
  toPhysical(logical: Point): Point;
  /** Thumbnails are scaled to fit `thumbnailSize`; without one, none is taken. */
  captureSources(kinds: ('screen' | 'window')[], thumbnailSize?: Size): Promise<CaptureSource[]>;
  /** Whether minimised windows are among those sources. */
  readonly listsMinimised: boolean;
}
