// The short tones that tell the user, without looking, what dictation and the agent are doing.
import { clamp } from '../basics/numbers.ts';
import { asNumber, isOneOf } from '../basics/records.ts';

export interface Tone {
  /** The pitch sweeps between these, in Hz. */
  from: number;
  to: number;
  durationMs: number;
  peakGain: number;
  type: 'sine' | 'triangle';
}

const PLAYED_EARCONS = ['start', 'stop', 'done', 'wake', 'heard', 'error'] as const;

/** The cues outside `PLAYED_EARCONS` may be asked for, and stay silent. */
export type EarconName =
  | (typeof PLAYED_EARCONS)[number]
  | 'appear'
  | 'dismiss'
  | 'refused'
  | 'step'
  | 'proved'
  | 'advance';

function tone(
  from: number,
  to: number,
  durationMs: number,
  peakGain: number,
  type: Tone['type'] = 'sine',
): Tone {
  return { from, to, durationMs, peakGain, type };
}

export const EARCONS: Record<EarconName, readonly Tone[]> = {
  start: [tone(660, 880, 90, 0.05), tone(880, 1180, 110, 0.045)],
  stop: [tone(760, 520, 130, 0.045)],
  done: [tone(880, 880, 70, 0.035), tone(1320, 1320, 90, 0.03)],
  wake: [tone(587, 587, 80, 0.06), tone(880, 880, 150, 0.055)],
  heard: [tone(880, 587, 120, 0.045)],
  error: [tone(420, 380, 90, 0.05, 'triangle'), tone(320, 280, 130, 0.05, 'triangle')],
  appear: [],
  dismiss: [],
  refused: [],
  step: [],
  proved: [],
  advance: [],
};

export interface SoundPrefs {
  enabled: boolean;
  volume: number;
}

export interface SoundSettings {
  dictationSounds?: unknown;
  soundVolume?: unknown;
}

export const SOUND_DEFAULTS: SoundPrefs = { enabled: true, volume: 0.5 };
const MAX_PEAK = 0.3;
const LOUDNESS = 2.5;

export function soundPrefsFrom({ dictationSounds, soundVolume }: SoundSettings): SoundPrefs {
  return {
    enabled: dictationSounds !== false,
    volume: clamp(asNumber(soundVolume, SOUND_DEFAULTS.volume), 0, 1),
  };
}

export function earconGain(name: EarconName, { enabled, volume }: SoundPrefs): number {
  return enabled && isOneOf(name, PLAYED_EARCONS) ? clamp(volume, 0, 1) * 2 * LOUDNESS : 0;
}

export function scaledPeak({ peakGain }: Tone, gain: number): number {
  return Math.min(MAX_PEAK, peakGain * gain);
}
