// What the main process and the encoding page say to each other over their port. Sizes are in pixels and times in
// seconds, unless a name ends in `Ms`. Frames count from 0.

import type { Fades } from '../video/footage/fades.ts';

/** The message with which a page is handed its port. */
export const VIDEO_PORT = 'dorvane-video-port';

/**
 * The number of a file whose bytes went ahead in "part" messages. One large message would hold up the main process, and
 * a file beyond 2 GB fits into none.
 */
export type SentFile = number;

export interface SoundSegment {
  /** Of the source that it is cut from. */
  key: string;
  at: number;
  from: number;
  to: number;
  gain?: number;
  dialog?: boolean;
  /** No effect is heard over it. */
  plain?: boolean;
  fadeMs?: number;
  /** As long as it takes to come in, when absent. */
  fadeOutMs?: number;
}

/** How loud a recording is to be at the least, in LUFS, and by how many decibels it may be lifted for that. */
export interface LeastLoudness {
  lufs: number;
  mostDb: number;
  /** By how many it may be turned down for that. Absent where louder ones stay so. */
  mostDownDb?: number;
  /** What is said between two pauses. Where it is much quieter than the rest, it is brought near to that. */
  sentences?: [start: number, end: number][];
}

/** Where a recording is louder or quieter than in the rest of the video. */
export interface PartLevel {
  start: number;
  end: number;
  gain: number;
}

/** How a piece of music is heard. */
export interface SoundTrackOptions {
  at?: number;
  /** Without it, to the end of the video. */
  until?: number;
  gainDb?: number;
  /** It goes on under speech as it is. */
  duck?: false;
  offsetSec?: number;
}

/** A moment of the picture that is heard. */
export interface SoundEvent {
  f: number;
  type: string;
  gain?: number;
  /** In frames. */
  dur?: number;
}

export interface SoundtrackRequest {
  voice: { at: number; bytes: SentFile }[];
  /** Recordings are not sent: the page asks for the ranges that it needs. */
  sources: {
    key: string;
    name: string;
    size: number;
    maySkip?: boolean;
    least?: LeastLoudness;
    parts?: PartLevel[];
  }[];
  segments: SoundSegment[];
  tracks: (SoundTrackOptions & { bytes: SentFile })[];
  events: SoundEvent[];
  /** Synthesise an effect for each event. */
  sfx: boolean;
  /** When somebody speaks, as pairs of start and end. */
  speech?: [start: number, end: number][];
  fades?: Fades;
}

/** In bits a second, for a file that may not be large. */
export interface EncodingRates {
  video: number;
  sound: number;
}

export interface VideoFacts {
  width: number;
  height: number;
  fps: number;
}

export type ToEncoder =
  | { t: 'part'; file: SentFile; bytes: Uint8Array }
  /** Answers a "read"; null when the file could not be read. */
  | { t: 'range'; id: number; bytes: Uint8Array | null }
  | ({
      t: 'start';
      totalFrames: number;
      /** Absent for the usual ones. */
      rates?: EncodingRates;
      audio: SoundtrackRequest | null;
    } & VideoFacts)
  | {
      t: 'frame';
      f: number;
      /** Blue, green, red and alpha, rows from the top; or a PNG picture where that is what the host takes. */
      buf: Uint8Array;
      png?: boolean;
      w: number;
      h: number;
    }
  /** A recording over which nothing is drawn: the page takes its pictures by itself. */
  | { t: 'draw'; payload: unknown; totalFrames: number }
  | { t: 'end' }
  | ({ t: 'verify'; bytes: SentFile; frames: number; audio: boolean; grab: number[] } & VideoFacts)
  | { t: 'abort' };

export interface VideoChoice {
  codec: string;
  hardware: boolean;
  profile: string;
  bitrate: number;
  /** One line for each encoder configuration that failed before this one. */
  tried: string[];
}

export interface SoundtrackStats {
  peakDbfs: number;
  /** How loud all of it is, in LUFS. */
  lufs: number;
  /** By how much the music lies under what is said, in decibels. */
  musicUnderDb?: number;
  /** By how much the quietest sentence was brought nearer to the others. */
  evenedDb?: number;
  /** Effects. */
  placed: number;
  /** Events folded into a neighbour. */
  merged: number;
  /** Pieces of music that could not be decoded. */
  unheard: number;
  /** The names of the clips whose sound could not be read. */
  silentClips: string[];
  /** Seconds of voice and dialogue. */
  voiceSec: number;
  /** With the encoding. */
  mixMs: number;
}

export interface Grab {
  frame: number;
  jpeg: Uint8Array;
}

export type FromEncoder =
  | { t: 'ready' }
  /** Asks for the bytes of a recording from `start` up to `end`. */
  | { t: 'read'; id: number; key: string; start: number; end: number }
  | { t: 'started'; video: VideoChoice; audio: SoundtrackStats | null }
  /** A piece of the file. The last ones belong in front of others. */
  | { t: 'data'; bytes: Uint8Array; position: number }
  /** The encoder has taken a frame, and the next ones may come. */
  | { t: 'ack'; f: number }
  | { t: 'drawn' }
  | { t: 'finished' }
  /** So many frames of the file have been read back. */
  | { t: 'checking'; frames: number }
  | { t: 'verified'; problems: string[]; grabs: Grab[] }
  | { t: 'error'; message: string };
