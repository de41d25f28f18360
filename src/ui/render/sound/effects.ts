// Which effects a video's events are heard as: events that fall together become one, and quick series climb.
import type { SoundEvent } from '../../../shared/video-render/port-messages.ts';

const MERGE_SECONDS = 0.12;
const SERIES_SECONDS = 1.2;
const SIDE = 0.4;

const GAINS: Record<string, number> = {
  pop: 0.42,
  tick: 0.22,
  whoosh: 0.18,
  sweep: 0.16,
  thunk: 0.32,
  riser: 0.22,
  impact: 0.35,
};
/** An unknown type sounds as a pop, so it is as loud as one. */
const USUAL_GAIN = 0.42;

export interface Effect extends SoundEvent {
  /** The place in a quick series of the same type. */
  step: number;
}

export function mergeEvents(events: readonly SoundEvent[], fps: number): Effect[] {
  const inOrder = events
    .filter(({ f }) => Number.isFinite(f) && f >= 0)
    .toSorted((a, b) => a.f - b.f || (a.type < b.type ? -1 : Number(a.type > b.type)));
  const kept: Effect[] = [];
  const lastOfType = new Map<string, Effect>();
  for (const event of inOrder) {
    const last = lastOfType.get(event.type);
    const apart = last ? event.f - last.f : Infinity;
    if (last && apart < MERGE_SECONDS * fps) {
      last.gain = Math.max(last.gain ?? 1, event.gain ?? 1);
      if (event.dur !== undefined) last.dur = Math.max(last.dur ?? 0, event.dur);
      continue;
    }
    const effect = { ...event, step: last && apart < SERIES_SECONDS * fps ? last.step + 1 : 0 };
    kept.push(effect);
    lastOfType.set(event.type, effect);
  }
  return kept;
}

export function effectGain({ type, gain = 1 }: SoundEvent): number {
  return (GAINS[type] ?? USUAL_GAIN) * Math.min(1.5, Math.max(0, gain));
}

/** The later pops and ticks of a series go from side to side; everything else comes from the middle. */
export function pansOf(effects: readonly Effect[]): number[] {
  let side = -SIDE;
  return effects.map(({ type, step }) =>
    step > 0 && (type === 'pop' || type === 'tick') ? (side = -side) : 0,
  );
}
