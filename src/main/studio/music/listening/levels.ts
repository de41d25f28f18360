// How loud an ear is, whether it carries anything, and what to tell the user when neither does.
import { peakOf, rmsOf } from '../../../../shared/audio/levels.ts';
import { joined, type Said, said } from '../../../../shared/language/said.ts';
import { SONG_SAMPLE_RATE, type SongCapture, type SongSource } from '../../../../shared/song/listening.ts';

const SILENCE_FLOOR = 0.0015;
/** Below this the microphone hears something, but hardly the song. */
export const MIC_LOW = 0.012;

export const LOUDER = said('Play it louder or closer to the microphone');

export type EarState = 'unavailable' | 'no-samples' | 'digital-silence' | 'silent' | 'quiet' | 'clear';

interface Level {
  samples: number;
  rms: number;
  peak: number;
  /** Every sample is exactly 0, as from a source that plays nothing at all. */
  digitalZero: boolean;
}

function measureLevel(samples: Float32Array): Level {
  const peak = peakOf(samples);
  return {
    samples: samples.length,
    rms: rmsOf(samples),
    peak,
    digitalZero: samples.length > 0 && peak === 0,
  };
}

type Heard = Pick<SongCapture, 'pcm' | 'error' | 'track'>;

export function earState(capture: Heard | null | undefined, ear: SongSource): EarState {
  if (!capture || capture.error) return 'unavailable';
  const { samples, rms, digitalZero } = measureLevel(capture.pcm);
  if (samples === 0) return 'no-samples';
  if (digitalZero) return 'digital-silence';
  if (rms < SILENCE_FLOOR) return 'silent';
  return ear === 'microphone' && rms < MIC_LOW ? 'quiet' : 'clear';
}

export function hasSignal(state: EarState): boolean {
  return state === 'quiet' || state === 'clear';
}

/** For the log. */
export function describeChannel(capture: Heard | null | undefined, ear: SongSource): string {
  if (!capture) return 'unavailable';
  if (capture.error) return `unavailable (${capture.error})`;
  const { samples, rms, peak } = measureLevel(capture.pcm);
  const seconds = `${(samples / SONG_SAMPLE_RATE).toFixed(1)}s`;
  const track = capture.track ? `, track ${capture.track}` : '';
  const level = `level ${rms.toFixed(4)}`;
  const texts: Record<EarState, string> = {
    unavailable: 'unavailable',
    'no-samples': `empty (no samples arrived${track})`,
    'digital-silence': `silent (digital zero over ${seconds}${track})`,
    silent: `silent (${level}, peak ${peak.toFixed(4)}, ${seconds}${track})`,
    quiet: `quiet, ${level} (${seconds})`,
    clear: `${level} (${seconds})`,
  };
  return texts[earState(capture, ear)];
}

export function playsNothing(loopback: EarState): boolean {
  return loopback === 'digital-silence' || loopback === 'silent';
}

/** For a capture in which neither ear has signal. */
export function silenceReason(loopback: EarState, microphone: EarState): Said {
  if (microphone === 'unavailable') {
    return playsNothing(loopback)
      ? said('Nothing is playing on this PC, and the microphone could not be opened')
      : said('I could not listen to this PC or the microphone');
  }
  const nothing = playsNothing(loopback)
    ? said('Nothing is playing on this PC.')
    : said("I could not hear this PC's sound, and the microphone heard nothing.");
  return joined([nothing, LOUDER]);
}
