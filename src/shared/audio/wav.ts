// Mono samples as a 16-bit WAV file.
import { clamp } from '../basics/numbers.ts';
import { asNumber } from '../basics/records.ts';

export const WAV_HEADER_BYTES = 44;
const SAMPLE_BYTES = 2;
const FORMAT_CHUNK_BYTES = 16;
const PCM = 1;
const CHANNELS = 1;

export function pcmToWav(samples: Float32Array, rate = 16_000): Uint8Array {
  const dataBytes = samples.length * SAMPLE_BYTES;
  const file = new Uint8Array(WAV_HEADER_BYTES + dataBytes);
  const view = new DataView(file.buffer);
  const writeTag = (offset: number, tag: string) =>
    file.set(
      Array.from(tag, (letter) => letter.charCodeAt(0)),
      offset,
    );
  writeTag(0, 'RIFF');
  view.setUint32(4, file.length - 8, true);
  writeTag(8, 'WAVE');
  writeTag(12, 'fmt ');
  view.setUint32(16, FORMAT_CHUNK_BYTES, true);
  view.setUint16(20, PCM, true);
  view.setUint16(22, CHANNELS, true);
  view.setUint32(24, rate, true);
  view.setUint32(28, rate * SAMPLE_BYTES, true);
  view.setUint16(32, SAMPLE_BYTES, true);
  view.setUint16(34, 8 * SAMPLE_BYTES, true);
  writeTag(36, 'data');
  view.setUint32(40, dataBytes, true);
  samples.forEach((value, index) => {
    const sample = clamp(asNumber(value), -1, 1);
    view.setInt16(
      WAV_HEADER_BYTES + index * SAMPLE_BYTES,
      Math.round(sample * (sample < 0 ? 0x8000 : 0x7fff)),
      true,
    );
  });
  return file;
}
