// Decodes a recording or a sound file into plain samples.

/** The mean of the sound's channels. */
export function meanOf(sound: AudioBuffer): Float32Array {
  if (sound.numberOfChannels === 1) return sound.getChannelData(0).slice();
  const channels = Array.from({ length: sound.numberOfChannels }, (_, index) => sound.getChannelData(index));
  return new Float32Array(sound.length).map(
    (_, frame) => channels.reduce((total, channel) => total + (channel[frame] ?? 0), 0) / channels.length,
  );
}

/** The mean of the sound's channels, at the sample rate of `decoder`. */
export async function decodeMono(decoder: BaseAudioContext, bytes: Uint8Array): Promise<Float32Array> {
  // Decoding takes the buffer away, so it gets a copy.
  return meanOf(await decoder.decodeAudioData(bytes.slice().buffer));
}
