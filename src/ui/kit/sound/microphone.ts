// Opening the microphone for listening to a voice, and letting go of it.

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

export function stopTracks(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}
