// Puts the graphics over a recording where they cover neither the captions nor a face, once all of it can be measured.
import { clamp } from '../../../shared/basics/numbers.ts';
import { asString } from '../../../shared/basics/records.ts';
import { readAmount } from '../../../shared/documents/amount.ts';
import type { Box } from '../../../shared/video/footage/edl.ts';
import { captionTheme } from '../../../shared/video/captions/theme.ts';
import type { ResolvedOverlay } from '../../../shared/video/footage/resolve-edl.ts';
import { resolveFormat } from '../../../shared/video/formats.ts';
import { setStyles } from '../drawing/elements.ts';
import { type Rect, type SceneGeometry, sceneGeometry } from '../scenes/geometry.ts';
import { logoArea } from '../scenes/overlays/logo-overlay.ts';
import type { StagePlayer } from '../stage/stage-player.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { CaptionLayer } from './caption-layer.ts';
import { detailUnder, largestPlace, roomBeside, type Surroundings, whereabouts } from './free-place.ts';
import { freeCorner, type LogoMove, moveLogo, type Seen, tellingMoment, tellMoves } from './logo-moves.ts';
import type { FootagePayload } from './overlay-storyboard.ts';

export interface GraphicPlace {
  id: string;
  /** For a sentence: "at the top". */
  where: string;
  /** The moment of the video that shows best whether it stands well. */
  ms?: number;
}

/** A graphic that changes its place as the video goes on. */
export interface MovingGraphic {
  root: HTMLElement;
  size: number;
  home: Rect;
  moves: readonly LogoMove[];
}

function standAt(root: HTMLElement, { x, y }: Rect, size: number): void {
  setStyles(root, { left: x / size, top: y / size });
}

export function poseMoving(moving: readonly MovingGraphic[], ms: number): void {
  for (const { root, size, home, moves } of moving)
    standAt(root, moves.find(({ startMs, endMs }) => startMs <= ms && ms < endMs)?.box ?? home, size);
}

/** A closing card has no other place than the free one. */
const isChosen = ({ t, slots }: ResolvedOverlay) =>
  t !== 'end_card' && !['', 'auto'].includes(asString(slots.pos));

/** A face is found to a little below the chin. */
const TO_CHIN = 0.95;

function geometryOf({ width, height }: FootagePayload['resolved']): SceneGeometry {
  return sceneGeometry(width, height, resolveFormat(`${width}x${height}`).orientation);
}

const onFrameOf =
  ({ width, height }: FootagePayload['resolved']) =>
  ({ x, y, w, h }: Box): Rect => ({
    x: x * width,
    y: y * height,
    w: w * width,
    h: TO_CHIN * h * height,
  });

function surroundings({ resolved, face, others = [] }: FootagePayload): Surroundings {
  const { width, height } = resolved;
  const dest = resolved.segments[0]?.dest;
  const onFrame = onFrameOf(resolved);
  return {
    frame: { width, height },
    area: geometryOf(resolved),
    ...(face && { face: onFrame(face) }),
    others: others.map(onFrame),
    ...(dest && dest.h < 1 && { picture: { x: 0, y: dest.y * height, w: width, h: dest.h * height } }),
  };
}

/** The graphics with the room that their texts have beside a face. */
export function withRoom(payload: FootagePayload): ResolvedOverlay[] {
  const room = roomBeside(surroundings(payload));
  return payload.resolved.overlays.map((overlay) =>
    room && overlay.t === 'title_overlay' ? { ...overlay, slots: { ...overlay.slots, room } } : overlay,
  );
}

/**
 * A short text is as large as the room that it finds. The letters of a title may grow to those of a large number, which
 * in turn shrinks at most to half. Words do not grow as far as a figure.
 */
const [LARGEST, LARGEST_WORDS] = [2.5, 1.5];
/** From the largest down to a little more than a small one, by tenths. Below 1 only what has no room otherwise. */
const SIZES = Array.from({ length: 20 }, (_, step) => (10 * LARGEST - step) / 10);

/** A price, a share, a date: one number with its unit. */
function isFigure({ slots }: ResolvedOverlay): boolean {
  const unit = readAmount(asString(slots.title))?.unit;
  return unit !== undefined && !unit.includes(' ');
}

const isOfWords = (overlay: ResolvedOverlay) =>
  overlay.t === 'title_overlay' && overlay.slots.size !== 'small' && !isFigure(overlay);

/** A little smaller than captions. */
const SMALL = 0.5;

/** A logo rather becomes smaller than that it leaves its corner. */
const LOGO_SIZES = [1, 0.85, 0.7, 0.55];

function sizesOf(overlay: ResolvedOverlay): readonly number[] {
  if (overlay.t === 'logo') return LOGO_SIZES;
  if (overlay.slots.size === 'small') return [SMALL];
  if (overlay.t === 'stat_callout') return SIZES.map((size) => size / LARGEST).filter((size) => size >= 0.5);
  if (overlay.t !== 'title_overlay') return [1];
  return isOfWords(overlay) ? SIZES.filter((size) => size <= LARGEST_WORDS) : SIZES;
}

interface Graphic {
  overlay: ResolvedOverlay;
  root: HTMLElement;
  /** Where it stands without anything around it. */
  usual: Rect;
  around: Surroundings;
}

/** Titles of words have one size, as the items of a list should. */
function sizeOfWords(graphics: readonly Graphic[]): number {
  const sizes = graphics
    .filter(({ overlay }) => isOfWords(overlay))
    .map(
      ({ overlay, usual, around }) => largestPlace(usual, around, isChosen(overlay), sizesOf(overlay)).size,
    );
  return Math.min(LARGEST_WORDS, ...sizes);
}

/** A name stands between its person and the captions, and never under these. */
const toFoot = (captions: Rect, height: number): Rect =>
  captions.y > height / 2 ? { ...captions, h: height - captions.y } : captions;

/** A name stands under its person, where only one is seen. */
function underPerson(usual: Rect, { area, face, others = [] }: Surroundings): Rect {
  if (!face || others.length > 0) return usual;
  const middle = face.x + face.w / 2;
  return { ...usual, x: Math.max(area.x, clamp(usual.x, middle - usual.w, middle)) };
}

/** Its corners lie nearer to the edge, and it keeps off whole heads. */
const aroundLogo = ({ resolved }: FootagePayload, { face, others = [] }: Surroundings) => ({
  area: logoArea(geometryOf(resolved)),
  face: undefined,
  others: [],
  graphics: face ? [face, ...others] : others,
});

function measureGraphics(stage: StagePlayer, payload: FootagePayload, theme: StageTheme): Graphic[] {
  const { resolved, captions } = payload;
  const fixed = surroundings(payload);
  const layer = new CaptionLayer(stage.stage, captionTheme(theme, fixed.frame, captions));
  layer.setLines(captions.enabled ? resolved.captions : []);
  try {
    return stage.slots.flatMap(({ ts, layer: scene }) => {
      const overlay = resolved.overlays.find(({ id }) => id === ts.id);
      const root = scene.querySelector<HTMLElement>('.ov');
      if (!overlay || !root || overlay.t === 'progress_bar') return [];
      const { offsetLeft: x, offsetTop: y, offsetWidth: w, offsetHeight: h } = root;
      const captioned = layer.boxWithin(overlay.startMs, overlay.endMs);
      const around = {
        ...fixed,
        ...(overlay.t === 'logo' && aroundLogo(payload, fixed)),
        captions: captioned && overlay.t === 'lower_third' ? toFoot(captioned, resolved.height) : captioned,
        detail: overlay.t === 'logo' ? undefined : payload.detail?.[overlay.t],
        isTitle: overlay.t === 'title_overlay' || overlay.t === 'stat_callout',
        isNear: overlay.t === 'title_overlay',
        isCentred: overlay.t === 'end_card',
      };
      const alone = { x, y, w, h };
      const isName = overlay.t === 'lower_third' && !isChosen(overlay);
      return [{ overlay, root, usual: isName ? underPerson(alone, fixed) : alone, around }];
    });
  } finally {
    layer.destroy();
  }
}

/** Of the frame's height. Whatever touched a logo would look like a part of it. */
const BESIDE_LOGO = 0.025;

function withGap({ x, y, w, h }: Rect, { height }: FootagePayload['resolved']): Rect {
  const gap = BESIDE_LOGO * height;
  return { x: x - gap, y: y - gap, w: w + 2 * gap, h: h + 2 * gap };
}

export function arrangeGraphics(
  stage: StagePlayer,
  payload: FootagePayload,
  theme: StageTheme,
): { places: GraphicPlace[]; moving: MovingGraphic[] } {
  const all = measureGraphics(stage, payload, theme);
  const isLogo = ({ overlay }: Graphic) => overlay.t === 'logo';
  // What comes for a while keeps off what stays.
  const measured = [...all.filter(isLogo), ...all.filter((graphic) => !isLogo(graphic))];
  const wordSize = sizeOfWords(measured);
  /** The last of a kind, and how far its middle went from where it stands as a rule. */
  const places = new Map<string, { box: Rect; aside: number }>();
  const placed: LogoMove[] = [];
  const moving: MovingGraphic[] = [];
  const allSeen = (payload.seen ?? []).map(({ ms, faces }): Seen => ({
    ms,
    faces: faces.map(onFrameOf(payload.resolved)),
  }));
  const arranged = measured.map(({ overlay, root, usual, around: alone }) => {
    const { id, t, startMs, endMs } = overlay;
    const beside = placed
      .filter((other) => other.startMs < endMs && startMs < other.endMs)
      .map(({ box }) => box);
    const around = { ...alone, graphics: [...(alone.graphics ?? []), ...beside] };
    // Those of a kind stand in one place, unless different ones were chosen.
    const place = `${t} ${isChosen(overlay) ? asString(overlay.slots.pos) : ''}`;
    const before = places.get(place);
    const row = before && {
      ...usual,
      x: usual.x + before.aside,
      y: before.box.y + (before.box.h - usual.h) / 2,
    };
    const sizes = isOfWords(overlay) ? [wordSize] : sizesOf(overlay);
    const isFirm = isChosen(overlay) || row !== undefined;
    const { box, size } = largestPlace(
      row ?? usual,
      { ...around, isNear: alone.isNear && !row },
      isFirm,
      sizes,
    );
    places.set(place, { box, aside: box.x + box.w / 2 - usual.x - usual.w / 2 });
    setStyles(root, { zoom: String(size) });
    if (t !== 'logo') {
      standAt(root, box, size);
      placed.push({ startMs, endMs, box });
      return { id, where: whereabouts(box, around) };
    }
    const { area, captions } = around;
    const taken = [...beside, ...(captions ? [captions] : [])];
    const seen = allSeen.filter(({ ms }) => startMs <= ms && ms < endMs);
    const faces = seen.flatMap((moment) => moment.faces);
    // One that may stand anywhere stays where nobody ever comes, if there is such a corner.
    const hidden = (place: Rect) =>
      detailUnder(place, { frame: payload.resolved, detail: payload.detail?.logo });
    const home = (!isChosen(overlay) && freeCorner(box, area, [...taken, ...faces], hidden)) || box;
    const moved = moveLogo(home, area, taken, seen, overlay);
    standAt(root, home, size);
    moving.push({ root, size, home, moves: moved.moves });
    for (const stay of [{ startMs, endMs, box: home }, ...moved.moves])
      placed.push({ ...stay, box: withGap(stay.box, payload.resolved) });
    const where = whereabouts(home, around) + tellMoves(moved, area);
    return { id, where, ms: tellingMoment(home, seen, moved) };
  });
  return { places: arranged, moving };
}
