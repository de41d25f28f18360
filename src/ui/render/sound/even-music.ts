// Songs begin quietly. Under somebody who speaks, that would not be heard.
import { clamp } from '../../../shared/basics/numbers.ts';
import { fromDecibels } from './ducking.ts';
import { SOUND_RATE } from './filters.ts';
import { heardPowers, HOP_SECONDS, loudnessOf } from './loudness.ts';

const WINDOW_SECONDS = 2;
const MOST_DB = 10;
/** What lies further under the rest is a pause of the song, or its end. */
const SILENT_DB = 20;

/** Brings the quiet parts of a song up to its usual level. */
export function liftQuietParts(channels: readonly Float32Array[]): void {
  const powers = heardPowers(channels);
  const hops = Math.round(WINDOW_SECONDS / HOP_SECONDS);
  const usual = loudnessOf(powers);
  const gains = Array.from({ length: Math.ceil(powers.length / hops) }, (_, index) => {
    const under = usual - loudnessOf(powers.slice(index * hops, (index + 1) * hops));
    return under > SILENT_DB ? 1 : fromDecibels(clamp(under, 0, MOST_DB));
  });
  if (gains.every((gain) => gain === 1)) return;
  const length = WINDOW_SECONDS * SOUND_RATE;
  for (const samples of channels)
    for (let at = 0; at < samples.length; at++) {
      const place = Math.max(0, at / length - 0.5);
      const before = Math.floor(place);
      const gain = gains[before] ?? 1;
      samples[at] = (samples[at] ?? 0) * (gain + (place - before) * ((gains[before + 1] ?? gain) - gain));
    }
}
