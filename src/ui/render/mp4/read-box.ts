// Finding boxes in an MP4 file, in memory or through a reader of byte ranges.

export interface Mp4Box {
  type: string;
  start: number;
  /** Where its content begins, after the header. */
  body: number;
  end: number;
}

/** Gives the bytes from `offset`, fewer than `length` only at the end of the file. */
export type ByteReader = (offset: number, length: number) => Promise<Uint8Array<ArrayBuffer>>;

const HEADER = 8;
const LONG_HEADER = 16;
const MOST_TOP_LEVEL_BOXES = 64;

export function blobReader(blob: Blob): ByteReader {
  return async (offset, length) => new Uint8Array(await blob.slice(offset, offset + length).arrayBuffer());
}

export function viewOf(bytes: Uint8Array): DataView {
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}

/** Four characters. */
export function typeAt(view: DataView, at: number): string {
  return String.fromCharCode(...[0, 1, 2, 3].map((index) => view.getUint8(at + index)));
}

/**
 * The box whose header lies at `at` in `view`, and at `start` in a range that ends at `to`. One that is smaller than its
 * header, or runs past the range, gets a "!" before its type.
 */
function boxAt(view: DataView, at: number, start: number, to: number): Mp4Box | undefined {
  if (at + HEADER > view.byteLength) return undefined;
  const written = view.getUint32(at);
  const type = typeAt(view, at + 4);
  const isLong = written === 1 && at + LONG_HEADER <= view.byteLength;
  const header = isLong ? LONG_HEADER : HEADER;
  const size = isLong ? Number(view.getBigUint64(at + HEADER)) : written === 0 ? to - start : written;
  if (size >= header && start + size <= to) return { type, start, body: start + header, end: start + size };
  const end = Math.min(to, start + Math.max(size, header));
  return { type: `!${type}`, start, body: Math.min(end, start + header), end };
}

export function isBroken({ type }: Mp4Box): boolean {
  return type.startsWith('!');
}

/** The boxes of a range in order, with a broken one last. */
function readBoxesMarked(view: DataView, from: number, to: number): Mp4Box[] {
  const boxes: Mp4Box[] = [];
  for (let at = from; at + HEADER <= to;) {
    const box = boxAt(view, at, at, to);
    if (!box) break;
    boxes.push(box);
    if (isBroken(box)) break;
    at = box.end;
  }
  return boxes;
}

/** The sound boxes of a range in order: it stops before the first broken one. */
export function readBoxes(view: DataView, from = 0, to = view.byteLength): Mp4Box[] {
  return readBoxesMarked(view, from, to).filter((box) => !isBroken(box));
}

/** Follows a path of child types downwards, taking the first of each type. */
export function findBox(view: DataView, box: Mp4Box | undefined, ...types: string[]): Mp4Box | undefined {
  return types.reduce(
    (parent, type) => parent && readBoxes(view, parent.body, parent.end).find((child) => child.type === type),
    box,
  );
}

/** The outermost boxes of a whole file, by their headers alone. */
export async function topLevelBoxes(read: ByteReader, size: number): Promise<Mp4Box[]> {
  const boxes: Mp4Box[] = [];
  for (let at = 0; at < size && boxes.length < MOST_TOP_LEVEL_BOXES;) {
    const box = boxAt(viewOf(await read(at, LONG_HEADER)), 0, at, size);
    if (!box) break;
    boxes.push(box);
    if (isBroken(box)) break;
    at = box.end;
  }
  return boxes;
}

/** The whole `moov` box, wherever it lies in the file. */
export async function fetchMoov(
  read: ByteReader,
  size: number,
): Promise<Uint8Array<ArrayBuffer> | undefined> {
  for (let at = 0, count = 0; at < size && count < MOST_TOP_LEVEL_BOXES; count++) {
    const box = boxAt(viewOf(await read(at, LONG_HEADER)), 0, at, size);
    if (!box || isBroken(box)) return undefined;
    if (box.type === 'moov') return read(box.start, box.end - box.start);
    at = box.end;
  }
  return undefined;
}
