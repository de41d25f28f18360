// A logo stays for long, and somebody may come under it, as where the picture zooms in. It stands in another corner then.
import { stopwatch } from '../../../shared/basics/time.ts';
import { meets, type Rect } from '../scenes/geometry.ts';

/** Who is seen at a moment of the video, in pixels of the frame. */
export interface Seen {
  ms: number;
  faces: readonly Rect[];
}

interface Span {
  startMs: number;
  endMs: number;
}

/** Where the logo stands for a while. */
export interface LogoMove extends Span {
  box: Rect;
}

/** It does not come back for less. */
const REST_MS = 3000;

/** How far a logo goes for a corner where it hides less. */
const HIDES = 4;

/**
 * The box itself if nothing is there, or else the nearest corner without anything. At the top it rather stays there.
 * `hidden` tells how much of the picture it hides at a place.
 */
export function freeCorner(
  box: Rect,
  area: Rect,
  taken: readonly Rect[],
  hidden: (place: Rect) => number = () => 0,
): Rect | undefined {
  const corners = [area.y, area.y + area.h - box.h].flatMap((y) =>
    [area.x, area.x + area.w - box.w].map((x) => ({ ...box, x, y })),
  );
  const away = ({ x, y }: Rect) => Math.abs(x - box.x) / area.w + (2 * Math.abs(y - box.y)) / area.h;
  const costs = new Map([box, ...corners].map((place) => [place, away(place) + HIDES * hidden(place)]));
  const best = [...costs.keys()].toSorted((one, other) => (costs.get(one) ?? 0) - (costs.get(other) ?? 0));
  return best.find((place) => !taken.some((other) => meets(place, other)));
}

/** From the last moment at which the place was free until it is free again. */
function timesCovering(box: Rect, seen: readonly Seen[], { startMs, endMs }: Span): Span[] {
  const times: Span[] = [];
  for (const [at, { faces }] of seen.entries()) {
    if (!faces.some((face) => meets(box, face))) continue;
    const from = Math.max(startMs, seen[at - 1]?.ms ?? startMs);
    const to = Math.min(endMs, seen[at + 1]?.ms ?? endMs);
    const last = times.at(-1);
    if (last && from - last.endMs < REST_MS) last.endMs = to;
    else times.push({ startMs: from, endMs: to });
  }
  return times;
}

/** `taken` is what stands there all the time, and `seen` is of that span. Where no corner is free, the logo stays, and `covering` has that time. */
export function moveLogo(
  home: Rect,
  area: Rect,
  taken: readonly Rect[],
  seen: readonly Seen[],
  span: Span,
): { moves: LogoMove[]; covering: Span[] } {
  const moves: LogoMove[] = [];
  const covering: Span[] = [];
  for (const time of timesCovering(home, seen, span)) {
    const then = seen.filter(({ ms }) => time.startMs <= ms && ms <= time.endMs);
    const box = freeCorner(home, area, [...taken, ...then.flatMap(({ faces }) => faces)]);
    if (box) moves.push({ ...time, box });
    else covering.push(time);
  }
  return { moves, covering };
}

const cornerOf = ({ x, y, w, h }: Rect, area: Rect) =>
  `at the ${y + h / 2 < area.y + area.h / 2 ? 'top' : 'bottom'} ${x + w / 2 < area.x + area.w / 2 ? 'left' : 'right'}`;

const timeOf = ({ startMs, endMs }: Span) => `from ${stopwatch(startMs)} to ${stopwatch(endMs)}`;

/** Goes on from "at the top left". */
export function tellMoves({ moves, covering }: ReturnType<typeof moveLogo>, area: Rect): string {
  const moved = moves.map((move) => `, but ${timeOf(move)} ${cornerOf(move.box, area)}, off a face`);
  const covered = covering.map((time) => `, over a face ${timeOf(time)}, when no corner is free`);
  return [...moved, ...covered].join('');
}

/** The moment to look at: where it moved or covers somebody, or else where somebody is nearest to it. */
export function tellingMoment(
  home: Rect,
  seen: readonly Seen[],
  { moves, covering }: ReturnType<typeof moveLogo>,
): number | undefined {
  const [time] = [...covering, ...moves];
  if (time) return (time.startMs + time.endMs) / 2;
  const distance = (face: Rect) =>
    Math.hypot(face.x + face.w / 2 - home.x - home.w / 2, face.y + face.h / 2 - home.y - home.h / 2);
  const near = seen.flatMap(({ ms, faces }) => faces.map((face) => ({ ms, away: distance(face) })));
  return near.toSorted((one, other) => one.away - other.away)[0]?.ms;
}
