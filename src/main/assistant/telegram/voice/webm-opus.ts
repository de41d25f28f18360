// Takes the Opus packets out of a WebM recording.

const EBML = 0x1a45dfa3;
const TRACK_ENTRY = 0xae;
const TRACK_NUMBER = 0xd7;
const CODEC_ID = 0x86;
const CODEC_PRIVATE = 0x63a2;
const SIMPLE_BLOCK = 0xa3;
const BLOCK = 0xa1;
/** Segment, cluster, tracks, one track, and a group of blocks: what is inside them is read as if it lay outside. */
const ENTERED = [0x18538067, 0x1f43b675, 0x1654ae6b, TRACK_ENTRY, 0xa0];
const OPUS = 'A_OPUS';
const LACING = 0b0110;

interface Varint {
  /** With its marker bit, as identifiers are written. */
  raw: number;
  value: number;
  length: number;
  isUnknown: boolean;
}

const numberIn = (bytes: Uint8Array, start = 0) => bytes.reduce((sum, byte) => sum * 256 + byte, start);

function readVarint(bytes: Uint8Array, at: number): Varint | null {
  const first = bytes[at];
  if (!first) return null;
  const length = Math.clz32(first) - 23;
  if (at + length > bytes.length) return null;
  // Without the marker first: with it, a number of eight bytes is too large to be exact.
  const rest = bytes.subarray(at + 1, at + length);
  const head = first - 2 ** (8 - length);
  const isUnknown = head === 2 ** (8 - length) - 1 && rest.every((byte) => byte === 255);
  return { raw: numberIn(rest, first), value: numberIn(rest, head), length, isUnknown };
}

const textOf = (body: Uint8Array) => Buffer.from(body).toString('latin1');

export interface OpusTrack {
  /** The encoder's own. */
  head: Uint8Array | null;
  packets: Uint8Array[];
}

class Demuxer {
  isWebm = false;
  head: Uint8Array | null = null;
  readonly #codecs = new Map<number, string>();
  readonly #frames: { track: number; bytes: Uint8Array }[] = [];
  #track = 0;
  #codec = '';

  /** False for a block of a kind that is not read. */
  take(id: number, body: Uint8Array): boolean {
    if (id === EBML) this.isWebm = true;
    if (id === CODEC_PRIVATE && textOf(body.subarray(0, 8)) === 'OpusHead') this.head = body;
    if (id === TRACK_NUMBER) this.#track = numberIn(body);
    if (id === CODEC_ID) this.#codec = textOf(body);
    if ((id === TRACK_NUMBER || id === CODEC_ID) && this.#track && this.#codec)
      this.#codecs.set(this.#track, this.#codec);
    return id !== SIMPLE_BLOCK && id !== BLOCK ? true : this.#takeBlock(body);
  }

  beginTrack(): void {
    this.#track = 0;
    this.#codec = '';
  }

  packets(): Uint8Array[] {
    const opus = [...this.#codecs].findLast(([, codec]) => codec === OPUS)?.[0];
    if (this.#codecs.size > 0 && opus === undefined) return [];
    return this.#frames.filter(({ track }) => opus === undefined || track === opus).map(({ bytes }) => bytes);
  }

  /** A track number, a time of two bytes, flags, and one frame. */
  #takeBlock(body: Uint8Array): boolean {
    const track = readVarint(body, 0);
    const flagsAt = (track?.length ?? 0) + 2;
    if (!track || flagsAt >= body.length || ((body[flagsAt] ?? 0) & LACING) !== 0) return false;
    this.#frames.push({ track: track.value, bytes: body.subarray(flagsAt + 1) });
    return true;
  }
}

/** Null when there is no Opus track that can be read. */
export function demuxWebmOpus(bytes: Uint8Array): OpusTrack | null {
  const demuxer = new Demuxer();
  for (let at = 0; at < bytes.length;) {
    const id = readVarint(bytes, at);
    const size = id && readVarint(bytes, at + id.length);
    if (!id || !size) break;
    at += id.length + size.length;
    if (id.raw === TRACK_ENTRY) demuxer.beginTrack();
    if (ENTERED.includes(id.raw)) continue;
    if (size.isUnknown) return null;
    if (at + size.value > bytes.length) break;
    if (!demuxer.take(id.raw, bytes.subarray(at, at + size.value))) return null;
    at += size.value;
  }
  const packets = demuxer.packets();
  return demuxer.isWebm && packets.length > 0 ? { head: demuxer.head, packets } : null;
}
