// Decodes a recording or a sound file into plain samples.
import { meanOf } from '../../../shared/audio/mean.ts';

/** The mean of the sound's channels, at the sample rate of `decoder`. */
export async function decodeMono(decoder: BaseAudioContext, bytes: Uint8Array): Promise<Float32Array> {
  // Decoding takes the buffer away, so it gets a copy.
  return meanOf(await decoder.decodeAudioData(bytes.slice().buffer));
}
