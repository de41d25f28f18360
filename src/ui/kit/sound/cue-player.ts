// Plays the sound cues. A page has one set of preferences and one audio output for all of them.
import {
  EARCONS,
  earconGain,
  scaledPeak,
  SOUND_DEFAULTS,
  soundPrefsFrom,
  type EarconName,
  type SoundSettings,
  type Tone,
} from '../../../shared/audio/earcons.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { dorvane } from '../bridge.ts';

/** An exponential ramp can neither start nor end at 0. */
const NEARLY_SILENT = 0.0001;
const ATTACK_SECONDS = 0.012;
const TAIL_SECONDS = 0.02;

let earconPrefs = SOUND_DEFAULTS;
let output: AudioContext | undefined;

export function applySoundSettings(settings: SoundSettings): void {
  earconPrefs = soundPrefsFrom(settings);
}

export function followSoundSettings(): Unsubscribe {
  dorvane.settings.get().then(applySoundSettings, () => undefined);
  return dorvane.settings.onChanged(applySoundSettings);
}

function earconAudioContext(): AudioContext | undefined {
  try {
    output ??= new AudioContext();
  } catch {
    return undefined;
  }
  if (output.state === 'suspended') output.resume().catch(() => undefined);
  return output;
}

/** Opens the output ahead of the first cue, which would otherwise come late. */
export function warmEarcons(): void {
  earconAudioContext();
}

/** Answers the time at which the tone ends. */
function scheduleTone(context: AudioContext, tone: Tone, gain: number, start: number): number {
  const end = start + tone.durationMs / SECOND_MS;
  const oscillator = new OscillatorNode(context, { type: tone.type });
  oscillator.frequency.setValueAtTime(tone.from, start);
  if (tone.to !== tone.from) oscillator.frequency.exponentialRampToValueAtTime(tone.to, end);
  const envelope = new GainNode(context);
  envelope.gain
    .setValueAtTime(NEARLY_SILENT, start)
    .exponentialRampToValueAtTime(Math.max(2 * NEARLY_SILENT, scaledPeak(tone, gain)), start + ATTACK_SECONDS)
    .exponentialRampToValueAtTime(NEARLY_SILENT, end);
  oscillator.connect(envelope).connect(context.destination);
  oscillator.start(start);
  oscillator.stop(end + TAIL_SECONDS);
  return end;
}

export function playEarcon(name: EarconName, enabled = earconPrefs.enabled): void {
  const gain = earconGain(name, { enabled, volume: earconPrefs.volume });
  const context = gain > 0 ? earconAudioContext() : undefined;
  if (!context) return;
  try {
    let start = context.currentTime;
    for (const tone of EARCONS[name]) start = scheduleTone(context, tone, gain, start);
  } catch {
    // The rest of the cue is dropped: nothing waits for a sound.
  }
}
