// An edit of the user's own footage, as far as playing it needs: what is kept, cut, written and heard.
import type { CaptionPrefs } from '../captions/preferences.ts';
import type { SlotValues } from '../scenes/slots.ts';
import type { TemplateId } from '../scenes/templates.ts';

/** @public Footage editing */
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

export interface Reframe {
  /** "fit" shows the whole picture, "fill" the whole frame. */
  mode: 'fill' | 'fit';
  /** What "fill" keeps in view. */
  x: number;
  y: number;
}

interface EdlOverlay {
  id: string;
  t: TemplateId;
  slots: SlotValues;
  variant?: string;
  /** "card" covers the whole frame. */
  mode?: 'overlay' | 'card';
  sourceId: string;
  atMs: number;
  durMs: number;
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
  audio: { music: { credit?: string } | null };
}
