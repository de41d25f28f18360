// Moves a cropped frame with the face, as somebody behind the camera would: it rests while the face is near its middle.
import { clamp } from '../../basics/numbers.ts';
import type { Box, FacePlace } from './edl.ts';

/** How far from the middle the face may go before the frame moves, as a share of the frame. */
const PLAY = 0.12;
/** So many places before and after one make its movement smooth. */
const SMOOTH = 2;

/** Where the crop begins at a moment of the source. */
export type CropStop = FacePlace;

const average = (numbers: readonly number[]) =>
  numbers.reduce((total, number) => total + number, 0) / Math.max(1, numbers.length);

/** Where the crop begins on one axis, of which it shows `share`. */
function steady(places: readonly number[], share: number): number[] {
  let middle = places[0] ?? 0.5;
  const held = places.map((place) => (middle = clamp(middle, place - PLAY * share, place + PLAY * share)));
  return held.map((_, at) => {
    // As many on either side, or the frame would lag behind at both ends.
    const around = Math.min(SMOOTH, at, held.length - 1 - at);
    const smooth = average(held.slice(at - around, at + around + 1));
    return clamp(smooth - share / 2, 0, 1 - share);
  });
}

/** Between two looks nobody crosses a whole frame: the recording has cut to another picture. */
function splitAtCuts(path: readonly FacePlace[], { w, h }: Box): FacePlace[][] {
  const shots: FacePlace[][] = [];
  for (const place of path) {
    const last = shots.at(-1)?.at(-1);
    const isSame = last && Math.abs(place.x - last.x) <= w && Math.abs(place.y - last.y) <= h;
    if (isSame) shots.at(-1)?.push(place);
    else shots.push([place]);
  }
  return shots;
}

export function followFace(path: readonly FacePlace[], crop: Box): CropStop[] {
  const shots = splitAtCuts(path, crop).map((shot) => {
    const across = steady(
      shot.map(({ x }) => x),
      crop.w,
    );
    const down = steady(
      shot.map(({ y }) => y),
      crop.h,
    );
    return shot.map(({ ms }, at): CropStop => ({ ms, x: across[at] ?? crop.x, y: down[at] ?? crop.y }));
  });
  return shots.flatMap((shot, at) => {
    const [before, first, last, after] = [shots[at - 1]?.at(-1), shot[0], shot.at(-1), shots[at + 1]?.[0]];
    if (!first || !last) return [];
    return [
      ...(before ? [{ ...first, ms: (before.ms + first.ms) / 2 }] : []),
      ...shot,
      ...(after ? [{ ...last, ms: (last.ms + after.ms) / 2 }] : []),
    ];
  });
}

/** The stops that decide what is shown from one moment to another. */
export function stopsWithin(stops: readonly CropStop[], inMs: number, outMs: number): CropStop[] {
  const first = stops.findLastIndex(({ ms }) => ms <= inMs);
  const last = stops.findIndex(({ ms }) => ms >= outMs);
  return stops.slice(Math.max(0, first), last === -1 ? undefined : last + 1);
}

export function cropAt(crop: Box, stops: readonly CropStop[], ms: number): Box {
  const before = stops.findLast((stop) => stop.ms <= ms) ?? stops[0];
  const after = stops.find((stop) => stop.ms > ms) ?? before;
  if (!before || !after) return crop;
  const part = after.ms > before.ms ? clamp((ms - before.ms) / (after.ms - before.ms), 0, 1) : 0;
  const between = (from: number, to: number) => from + (to - from) * part;
  return { ...crop, x: between(before.x, after.x), y: between(before.y, after.y) };
}
