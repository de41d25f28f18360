// The frame of an edit, its captions and its graphics.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { CaptionPrefs } from '../../../../shared/video/captions/preferences.ts';
import { captionSafeArea, captionTypeShare } from '../../../../shared/video/captions/safe-area.ts';
import { lineEditToWords } from '../../../../shared/video/footage/caption-lines.ts';
import type {
  Box,
  EDL,
  EdlOverlay,
  FootageSource,
  QuarterTurn,
  Reframe,
} from '../../../../shared/video/footage/edl.ts';
import type { Fades } from '../../../../shared/video/footage/fades.ts';
import { type FrameFit, frameFit } from '../../../../shared/video/footage/pieces.ts';
import { resolveFormat } from '../../../../shared/video/formats.ts';
import { TEMPLATE_DEFS, TEMPLATE_IDS, type TemplateId } from '../../../../shared/video/scenes/templates.ts';
import { keepsShape, ownSize } from '../store/new-edl.ts';
import { type Edited, inSeconds } from './operation.ts';

/** A face is found from the brows to the chin. Nobody wants a text on the rest of a head either, or it cut off. */
const HAIR = 0.45;

/** A crop that takes less away is not worth a word. */
const NEARLY_WHOLE = 0.95;

/** What a crop keeps in view. */
function cropNote({ sources, output, reframe }: EDL): string {
  const [source] = sources;
  const { path, face, width } = reframe;
  if (!source || !path) return '';
  const { crop, dest } = frameFit(source, output, reframe);
  if (width) return dest.w * dest.h < 1 ? ' as far as all that was chosen stays in the picture' : '';
  if (dest.h < 1)
    return ' as far as everybody stays in the picture, which is out of focus above and below. "focus" shows one side of it alone';
  if (crop.w * crop.h > NEARLY_WHOLE) return '';
  if (path.length > 0) return ', which follows the face';
  return face === null
    ? ', which stands still: no face was found to follow, so some of the picture is not shown'
    : '';
}

/** Only what is cropped can be chosen: a tall picture moves up and down in a square, and not across. */
function missedPlace({ sources: [source], output, reframe }: EDL, { x, y }: Partial<Reframe>): string {
  if (!source) return '';
  const { crop } = frameFit(source, output, reframe);
  if (y === undefined && crop.h < 1)
    return 'This picture is as wide as the frame and cropped above and below, so "focus" is top, center or bottom';
  if (x === undefined && crop.w < 1)
    return 'This picture is as high as the frame and cropped at its sides, so "focus" is left, center or right';
  return '';
}

const TO_SHOULDERS = 1.5;

/** As high or as low as it was named, as long as the head stays in view with its hair and shoulders. */
function withHead(y: number, { sources: [source], output, reframe }: EDL): number {
  const { face } = reframe;
  if (!source || !face) return y;
  const { h } = frameFit(source, output, reframe).crop;
  const [highest, lowest] = [face.y + TO_SHOULDERS * face.h - h / 2, face.y - HAIR * face.h + h / 2];
  return highest < lowest ? clamp(y, highest, lowest) : y;
}

export function setFormat(
  edl: EDL,
  format: unknown,
  { mode = edl.reframe.mode, ...place }: Partial<Reframe> = {},
): Edited {
  const { output } = edl;
  const { fps } = output;
  const { id, width, height } =
    format === output.format ? { ...output, id: output.format } : resolveFormat(format, fps);
  // A place that was chosen stays.
  const isChosen = place.x !== undefined || place.y !== undefined;
  const chosen = isChosen && { path: [], others: [], width: undefined, height: undefined, ...place };
  const reframe: Reframe = { ...edl.reframe, mode, ...chosen };
  const framed = { ...edl, reframe, output: { format: id, width, height, fps } };
  const wrongWay = isChosen && mode === 'fill' && missedPlace(framed, place);
  if (wrongWay) return { edl, did: wrongWay, isMissing: true };
  if (place.y !== undefined && place.x === undefined) reframe.y = withHead(place.y, framed);
  const framing =
    mode === 'fit'
      ? 'with the whole picture showing'
      : `cropped to fill the frame${isChosen && !place.width ? '' : cropNote(framed)}`;
  return { edl: framed, did: `Made it ${id} (${width}×${height}), ${framing}` };
}

const TURNS = [undefined, 90, 180, 270] as const;

/** Both are degrees, clockwise. */
export function turnedBy(turn: QuarterTurn | undefined, degrees: QuarterTurn): QuarterTurn | undefined {
  return TURNS[(((turn ?? 0) + degrees) / 90) % TURNS.length];
}

/** A video that has the recording's shape keeps it. Whoever is in the picture has to be looked for again. */
export function turnPicture(edl: EDL, degrees: QuarterTurn): Edited {
  const isOnSide = degrees !== 180;
  const turned = (source: FootageSource): FootageSource => ({
    ...source,
    ...(isOnSide && { width: source.height, height: source.width }),
    turn: turnedBy(source.turn, degrees),
  });
  const { output, reframe } = edl;
  const size = { width: output.height, height: output.width };
  const way = { 90: '90° to the right', 180: 'by 180°', 270: '90° to the left' }[degrees];
  return {
    edl: {
      ...edl,
      sources: edl.sources.map(turned),
      reframe: { mode: reframe.mode, x: 0.5, y: 0.5 },
      ...(isOnSide && keepsShape(edl) && { output: ownSize(size, output.fps) }),
    },
    did: `Turned the picture ${way}`,
  };
}

export function setCaptions(
  edl: EDL,
  { enabled = true, style, position, scale }: CaptionPrefs & { enabled?: boolean } = {},
): Edited {
  const captions = {
    ...edl.captions,
    enabled,
    ...(style && { style }),
    ...(position && { position }),
    ...(isFiniteNumber(scale) && { scale: clamp(scale, 0.8, 1.3) }),
  };
  return {
    edl: { ...edl, captions },
    did: enabled ? "Added captions from what's said" : 'Took the captions off',
  };
}

/** What is wished for where nobody is heard. */
export const nothingToCaption = (edl: EDL): Edited => ({
  edl,
  did: 'There are no captions to add, because nobody is heard speaking in this recording',
  isMissing: true,
});

/** `keys` are those of the line's words, such as "v1:12". */
export function editCaptionLine(edl: EDL, keys: readonly string[], text: string): Edited {
  const edits = { ...edl.captions.edits, ...Object.fromEntries(lineEditToWords(keys, text)) };
  return { edl: { ...edl, captions: { ...edl.captions, edits } }, did: 'Changed the caption text' };
}

/** Where a part of the source's picture lies in the frame. */
export const inFrame = ({ x, y, w, h }: Box, { crop, dest }: FrameFit): Box => ({
  x: dest.x + ((x - crop.x) / crop.w) * dest.w,
  y: dest.y + ((y - crop.y) / crop.h) * dest.h,
  w: (w / crop.w) * dest.w,
  h: (h / crop.h) * dest.h,
});

/** Where the faces are in the frame, that which is seen most before the others. */
export function facesInFrame({ sources, output, reframe }: EDL): Box[] {
  const [source] = sources;
  const { face, others = [] } = reframe;
  if (!source || !face) return [];
  const fit = frameFit(source, output, reframe);
  return [face, ...others].map((box) => inFrame(box, fit));
}

/** How far down the frame the head reaches. */
function faceSpan(edl: EDL): Stretch | null {
  const [face] = facesInFrame(edl);
  return face ? [face.y - HAIR * face.h, face.y + face.h] : null;
}

type Stretch = readonly [from: number, to: number];

const overlap = ([from, to]: Stretch, other: Stretch) =>
  Math.max(0, Math.min(to, other[1]) - Math.max(from, other[0]));

const CAPTION_LINES = 2.5;

/** Below, unless that is where the face is. */
export function captionPlace(edl: EDL): NonNullable<CaptionPrefs['position']> {
  const { output, captions } = edl;
  const face = faceSpan(edl);
  if (captions.position || !face) return captions.position ?? 'bottom';
  const { width, height } = output;
  const { top, bottom } = captionSafeArea(width, height);
  const lines = CAPTION_LINES * captionTypeShare(output) * Math.min(width, height) * (captions.scale ?? 1);
  const covered = (from: number) => overlap(face, [from / height, (from + lines) / height]);
  return covered(height - bottom - lines) > covered(top) ? 'top' : 'bottom';
}

/** These follow the length of a video, and have places of their own. */
const FITTED: readonly TemplateId[] = ['progress_bar', 'end_card'];
export const isFitted = ({ t }: Pick<EdlOverlay, 't'>) => FITTED.includes(t);

function nextOverlayId({ overlays }: EDL): string {
  return `o${Math.max(0, ...overlays.map(({ id }) => Number(id.slice(1)) || 0)) + 1}`;
}

export type NewOverlay = Omit<EdlOverlay, 'id'> & { id?: string };

function whatIs({ t, slots }: NewOverlay): string {
  if (t === 'image_focus') return 'the picture';
  if (t === 'lower_third' && !slots.title) return 'a name';
  const use = TEMPLATE_DEFS[t].use.split(/[,(]/, 1)[0]?.trim() ?? '';
  return /^(?:an?|the|how) /.test(use) ? use : `a ${use}`;
}

export function addOverlay(edl: EDL, overlay: NewOverlay): Edited {
  const { t, untilMs } = overlay;
  const template = TEMPLATE_IDS.includes(t) ? TEMPLATE_DEFS[t] : undefined;
  if (!template) return { edl, did: `There is no graphic called ${t}` };
  const id = overlay.id ?? nextOverlayId(edl);
  const usual = clamp(overlay.durMs, template.min_sec * 1000, template.max_sec * 1000);
  const durMs = Math.round(untilMs === undefined ? usual : template.min_sec * 1000);
  const others = edl.overlays.filter((other) => other.id !== id);
  const overlays = [...others, { ...overlay, id, durMs }].sort((one, other) => one.atMs - other.atMs);
  return { edl: { ...edl, overlays }, did: `Added ${whatIs(overlay)}` };
}

/** The text or the logo of a graphic, wherever and how large it stands. A name stays the same with another role. */
function shownIn({ t, slots }: EdlOverlay): string | undefined {
  const { name, title, value, label, image } = slots;
  const isLasting = t !== 'image_focus' && (name ?? title ?? value ?? image) !== undefined;
  return isLasting ? JSON.stringify([t, name ?? title, value, label, image]) : undefined;
}

/**
 * A graphic that a change has added takes the place of an earlier one that shows the same, as when a name is to stay
 * longer. What was not said anew of it stays as it was. Those that were added together all stay.
 */
export function withoutTwins(before: EDL, after: EDL): EDL {
  const earlier = new Map(before.overlays.map((overlay) => [overlay.id, shownIn(overlay)]));
  const added = after.overlays.filter(({ id }) => !earlier.has(id)).map(shownIn);
  const overlays = after.overlays.flatMap((overlay): EdlOverlay[] => {
    const shown = shownIn(overlay);
    if (shown === undefined) return [overlay];
    if (earlier.has(overlay.id)) return added.includes(shown) ? [] : [overlay];
    const twin = before.overlays.find((other) => earlier.get(other.id) === shown);
    const place = overlay.slots.pos === 'auto' ? twin?.slots.pos : undefined;
    const slots = { ...twin?.slots, ...overlay.slots, ...(place !== undefined && { pos: place }) };
    return [{ ...overlay, slots }];
  });
  return { ...after, overlays };
}

export function setFades(edl: EDL, fades: Fades): Edited {
  const { inMs, outMs } = fades;
  const ways = [inMs && `in over ${inSeconds(inMs)}`, outMs && `out over ${inSeconds(outMs)}`];
  return {
    edl: { ...edl, fades: { ...edl.fades, ...fades } },
    did: `Its picture and sound fade ${ways.filter(Boolean).join(' and ')}`,
  };
}

/** All of them when none is named. */
export function removeOverlay(edl: EDL, id?: string): Edited {
  const overlays = id ? edl.overlays.filter((overlay) => overlay.id !== id) : [];
  return { edl: { ...edl, overlays }, did: id ? 'Removed that graphic' : 'Removed the graphics' };
}
