// Where the agent's clips are played, and how fast and loud.
import { speechRateOf, type PlaybackCommand } from '../../../../shared/agent/listening.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { Slot } from '../../../../shared/basics/slot.ts';

/** The page that plays. Without one, the Windows voice speaks. */
export const voicePlayer = new Slot<{
  /** A WAV file in Base64. Clips are played in the order they come. */
  play(wav: string): void;
  control(command: PlaybackCommand): void;
}>('voicePlayer');

export function setSpeechRate(value: unknown): number {
  const rate = speechRateOf(value);
  voicePlayer.current?.control({ type: 'rate', value: rate });
  return rate;
}

export function setSpeechVolume(value: unknown): number {
  const volume = clamp(Number(value) || 1, 0.2, 2);
  voicePlayer.current?.control({ type: 'volume', value: volume });
  return volume;
}
