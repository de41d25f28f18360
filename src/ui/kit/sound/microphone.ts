// Opening the microphone, and letting go of it.
import { UNPROCESSED } from './system-sound.ts';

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

export function stopTracks(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}
