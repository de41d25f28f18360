// WebSocket framing (RFC 6455) as a server needs it: masked frames in, plain frames out.

export const OPCODE = { continuation: 0, text: 1, binary: 2, close: 8, ping: 9, pong: 10 } as const;
export const MAX_FRAME_BYTES = 8 * 1024 * 1024;

const TOP_BIT = 0x80;
const LENGTH_IN_16_BITS = 126;
const LENGTH_IN_64_BITS = 127;
const BASE_HEADER_BYTES = 2;
const MASK_BYTES = 4;

export interface Frame {
  final: boolean;
  opcode: number;
  payload: Buffer;
}

type Decoded = { frame: Frame; size: number } | { needs: number } | 'malformed';

function decode(bytes: Buffer, maxLength: number): Decoded {
  if (bytes.length < BASE_HEADER_BYTES) return { needs: BASE_HEADER_BYTES };
  const [first, second] = [bytes.readUInt8(0), bytes.readUInt8(1)];
  let length = second & ~TOP_BIT;
  let maskAt = BASE_HEADER_BYTES;
  if (length >= LENGTH_IN_16_BITS) {
    const wide = length === LENGTH_IN_64_BITS;
    maskAt += wide ? 8 : 2;
    if (bytes.length < maskAt) return { needs: maskAt };
    length = wide ? Number(bytes.readBigUInt64BE(BASE_HEADER_BYTES)) : bytes.readUInt16BE(BASE_HEADER_BYTES);
  }
  if (length > maxLength || !(second & TOP_BIT)) return 'malformed';

  const size = maskAt + MASK_BYTES + length;
  if (bytes.length < size) return { needs: size };
  const payload = bytes.subarray(maskAt + MASK_BYTES, size);
  for (let index = 0; index < length; index++) {
    payload[index] = (payload[index] ?? 0) ^ (bytes[maskAt + (index % MASK_BYTES)] ?? 0);
  }
  return { frame: { final: Boolean(first & TOP_BIT), opcode: first & 0x0f, payload }, size };
}

/** Chunks are joined only once enough has come to get further, so a large frame costs linear time. */
export class FrameReader {
  #chunks: Buffer[] = [];
  #held = 0;
  #needed = BASE_HEADER_BYTES;

  /** The frames that this chunk completes. Nothing can be read after a malformed one. */
  *read(chunk: Buffer, maxLength = MAX_FRAME_BYTES): Generator<Frame | 'malformed'> {
    this.#chunks.push(chunk);
    this.#held += chunk.length;
    if (this.#held < this.#needed) return;

    let unread = Buffer.concat(this.#chunks);
    for (;;) {
      const decoded = decode(unread, maxLength);
      if (decoded === 'malformed') return yield decoded;
      if ('needs' in decoded) {
        this.#chunks = [unread];
        this.#held = unread.length;
        this.#needed = decoded.needs;
        return;
      }
      unread = unread.subarray(decoded.size);
      yield decoded.frame;
    }
  }
}

export function encodeFrame(opcode: number, payload: Buffer = Buffer.alloc(0)): Buffer {
  const { length } = payload;
  let header = Buffer.of(TOP_BIT | opcode, length);
  if (length > 0xffff) {
    header = Buffer.concat([Buffer.of(TOP_BIT | opcode, LENGTH_IN_64_BITS), Buffer.alloc(8)]);
    header.writeBigUInt64BE(BigInt(length), BASE_HEADER_BYTES);
  } else if (length >= LENGTH_IN_16_BITS) {
    header = Buffer.of(TOP_BIT | opcode, LENGTH_IN_16_BITS, length >> 8, length & 0xff);
  }
  return Buffer.concat([header, payload]);
}
