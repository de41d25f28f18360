// Reading the fields of a binary file. What lies past its end reads as 0 or as nothing.

export const ascii = (bytes: Buffer, from: number, to: number) => bytes.toString('latin1', from, to);

export const uint32le = (bytes: Buffer, at: number) => (at + 4 <= bytes.length ? bytes.readUInt32LE(at) : 0);
export const uint32be = (bytes: Buffer, at: number) => (at + 4 <= bytes.length ? bytes.readUInt32BE(at) : 0);
export const uint24be = (bytes: Buffer, at: number) => (at + 3 <= bytes.length ? bytes.readUIntBE(at, 3) : 0);

/** Seven bits to a byte, so that no size looks like the start of sound. */
export function syncSafe(bytes: Buffer, at: number): number {
  return [0, 1, 2, 3].reduce((size, index) => size * 128 + ((bytes[at + index] ?? 0) & 0x7f), 0);
}

/** A text of fixed width, which ends at its first NUL. Old programs wrote Latin-1. */
export function fieldText(field: Buffer): string {
  const end = field.indexOf(0);
  const bytes = end < 0 ? field : field.subarray(0, end);
  const text = bytes.toString('utf8');
  return text.includes('\uFFFD') ? bytes.toString('latin1') : text;
}
