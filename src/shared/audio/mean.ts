// One channel of several.

/** What an AudioBuffer has. */
interface Channels {
  readonly numberOfChannels: number;
  getChannelData(channel: number): Float32Array;
}

export function meanOf(sound: Channels): Float32Array {
  const mean = sound.getChannelData(0).slice();
  // Plain loops: there are millions of samples.
  for (let channel = 1; channel < sound.numberOfChannels; channel++) {
    const samples = sound.getChannelData(channel);
    for (let at = 0; at < mean.length; at++) mean[at] = (mean[at] ?? 0) + (samples[at] ?? 0);
  }
  if (sound.numberOfChannels > 1)
    for (let at = 0; at < mean.length; at++) mean[at] = (mean[at] ?? 0) / sound.numberOfChannels;
  return mean;
}
