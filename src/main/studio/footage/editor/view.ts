// Nothing calls it yet: what an editor page would show of an edit, and of all of them.
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { Sayable } from '../../../../shared/language/said.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { FormatId } from '../../../../shared/video/formats.ts';
import type { TranscriptWords } from '../../../../shared/video/footage/resolve-edl.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { chapterTitle } from '../describe/description-text.ts';
import { playedMs } from '../edits/operation.ts';
import { liveOf } from '../export/live-exports.ts';
import { savedFile } from '../export/status-line.ts';
import { cacheFor, listEdls, loadEdl, loadWords } from '../store/edl-store.ts';
import { historyOf } from './history.ts';

/** A page holds a whole file in memory. */
const MOST_BYTES = 1.5 * 1024 ** 3;

export interface FootageRow {
  id: string;
  name: string;
  seconds: number;
  format: FormatId;
  exported: boolean;
  updatedAt: number;
  parent?: string;
}

export interface FootageView {
  edl: EDL;
  words: TranscriptWords;
  chapters: { startMs: number; title: string }[];
  /** The name of each source's file. */
  files: Record<string, string>;
  status: { state: string; message: Sayable; progress?: number };
  savedName: string | null;
  savedVersion: number;
  /** The shorts and parts that were cut from it. */
  children: FootageRow[];
  canUndo: boolean;
  canRedo: boolean;
}

/** As the editor accepts them. */
export function isEditorId(id: unknown): id is string {
  return typeof id === 'string' && /^[a-z0-9]{4,40}$/i.test(id);
}

function rowOf(edl: EDL): FootageRow {
  const { id, name, output, updatedAt, parent } = edl;
  return {
    id,
    name,
    seconds: Math.round(playedMs(edl) / 1000),
    format: output.format,
    exported: savedFile(edl) !== null,
    updatedAt,
    ...(parent && { parent }),
  };
}

export async function footageRows(): Promise<FootageRow[]> {
  return (await listEdls()).map(rowOf);
}

export async function footageView(id: unknown): Promise<FootageView | null> {
  const edl = isEditorId(id) ? loadEdl(id) : null;
  if (!edl) return null;
  const cache = cacheFor(edl);
  const { state, message, progress } = liveOf(edl.id).status;
  const { undo, redo, saves } = historyOf(edl.id);
  const saved = savedFile(edl);
  return {
    edl,
    words: loadWords(edl),
    chapters: (cache?.code.chapters ?? []).map(({ startMs, title }, at) => ({
      startMs,
      title: cache ? chapterTitle(cache.code, cache.model, at) : title,
    })),
    files: Object.fromEntries(edl.sources.map((source) => [source.id, path.basename(source.path)])),
    status: { state, message, ...(progress !== undefined && { progress }) },
    savedName: saved && path.basename(saved),
    savedVersion: saves,
    children: (await footageRows()).filter(({ parent }) => parent === edl.id),
    canUndo: undo.length > 0,
    canRedo: redo.length > 0,
  };
}

/** The bytes of a source, or of the file that was "saved". */
export async function footageMedia(id: unknown, which: string): Promise<Buffer | null> {
  const edl = isEditorId(id) ? loadEdl(id) : null;
  if (!edl) return null;
  const file = which === 'saved' ? savedFile(edl) : edl.sources.find((source) => source.id === which)?.path;
  const bytes = file ? statOrNull(file)?.size : undefined;
  return file && bytes !== undefined && bytes <= MOST_BYTES ? readFile(file).catch(() => null) : null;
}
