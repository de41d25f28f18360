// Where a scene's content lies on the stage, and how large its pieces are.
import type { VideoFormat } from '../../../shared/video/formats.ts';

type Orientation = VideoFormat['orientation'];

export interface Rect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export const rightOf = ({ x, w }: Rect) => x + w;
export const bottomOf = ({ y, h }: Rect) => y + h;

/** What two have in common. Where they keep apart, its width or its height is not above 0. */
export function overlap(one: Rect, other: Rect): Rect {
  const [x, y] = [Math.max(one.x, other.x), Math.max(one.y, other.y)];
  return {
    x,
    y,
    w: Math.min(rightOf(one), rightOf(other)) - x,
    h: Math.min(bottomOf(one), bottomOf(other)) - y,
  };
}

export function meets(one: Rect, other: Rect): boolean {
  const { w, h } = overlap(one, other);
  return w > 0 && h > 0;
}

/** The content's rectangle, in the stage's pixels. */
export interface SceneGeometry extends Rect {
  /** The stage. */
  W: number;
  H: number;
  o: Orientation;
  /** A portrait stage that is not tall, such as 4:5. */
  short: boolean;
  /** The unit of all lengths, larger where few texts leave room. */
  u: number;
  /** The same without that, for ornaments. */
  plain: number;
  /** What a logo takes while the scene is seen, with some room around it. */
  corner?: Rect;
}

/** A frame that is as tall fills a phone. */
export const TALL = 1.6;
/** There is room for larger type on a tall stage. */
const TALL_UNIT = 1.12;

/** Of an upright frame's height: players lay their own buttons over the top of it. Below, the area ends above them. */
export const BUTTONS = 1 / 8;

/** As shares of the stage. */
const MARGINS = {
  tall: { side: 0.08, top: 0.115, bottom: 0.15 },
  short: { side: 0.08, top: 0.085, bottom: 0.1 },
  landscape: { side: 0.075, top: 0.1, bottom: 0.1 },
  square: { side: 0.085, top: 0.085, bottom: 0.09 },
};

export function sceneGeometry(W: number, H: number, o: Orientation, enlarged = 1): SceneGeometry {
  const short = o === 'portrait' && H < TALL * W;
  const isTall = o === 'portrait' && !short;
  const { side, top, bottom } = MARGINS[o === 'portrait' ? (short ? 'short' : 'tall') : o];
  const plain = (Math.min(W, H) / 1080) * (isTall ? TALL_UNIT : 1);
  return {
    W,
    H,
    o,
    short,
    u: enlarged * plain,
    plain,
    x: side * W,
    y: top * H,
    w: W - 2 * side * W,
    h: H - (top + bottom) * H,
  };
}

interface OnStage {
  g: SceneGeometry;
}

export function byOrientation<Value>(
  { g }: OnStage,
  portrait: Value,
  landscape: Value,
  square = portrait,
): Value {
  return { portrait, landscape, square }[g.o];
}

/** A length for each orientation, in units. There is no more room on a square stage than on a wide one. */
export function unitsFor(context: OnStage, portrait: number, landscape: number, square = landscape): number {
  return byOrientation(context, portrait, landscape, square) * context.g.u;
}

/** How wide a phone shows a video, in points, and the smallest type that can be read there. */
const PHONE = { width: 390, type: 8 };

/** A size of type, or a larger one where it could not be read on a phone. It is in the stage's pixels. */
export function readable({ g }: OnStage, size: number): number {
  return Math.max(size, (PHONE.type * g.W) / PHONE.width);
}

/** Tall enough for centred content to stand a little above the middle. */
export function isTall({ g }: { g: Pick<SceneGeometry, 'o' | 'short'> }): boolean {
  return g.o === 'portrait' && !g.short;
}

/** The side on which reading starts. */
export function startSide({ rtl }: { rtl: boolean }): 'left' | 'right' {
  return rtl ? 'right' : 'left';
}

export function endSide({ rtl }: { rtl: boolean }): 'left' | 'right' {
  return rtl ? 'left' : 'right';
}
