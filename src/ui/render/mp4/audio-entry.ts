// How an MP4 file describes its sound.
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';
import { box, fullBox, u16, u32, u8, zeros } from './write-box.ts';

export const SOUND_BITRATE = 192_000;

export interface AudioTrack {
  sampleRate: number;
  channels: number;
  /** The encoder's own: an AudioSpecificConfig. */
  description?: Uint8Array;
}

const AAC_RATES = [
  96_000, 88_200, 64_000, 48_000, 44_100, 32_000, 24_000, 22_050, 16_000, 12_000, 11_025, 8000, 7350,
];

/** MPEG-4 systems write a length in seven-bit groups; always four of them here. */
function descriptor(tag: number, ...parts: Uint8Array[]): Uint8Array {
  const body = joinBytes(parts);
  const group = (shift: number) => (body.length >> shift) & 0x7f;
  return joinBytes([u8(tag, group(21) | 0x80, group(14) | 0x80, group(7) | 0x80, group(0)), body]);
}

function plainAacConfig({ sampleRate, channels }: AudioTrack): Uint8Array {
  const lowComplexity = 2;
  const rateIndex = Math.max(0, AAC_RATES.indexOf(sampleRate));
  return u16((lowComplexity << 11) | (rateIndex << 7) | (channels << 3));
}

function aacBox(track: AudioTrack): Uint8Array {
  const { description } = track;
  const config = description?.length ? description : plainAacConfig(track);
  const decoder = descriptor(
    0x04,
    u8(0x40, 0x15, 0, 0, 0),
    u32(SOUND_BITRATE, SOUND_BITRATE),
    descriptor(0x05, config),
  );
  return fullBox('esds', 0, descriptor(0x03, u16(2), u8(0), decoder, descriptor(0x06, u8(2))));
}

export function audioEntry(track: AudioTrack): Uint8Array {
  const bitsPerSample = 16;
  return box(
    'mp4a',
    zeros(6),
    u16(1),
    zeros(8),
    u16(track.channels, bitsPerSample, 0, 0),
    u32((track.sampleRate % 65_536) * 65_536),
    aacBox(track),
  );
}
