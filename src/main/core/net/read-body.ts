// Reads what a stranger's server sends, up to a limit: a body may have no end.

/** At most the first `max` bytes of an answer. The rest is not waited for. */
export async function readUpTo({ body }: Response, max: number): Promise<Buffer> {
  const pieces: Uint8Array[] = [];
  let size = 0;
  for await (const piece of body ?? []) {
    pieces.push(piece);
    size += piece.byteLength;
    if (size >= max) break;
  }
  return Buffer.concat(pieces).subarray(0, max);
}

/** The whole answer. Null as soon as there is more than `max`, however much was announced. */
export async function readWhole(response: Response, max: number): Promise<Buffer | null> {
  if (Number(response.headers.get('content-length')) > max) {
    await response.body?.cancel();
    return null;
  }
  const bytes = await readUpTo(response, max + 1);
  return bytes.byteLength > max ? null : bytes;
}
