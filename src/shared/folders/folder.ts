// Document folders as the pages see them: a folder for each client or project, and the items in it.
import type { Said, Sayable } from '../language/said.ts';

export const folderKinds = ['client', 'project', 'other'] as const;
export type FolderKind = (typeof folderKinds)[number];

/** Where an item came from: added by the user, written by the agent, or found in the folder. */
export const FOLDER_ORIGINS = ['file', 'link', 'paste', 'agent', 'note', 'dropped'] as const;
export type FolderOrigin = (typeof FOLDER_ORIGINS)[number];

export interface FolderSummary {
  /** The name of its directory. */
  id: string;
  name: string;
  kind: FolderKind;
  note: string;
  /** How many items it has. */
  files: number;
  /** How many of them could not be read. */
  unread: number;
  /** The sub-folders that hold items, with "/" between their names. */
  subs: string[];
  updated: number;
  path: string;
}

export interface FolderEntryView {
  /** "S1", "S2" and so on, as answers cite it. */
  id: string;
  title: string;
  kind: string;
  origin: FolderOrigin;
  source: string;
  sub: string;
  parts: number;
  /** How many parts were read off a picture. */
  scanned: number;
  summary: string;
  notes: string[];
  /** Why it could not be read. */
  error?: Sayable;
  added: number;
  updated: number;
  sha256: string;
  hasOriginal: boolean;
}

export interface FolderView extends FolderSummary {
  /** Newest first. */
  entries: FolderEntryView[];
}

export interface NewFolder {
  name: string;
  kind: string;
  note: string;
}

export interface AddPathsResult {
  ok: true;
  added: number;
  duplicates: number;
  failed: { name: string; why: Sayable }[];
}

export interface AddedEntry {
  ok: true;
  /** The same content was there already. */
  duplicate: boolean;
  entry: FolderEntryView;
}

export interface RefreshCounts {
  added: number;
  reread: number;
  unchanged: number;
  removed: number;
  failed: number;
}

export interface FolderSnippet {
  folder: string;
  folderName: string;
  id: string;
  title: string;
  /** Counted from 1. */
  part: number;
  label: Said;
  /** Such as "[S3 p7]". */
  cite: string;
  text: string;
  score: number;
  /** The question's terms that the text or the title holds. */
  matched: string[];
  via?: 'ocr';
  path: string;
}

export interface FolderSearchResult {
  /** Best first. */
  snippets: FolderSnippet[];
  grounding: {
    level: 'strong' | 'partial' | 'none';
    supported: boolean;
    covered: string[];
    missing: string[];
  };
  /** The names of the folders that were searched. */
  folders: string[];
  /** How many readable items they have. */
  files: number;
}

export interface FolderPartText {
  ok: true;
  id: string;
  title: string;
  part: number;
  /** How many parts the item has. */
  parts: number;
  label: Said;
  text: string;
  /** The part is longer. */
  cut: boolean;
}
