// Who speaks in a Wrap.
import type { WrapSpeaker } from '../../../../shared/meetings/speakers.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

export function speakerKey({ personId, speaker }: Pick<MeetSegment, 'personId' | 'speaker'>): string {
  return personId ? `id:${personId}` : `name:${speaker}`;
}

/** Whoever spoke longest comes first. */
export function speakersIn({ segments }: Wrap): WrapSpeaker[] {
  const speakers = new Map<string, WrapSpeaker>();
  for (const segment of segments) {
    const { personId, speaker: name, start, end } = segment;
    const key = speakerKey(segment);
    const known = speakers.get(key) ?? { key, name, personId, segments: 0, firstAt: start, speakingMs: 0 };
    speakers.set(key, {
      ...known,
      segments: known.segments + 1,
      firstAt: Math.min(known.firstAt, start),
      speakingMs: known.speakingMs + Math.max(0, end - start),
    });
  }
  return [...speakers.values()].sort(
    (one, other) => other.speakingMs - one.speakingMs || one.firstAt - other.firstAt,
  );
}
