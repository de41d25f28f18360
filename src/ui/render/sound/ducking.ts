// Lowering one sound while somebody speaks.

export type Region = readonly [start: number, end: number];

const DOWN_SECONDS = 0.12;
const UP_SECONDS = 0.25;

export interface GainPoint {
  at: number;
  gain: number;
  /** Reached by a straight line from the point before. */
  isRamp: boolean;
}

/** Sorted, with those joined that lie less than `rest` seconds apart: as a rule, those between which the sound could not come up. */
export function joinRegions(regions: readonly Region[], rest = DOWN_SECONDS + UP_SECONDS): Region[] {
  const joined: [number, number][] = [];
  for (const [start, end] of regions.toSorted((a, b) => a[0] - b[0])) {
    const last = joined.at(-1);
    if (last && start - last[1] < rest) last[1] = Math.max(last[1], end);
    else joined.push([start, end]);
  }
  return joined;
}

/** `normal` outside the regions and `ducked` inside them. */
export function duckingPoints(regions: readonly Region[], normal: number, ducked: number): GainPoint[] {
  const points = joinRegions(regions).flatMap(([start, end]) => [
    { at: Math.max(0, start - DOWN_SECONDS), gain: normal, isRamp: false },
    { at: Math.max(0, start), gain: ducked, isRamp: true },
    { at: end, gain: ducked, isRamp: false },
    { at: end + UP_SECONDS, gain: normal, isRamp: true },
  ]);
  return [{ at: 0, gain: normal, isRamp: false }, ...points];
}

export function applyPoints(gain: AudioParam, points: readonly GainPoint[]): void {
  for (const { at, gain: value, isRamp } of points) {
    if (isRamp) gain.linearRampToValueAtTime(value, at);
    else gain.setValueAtTime(value, at);
  }
}

export function fromDecibels(decibels: number): number {
  return 10 ** (decibels / 20);
}
