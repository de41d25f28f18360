// The overlay's lines as SVG paths: the slightly wavy one around the screen, and the trail behind the pen.
import type { Point } from '../geometry/rect.ts';
import { EDGE_WAVE_PX } from './state.ts';

const CORNER_RADIUS_PX = 26;
const EDGE_INSET_PX = 3;
const SAMPLE_SPACING_PX = 8;
const WAVE_RADIANS_PER_PX = 0.05;
const QUARTER_TURN = Math.PI / 2;

/** The length that the page declares for the edge, whatever the size of the screen. */
export const EDGE_PATH_LENGTH = 1000;

/** A side or a corner. `at` gives, for a share of its length, the centre that it keeps its radius from. */
interface Stretch {
  length: number;
  at(share: number): Point & { outwardAngle: number };
}

function polyline(points: readonly Point[]): string {
  return points
    .map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x.toFixed(1)} ${y.toFixed(1)}`)
    .join(' ');
}

/** Clockwise from the top side. */
function stretchesAround(centres: readonly Point[], radius: number): Stretch[] {
  return centres.flatMap((from, side): Stretch[] => {
    const to = centres[(side + 1) % centres.length] ?? from;
    const outwardAngle = (side - 1) * QUARTER_TURN;
    return [
      {
        length: Math.hypot(to.x - from.x, to.y - from.y),
        at: (share) => ({
          x: from.x + (to.x - from.x) * share,
          y: from.y + (to.y - from.y) * share,
          outwardAngle,
        }),
      },
      {
        length: radius * QUARTER_TURN,
        at: (share) => ({ ...to, outwardAngle: outwardAngle + QUARTER_TURN * share }),
      },
    ];
  });
}

export function edgePath(width: number, height: number): string {
  const radius = Math.max(0, Math.min(CORNER_RADIUS_PX, Math.min(width, height) / 2 - EDGE_INSET_PX));
  const near = EDGE_INSET_PX + radius;
  const right = Math.max(EDGE_INSET_PX, width - EDGE_INSET_PX) - radius;
  const bottom = Math.max(EDGE_INSET_PX, height - EDGE_INSET_PX) - radius;
  const cornerCentres = [
    { x: near, y: near },
    { x: right, y: near },
    { x: right, y: bottom },
    { x: near, y: bottom },
  ];

  const samples: Point[] = [];
  let travelled = 0;
  for (const stretch of stretchesAround(cornerCentres, radius)) {
    const cuts = Math.max(1, Math.round(stretch.length / SAMPLE_SPACING_PX));
    for (let cut = 0; cut <= cuts; cut++) {
      const { x, y, outwardAngle } = stretch.at(cut / cuts);
      const reach = radius + EDGE_WAVE_PX * Math.sin(WAVE_RADIANS_PER_PX * travelled);
      samples.push({ x: x + reach * Math.cos(outwardAngle), y: y + reach * Math.sin(outwardAngle) });
      travelled += stretch.length / cuts;
    }
  }
  return `${polyline(samples)} Z`;
}

/** One dash of that share of the edge, and a gap for the rest. */
export function signalDashArray(fraction: number): string {
  const dash = Math.max(1, Math.round(fraction * EDGE_PATH_LENGTH));
  return `${dash} ${EDGE_PATH_LENGTH - dash}`;
}

export function trailPath(points: readonly Point[]): string {
  return points.length < 2 ? '' : polyline(points);
}
