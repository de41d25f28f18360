// Writes an MP4 file as a stream. Each sample goes out at once, and only what the index needs stays in memory. The
// header comes last and belongs in front: its offsets already count its own length.
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';
import { audioEntry, type AudioTrack } from './audio-entry.ts';
import {
  chunkTable,
  compositionTable,
  keyTable,
  offsetTable,
  sizeTable,
  timeTable,
  type Sample,
} from './tables.ts';
import { videoEntry, type VideoTrack } from './video-entry.ts';
import { box, fullBox, text, u16, u32, u64List, zeros } from './write-box.ts';

const VIDEO_ID = 1;
const AUDIO_ID = 2;
const MOVIE_SCALE = 1000;
const USUAL_FPS = 30;
const UNITY = [0x0001_0000, 0, 0, 0, 0x0001_0000, 0, 0, 0, 0x4000_0000];
const FULL_VOLUME = 0x0100;
const UNDETERMINED_LANGUAGE = 0x55c4;

/** With this much left for the header, a file needs 64-bit offsets beyond `LARGEST_SIZE`. */
const HEADER_ALLOWANCE = 1_000_000;
const LARGEST_SIZE = 4_294_967_295;

export interface MuxedFile {
  /** Everything that comes before the media data. */
  header: Uint8Array<ArrayBuffer>;
  videoFrames: number;
  durationSec: number;
}

function endOf(samples: readonly Sample[]): number {
  return samples.reduce((end, { pts, duration }) => Math.max(end, pts + duration), 0);
}

/** An encoder may write frames out of order. Decode times are those of the frames in order, `shift` earlier. */
function setDecodeTimes(samples: readonly Sample[]): number {
  const inOrder = samples.map(({ pts }) => pts).toSorted((a, b) => a - b);
  const shift = samples.reduce((most, { pts }, at) => Math.max(most, (inOrder[at] ?? 0) - pts), 0);
  samples.forEach((sample, at) => (sample.dts = (inOrder[at] ?? 0) - shift));
  return shift;
}

/** Playing begins at `start`, in units of the track. */
function editList(durationMs: number, start: number): Uint8Array[] {
  return start > 0 ? [box('edts', fullBox('elst', 0, u32(1, durationMs, start), u16(1, 0)))] : [];
}

interface TrackLook {
  id: number;
  durationMs: number;
  alternateGroup: number;
  volume: number;
  width: number;
  height: number;
}

function trackHeader({ id, durationMs, alternateGroup, volume, width, height }: TrackLook): Uint8Array {
  const enabledAndInMovie = 3;
  return fullBox(
    'tkhd',
    enabledAndInMovie,
    u32(0, 0, id, 0, durationMs, 0, 0),
    u16(0, alternateGroup, volume, 0),
    u32(...UNITY, width * 65_536, height * 65_536),
  );
}

function mediaHeader(timescale: number, duration: number): Uint8Array {
  return fullBox('mdhd', 0, u32(0, 0, timescale, duration), u16(UNDETERMINED_LANGUAGE, 0));
}

function handler(type: string, name: string): Uint8Array {
  return fullBox('hdlr', 0, u32(0), text(type), zeros(12), text(`${name}\0`));
}

function dataInThisFile(): Uint8Array {
  const inThisFile = 1;
  return box('dinf', fullBox('dref', 0, u32(1), fullBox('url ', inThisFile)));
}

export class Mp4Muxer {
  readonly #sink: (bytes: Uint8Array) => void;
  readonly #timescale: number;
  readonly #video: Sample[] = [];
  readonly #audio: Sample[] = [];
  #videoTrack: VideoTrack | undefined;
  #audioTrack: AudioTrack | undefined;
  #bytesWritten = 0;

  constructor({ fps, sink }: { fps: number; sink: (bytes: Uint8Array) => void }) {
    this.#sink = sink;
    this.#timescale = fps * 1000;
  }

  get bytesWritten(): number {
    return this.#bytesWritten;
  }

  setVideo(track: VideoTrack): void {
    this.#videoTrack = track;
  }

  setAudio(track: AudioTrack): void {
    this.#audioTrack = track;
  }

  addVideo(bytes: Uint8Array, frame: number, key: boolean): void {
    const step = this.#timescale / (this.#videoTrack?.fps ?? USUAL_FPS);
    this.#write(this.#video, bytes, { pts: frame * step, duration: step, key });
  }

  /** Times are in samples of the sound's own rate. What comes before zero is decoded, and not heard. */
  addAudio(bytes: Uint8Array, pts: number, duration: number): void {
    this.#write(this.#audio, bytes, { pts, duration, key: true });
  }

  finish(): MuxedFile {
    if (!this.#videoTrack) throw new Error('no video track');
    const shift = setDecodeTimes(this.#video);
    const { length } = this.#header(this.#videoTrack, shift, 0);
    const header = this.#header(this.#videoTrack, shift, length);
    if (header.length !== length) throw new Error('header size moved');
    return {
      header,
      videoFrames: this.#video.length,
      durationSec: endOf(this.#video) / this.#timescale,
    };
  }

  #write(samples: Sample[], bytes: Uint8Array, facts: Pick<Sample, 'pts' | 'duration' | 'key'>): void {
    samples.push({ ...facts, dts: facts.pts, offset: this.#bytesWritten, size: bytes.length });
    this.#sink(bytes);
    this.#bytesWritten += bytes.length;
  }

  get #isLarge(): boolean {
    return this.#bytesWritten + HEADER_ALLOWANCE > LARGEST_SIZE;
  }

  #header(video: VideoTrack, shift: number, base: number): Uint8Array<ArrayBuffer> {
    const audio = this.#audio.length > 0 ? this.#audioTrack : undefined;
    const videoMs = Math.round((endOf(this.#video) / this.#timescale) * MOVIE_SCALE);
    const audioMs = audio ? Math.round((endOf(this.#audio) / audio.sampleRate) * MOVIE_SCALE) : 0;
    const movieHeader = fullBox(
      'mvhd',
      0,
      u32(0, 0, MOVIE_SCALE, Math.max(videoMs, audioMs), 0x0001_0000),
      u16(FULL_VOLUME, 0),
      u32(0, 0, ...UNITY),
      zeros(24),
      u32(audio ? AUDIO_ID + 1 : AUDIO_ID),
    );
    return joinBytes([
      box('ftyp', text('isom'), u32(512), text('isomiso2avc1mp41')),
      box(
        'moov',
        movieHeader,
        this.#videoBox(video, videoMs, shift, base),
        ...(audio ? [this.#audioBox(audio, audioMs, base)] : []),
      ),
      this.#dataHeader(),
    ]);
  }

  #dataHeader(): Uint8Array {
    const data = this.#bytesWritten;
    return this.#isLarge
      ? joinBytes([u32(1), text('mdat'), u64List([data + 16])])
      : joinBytes([u32(data + 8), text('mdat')]);
  }

  #videoBox(track: VideoTrack, durationMs: number, shift: number, base: number): Uint8Array {
    const { width, height } = track;
    const samples = this.#video;
    return box(
      'trak',
      trackHeader({ id: VIDEO_ID, durationMs, alternateGroup: 0, volume: 0, width, height }),
      ...editList(durationMs, shift),
      box(
        'mdia',
        mediaHeader(this.#timescale, endOf(samples)),
        handler('vide', 'Dorvane video'),
        box(
          'minf',
          fullBox('vmhd', 1, u16(0, 0, 0, 0)),
          dataInThisFile(),
          box(
            'stbl',
            fullBox('stsd', 0, u32(1), videoEntry(track)),
            timeTable(samples),
            ...compositionTable(samples),
            ...keyTable(samples),
            chunkTable(),
            sizeTable(samples),
            offsetTable(samples, base, this.#isLarge),
          ),
        ),
      ),
    );
  }

  #audioBox(track: AudioTrack, durationMs: number, base: number): Uint8Array {
    const samples = this.#audio;
    const unheard = -Math.min(0, samples[0]?.pts ?? 0);
    const look = { id: AUDIO_ID, durationMs, alternateGroup: 1, volume: FULL_VOLUME, width: 0, height: 0 };
    return box(
      'trak',
      trackHeader(look),
      ...editList(durationMs, unheard),
      box(
        'mdia',
        mediaHeader(track.sampleRate, unheard + endOf(samples)),
        handler('soun', 'Dorvane audio'),
        box(
          'minf',
          fullBox('smhd', 0, u16(0, 0)),
          dataInThisFile(),
          box(
            'stbl',
            fullBox('stsd', 0, u32(1), audioEntry(track)),
            timeTable(samples),
            chunkTable(),
            sizeTable(samples),
            offsetTable(samples, base, this.#isLarge),
          ),
        ),
      ),
    );
  }
}
