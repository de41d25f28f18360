// What is known of the voices in a recording. Everything here crosses between processes as it is.
import type { MeetChannel } from '../../../../shared/meetings/segments.ts';
import type { Stretch } from '../speakers/timeline.ts';

export const SAMPLE_RATE = 16_000;
export const SAMPLES_PER_MS = SAMPLE_RATE / 1000;

/** A stretch in which one speaker of a window talks. Who that is means nothing outside of the window. */
export interface SpeakerRun {
  speaker: number;
  /** Frames of the window. */
  from: number;
  /** Exclusive. */
  to: number;
  /** The voice, when there was enough speech to take it from. */
  embedding: Float32Array | null;
  /** The speech that it was taken from, in ms. */
  embeddedMs: number;
}

/** Ten seconds of one channel. Windows overlap. */
export interface AnalysedWindow {
  channel: MeetChannel;
  /** On the meeting's clock, with fractions. */
  startMs: number;
  /** Frames that lie on real sound. */
  validFrames: number;
  /** For each frame, a byte for each speaker of the window: 1 while they talk. */
  activity: Uint8Array;
  runs: SpeakerRun[];
}

export interface EnrolmentPrints {
  prints: Float32Array[];
  /** Speech of a single speaker. */
  speechMs: number;
}

/** Somebody who was heard throughout the meeting. */
export interface ClusteredVoice {
  /** "system-1", "mic-2": by who spoke first. */
  id: string;
  channel: MeetChannel;
  /** Of length 1. */
  centroid: Float32Array;
  speechMs: number;
  firstMs: number;
}

export interface VoiceTurn extends Stretch {
  /** The id of a `ClusteredVoice`. */
  voice: string;
  channel: MeetChannel;
}

export interface ChannelVoices {
  voices: ClusteredVoice[];
  /** By start. */
  turns: VoiceTurn[];
}

/** Null for a channel without a voice. */
export type MeetingVoices = Record<MeetChannel, ChannelVoices | null>;
