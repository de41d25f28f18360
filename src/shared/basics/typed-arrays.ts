// Pieces of bytes or of sound, joined into one.

export function joinBytes(parts: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  const joined = new Uint8Array(parts.reduce((total, part) => total + part.length, 0));
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length;
  }
  return joined;
}

/** With `gap` samples of silence between them. */
export function concatFloat32(parts: readonly Float32Array[], gap = 0): Float32Array<ArrayBuffer> {
  const gaps = gap * Math.max(0, parts.length - 1);
  const joined = new Float32Array(parts.reduce((total, part) => total + part.length, gaps));
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length + gap;
  }
  return joined;
}
