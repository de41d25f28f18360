// The wake word's hidden page. It draws nothing, and streams what the microphone hears to the main process.
import { useEffect } from 'react';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { unlessAborted } from '../../../shared/basics/time.ts';
import { WAKE_HOP_SAMPLES, WAKE_SAMPLE_RATE } from '../../../shared/wake/wake.ts';
import { dorvane } from '../../kit/bridge.ts';
import { listeningContext } from '../../kit/sound/listening-context.ts';
import {
  openRawMicrophone,
  stopTracks,
  waitForMicrophone,
  watchMicrophone,
} from '../../kit/sound/microphone.ts';
import { tapSamples } from '../../kit/sound/pcm-tap.ts';
import { SoundGate } from './sound-gate.ts';

/** The samples are worked through hop by hop. */
const HOP_BY_HOP: AudioContextOptions = {
  sampleRate: WAKE_SAMPLE_RATE,
  latencyHint: WAKE_HOP_SAMPLES / WAKE_SAMPLE_RATE,
};

/** Until the microphone is lost or the window closes. False when it cannot be listened to. */
async function listen(microphone: MediaStream, closed: AbortSignal): Promise<boolean> {
  const context = listeningContext(HOP_BY_HOP);
  try {
    if (context.sampleRate !== WAKE_SAMPLE_RATE) {
      console.error(
        `[wake] audio device is ${context.sampleRate} Hz, not ${WAKE_SAMPLE_RATE} Hz — wake word disabled`,
      );
      return false;
    }
    const lost = new Promise<void>((onLost) => watchMicrophone(microphone, { onLost }));
    const gate = new SoundGate();
    await tapSamples(context, microphone, WAKE_HOP_SAMPLES, (hop) => {
      for (const sent of gate.pass(hop)) dorvane.wake.hop(sent);
    });
    await unlessAborted(lost, closed, undefined);
    return true;
  } finally {
    stopTracks(microphone);
    context.close().catch(() => undefined);
  }
}

/**
 * When there is no microphone at the start there is no second try: switching the wake word off and on opens a new window.
 * One that is lost later, such as a headset's, gives way to another.
 */
async function streamMicrophone(closed: AbortSignal): Promise<void> {
  let microphone: MediaStream | null = await openRawMicrophone();
  while (microphone && (await listen(microphone, closed)))
    microphone = await waitForMicrophone(openRawMicrophone, closed);
}

export function WakeListenerWindow() {
  useEffect(() => {
    const closed = new AbortController();
    streamMicrophone(closed.signal).catch((error: unknown) => {
      if (!closed.signal.aborted) console.error(`[wake] microphone unavailable: ${errorMessage(error)}`);
    });
    return () => closed.abort();
  }, []);
  return null;
}
