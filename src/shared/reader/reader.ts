// Reading aloud: what the page shows, and what it is told.

/** Both counted from 0. A piece is a few sentences that are spoken as one. */
export interface ReadingPosition {
  page: number;
  piece: number;
}

export interface ReadingPiece {
  text: string;
  /** How it is said, where that differs. */
  spoken?: string;
  /** Counted from 0 on its page. */
  paragraph: number;
}

export interface PageContent {
  index: number;
  pieces: readonly ReadingPiece[];
}

export interface ReaderState {
  /** The book's id, or "selection" for a text that is not kept. */
  id: string;
  title: string;
  kind: string;
  pages: number;
  /** In the whole document. */
  pieces: number;
  at: ReadingPosition;
  reading: boolean;
  speed: number;
}

export interface ReaderClip extends ReadingPosition {
  /** A WAV file in Base64, at normal speed. */
  wav: string;
  /** No piece follows. */
  last?: boolean;
}

export interface LibraryBook {
  /** A fingerprint of the contents, so a file that was moved or renamed is the same book. */
  id: string;
  path: string;
  title: string;
  kind: string;
  pages: number;
  position: ReadingPosition | null;
  openedAt: number;
  bytes: number;
  modifiedAt: number;
}

export interface FoundBook {
  id: number;
  title: string;
  author: string;
  url: string;
  extension: string;
  downloads: number;
}

export const SELECTION_ID = 'selection';

/** Whether reading can go on later where it stopped. */
export function keepsPlace({ id }: Pick<ReaderState, 'id'>, isIncognito: boolean): boolean {
  return id !== SELECTION_ID && !isIncognito;
}

export const readerSpeeds = [0.75, 1, 1.25, 1.5, 1.75, 2] as const;
