// How long a WAV file plays.

const LEAST_BYTES = 44;
const FIRST_CHUNK = 12;
const CHUNK_HEAD = 8;

/** 0 when it cannot be told. The beginning of a file will do, with the size of the whole. */
export function wavSeconds(bytes: Uint8Array, fileBytes = bytes.length): number {
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (file.length < LEAST_BYTES || file.toString('latin1', 0, 4) !== 'RIFF') return 0;
  let bytesPerSecond = 0;
  for (let at = FIRST_CHUNK; at + CHUNK_HEAD <= file.length;) {
    const id = file.toString('latin1', at, at + 4);
    const size = file.readUInt32LE(at + 4);
    if (id === 'fmt ' && at + 20 <= file.length) bytesPerSecond = file.readUInt32LE(at + 16);
    if (id === 'data') {
      // A recorder that was stopped, or that wrote to a pipe, leaves a size that the file does not have.
      const present = Math.min(size, fileBytes - at - CHUNK_HEAD);
      return bytesPerSecond > 0 ? present / bytesPerSecond : 0;
    }
    at += CHUNK_HEAD + size + (size % 2);
  }
  return 0;
}
