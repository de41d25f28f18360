// A recognised song, and the contract of what may recognise one.
import { type Sayable } from '../../../shared/language/said.ts';
import type { SongSource } from '../../../shared/song/listening.ts';

/** How the song was named: by a player, by Shazam, from the user's own music, by its words, or from a description. */
export type SongOrigin = 'session' | 'shazam' | 'library' | 'lyrics' | 'vibe';

export interface SongMatch {
  /** Never empty. */
  title: string;
  artist?: string;
  album?: string;
  source: SongOrigin;
  /** From 0 to 1. */
  confidence: number;
  /** Who reported it. */
  app?: string;
  spotifyTrackUrl?: string;
  /** The words that were heard, or a note of what matched. */
  heard?: string;
}

/** One entry in the list of what was tried. */
export interface LayerAttempt {
  source: SongOrigin;
  ok: boolean;
  note: Sayable;
  ms: number;
  /** It was not asked at all, as the note says. */
  skipped?: boolean;
}

export interface HeardClip {
  /** At `SONG_SAMPLE_RATE`. */
  pcm: Float32Array;
  source: SongSource;
  ms: number;
  level: number;
}

export interface LayerReadiness {
  ok: boolean;
  /** What the layer can do now, or why not. */
  note: Sayable;
}

export interface LayerContext {
  heard: HeardClip | null;
  /** The user's words about the song. */
  hint: string;
  signal?: AbortSignal;
}

export interface RecognitionLayer {
  source: 'library' | 'lyrics' | 'vibe';
  /** May start work in the background. */
  ready(): Promise<LayerReadiness>;
  /** Never rejects. */
  run(context: LayerContext): Promise<SongMatch | null>;
}

/** The texts, trimmed, without those that are empty. */
export function namedTexts<Name extends string>(
  texts: Record<Name, string | undefined>,
): Partial<Record<Name, string>> {
  const kept: Partial<Record<Name, string>> = {};
  for (const name in texts) {
    const text = texts[name]?.trim();
    if (text) kept[name] = text;
  }
  return kept;
}
