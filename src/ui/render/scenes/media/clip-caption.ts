// A text about the user's own clip, such as who speaks in it, on a plate that keeps off the face.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { freePlace } from '../../footage/free-place.ts';
import { setStyles } from '../../drawing/elements.ts';
import { bottomOf, byOrientation, overlap, type Rect, rightOf, unitsFor } from '../geometry.ts';
import { barredPanel, PANEL_EDGES, PANEL_TEXTS_START } from '../overlays/barred-panel.ts';
import { overlayRoot } from '../overlays/placement.ts';
import type { TemplateContext } from '../template.ts';
import { hugWords, lineType, revealWordBlock, wordBlock } from '../text.ts';

/** In units, between the plate and the edge of the picture. */
const GAP = 20;
/** Less of the stage's width beside a picture is no room for a text. */
const LEAST_STRIP = 0.2;
/** Of its height: below a picture, that is room for two lines of a large one. */
const LARGE_STRIP = 0.17;

/** All on the stage. `room` is what belongs to the clip, and `picture` what it fills of that. */
interface ClipPlace {
  room: Rect;
  picture: Rect;
  face?: Rect;
  /** Where the one is, across the stage, whose name it is. */
  below?: number;
}

/**
 * The clip keeps its size: the plate stands below or beside the picture where this leaves it room, and over its lower end
 * otherwise. Gives what poses it for a moment of the scene.
 */
export function clipCaption(
  context: TemplateContext,
  text: string,
  { room, picture, face, below: namedAt }: ClipPlace,
): (t: number) => void {
  const { g, fitter, rtl, theme } = context;
  const gap = GAP * g.u;
  // A wide video is shown without anything over its lower end, where a text hides the least of the picture.
  const lower = g.o === 'landscape' && theme.subtitlesFrom === undefined ? (g.H - bottomOf(g)) / 2 : 0;
  const area = overlap({ x: g.x, y: g.y, w: g.w, h: g.h + lower }, room);
  const { x, y, w, h } = picture;
  const within = overlap(area, { x: x + gap, y: y + gap, w: w - 2 * gap, h: h - 2 * gap });
  const strip = (rtl ? rightOf(area) - rightOf(picture) : picture.x - area.x) - gap;
  const isBeside = strip >= LEAST_STRIP * g.W;

  // A wide clip leaves an upright video much room.
  const isRoomy = bottomOf(area) - bottomOf(picture) - gap >= LARGE_STRIP * g.H;

  const root = overlayRoot(context);
  const { panel, pose } = barredPanel(context, root);
  const most = isBeside ? strip : Math.min(within.w, g.w * byOrientation(context, 1, 0.5, 0.8));
  const width = most - PANEL_EDGES * g.u;
  const words = wordBlock(panel, fitter, {
    text,
    ...lineType(context, text, { cls: 't-caps', max: unitsFor(context, isRoomy ? 100 : 72, 64, 60) }),
    slot: 'caption',
    width,
    min: 32 * g.u,
    lines: isBeside ? 4 : 2,
    align: 'start',
  });
  hugWords(words, width);

  const size = { w: root.offsetWidth, h: root.offsetHeight };
  const beside = rtl ? rightOf(picture) + gap : x - gap - size.w;
  const last = rightOf(within) - size.w;
  const usualX = rtl ? last : within.x;
  const inside = namedAt === undefined ? usualX : clamp(namedAt - size.w / 2, within.x, last);
  const below = bottomOf(picture) + gap;
  const isBelow = below + size.h <= bottomOf(area);
  const isLabel = theme.subtitlesFrom !== undefined && namedAt === undefined;
  const usual = {
    ...size,
    x: isBeside ? beside : inside,
    // Above subtitles it would look like a line of them.
    y: isBelow ? below : isLabel ? within.y : bottomOf(within) - size.h,
  };
  const isOver = !isBeside && !isBelow;
  const place = isOver
    ? freePlace(usual, { frame: { width: g.W, height: g.H }, area, face, isCentred: namedAt !== undefined })
    : usual;
  setStyles(root, { left: place.x, top: place.y });
  return (t) => {
    pose(t);
    revealWordBlock(words, t, PANEL_TEXTS_START);
  };
}
