// Reads the structure of a finished MP4 file, and notes what is wrong with it.
import {
  type ByteReader,
  findBox,
  isBroken,
  type Mp4Box,
  readBoxes,
  topLevelBoxes,
  typeAt,
  viewOf,
} from './read-box.ts';
import { chunkOffsetsIn, expand, runsIn, sampleOffsets, sizesIn, syncSamplesIn } from './read-tables.ts';

export interface Mp4Track {
  id: number;
  /** "vide", "soun" and so on. */
  handler: string;
  codec: string;
  timescale: number;
  duration: number;
  width: number;
  height: number;
  sampleCount: number;
  /** All sample durations together. */
  sttsTotal: number;
  /** The distinct sample durations, in the order met. */
  deltas: number[];
  /** Counted from 1; null when every sample is a key frame. */
  syncSamples: number[] | null;
  sizes: number[];
  offsets: number[];
  compositionOffsets: number[] | null;
  editMediaTime: number;
  /** The AVC configuration record, or that of the sound. */
  config: Uint8Array<ArrayBuffer> | null;
  channels: number;
  sampleRate: number;
}

export interface Inspection {
  topLevel: string[];
  /** The index comes before the media data. */
  faststart: boolean;
  movieTimescale: number;
  movieDuration: number;
  tracks: Mp4Track[];
  fileSize: number;
  problems: string[];
}

const VIDEO_CHILDREN = 78;
const SOUND_CHILDREN = 28;
const FIXED_POINT = 65_536;

/** The timescale and duration of `mvhd` and `mdhd`. */
function timesIn(view: DataView, { body }: Mp4Box): { timescale: number; duration: number } {
  const isLong = view.getUint8(body) === 1;
  return isLong
    ? { timescale: view.getUint32(body + 20), duration: Number(view.getBigUint64(body + 24)) }
    : { timescale: view.getUint32(body + 12), duration: view.getUint32(body + 16) };
}

function editMediaTime(view: DataView, edits: Mp4Box | undefined): number {
  if (!edits || view.getUint32(edits.body + 4) === 0) return 0;
  const isLong = view.getUint8(edits.body) === 1;
  return isLong ? Number(view.getBigInt64(edits.body + 16)) : view.getInt32(edits.body + 12);
}

function bodyOf(view: DataView, { body, end }: Mp4Box): Uint8Array<ArrayBuffer> {
  return new Uint8Array(view.buffer, view.byteOffset + body, end - body).slice();
}

/** The codec string that an AVC configuration record stands for. */
export function avcCodec(record: Uint8Array): string {
  const digits = Array.from(record.subarray(1, 4), (byte) =>
    byte.toString(16).toUpperCase().padStart(2, '0'),
  );
  return `avc1.${digits.join('')}`;
}

/** The AAC configuration inside an `esds` box: what follows a tag of 5 and a believable length. */
function aacConfig(descriptors: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> | null {
  for (let at = 4; at < descriptors.length; at++) {
    if (descriptors[at] !== 5) continue;
    let length = 0;
    let next = at + 1;
    for (let digits = 0; digits < 4; digits++) {
      const byte = descriptors[next++] ?? 0;
      length = (length << 7) | (byte & 0x7f);
      if (byte < 0x80) break;
    }
    if (length >= 1 && length <= 8 && next + length <= descriptors.length)
      return descriptors.slice(next, next + length);
  }
  return null;
}

function describeVideo(view: DataView, entry: Mp4Box, track: Mp4Track): void {
  track.width ||= view.getUint16(entry.body + 24);
  track.height ||= view.getUint16(entry.body + 26);
  const record = readBoxes(view, entry.body + VIDEO_CHILDREN, entry.end).find(({ type }) => type === 'avcC');
  if (!record) return;
  track.config = bodyOf(view, record);
  track.codec = avcCodec(track.config);
}

function describeSound(view: DataView, entry: Mp4Box, track: Mp4Track): void {
  track.channels = view.getUint16(entry.body + 16);
  track.sampleRate = view.getUint32(entry.body + 24) / FIXED_POINT;
  for (const child of readBoxes(view, entry.body + SOUND_CHILDREN, entry.end)) {
    if (child.type === 'esds') {
      track.codec = 'mp4a.40.2';
      track.config = aacConfig(bodyOf(view, child));
    }
  }
}

function readSamples(view: DataView, samples: Mp4Box, track: Mp4Track, fileSize: number): void {
  const table = (type: string) => findBox(view, samples, type);
  const times = table('stts');
  const runs = times ? runsIn(view, times) : [];
  track.sampleCount = runs.reduce((sum, { count }) => sum + count, 0);
  track.sttsTotal = runs.reduce((sum, { count, value }) => sum + count * value, 0);
  track.deltas = Array.from(new Set(runs.map(({ value }) => value)));

  const sizes = table('stsz');
  track.sizes = sizes ? sizesIn(view, sizes, fileSize) : [];
  const compositions = table('ctts');
  track.compositionOffsets = compositions
    ? expand(runsIn(view, compositions, true), track.sizes.length)
    : null;
  const keys = table('stss');
  track.syncSamples = keys ? syncSamplesIn(view, keys) : null;
  const chunks = table('stco') ?? table('co64');
  track.offsets = sampleOffsets(view, table('stsc'), chunks ? chunkOffsetsIn(view, chunks) : [], track.sizes);
}

function readTrack(view: DataView, trak: Mp4Box, fileSize: number, problems: string[]): Mp4Track {
  const track: Mp4Track = {
    id: 0,
    handler: '',
    codec: '',
    timescale: 0,
    duration: 0,
    width: 0,
    height: 0,
    sampleCount: 0,
    sttsTotal: 0,
    deltas: [],
    syncSamples: null,
    sizes: [],
    offsets: [],
    compositionOffsets: null,
    editMediaTime: editMediaTime(view, findBox(view, trak, 'edts', 'elst')),
    config: null,
    channels: 0,
    sampleRate: 0,
  };
  const header = findBox(view, trak, 'tkhd');
  if (header) {
    track.id = view.getUint32(header.body + (view.getUint8(header.body) === 1 ? 20 : 12));
    track.width = view.getUint32(header.end - 8) / FIXED_POINT;
    track.height = view.getUint32(header.end - 4) / FIXED_POINT;
  }
  const media = findBox(view, trak, 'mdia');
  if (!media) {
    problems.push('a track has no mdia');
    return track;
  }
  const times = findBox(view, media, 'mdhd');
  if (times) Object.assign(track, timesIn(view, times));
  const handler = findBox(view, media, 'hdlr');
  if (handler) track.handler = typeAt(view, handler.body + 8);
  const samples = findBox(view, media, 'minf', 'stbl');
  if (!samples) {
    problems.push(`track ${track.id} has no sample table`);
    return track;
  }
  const descriptions = findBox(view, samples, 'stsd');
  const entry = descriptions && readBoxes(view, descriptions.body + 8, descriptions.end)[0];
  if (entry) {
    track.codec = entry.type;
    if (track.handler === 'vide') describeVideo(view, entry, track);
    if (track.handler === 'soun') describeSound(view, entry, track);
  }
  readSamples(view, samples, track, fileSize);
  return track;
}

/** Said of the first sample that does so, and of nothing else. */
export const OUTSIDE_DATA = 'points outside the media data';

function sampleProblems({ id, sizes, offsets, sampleCount }: Mp4Track, data: Mp4Box | undefined): string[] {
  const problems: string[] = [];
  if (sizes.length !== sampleCount)
    problems.push(`track ${id}: stsz lists ${sizes.length} samples, stts ${sampleCount}`);
  if (offsets.length !== sampleCount)
    problems.push(`track ${id}: ${offsets.length} offsets for ${sampleCount} samples`);
  const outside = data
    ? offsets.findIndex((offset, at) => offset < data.body || offset + (sizes[at] ?? 0) > data.end)
    : -1;
  if (outside >= 0) problems.push(`track ${id}: sample ${outside + 1} ${OUTSIDE_DATA}`);
  return problems;
}

export async function inspect(read: ByteReader, fileSize: number): Promise<Inspection> {
  const boxes = await topLevelBoxes(read, fileSize);
  const [index, data] = ['moov', 'mdat'].map((type) => boxes.find((box) => box.type === type));
  const problems = [
    boxes[0]?.type !== 'ftyp' && 'the file does not start with ftyp',
    !index && 'there is no moov box',
    !data && 'there is no mdat box',
    boxes.some(isBroken) && 'a top-level box runs past the end of the file',
  ].filter((problem) => problem !== false);
  const found: Inspection = {
    topLevel: boxes.map(({ type }) => type),
    faststart: !!index && !!data && index.start < data.start,
    movieTimescale: 0,
    movieDuration: 0,
    tracks: [],
    fileSize,
    problems,
  };
  if (!index) return found;

  const view = viewOf(await read(index.start, index.end - index.start));
  const [movie] = readBoxes(view);
  const times = findBox(view, movie, 'mvhd');
  if (times) {
    const { timescale, duration } = timesIn(view, times);
    found.movieTimescale = timescale;
    found.movieDuration = duration;
  }
  const traks = movie ? readBoxes(view, movie.body, movie.end).filter(({ type }) => type === 'trak') : [];
  found.tracks = traks.map((trak) => readTrack(view, trak, fileSize, problems));
  problems.push(...found.tracks.flatMap((track) => sampleProblems(track, data)));
  return found;
}
