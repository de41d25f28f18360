// What the web view calls the codec of a recording, from the record that the file holds about it.
import { avcCodec } from '../mp4/inspect.ts';

export interface CodecRecord {
  /** "avcC", "hvcC" and so on. */
  type: string;
  bytes: Uint8Array<ArrayBuffer>;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
const hex = (value: number) => value.toString(16).toUpperCase();

function reversedBits(value: number): number {
  let reversed = 0;
  for (let bit = 0; bit < 32; bit++) reversed = reversed * 2 + ((value >>> bit) & 1);
  return reversed;
}

/** As ISO/IEC 14496-15 writes it. */
export function hevcCodecString(prefix: 'hev1' | 'hvc1', record: Uint8Array): string {
  const [, profileByte = 0] = record;
  const view = new DataView(record.buffer, record.byteOffset, record.byteLength);
  const space = ['', 'A', 'B', 'C'][profileByte >> 6] ?? '';
  const tier = profileByte & 0x20 ? 'H' : 'L';
  const constraints = Array.from(record.subarray(6, 12));
  while (constraints.at(-1) === 0) constraints.pop();
  const parts = [
    prefix,
    `${space}${profileByte & 0x1f}`,
    hex(reversedBits(view.getUint32(2))),
    `${tier}${record[12] ?? 0}`,
    ...constraints.map(hex),
  ];
  return parts.join('.');
}

function vp9String(record: Uint8Array): string {
  const [, , , , profile = 0, level = 0, depth = 0] = record;
  return ['vp09', ...[profile, level, depth >> 4].map(twoDigits)].join('.');
}

function av1String(record: Uint8Array): string {
  const [, shape = 0, flags = 0] = record;
  const profile = shape >> 5;
  const hasHighDepth = (flags & 0x40) !== 0;
  const hasTwelveBits = (flags & 0x20) !== 0;
  const depth = profile === 2 && hasHighDepth && hasTwelveBits ? 12 : hasHighDepth ? 10 : 8;
  return `av01.${profile}.${twoDigits(shape & 0x1f)}${flags & 0x80 ? 'H' : 'M'}.${twoDigits(depth)}`;
}

/** Undefined for a codec that only a player element may know. */
export function codecOf(
  entryType: string,
  records: readonly CodecRecord[],
): { codec: string; description: Uint8Array<ArrayBuffer> | null } | undefined {
  const record = (type: string) => records.find((found) => found.type === type)?.bytes;
  const avc = record('avcC');
  if (avc) return { codec: avcCodec(avc), description: avc };
  const hevc = record('hvcC');
  if (hevc)
    return { codec: hevcCodecString(entryType === 'hev1' ? 'hev1' : 'hvc1', hevc), description: hevc };
  const vp9 = record('vpcC');
  if (vp9) return { codec: vp9String(vp9), description: null };
  const av1 = record('av1C');
  if (av1) return { codec: av1String(av1), description: av1 };
  return entryType === 'mp4v' ? { codec: 'mp4v.20.9', description: null } : undefined;
}
