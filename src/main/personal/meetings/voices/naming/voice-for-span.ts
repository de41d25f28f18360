// The voice behind a stretch of a recording.
import type { Stretch } from '../../speakers/timeline.ts';
import type { VoiceTurn } from '../records.ts';

export interface VoiceShare {
  /** The id of the voice; null when none is heard. */
  voice: string | null;
  /** How far the stretch is its own, from 0 to 1. */
  share: number;
}

export function voiceForSpan({ start, end }: Stretch, turns: readonly VoiceTurn[]): VoiceShare {
  const heard = new Map<string, number>();
  let total = 0;
  for (const turn of turns) {
    const ms = Math.min(end, turn.end) - Math.max(start, turn.start);
    if (ms <= 0) continue;
    heard.set(turn.voice, (heard.get(turn.voice) ?? 0) + ms);
    total += ms;
  }
  let [voice, most]: [string | null, number] = [null, 0];
  for (const [candidate, ms] of heard) if (ms > most) [voice, most] = [candidate, ms];
  return { voice, share: voice === null ? 0 : most / Math.max(total, Math.max(1, end - start) / 2) };
}
