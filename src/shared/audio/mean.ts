// One channel of several.

/** What an AudioBuffer has. */
interface Channels {
  readonly numberOfChannels: number;
  readonly length: number;
  getChannelData(channel: number): Float32Array;
}

export function meanOf(sound: Channels): Float32Array {
  if (sound.numberOfChannels === 1) return sound.getChannelData(0).slice();
  const channels = Array.from({ length: sound.numberOfChannels }, (_, index) => sound.getChannelData(index));
  return new Float32Array(sound.length).map(
    (_, frame) => channels.reduce((total, channel) => total + (channel[frame] ?? 0), 0) / channels.length,
  );
}
