// How an MP4 file describes its H.264 picture.
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';
import { box, text, u16, u32, u8, zeros } from './write-box.ts';

export interface VideoTrack {
  codec: string;
  width: number;
  height: number;
  fps: number;
  /** The encoder's AVC configuration record. */
  description: Uint8Array;
  /** As the encoder reports it, which for a decoded picture differs from that of raw pixels. */
  color: VideoColorSpaceInit | null;
}

/** Code points of ISO/IEC 23091-2. */
const PRIMARIES: Record<string, number> = { bt709: 1, bt470bg: 5, smpte170m: 6, bt2020: 9, smpte432: 12 };
const TRANSFERS: Record<string, number> = {
  bt709: 1,
  smpte170m: 6,
  'iec61966-2-1': 13,
  linear: 8,
  pq: 16,
  hlg: 18,
};
const MATRICES: Record<string, number> = { rgb: 0, bt709: 1, bt470bg: 5, smpte170m: 6, 'bt2020-ncl': 9 };
const UNLISTED = 1;

const COMPRESSOR = 'Dorvane H.264';
const DOTS_PER_INCH_72 = 0x0048_0000;

function colourBox({ primaries, transfer, matrix, fullRange }: VideoColorSpaceInit): Uint8Array {
  const codes = [
    PRIMARIES[primaries ?? ''] ?? UNLISTED,
    TRANSFERS[transfer ?? ''] ?? UNLISTED,
    MATRICES[matrix ?? ''] ?? UNLISTED,
  ];
  return box('colr', text('nclx'), u16(...codes), u8(fullRange ? 0x80 : 0));
}

export function videoEntry({ width, height, description, color }: VideoTrack): Uint8Array {
  const compressor = joinBytes([u8(COMPRESSOR.length), text(COMPRESSOR), zeros(31 - COMPRESSOR.length)]);
  const framesPerSample = 1;
  const depth = 0x0018;
  return box(
    'avc1',
    zeros(6),
    u16(1, 0, 0),
    zeros(12),
    u16(width, height),
    u32(DOTS_PER_INCH_72, DOTS_PER_INCH_72, 0),
    u16(framesPerSample),
    compressor,
    u16(depth, 0xffff),
    box('avcC', description),
    ...(color ? [colourBox(color)] : []),
    box('pasp', u32(1, 1)),
  );
}
