// Opus packets in an Ogg file (RFC 3533 and RFC 7845), which is what Telegram shows as a voice note.
import { lazy } from '../../../../shared/basics/lazy.ts';

export const OPUS_RATE = 48_000;
const CHANNELS = 1;
const PRE_SKIP = 312;
const SERIAL = 0x444f5256;
const VENDOR = 'Dorvane';
const BOS = 2;
const EOS = 4;
const MAX_SEGMENTS = 255;
const FULL_SEGMENT = 255;
const PAGE_HEAD = 27;
const CRC_AT = 22;
const CRC_POLYNOMIAL = 0x04c11db7;
const HEAD_BYTES = 19;
const PRE_SKIP_AT = 10;

/** How many samples a packet decodes to, by its first bytes (RFC 6716). */
export function opusPacketSamples(packet: Uint8Array): number {
  const [toc, second = 0] = packet;
  if (toc === undefined) return 0;
  const config = toc >> 3;
  let frame = [120, 240, 480, 960][config % 4] ?? 0;
  if (config < 12) frame = [480, 960, 1920, 2880][config % 4] ?? 0;
  else if (config < 16) frame = [480, 960][config % 2] ?? 0;
  const frames = [1, 2, 2, second & 0x3f][toc % 4] ?? 0;
  return frame * frames;
}

function opusHead(inputRate = OPUS_RATE): Uint8Array {
  const head = Buffer.alloc(HEAD_BYTES);
  head.write('OpusHead');
  head.writeUInt8(1, 8);
  head.writeUInt8(CHANNELS, 9);
  head.writeUInt16LE(PRE_SKIP, PRE_SKIP_AT);
  head.writeUInt32LE(inputRate, 12);
  return head;
}

function opusTags(): Uint8Array {
  const name = Buffer.from(VENDOR);
  const length = Buffer.alloc(4);
  length.writeUInt32LE(name.length);
  return Buffer.concat([Buffer.from('OpusTags'), length, name, Buffer.alloc(4)]);
}

const crcTable = lazy(() =>
  Uint32Array.from({ length: 256 }, (_, byte) => {
    let value = byte << 24;
    for (let bit = 0; bit < 8; bit++) value = (value << 1) ^ (value < 0 ? CRC_POLYNOMIAL : 0);
    return value;
  }),
);

function oggCrc(bytes: Uint8Array): number {
  const table = crcTable();
  let crc = 0;
  for (const byte of bytes) crc = (crc << 8) ^ (table[((crc >>> 24) ^ byte) & 0xff] ?? 0);
  return crc >>> 0;
}

/** The lengths by which a page tells its packets apart. */
function lacingOf(packet: Uint8Array): number[] {
  const full = Math.floor(packet.length / FULL_SEGMENT);
  return [...Array.from({ length: full }, () => FULL_SEGMENT), packet.length % FULL_SEGMENT];
}

function oggPage(
  flags: number,
  granule: number,
  sequence: number,
  packets: readonly Uint8Array[],
): Uint8Array {
  const lacing = packets.flatMap(lacingOf);
  if (lacing.length > MAX_SEGMENTS) throw new Error('an Ogg page holds at most 255 segments');
  const head = Buffer.alloc(PAGE_HEAD);
  head.write('OggS');
  head.writeUInt8(flags, 5);
  head.writeUInt32LE(granule % 2 ** 32, 6);
  head.writeUInt32LE(Math.floor(granule / 2 ** 32), 10);
  head.writeUInt32LE(SERIAL, 14);
  head.writeUInt32LE(sequence, 18);
  head.writeUInt8(lacing.length, 26);
  const page = Buffer.concat([head, Uint8Array.from(lacing), ...packets]);
  page.writeUInt32LE(oggCrc(page), CRC_AT);
  return page;
}

interface OggOptions {
  /** From the encoder. Without it one is made for the input rate. */
  head?: Uint8Array | null;
  inputRate?: number;
  /** How long the sound really is, so that a player drops what the encoder added. */
  pcmSamples?: number;
}

function isOpusHead(bytes: Uint8Array): boolean {
  return bytes.length >= HEAD_BYTES && Buffer.from(bytes.subarray(0, 8)).toString('latin1') === 'OpusHead';
}

/** Packets by the page they go on: about a second of sound, and never part of one. */
function pagesOf(packets: readonly Uint8Array[]): Uint8Array[][] {
  const pages: Uint8Array[][] = [];
  let [segments, samples] = [0, OPUS_RATE];
  for (const packet of packets) {
    const needed = lacingOf(packet).length;
    if (samples >= OPUS_RATE || segments + needed > MAX_SEGMENTS) {
      pages.push([]);
      [segments, samples] = [0, 0];
    }
    pages.at(-1)?.push(packet);
    segments += needed;
    samples += opusPacketSamples(packet);
  }
  return pages;
}

export function muxOggOpus(given: readonly Uint8Array[], options: OggOptions = {}): Uint8Array {
  const { inputRate, pcmSamples = 0 } = options;
  const packets = given.filter(({ length }) => length > 0);
  if (packets.length === 0) throw new Error('no Opus packets to put in the file');
  const head = options.head && isOpusHead(options.head) ? options.head : opusHead(inputRate);
  const skipped = Buffer.from(head).readUInt16LE(PRE_SKIP_AT);
  const limit = pcmSamples > 0 ? skipped + Math.round(pcmSamples) : Infinity;
  const pages = pagesOf(packets);
  let granule = 0;
  const audio = pages.map((page, index) => {
    granule += page.reduce((sum, packet) => sum + opusPacketSamples(packet), 0);
    const isLast = index === pages.length - 1;
    return oggPage(isLast ? EOS : 0, isLast ? Math.min(granule, limit) : granule, index + 2, page);
  });
  return Buffer.concat([oggPage(BOS, 0, 0, [head]), oggPage(0, 0, 1, [opusTags()]), ...audio]);
}

export interface OggPage {
  flags: number;
  granule: number;
  sequence: number;
  packets: Uint8Array[];
  crcOk: boolean;
}

function packetsIn(body: Uint8Array, lacing: Uint8Array): Uint8Array[] {
  const packets: Uint8Array[] = [];
  let [start, end] = [0, 0];
  for (const length of lacing) {
    end += length;
    if (length === FULL_SEGMENT) continue;
    packets.push(body.subarray(start, end));
    start = end;
  }
  return packets;
}

/** Null for anything that is not a whole Ogg file. */
export function readOggPages(bytes: Uint8Array): OggPage[] | null {
  const file = Buffer.from(bytes);
  const pages: OggPage[] = [];
  for (let at = 0; at < file.length;) {
    if (file.length - at < PAGE_HEAD || file.toString('latin1', at, at + 4) !== 'OggS') return null;
    const bodyAt = at + PAGE_HEAD + file.readUInt8(at + 26);
    const lacing = file.subarray(at + PAGE_HEAD, bodyAt);
    const end = bodyAt + lacing.reduce((sum, length) => sum + length, 0);
    if (end > file.length) return null;
    const page = Buffer.from(file.subarray(at, end)).fill(0, CRC_AT, CRC_AT + 4);
    pages.push({
      flags: file.readUInt8(at + 5),
      granule: file.readUInt32LE(at + 6) + file.readUInt32LE(at + 10) * 2 ** 32,
      sequence: file.readUInt32LE(at + 18),
      packets: packetsIn(file.subarray(bodyAt, end), lacing),
      crcOk: oggCrc(page) === file.readUInt32LE(at + CRC_AT),
    });
    at = end;
  }
  return pages;
}
