// Nothing calls it yet: the safest way to work a region of the screen, and the sentences for when there is none. Pure.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { centre, fresh, type ScreenRegion } from './regions.ts';

/** The least confidence for a click. */
const POINTER_FLOOR = 0.75;
const LABELS_LISTED = 5;

export type ApproachPlan = { why: string } & (
  | { approach: 'keyboard'; ref: number }
  | { approach: 'pointer'; point: Point }
  | { approach: 'handoff' | 'reobserve' }
);

const handOff = (why: string): ApproachPlan => ({ approach: 'handoff', why });
const lookAgain = (why: string): ApproachPlan => ({ approach: 'reobserve', why });

export function approach(region: ScreenRegion | null, now: number, attempt = 0): ApproachPlan {
  if (!region) return handOff('nothing on screen matched, and guessing at a position is not worth the risk');
  const { label, ref, confidence } = region;
  if (ref !== null) {
    return {
      approach: 'keyboard',
      ref,
      why: `"${label}" has a control behind it, so it is invoked rather than clicked`,
    };
  }
  if (!fresh(region, now)) {
    return attempt === 0
      ? lookAgain(
          'the picture of the screen is older than it should be — looking again before touching anything',
        )
      : handOff('the screen kept changing faster than it could be read, so this is over to you');
  }
  const percent = Math.round(confidence * 100);
  if (confidence < POINTER_FLOOR) {
    return handOff(
      `"${label}" is only ${percent}% certain and there is no control behind it, so this is over to you`,
    );
  }
  return {
    approach: 'pointer',
    point: centre(region.box),
    why: `clicking "${label}" at ${percent}% — ${region.why}`,
  };
}

/** @public Nothing calls it yet */
export function afterFailure(attempt: number, what: string): ApproachPlan {
  return attempt === 0
    ? lookAgain(`${what} — looking again, once, in case the screen was mid-render`)
    : handOff(`${what}, and looking again did not change it. Over to you rather than round again.`);
}

/** What to tell the user about a target that was not found. */
export function blindNote(regions: readonly ScreenRegion[], name: string): string {
  const reachable = regions.filter(({ ref }) => ref !== null).slice(0, LABELS_LISTED);
  if (reachable.length > 0) {
    const labels = reachable.map(({ label }) => `"${label}"`).join(', ');
    return `I could not find "${name}" on screen. What I can see and reach is ${labels}.`;
  }
  return regions.length > 0
    ? `I can see words on this screen but nothing behind them — this application publishes nothing I can act on, so "${name}" would be a guess at a position.`
    : `I cannot see anything on this screen — no text and no controls — so "${name}" is not something I can find from here.`;
}
