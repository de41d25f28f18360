// Stretches of which no words came although something may have been said there.
import { clock } from '../transcript/clock.ts';

export interface MissingStretch {
  /** Milliseconds on the recording's own clock. */
  from: number;
  to: number;
  /** A clause without a full stop. */
  reason: string;
}

/** In order of time, with neighbours that failed alike made one. */
export function joinMissing(stretches: readonly MissingStretch[]): MissingStretch[] {
  const joined: MissingStretch[] = [];
  for (const stretch of stretches.toSorted((one, other) => one.from - other.from)) {
    const last = joined.at(-1);
    if (last && last.reason === stretch.reason && stretch.from <= last.to)
      last.to = Math.max(last.to, stretch.to);
    else joined.push({ ...stretch });
  }
  return joined;
}

/** One sentence for the model, or nothing when all is there. */
export function missingText(stretches: readonly MissingStretch[]): string {
  const parts = joinMissing(stretches).map(
    ({ from, to, reason }) => `${clock(from)}–${clock(to)} (${reason})`,
  );
  return parts.length > 0 ? `The words of ${parts.join(', ')} are missing.` : '';
}
