// How large a picture says it is, read without decoding it. A small file can ask for gigabytes of pixels.

/** Above any camera's usual picture, and still within memory. */
export const MAX_PIXELS = 110_000_000;

const MARKER = 0xff;
const NOT_FRAME_HEADERS = [0xc4, 0xc8, 0xcc];
const WEBP_SIDE_MASK = 0x3fff;

export interface JpegInfo {
  width: number;
  height: number;
  components: number;
}

export function jpegInfo(bytes: Buffer): JpegInfo | null {
  if (bytes[0] !== MARKER || bytes[1] !== 0xd8) return null;
  for (let at = 2; at + 10 <= bytes.length;) {
    const marker = bytes.readUInt8(at + 1);
    if (bytes[at] !== MARKER || marker === MARKER) at++;
    else if (marker === 0x01 || (marker >= 0xd0 && marker <= 0xd8)) at += 2;
    else if (marker >> 4 !== 0xc || NOT_FRAME_HEADERS.includes(marker)) at += 2 + bytes.readUInt16BE(at + 2);
    else
      return {
        width: bytes.readUInt16BE(at + 7),
        height: bytes.readUInt16BE(at + 5),
        components: bytes.readUInt8(at + 9),
      };
  }
  return null;
}

function webpPixels(bytes: Buffer): number {
  const form = bytes.toString('latin1', 12, 16);
  if (form === 'VP8X') return (bytes.readUIntLE(24, 3) + 1) * (bytes.readUIntLE(27, 3) + 1);
  if (form !== 'VP8L')
    return (bytes.readUInt16LE(26) & WEBP_SIDE_MASK) * (bytes.readUInt16LE(28) & WEBP_SIDE_MASK);
  const sides = bytes.readUInt32LE(21);
  return ((sides & WEBP_SIDE_MASK) + 1) * (((sides >> 14) & WEBP_SIDE_MASK) + 1);
}

/** 0 when the header does not say. */
export function declaredPixels(bytes: Buffer): number {
  const jpeg = jpegInfo(bytes);
  if (jpeg) return jpeg.width * jpeg.height;
  if (bytes.length < 30) return 0;
  const says = (text: string, at = 0) => bytes.toString('latin1', at, at + text.length) === text;
  if (says('GIF')) return bytes.readUInt16LE(6) * bytes.readUInt16LE(8);
  if (says('BM')) return Math.abs(bytes.readInt32LE(18) * bytes.readInt32LE(22));
  if (says('WEBP', 8)) return webpPixels(bytes);
  // AVIF, or else PNG, which may lie inside an icon.
  const [box, distance] = says('ftyp', 4) ? (['ispe', 8] as const) : (['IHDR', 4] as const);
  const at = bytes.indexOf(box) + distance;
  return at >= distance && at + 8 <= bytes.length ? bytes.readUInt32BE(at) * bytes.readUInt32BE(at + 4) : 0;
}
