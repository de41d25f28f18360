// Where the agent's clips are played, and how fast and loud.
import { speechRateOf, type PlaybackCommand } from '../../../../shared/agent/listening.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { getSettings } from '../../../core/store/settings.ts';

const LONGEST_WAIT_SECONDS = 30;

/** The page that plays. Without one, the Windows voice speaks. */
export const voicePlayer = new Slot<{
  /** A WAV file in Base64. Clips are played in the order they come. */
  play(wav: string): void;
  control(command: PlaybackCommand): void;
}>('voicePlayer');

/** Aborted by the next change of the speed. */
let rateChange = new AbortController();

export function setSpeechRate(value: unknown): number {
  const rate = speechRateOf(value);
  voicePlayer.current?.control({ type: 'rate', value: rate });
  rateChange.abort();
  rateChange = new AbortController();
  return rate;
}

/** Waits for as long as a clip plays at the user's speed, which may change meanwhile. Rejects when it is hushed. */
export async function playingTime(seconds: number, hushed: AbortSignal): Promise<void> {
  let left = Math.min(seconds, LONGEST_WAIT_SECONDS) * SECOND_MS;
  while (left > 0) {
    const rate = speechRateOf(getSettings().agentVoiceSpeed);
    const startedAt = Date.now();
    await sleep(left / rate, AbortSignal.any([hushed, rateChange.signal])).catch(() =>
      hushed.throwIfAborted(),
    );
    left -= (Date.now() - startedAt) * rate;
  }
}

export function setSpeechVolume(value: unknown): number {
  const volume = clamp(Number(value) || 1, 0.2, 2);
  voicePlayer.current?.control({ type: 'volume', value: volume });
  return volume;
}
