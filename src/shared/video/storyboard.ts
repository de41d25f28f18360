// The storyboard: the plan of a generated video, as every step after the model's answer may rely on it.
import type { Gender } from '../speech/voices.ts';
import type { FormatId } from './formats.ts';
import type { SlotValues } from './scenes/slots.ts';
import type { TemplateId } from './scenes/templates.ts';

export const STORYBOARD_VERSION = 1;

export const PRESET_IDS = [
  'glossy_grid',
  'midnight',
  'clean_product',
  'bold_pop',
  'terminal_finance',
  'warm_story',
] as const;
/** A look of the whole video. */
export type PresetId = (typeof PRESET_IDS)[number];

export const MODES = ['light', 'dark'] as const;
export type VideoMode = (typeof MODES)[number];

/** What a preset is drawn in when nobody says. */
export const PRESET_DEFAULT_MODE: Readonly<Record<PresetId, VideoMode>> = {
  glossy_grid: 'light',
  midnight: 'dark',
  clean_product: 'light',
  bold_pop: 'light',
  terminal_finance: 'dark',
  warm_story: 'light',
};

/** The shape of the story that the whole video tells. */
export const SHAPES = ['ranking', 'list', 'comparison', 'process', 'data', 'story', 'explainer'] as const;

/** Whether its scenes are points in their order, which a viewer counts. */
export const isCounted = (shape: StoryboardMeta['shape']) => shape === 'list' || shape === 'process';

/** What was done with more material than fits. */
export const OVERFLOWS = ['none', 'cluster', 'top_n', 'grid_wall', 'series'] as const;

/** How lively it is: 1 is calm. */
export const ENERGIES = [1, 2, 3] as const;
export type Energy = (typeof ENERGIES)[number];

/** 1 must stay; 3 goes first when the video is too long. */
export const PRIORITIES = [1, 2, 3] as const;

/** From where to where, as shares of a picture's width. */
export type PictureSubject = readonly [from: number, to: number];

export interface StoryboardMeta {
  title: string;
  lang: string;
  dir: 'ltr' | 'rtl';
  format: FormatId;
  target_sec: number;
  /** Whether the user named the length. Else the content decides it. Older plans do not say: their request does. */
  length_asked?: boolean;
  shape: (typeof SHAPES)[number];
  arc: string;
  overflow: (typeof OVERFLOWS)[number];
  /** Fact ids kept for a following video; only when `overflow` is "series". */
  next?: string[];
  assumptions?: string[];
  /** Who reads it and how fast, where the user said so. A speed of 1 is the usual one. */
  voice?: { gender?: Gender; speed?: number };
  /** The user wants exactly these texts, so the program adds none of its own. */
  only_words?: true;
  /** What is said, by a voice or in the user's clips, is written below the picture. */
  subtitles?: true;
  /** What the user asked for and no scene can show, in the user's terms. */
  not_done?: string[];
  /** What matters of the user's pictures, by their ids. All of one that is missing. */
  subjects?: Record<string, PictureSubject>;
  /** Absent means 30. */
  fps?: 60;
  /** Only while a long video is directed part by part. */
  part?: { index: number; total: number };
}

/** The colours that the user asked for, as "#" and six digits. */
export interface AskedColours {
  background?: string;
  letters?: string;
  /** Of marked words, figures, bars and buttons. */
  accent?: string;
}

/** Where a logo is shown: in a corner all the time, large in the last scene, or both. */
export const LOGO_PLACES = ['corner', 'end', 'both'] as const;
export const LOGO_CORNERS = ['top_left', 'top_right', 'bottom_left', 'bottom_right'] as const;

export const FADES = ['in', 'out', 'both'] as const;

export interface StoryboardStyle {
  preset: PresetId;
  mode: VideoMode;
  /** Used as they are, before anything that the preset has. */
  colors?: AskedColours;
  /** The accent colour, or null for the preset's own. */
  seed: string | null;
  energy: Energy;
  /** A logo for this video: one of the user's pictures, by its id, or else the brand's. */
  logo?: {
    at: (typeof LOGO_PLACES)[number];
    /** Where nobody names one, it is at the top, where reading ends. */
    corner?: (typeof LOGO_CORNERS)[number];
    image?: string;
  };
  /** Whether it comes out of the dark, and goes back into it. */
  fade?: (typeof FADES)[number];
  /** Two other looks to offer. */
  alts: PresetId[];
}

export interface StoryboardScene {
  id: string;
  t: TemplateId;
  p: (typeof PRIORITIES)[number];
  slots: SlotValues;
  /** The ids of the facts that the scene rests on. */
  src: string[];
  /** Which layout of its template it has, where the plan says so. Else neighbours differ. */
  variant?: string;
  /** The colour that it stands on, where it has one of its own. */
  ground?: string;
  /** What is spoken over the scene. */
  vo?: string;
  /** For how many seconds it is seen, where that was wished for. Else by what there is to see and to read. */
  sec?: number;
}

export interface Storyboard {
  v: typeof STORYBOARD_VERSION;
  meta: StoryboardMeta;
  style: StoryboardStyle;
  scenes: StoryboardScene[];
}
