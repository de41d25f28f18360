// Finds a sound for each moment of a video that deserves one.
import type { SoundEntry } from '../library/entry.ts';
import type { SoundPick } from '../ranking/pick.ts';
import { rankEntries } from '../ranking/rank-entries.ts';
import { layersOf, type MomentKind, type MomentLayer } from '../rules/moments.ts';
import type { Taste } from '../taste/boost.ts';
import { findMoments, thin } from './moments.ts';
import { type SoundTimeline, speakingAt } from './timeline.ts';

export interface CueLayer extends Pick<MomentLayer, 'role' | 'want'> {
  /** The best first. Empty when nothing fits. */
  picks: SoundPick[];
}

export interface Cue {
  id: string;
  atMs: number;
  kind: MomentKind;
  reason: string;
  underSpeech: boolean;
  layers: CueLayer[];
}

export async function spot(
  timeline: SoundTimeline,
  entries: readonly SoundEntry[],
  { perLayer = 3, taste }: { perLayer?: number; taste?: Taste } = {},
): Promise<Cue[]> {
  /** What led the last cue of the same kind, which would be noticed if it came again. */
  const lastLead = new Map<string, string>();
  const cues: Cue[] = [];
  for (const [index, { t, kind, reason }] of thin(findMoments(timeline)).entries()) {
    const underSpeech = speakingAt(timeline, t);
    const layers: CueLayer[] = [];
    for (const layer of layersOf(kind, underSpeech)) {
      const place = `${kind} ${layer.role}`;
      const before = lastLead.get(place);
      const picks = await rankEntries(
        entries,
        {
          words: layer.words,
          moment: kind,
          layer,
          underSpeech,
          exclude: new Set(before ? [before] : []),
        },
        { limit: perLayer, taste },
      );
      if (picks[0]) lastLead.set(place, picks[0].entry.id);
      layers.push({ role: layer.role, want: layer.want, picks });
    }
    cues.push({ id: `c${index + 1}`, atMs: Math.round(t * 1000), kind, reason, underSpeech, layers });
  }
  return cues;
}
