// Which name the call gave while a line was spoken, and how far to trust it.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { Stretch } from './timeline.ts';

/** How far each kind of evidence is trusted. */
export const SOURCE_WEIGHT = {
  /** The platform itself names the speaker. No reader gives this yet. */
  platform: 1,
  'active-speaker': 0.92,
  caption: 0.88,
  'self-intro': 0.8,
} as const;

export type SpanSource = keyof typeof SOURCE_WEIGHT;

/** A stretch of the meeting in which somebody was named as speaking. */
export interface SpeakerSpan extends Stretch {
  name: string;
  source: SpanSource;
}

interface Coverage {
  name: string;
  /** In ms. */
  covered: number;
  source: SpanSource;
}

export interface Attribution {
  name: string | null;
  confidence: number;
  source: SpanSource | null;
}

/** What a line that is as much another's keeps of its confidence. */
const CONTESTED_SHARE = 0.55;

/** One entry for each name, the one that covers most first. */
function overlaps(segment: Stretch, spans: readonly SpeakerSpan[]): Coverage[] {
  const length = Math.max(1, segment.end - segment.start);
  const byName = new Map<string, Coverage>();
  for (const { name, start, end, source } of spans) {
    const overlap = Math.min(segment.end, end) - Math.max(segment.start, start);
    if (overlap <= 0) continue;
    const known = byName.get(name);
    const trusted = known && SOURCE_WEIGHT[known.source] >= SOURCE_WEIGHT[source] ? known.source : source;
    byName.set(name, { name, covered: (known?.covered ?? 0) + overlap, source: trusted });
  }
  return [...byName.values()]
    .map((coverage) => ({ ...coverage, covered: Math.min(length, coverage.covered) }))
    .sort((one, other) => other.covered - one.covered);
}

export function attribute(segment: Stretch, spans: readonly SpeakerSpan[]): Attribution {
  const [best, second] = overlaps(segment, spans);
  if (!best) return { name: null, confidence: 0, source: null };
  const share = best.covered / Math.max(1, segment.end - segment.start);
  const margin = second ? clamp((best.covered - second.covered) / Math.max(1, best.covered), 0, 1) : 1;
  const confidence = share * SOURCE_WEIGHT[best.source] * (CONTESTED_SHARE + (1 - CONTESTED_SHARE) * margin);
  return { name: best.name, confidence: clamp(confidence, 0, 1), source: best.source };
}
