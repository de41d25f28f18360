// Bytes as text, in pages that have no Buffer.

/** As many as a function takes for arguments. */
const SLICE_BYTES = 0x8000;

export function toBase64(bytes: Uint8Array): string {
  const letters = [];
  for (let at = 0; at < bytes.length; at += SLICE_BYTES)
    letters.push(String.fromCharCode(...bytes.subarray(at, at + SLICE_BYTES)));
  return btoa(letters.join(''));
}
