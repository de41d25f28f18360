// The wake word's hidden page. It draws nothing, and streams what the microphone hears to the main process.
import { useEffect } from 'react';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { WAKE_HOP_SAMPLES, WAKE_SAMPLE_RATE } from '../../../shared/wake/wake.ts';
import { dorvane } from '../../kit/bridge.ts';
import { openRawMicrophone, stopTracks } from '../../kit/sound/microphone.ts';
import { tapSamples } from '../../kit/sound/pcm-tap.ts';
import { SoundGate } from './sound-gate.ts';

/** Without loudspeakers to feed, the samples can be worked through hop by hop. */
const LISTENING_ONLY: AudioContextOptions & { sinkId: { type: 'none' } } = {
  sampleRate: WAKE_SAMPLE_RATE,
  latencyHint: WAKE_HOP_SAMPLES / WAKE_SAMPLE_RATE,
  sinkId: { type: 'none' },
};

/** There is no second try: switching the wake word off and on opens a new window. */
function streamMicrophone(): () => void {
  let stream: MediaStream | undefined;
  let context: AudioContext | undefined;
  let released = false;

  function release(): void {
    released = true;
    stopTracks(stream);
    context?.close().catch(() => undefined);
  }

  async function open(): Promise<void> {
    stream = await openRawMicrophone();
    if (released) return release();
    context = new AudioContext(LISTENING_ONLY);
    if (context.sampleRate !== WAKE_SAMPLE_RATE) {
      console.error(
        `[wake] audio device is ${context.sampleRate} Hz, not ${WAKE_SAMPLE_RATE} Hz — wake word disabled`,
      );
      return release();
    }
    const gate = new SoundGate();
    await tapSamples(context, stream, WAKE_HOP_SAMPLES, (hop) => {
      for (const sent of gate.pass(hop)) dorvane.wake.hop(sent);
    });
  }

  open().catch((error: unknown) => {
    if (!released) console.error(`[wake] microphone unavailable: ${errorMessage(error)}`);
    release();
  });
  return release;
}

export function WakeListenerWindow() {
  useEffect(() => streamMicrophone(), []);
  return null;
}
