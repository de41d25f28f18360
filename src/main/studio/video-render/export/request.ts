// What an export is asked for, and what it answers.
import type { Fades } from '../../../../shared/video/footage/fades.ts';
import type {
  EncodingRates,
  LeastLoudness,
  PartLevel,
  SoundEvent,
  SoundSegment,
  SoundtrackStats,
  SoundTrackOptions,
  VideoChoice,
  VideoFacts,
} from '../../../../shared/video-render/port-messages.ts';
import type { VideoJobStatus } from '../../../../shared/video/project.ts';
import type { DrawingSpec } from '../pages/paint-page.ts';

export interface ExportTrack extends SoundTrackOptions {
  path: string;
  /** The credit that the maker of the sound asks for. */
  attribution?: string;
}

/** The sounds of a video, as files. */
export interface ExportAudio {
  /** Voice-over clips, and the second at which each begins. */
  voice?: { at: number; path: string }[];
  /** Recordings whose sound is cut by `segments`. One that `maySkip` stays silent where its sound cannot be read. */
  sources?: { key: string; path: string; maySkip?: boolean; least?: LeastLoudness; parts?: PartLevel[] }[];
  segments?: SoundSegment[];
  tracks?: ExportTrack[];
  /** The picture's own when absent. */
  events?: SoundEvent[];
  /** Synthesise an effect for each event. */
  sfx?: boolean;
  speech?: [start: number, end: number][];
  fades?: Fades;
}

/** How large the file may be, and the rates at which it should come out smaller. */
export interface SizeLimit {
  maxBytes: number;
  rates: EncodingRates;
}

export interface ExportRequest extends Pick<DrawingSpec, 'kind' | 'payload' | 'width' | 'height' | 'fps'> {
  /** The picture's own when absent. */
  totalFrames?: number;
  /** Recordings over which nothing is drawn. Then no pages have to draw and to be photographed, which takes longest. */
  isPlain?: boolean;
  /** The wished path. A taken one is numbered. */
  outPath: string;
  /** The endings of files that the caller will write beside it, such as ".srt". The name is free for them too. */
  beside?: readonly string[];
  /** Absent where the file may be as large as it comes. */
  limit?: SizeLimit;
  /** Absent for a silent video. */
  audio?: ExportAudio;
  /** Media addresses to withdraw when the export ends. */
  grants?: string[];
  /** Frames to save as pictures in `grabDir`. */
  grabFrames?: number[];
  grabDir?: string;
  /** How many pages draw; by default it follows from the machine and the video. */
  windows?: number;
  projectId?: string;
  runId?: string;
}

export interface ExportStatus extends VideoJobStatus {
  /** Lines to show beside the video. */
  credits: string[];
  msPerFrame?: number;
  outputPath?: string;
  /** What the finished video is like. */
  video?: VideoFacts & { seconds: number };
}

export interface ExportOptions {
  signal?: AbortSignal;
  /** Called with a copy, at most every 250 ms between the steps. */
  onStatus?: (status: ExportStatus) => void;
}

export interface ExportStats {
  /** Pages that drew. */
  windows: number;
  encoder?: VideoChoice;
  audio: SoundtrackStats | null;
  /** Pieces of music that the video has to do without, because their files could not be read. */
  lostTracks: number;
  loadMs: number;
  fontsMs: number;
  missingFonts: string[];
  sourceErrors: unknown[];
  /** Where graphics stand that found their own place, by their ids: "at the top", and the moment that shows it best. */
  places: ReadonlyMap<string, { where: string; ms?: number }>;
  framesMs: number;
  captureMsEach: number;
  msPerFrame: number;
  finishMs: number;
  verifyMs: number;
  totalMs: number;
  bytes: number;
  /** Paths of the saved pictures. */
  grabs: string[];
}

export type ExportResult = ExportStatus & { stats: ExportStats };
