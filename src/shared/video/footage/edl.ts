// An edit of the user's own footage: what is kept, cut, written and heard. `PlayableEdl` is what playing it needs, and
// `EDL` the whole record, as it is stored.
import type { CaptionPrefs } from '../captions/preferences.ts';
import type { FormatId } from '../formats.ts';
import type { SlotValues } from '../scenes/slots.ts';
import type { TemplateId } from '../scenes/templates.ts';
import type { StoryboardStyle } from '../storyboard.ts';
import type { Fades } from './fades.ts';

export const FOOTAGE_EDL_VERSION = 1;

/** Shares of a frame, from 0 to 1. */
export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface EdlRange {
  sourceId: string;
  inMs: number;
  outMs: number;
  /** The part of the source's picture that is shown. */
  crop?: Box;
}

export interface EdlCut {
  sourceId: string;
  startMs: number;
  endMs: number;
  reason: 'silence' | 'filler' | 'words' | 'user';
}

/** Where a source is not heard, while its picture goes on. */
export type MutedStretch = Omit<EdlCut, 'reason'>;

/** Where a source is louder or quieter than in the rest of the edit. */
interface LevelStretch extends Omit<EdlRange, 'crop'> {
  gainDb: number;
}

/** The middle of a face at a moment of the source. */
export interface FacePlace {
  ms: number;
  x: number;
  y: number;
}

export interface Reframe {
  /** "fit" shows the whole picture, "fill" the whole frame. */
  mode: 'fill' | 'fit';
  /** What "fill" keeps in view. */
  x: number;
  y: number;
  /** The face that is seen most, in shares of the source's picture. Null when there is none, absent until looked for. */
  face?: Box | null;
  /** The faces of others who are seen at the same time. "fill" keeps them in view too, unless a place was chosen. */
  others?: readonly Box[];
  /** How much of the picture's width was chosen to stay in view, around `x`, and of its height around `y`. */
  width?: number;
  height?: number;
  /** Where the face of the first source goes, for "fill" to follow. Empty where the frame stands still. */
  path?: readonly FacePlace[];
}

export interface EdlOverlay {
  id: string;
  t: TemplateId;
  slots: SlotValues;
  variant?: string;
  /** "card" covers the whole frame. */
  mode?: 'overlay' | 'card';
  sourceId: string;
  atMs: number;
  durMs: number;
  /** It stays until this moment of the source, and at least for `durMs`. */
  untilMs?: number;
}

/** Times are in the source. */
export interface TranscriptWord {
  i: number;
  w: string;
  s: number;
  e: number;
}

export interface PlayableEdl {
  sources: readonly { id: string; width: number; height: number }[];
  ranges: readonly EdlRange[];
  cuts: readonly EdlCut[];
  reframe: Reframe;
  output: { width: number; height: number; fps: number };
  captions: {
    enabled: boolean;
    lang: string;
    position?: CaptionPrefs['position'];
    scale?: number;
    /** New texts for single words, by source and word: "v1:12". An empty one blanks the word. */
    edits?: Readonly<Record<string, string>>;
  };
  overlays: readonly EdlOverlay[];
  audio: { music: { credit?: string } | null; muted?: readonly MutedStretch[] };
}

/** Degrees, clockwise. */
export type QuarterTurn = 90 | 180 | 270;

/** One of the user's recordings, as it was when it was opened. */
export interface FootageSource {
  id: string;
  path: string;
  durationMs: number;
  /** As it is shown, after its turn. */
  width: number;
  height: number;
  /** How far its picture is turned, beside what the file itself says. */
  turn?: QuarterTurn;
  /** 0 when it could not be measured. */
  fps: number;
  hasAudio: boolean;
  bytes: number;
  mtimeMs: number;
}

export interface FootageMusic {
  path: string;
  gainDb: number;
  /** Of a planned video's: how much louder than usual it is to be. */
  louderDb?: number;
  /** Quieter while someone talks. */
  duck: boolean;
  /** How long it is, where somebody talks in it; 0 where nobody does. Absent until that was looked into. */
  voiceMs?: number;
  startSec?: number;
  /** The only parts of the first source under which it is heard, each from its beginning. Absent for all of it. */
  parts?: readonly { fromMs: number; toMs: number }[];
  /** The line that its maker asks for. */
  credit?: string;
  title?: string;
}

/** Never changed in place: every operation gives a new one. */
export interface EDL extends PlayableEdl {
  v: typeof FOOTAGE_EDL_VERSION;
  /** Letters and digits, because it names a folder. */
  id: string;
  /** Names the exported files. */
  name: string;
  createdAt: number;
  updatedAt: number;
  sources: readonly FootageSource[];
  output: PlayableEdl['output'] & { format: FormatId };
  captions: PlayableEdl['captions'] & { dir: 'ltr' | 'rtl'; style?: CaptionPrefs['style'] };
  audio: {
    /** Of the recording's own sound. */
    gainDb: number;
    crossfadeMs: number;
    music: FootageMusic | null;
    /** Absent where all of it is heard. */
    muted?: readonly MutedStretch[];
    /** In time order, and apart. */
    levels?: readonly LevelStretch[];
    /** Effects on the graphics. */
    sfx: boolean;
  };
  style: Pick<StoryboardStyle, 'preset' | 'mode' | 'seed'>;
  fades?: Fades;
  /** How large its file may be, in megabytes. */
  maxMb?: number;
  /** The last file of each output format. */
  exports?: Readonly<Partial<Record<FormatId, string>>>;
  /** The edit that a short or a part was cut from. */
  parent?: string;
  /** What a short or a part is about. */
  note?: string;
}
