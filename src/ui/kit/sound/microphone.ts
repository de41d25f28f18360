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

export function stopTracks(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}
