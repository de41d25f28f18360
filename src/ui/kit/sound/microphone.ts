// Opening the microphone, noticing that it is gone, and letting go of it.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { UNPROCESSED } from './system-sound.ts';

/** A program that gives a microphone back makes no sign. */
const LOOK_AGAIN_MS = 10 * SECOND_MS;

const VOICE: MediaTrackConstraints = {
  channelCount: 1,
  sampleRate: 16_000,
  echoCancellation: true,
  noiseSuppression: true,
  autoGainControl: true,
};

export function openVoiceMicrophone(): Promise<MediaStream> {
  return navigator.mediaDevices.getUserMedia({ audio: VOICE });
}

/** What helps a voice would take music for noise, and is the dearest part of listening all day. */
export function openRawMicrophone(): Promise<MediaStream> {
  return navigator.mediaDevices.getUserMedia({
    audio: { ...UNPROCESSED, channelCount: 1, sampleRate: 16_000 },
  });
}

export interface MicrophoneEvents {
  /** It was unplugged, taken by another program or forbidden. It will not come back. */
  onLost(): void;
  /** The system silences it, by its own button for one, or lets it be heard again. */
  onMuted?(muted: boolean): void;
}

/** Only from then on, and never of a microphone that we let go of ourselves. */
export function watchMicrophone(microphone: MediaStream, { onLost, onMuted }: MicrophoneEvents): void {
  const [track] = microphone.getAudioTracks();
  track?.addEventListener('ended', onLost);
  if (!onMuted) return;
  track?.addEventListener('mute', () => onMuted(true));
  track?.addEventListener('unmute', () => onMuted(false));
  if (track?.muted) onMuted(true);
}

function devicesChanged(signal: AbortSignal): Promise<void> {
  const { mediaDevices } = navigator;
  return new Promise((resolve) => {
    const look = () => {
      clearTimeout(timer);
      for (const [target, event] of [
        [mediaDevices, 'devicechange'],
        [signal, 'abort'],
      ] as const) {
        target.removeEventListener(event, look);
      }
      resolve();
    };
    const timer = setTimeout(look, LOOK_AGAIN_MS);
    mediaDevices.addEventListener('devicechange', look);
    signal.addEventListener('abort', look);
  });
}

/** `open`s a microphone as soon as there is one. Null once the signal has fired. */
export async function waitForMicrophone(
  open: () => Promise<MediaStream>,
  signal: AbortSignal,
): Promise<MediaStream | null> {
  while (!signal.aborted) {
    const microphone = await open().catch(() => null);
    if (!signal.aborted && microphone) return microphone;
    stopTracks(microphone);
    await devicesChanged(signal);
  }
  return null;
}

export function stopTracks(stream: MediaStream | null | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}
