// Finds where a graphic covers neither the captions nor a face, and as little else as can be that is to be seen.
import { clamp, sum } from '../../../shared/basics/numbers.ts';
import { bottomOf, BUTTONS, overlap, type Rect, TALL } from '../scenes/geometry.ts';

/** Everything in pixels of the frame. */
export interface Surroundings {
  frame: { width: number; height: number };
  /** Where graphics stand as a rule. */
  area: Rect;
  /** As it is found: from just above the brows to the chin. */
  face?: Rect;
  /** With as many lines as they have while the graphic stands. */
  captions?: Rect;
  /** Of others who are seen beside that one. */
  others?: readonly Rect[];
  /** The picture of the recording, where it does not fill the frame. A title stands beside it. */
  picture?: Rect;
  /** Those that stand at the same time, and have their places. */
  graphics?: readonly Rect[];
  /** How much there is to see in each part of the frame while the graphic stands, row by row, from 0 to 1. */
  detail?: readonly (readonly number[])[];
  /** It has large letters and no ground, as captions have. */
  isTitle?: boolean;
  /** The place that was chosen for it is a part of the picture, in which it finds the best spot. */
  isNear?: boolean;
  /** It goes only up or down. */
  isCentred?: boolean;
}

/** Of the frame's height, between a graphic and what it stands beside. */
const GAP = 0.012;
/** Likewise, between the captions and a title, which would look like a line of them. */
const CAPTION_GAP = 0.045;
/** As near to the edge as anything may stand. Players draw over more of it, mostly below. */
const EDGE = 0.03;
/** How far the forehead, and the hair with it, reach above a face as it is found, as shares of it. */
const [FOREHEAD, HAIR] = [0.3, 0.5];
/** From the brows, or from the eyes, to below the mouth, likewise. */
const FEATURES = { fromBrows: 0.08, fromEyes: 0.15, to: 0.82 };

/** What speaks against covering something wholly. */
const COST = {
  text: 100,
  /** By a title. */
  nearCaptions: 2,
  features: 10,
  /** Only by what stands in a firm place. */
  brows: 1.5,
  /** With the forehead. */
  face: 3,
  head: 1.5,
  body: 0.75,
  buttons: 3,
  detail: 4,
  belowArea: 10,
  away: 0.4,
  /** By a name, which belongs low in the picture. */
  nameAway: 1,
};

/** How much of the box lies on the other. */
function share(box: Rect, other: Rect | undefined): number {
  if (!other) return 0;
  const { w, h } = overlap(box, other);
  return w > 0 && h > 0 ? (w * h) / (box.w * box.h) : 0;
}

const shareOfAll = (box: Rect, others: readonly Rect[]) => sum(others.map((other) => share(box, other)));

/** A text is rather smaller than that it hides more. */
const CALM = 0.22;

/** A part with less is a wall or a lawn. */
const EVEN = 0.2;

/** How much the box hides of what is to be seen, up to 1. A little of it, as a word of some writing, is much already. */
export function detailUnder(
  box: Rect,
  { frame: { width, height }, detail = [] }: Pick<Surroundings, 'frame' | 'detail'>,
): number {
  const gap = GAP * height;
  const around = { x: box.x - gap, y: box.y - gap, w: box.w + 2 * gap, h: box.h + 2 * gap };
  const under = sum(
    detail.flatMap((row, down) =>
      row.map((full, across) => {
        const [w, h] = [width / row.length, height / detail.length];
        const part = { x: across * w, y: down * h, w, h };
        return full > EVEN ? ((full - EVEN) / (1 - EVEN)) ** 2 * share(around, part) : 0;
      }),
    ),
  );
  return Math.sqrt(under);
}

/** The face with so much of what is above it. */
const headOf = (face: Rect, above = HAIR): Rect => ({
  ...face,
  y: face.y - above * face.h,
  h: (1 + above) * face.h,
});
/** As wide as the shoulders. */
const bodyOf = ({ x, y, w, h }: Rect): Rect => ({ x: x - 0.75 * w, y: y + h, w: 2.5 * w, h: 3 * h });
const featuresOf = (face: Rect, from = FEATURES.fromBrows): Rect => ({
  ...face,
  y: face.y + from * face.h,
  h: (FEATURES.to - from) * face.h,
});

/** Hair and ears beside a face, as a share of it. */
const TEMPLE = 0.15;
/** A narrower strip has no room for a text. */
const LEAST_STRIP = 0.2;

/** How wide a text may be to stand beside the face in a wide frame. Undefined where there is no room. */
export function roomBeside({ frame: { width, height }, area, face }: Surroundings): number | undefined {
  if (!face || width <= height) return undefined;
  const temple = TEMPLE * face.w;
  const room = Math.max(face.x - temple - area.x, area.x + area.w - face.x - face.w - temple);
  return room >= LEAST_STRIP * width ? room : undefined;
}

/** Players draw over the lower end of a frame that fills a screen, and over no other. */
function lowestIn({ frame: { width, height }, area }: Pick<Surroundings, 'frame' | 'area'>): number {
  const fillsScreen = width > height || height >= TALL * width;
  return fillsScreen ? bottomOf(area) : (1 - EDGE) * height;
}

/** What of the others' faces nothing may lie on. */
const keptFree = (others: readonly Rect[], isFirm: boolean): readonly Rect[] =>
  isFirm ? others.map((face) => featuresOf(face, FEATURES.fromEyes)) : others;

/** Where it is tried, from one side of the area to the other. */
const STEPS = Array.from({ length: 13 }, (_, step) => step / 12);

/** How much more a place weighs that was chosen, or that others of its kind have. */
const FIRMNESS = 5;

/**
 * `usual` is the box where it stands without anything around it. From a firm place it goes only as far as it has to, for
 * captions, eyes and mouth.
 */
export function freePlace(usual: Rect, around: Surroundings, isFirm = false): Rect {
  const { frame, area, face, others = [], captions, graphics = [], isTitle, isCentred } = around;
  const { width, height } = frame;
  const gap = GAP * height;
  const edge = EDGE * height;
  const features = face && featuresOf(face);
  const people = face ? [face, ...others] : others;
  const heads = people.map((person) => headOf(person));
  const faces = people.map((person) => headOf(person, FOREHEAD));
  const eyesAndMouth = face && featuresOf(face, FEATURES.fromEyes);
  const isUpright = height >= TALL * width;
  const buttons = isUpright ? { x: 0, y: 0, w: width, h: BUTTONS * height } : undefined;
  const bodies = isTitle ? people.map(bodyOf) : [];

  const lowest = lowestIn({ frame, area });
  const texts = [...graphics, ...(captions ? [captions] : []), ...keptFree(others, isFirm)];
  const captionGap = CAPTION_GAP * height;
  const nearCaptions =
    isTitle && captions
      ? { ...captions, y: captions.y - captionGap, h: captions.h + 2 * captionGap }
      : undefined;
  const beside = [...texts, ...heads, ...faces, features, eyesAndMouth].flatMap((other) =>
    other ? [other.y - gap - usual.h, bottomOf(other) + gap] : [],
  );
  if (nearCaptions) beside.push(nearCaptions.y - usual.h, bottomOf(nearCaptions));
  const rows = [
    usual.y,
    Math.max(area.y, buttons?.h ?? 0),
    edge,
    ...STEPS.map((step) => area.y + step * (area.h - usual.h)),
    ...beside,
  ];
  const columns = isCentred
    ? [usual.x]
    : [usual.x, ...STEPS.map((step) => area.x + step * (area.w - usual.w))];

  const costOf = (box: Rect) => {
    const below = bottomOf(box) - lowest;
    const away = Math.abs(box.x - usual.x) / width + Math.abs(box.y - usual.y) / height;
    const texted = COST.text * shareOfAll(box, texts) + COST.nearCaptions * share(box, nearCaptions);
    if (isFirm)
      return (
        texted +
        COST.features * share(box, eyesAndMouth) +
        COST.brows * share(box, features) +
        FIRMNESS * COST.away * away
      );
    return (
      texted +
      COST.features * share(box, features) +
      COST.face * shareOfAll(box, faces) +
      COST.head * shareOfAll(box, heads) +
      COST.body * shareOfAll(box, bodies) +
      // What has a ground of its own is read anywhere, and rather keeps its usual place than to spare a fold of a shirt.
      COST.detail * (isTitle ? detailUnder(box, around) : detailUnder(box, around) ** 2 / 2) +
      COST.buttons * share(box, buttons) +
      (COST.belowArea * Math.max(0, below)) / box.h +
      (isTitle ? COST.away : COST.nameAway) * away
    );
  };
  let [best, least] = [usual, costOf(usual)];
  for (const row of rows)
    for (const x of columns) {
      const box = { ...usual, x, y: clamp(row, edge, height - edge - usual.h) };
      const cost = costOf(box);
      if (cost < least) [best, least] = [box, cost];
    }
  return best;
}

/** Less of a face is hardly seen to be covered. */
const SEEN = 0.05;
const GRID = Array.from({ length: 16 }, (_, at) => (at + 0.5) / 16);

/** How much of the box lies on the oval of a face, forehead and all, or of the head. `part` of it is given by its rows. */
function shareOfFace(box: Rect, face: Rect, part = { from: -FOREHEAD, to: 1 }): number {
  const above = Math.max(FOREHEAD, -part.from);
  const [wide, high] = [face.w / 2, ((1 + above) * face.h) / 2];
  const [across, down] = [face.x + wide, bottomOf(face) - high];
  const covered = GRID.flatMap((row) => {
    const y = box.y + row * box.h;
    const isInPart = y >= face.y + part.from * face.h && y <= face.y + part.to * face.h;
    return isInPart
      ? GRID.filter((column) => {
          const x = box.x + column * box.w;
          return ((x - across) / wide) ** 2 + ((y - down) / high) ** 2 <= 1;
        })
      : [];
  });
  return covered.length / GRID.length ** 2;
}

const isOverHair = (box: Rect, face: Rect | undefined) =>
  face !== undefined && shareOfFace(box, face, { from: -HAIR, to: 0 }) > SEEN;

/** For rounding. */
const NOTHING = 0.001;

/** Whether a graphic covers nobody and no text, and lies where graphics may. In a firm place it only spares eyes and mouth. */
function isFree(box: Rect, around: Surroundings, isFirm: boolean): boolean {
  const { frame, area, face, others = [], captions, graphics = [] } = around;
  const isUpright = frame.height >= TALL * frame.width;
  const top = (isUpright ? BUTTONS : EDGE) * frame.height;
  const texts = [...graphics, ...(captions ? [captions] : []), ...keptFree(others, isFirm)];
  return (
    box.w <= (roomBeside(around) ?? area.w) + 1 &&
    box.y >= top - 1 &&
    bottomOf(box) <= lowestIn({ frame, area }) + 1 &&
    texts.every((text) => share(box, text) === 0) &&
    (!face || (isFirm ? share(box, featuresOf(face)) : share(box, face) + shareOfFace(box, face)) < NOTHING)
  );
}

/** Where a stretch of a room begins with its new length: at the same end, or else about its middle. */
function startOf(from: number, length: number, after: number, start: number, room: number): number {
  const isAt = (one: number, other: number) => Math.abs(one - other) < 1;
  const [isAtStart, isAtEnd] = [isAt(from, start), isAt(from + length, start + room)];
  if (isAtStart === isAtEnd) return from + (length - after) / 2;
  return isAtStart ? start : start + room - after;
}

/** As far as the area allows. What stands outside it already, as another of its kind did, may stay there. */
function resized({ x, y, w, h }: Rect, size: number, area: Rect): Rect {
  const [wide, high] = [size * w, size * h];
  const [left, top] = [startOf(x, w, wide, area.x, area.w), startOf(y, h, high, area.y, area.h)];
  return {
    x: clamp(left, area.x, Math.max(area.x, area.x + area.w - wide)),
    y: clamp(top, Math.min(area.y, y), Math.max(area.y, area.y + area.h - high)),
    w: wide,
    h: high,
  };
}

/** Of the frame. What goes further has left the place that was chosen. */
const LEFT = 0.15;

/**
 * The free place of the largest of those sizes that has one to itself, near the usual one if that is firm; or of the last.
 * A title stands beside a picture that does not fill the frame, where it fits there.
 */
export function largestPlace(
  usual: Rect,
  { picture, ...around }: Surroundings,
  isFirm: boolean,
  sizes: readonly number[],
): { box: Rect; size: number } {
  if (!picture || !around.isTitle || isFirm) return largestIn(usual, around, isFirm, sizes);
  const beside = { ...around, graphics: [...(around.graphics ?? []), picture] };
  const place = largestIn(usual, beside, isFirm, sizes);
  return isFree(place.box, beside, isFirm) ? place : largestIn(usual, around, isFirm, sizes);
}

function largestIn(
  usual: Rect,
  around: Surroundings,
  isFirm: boolean,
  sizes: readonly number[],
): { box: Rect; size: number } {
  const { width, height } = around.frame;
  const places = sizes.map((size) => {
    const wanted = resized(usual, size, around.area);
    const isThere = ({ x, y }: Rect) =>
      Math.abs(y - wanted.y) < LEFT * height && Math.abs(x - wanted.x) < LEFT * width;
    const best = isFirm && !around.isNear ? undefined : freePlace(wanted, around);
    const box = best && (!isFirm || isThere(best)) ? best : freePlace(wanted, around, isFirm);
    return { size, box, isFree: isFree(box, around, isFirm), isThere: isThere(box) };
  });
  const free = places.filter((place) => place.isFree);
  const near = isFirm ? free.filter(({ isThere }) => isThere) : [];
  const wanted = near.length > 0 ? near : free;
  const clear = wanted.filter(({ box }) => !isOverHair(box, around.face));
  const calm = clear.find(({ size, box }) => size >= 1 && detailUnder(box, around) < CALM);
  // One that is smaller than usual has to hide as much less.
  const worth = ({ size, box }: (typeof places)[number]) => Math.min(1, size) - detailUnder(box, around);
  const [best] = clear.toSorted((one, other) => worth(other) - worth(one));
  return calm ?? best ?? wanted[0] ?? places.at(-1) ?? { box: usual, size: 1 };
}

/** "at the top, over the hair" */
export function whereabouts(box: Rect, { frame, face, captions }: Surroundings): string {
  const near = (GAP + CAPTION_GAP) * frame.height;
  const isNear = (distance: number) => distance >= 0 && distance <= near;
  const middle = (box.y + box.h / 2) / frame.height;
  const across = (box.x + box.w / 2) / frame.width;
  const isBeside = frame.width > frame.height && Math.abs(across - 0.5) > 0.17;
  const row = isBeside ? `on the ${across < 0.5 ? 'left' : 'right'}` : 'in the middle';
  const height = middle < 0.38 ? 'at the top' : middle > 0.62 ? 'at the bottom' : row;
  const isAbove = captions && isNear(captions.y - bottomOf(box));
  const isBelow = captions && isNear(box.y - bottomOf(captions));
  const corner = isBeside && height !== row ? `${height} ${across < 0.5 ? 'left' : 'right'}` : height;
  const place = isAbove ? 'just above the captions' : isBelow ? 'just below the captions' : corner;
  if (!face) return place;
  const { fromEyes: from, to } = FEATURES;
  if (shareOfFace(box, face, { from, to }) > SEEN) return `${place}, over part of the face`;
  // That of a tilted head is found to well below its chin.
  if (shareOfFace(box, face, { from: -FOREHEAD / 2, to: 0.9 }) > SEEN)
    return `${place}, over the ${box.y + box.h / 2 < face.y + face.h / 2 ? 'forehead' : 'chin'}`;
  return isOverHair(box, face) ? `${place}, over the hair` : place;
}
