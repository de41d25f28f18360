// How an MP4 file describes its sound: AAC or Opus.
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';
import { AUDIO_BITRATE } from '../encode/audio-codec.ts';
import { box, fullBox, u16, u32, u8, zeros } from './write-box.ts';

export interface AudioTrack {
  codec: 'mp4a.40.2' | 'opus';
  sampleRate: number;
  channels: number;
  /** The encoder's own: an AAC AudioSpecificConfig, or an "OpusHead". */
  description?: Uint8Array;
}

const AAC_RATES = [
  96_000, 88_200, 64_000, 48_000, 44_100, 32_000, 24_000, 22_050, 16_000, 12_000, 11_025, 8000, 7350,
];

/** What decoders assume when an Opus encoder does not say how much to skip. */
const USUAL_PRE_SKIP = 312;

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
    u32(AUDIO_BITRATE, AUDIO_BITRATE),
    descriptor(0x05, config),
  );
  return fullBox('esds', 0, descriptor(0x03, u16(2), u8(0), decoder, descriptor(0x06, u8(2))));
}

function preSkipOf(description: Uint8Array = zeros(0)): number {
  const isOpusHead =
    description.length >= 12 && new TextDecoder().decode(description.subarray(0, 8)) === 'OpusHead';
  return isOpusHead ? (description[10] ?? 0) + 256 * (description[11] ?? 0) : USUAL_PRE_SKIP;
}

function opusBox({ channels, sampleRate, description }: AudioTrack): Uint8Array {
  const mappingFamily = 0;
  const gain = 0;
  return box(
    'dOps',
    u8(0, channels),
    u16(preSkipOf(description)),
    u32(sampleRate),
    u16(gain),
    u8(mappingFamily),
  );
}

export function audioEntry(track: AudioTrack): Uint8Array {
  const isOpus = track.codec === 'opus';
  const bitsPerSample = 16;
  return box(
    isOpus ? 'Opus' : 'mp4a',
    zeros(6),
    u16(1),
    zeros(8),
    u16(track.channels, bitsPerSample, 0, 0),
    u32((track.sampleRate % 65_536) * 65_536),
    isOpus ? opusBox(track) : aacBox(track),
  );
}
