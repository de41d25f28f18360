// The length of a WebM file, from a few bytes of each of its elements. What a media recorder writes holds no
// duration and no sizes for its segment and clusters, so its length is the time of its last whole block.

/** Up to `count` bytes from `position`; fewer at the end. */
export type ByteReader = (position: number, count: number) => Buffer;

const ID = {
  ebml: 0x1a45dfa3,
  segment: 0x18538067,
  info: 0x1549a966,
  timecodeScale: 0x2ad7b1,
  duration: 0x4489,
  cluster: 0x1f43b675,
  clusterTimecode: 0xe7,
  simpleBlock: 0xa3,
  blockGroup: 0xa0,
  block: 0xa1,
  blockDuration: 0x9b,
  tracks: 0x1654ae6b,
  cues: 0x1c53bb6b,
  seekHead: 0x114d9b74,
  tags: 0x1254c367,
  chapters: 0x1043a770,
  attachments: 0x1941a469,
};
/** Any of these ends a cluster of unknown size. */
const SEGMENT_LEVEL = [
  ID.cluster,
  ID.info,
  ID.tracks,
  ID.cues,
  ID.seekHead,
  ID.tags,
  ID.chapters,
  ID.attachments,
];

const MAX_ID_BYTES = 4;
const MAX_NUMBER_BYTES = 8;
const NANOSECONDS_PER_MS = 1_000_000;

interface Element {
  id: number;
  /** Where its data starts. */
  start: number;
  /** Null when the size is unknown. */
  end: number | null;
}
type SizedElement = Element & { end: number };

/** What the walk has learnt so far. Times are in ticks. */
interface Findings {
  nanosecondsPerTick: number;
  duration?: number;
  latest?: { time: number; lasts: number };
}

/** The length of a variable-length number is the position of the first set bit of its first byte. */
const lengthOf = (firstByte = 0) => Math.clz32(firstByte) - 23;
const bigEndian = (bytes: Iterable<number>) => [...bytes].reduce((value, byte) => value * 256 + byte, 0);

function readHeader(read: ByteReader, position: number, limit: number): Element | null {
  const bytes = read(position, Math.max(0, Math.min(MAX_ID_BYTES + MAX_NUMBER_BYTES, limit - position)));
  const idLength = lengthOf(bytes[0]);
  const sizeLength = lengthOf(bytes[idLength]);
  const length = idLength + sizeLength;
  if (idLength > MAX_ID_BYTES || sizeLength > MAX_NUMBER_BYTES || bytes.length < length) return null;

  const valueBits = 0xff >> sizeLength;
  const [first = 0, ...rest] = bytes.subarray(idLength, length);
  const isUnknown = (first & valueBits) === valueBits && rest.every((byte) => byte === 0xff);
  const start = position + length;
  const end = isUnknown ? null : start + bigEndian([first & valueBits, ...rest]);
  return { id: bigEndian(bytes.subarray(0, idLength)), start, end };
}

function* childrenOf(read: ByteReader, parent: SizedElement): Generator<SizedElement> {
  for (let child = readHeader(read, parent.start, parent.end); child?.end;) {
    yield { ...child, end: child.end };
    child = readHeader(read, child.end, parent.end);
  }
}

function readUnsigned(read: ByteReader, { start, end }: SizedElement): number {
  return bigEndian(read(start, Math.min(end - start, MAX_NUMBER_BYTES)));
}

function readFloat(read: ByteReader, { start, end }: SizedElement): number {
  const size = end - start;
  const bytes = size === 4 || size === 8 ? read(start, size) : undefined;
  if (bytes?.length !== size) return NaN;
  return size === 4 ? bytes.readFloatBE() : bytes.readDoubleBE();
}

/** A block's time within its cluster follows its track number. */
function blockTimecode(read: ByteReader, { start, end }: SizedElement): number | null {
  const bytes = read(start, Math.min(end - start, MAX_NUMBER_BYTES + 2));
  const trackLength = lengthOf(bytes[0]);
  return trackLength <= MAX_NUMBER_BYTES && bytes.length >= trackLength + 2
    ? bytes.readInt16BE(trackLength)
    : null;
}

function readInfo(read: ByteReader, info: SizedElement, found: Findings): void {
  for (const child of childrenOf(read, info)) {
    if (child.id === ID.timecodeScale)
      found.nanosecondsPerTick = readUnsigned(read, child) || NANOSECONDS_PER_MS;
    const duration = child.id === ID.duration ? readFloat(read, child) : NaN;
    if (Number.isFinite(duration) && duration > 0) found.duration = duration;
  }
}

function noteBlock(read: ByteReader, element: SizedElement, clusterTime: number, found: Findings): void {
  const parts = element.id === ID.blockGroup ? [...childrenOf(read, element)] : [];
  const block = element.id === ID.simpleBlock ? element : parts.find(({ id }) => id === ID.block);
  const relative = block ? blockTimecode(read, block) : null;
  if (relative === null || (found.latest && clusterTime + relative < found.latest.time)) return;
  const duration = parts.find(({ id }) => id === ID.blockDuration);
  found.latest = { time: clusterTime + relative, lasts: duration ? readUnsigned(read, duration) : 0 };
}

/** Gives where the next element starts, or null when the cluster was cut short. */
function readCluster(read: ByteReader, cluster: Element, segmentEnd: number, found: Findings): number | null {
  const end = Math.min(segmentEnd, cluster.end ?? segmentEnd);
  let time = 0;
  for (let position = cluster.start; position < end;) {
    const child = readHeader(read, position, end);
    if (child && cluster.end === null && SEGMENT_LEVEL.includes(child.id)) return position;
    if (!child?.end || child.end > end) return null;
    const sized = { ...child, end: child.end };
    if (child.id === ID.clusterTimecode) time = readUnsigned(read, sized);
    else noteBlock(read, sized, time, found);
    position = child.end;
  }
  return end;
}

export function webmDurationMs(read: ByteReader, length: number): number | null {
  let segment = readHeader(read, 0, length);
  while (segment?.id === ID.ebml && segment.end) segment = readHeader(read, segment.end, length);
  if (segment?.id !== ID.segment) return null;

  const end = Math.min(length, segment.end ?? length);
  const found: Findings = { nanosecondsPerTick: NANOSECONDS_PER_MS };
  for (let element = readHeader(read, segment.start, end); element;) {
    if (element.id === ID.info && element.end) readInfo(read, { ...element, end: element.end }, found);
    const next = element.id === ID.cluster ? readCluster(read, element, end, found) : element.end;
    element = next === null ? null : readHeader(read, next, end);
  }
  const ticks = found.duration ?? (found.latest && found.latest.time + found.latest.lasts);
  return ticks === undefined ? null : Math.round((ticks * found.nanosecondsPerTick) / NANOSECONDS_PER_MS);
}
