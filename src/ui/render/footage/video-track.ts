// The picture of a recording, as its index describes it: every sample's place and time.
import { findBox, type Mp4Box, readBoxes, typeAt, viewOf } from '../mp4/read-box.ts';
import { chunkOffsetsIn, expand, runsIn, sampleOffsets, sizesIn, syncSamplesIn } from '../mp4/read-tables.ts';
import { codecOf } from './codec-string.ts';

/** Times are whole microseconds. */
interface VideoSample {
  offset: number;
  size: number;
  dts: number;
  pts: number;
  dur: number;
  key: boolean;
}

export type Rotation = 0 | 90 | 180 | 270;

export interface VideoTrackRecord {
  codec: string;
  width: number;
  height: number;
  /** How far the picture is to be turned to stand upright. */
  rotation: Rotation;
  description: Uint8Array<ArrayBuffer> | null;
  /** In the order in which they are decoded. */
  samples: VideoSample[];
  durationUs: number;
}

const SECOND_US = 1_000_000;
const ENTRY_CHILDREN = 78;
const USUAL_MOVIE_SCALE = 1000;

const isLong = (view: DataView, { body }: Mp4Box) => view.getUint8(body) === 1;

function timescaleIn(view: DataView, box: Mp4Box | undefined): number {
  return box ? view.getUint32(box.body + (isLong(view, box) ? 20 : 12)) : 0;
}

function trackRotation(view: DataView, header: Mp4Box | undefined): Rotation {
  if (!header) return 0;
  const matrix = header.body + (isLong(view, header) ? 52 : 40);
  const [a, b] = [view.getInt32(matrix) / 65_536, view.getInt32(matrix + 4) / 65_536];
  if (Math.abs(a) > 0.5) return a > 0 ? 0 : 180;
  return b > 0 ? 90 : 270;
}

/** How much earlier than its own clock the track is shown, in units of the media. */
function editShift(
  view: DataView,
  edits: Mp4Box | undefined,
  movieScale: number,
  mediaScale: number,
): number {
  if (!edits) return 0;
  const hasLongRows = isLong(view, edits);
  const rowBytes = hasLongRows ? 20 : 12;
  let delay = 0;
  for (let row = 0; row < view.getUint32(edits.body + 4); row++) {
    const at = edits.body + 8 + row * rowBytes;
    if (at + rowBytes > edits.end) break;
    const duration = hasLongRows ? Number(view.getBigUint64(at)) : view.getUint32(at);
    const mediaTime = hasLongRows ? Number(view.getBigInt64(at + 8)) : view.getInt32(at + 4);
    if (mediaTime !== -1) return mediaTime - Math.round((delay * mediaScale) / movieScale);
    delay += duration;
  }
  return 0;
}

function readSamples(view: DataView, tables: Mp4Box, shift: number, timescale: number): VideoSample[] {
  const table = (type: string) => findBox(view, tables, type);
  const sizeTable = table('stsz');
  const chunkTable = table('stco') ?? table('co64');
  if (!sizeTable || !chunkTable) return [];
  const sizes = sizesIn(view, sizeTable, Infinity);
  const offsets = sampleOffsets(view, table('stsc'), chunkOffsetsIn(view, chunkTable), sizes);
  const times = table('stts');
  const durations = times && expand(runsIn(view, times), sizes.length);
  const compositions = table('ctts');
  const shownLater = compositions ? expand(runsIn(view, compositions, true), sizes.length) : [];
  const keyTable = table('stss');
  const keys = keyTable && new Set(syncSamplesIn(view, keyTable));

  const toUs = (time: number) => Math.round((time * SECOND_US) / timescale);
  let clock = 0;
  return offsets.slice(0, durations?.length).map((offset, index) => {
    const duration = durations?.[index] ?? 0;
    const decodedAt = clock - shift;
    clock += duration;
    return {
      offset,
      size: sizes[index] ?? 0,
      dts: toUs(decodedAt),
      pts: toUs(decodedAt + (shownLater[index] ?? 0)),
      dur: toUs(duration),
      key: keys?.has(index + 1) ?? true,
    };
  });
}

function readVideoTrack(view: DataView, trak: Mp4Box, movieScale: number): VideoTrackRecord | null {
  const header = findBox(view, trak, 'tkhd');
  const mediaHeader = findBox(view, trak, 'mdia', 'mdhd');
  const tables = findBox(view, trak, 'mdia', 'minf', 'stbl');
  const descriptions = findBox(view, tables, 'stsd');
  if (!header || !mediaHeader || !tables || !descriptions) return null;
  const [entry] = readBoxes(view, descriptions.body + 8, descriptions.end);
  if (!entry) return null;
  const records = readBoxes(view, entry.body + ENTRY_CHILDREN, entry.end).map(({ type, body, end }) => ({
    type,
    bytes: new Uint8Array(view.buffer, view.byteOffset + body, end - body).slice(),
  }));
  const coding = codecOf(entry.type, records);
  const timescale = timescaleIn(view, mediaHeader) || 1;
  const shift = editShift(view, findBox(view, trak, 'edts', 'elst'), movieScale, timescale);
  const samples = readSamples(view, tables, shift, timescale);
  if (!coding || samples.length === 0) return null;
  return {
    ...coding,
    width: view.getUint16(entry.body + 24),
    height: view.getUint16(entry.body + 26),
    rotation: trackRotation(view, header),
    samples,
    durationUs: samples.reduce((end, { pts, dur }) => Math.max(end, pts + dur), 0),
  };
}

/** The first picture track in the bytes of a `moov` box. */
export function videoTrackOf(index: Uint8Array): VideoTrackRecord | null {
  const view = viewOf(index);
  const movie = readBoxes(view).find(({ type }) => type === 'moov');
  if (!movie) return null;
  const movieScale = timescaleIn(view, findBox(view, movie, 'mvhd')) || USUAL_MOVIE_SCALE;
  const video = readBoxes(view, movie.body, movie.end).find((trak) => {
    const handler = trak.type === 'trak' ? findBox(view, trak, 'mdia', 'hdlr') : undefined;
    return handler && typeAt(view, handler.body + 8) === 'vide';
  });
  return video ? readVideoTrack(view, video, movieScale) : null;
}
