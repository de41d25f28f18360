// The edits of the user's recordings, each in a folder of its own.
import { existsSync } from 'node:fs';
import { readdir } from 'node:fs/promises';
import path from 'node:path';
import { isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { TranscriptWords } from '../../../../shared/video/footage/resolve-edl.ts';
import { nameFrom, shortEnough } from '../../../abilities/files/free-name.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { noteVideo, type VideoTelemetry } from '../../video/model/telemetry.ts';
import { type FootageCache, footageRoot, readCache } from './footage-cache.ts';

/** Among the edits' folders lies one with what is known of recordings. */
const NO_EDIT = 'cache';
const LAST_COPY = 99;

/** What incognito has made or changed. */
const privateEdits = new Map<string, EDL>();

export function isEdlId(id: unknown): id is string {
  return typeof id === 'string' && /^[a-z0-9]+$/i.test(id) && id !== NO_EDIT;
}

const folderOf = (id: string) => path.join(footageRoot(), id);
const fileOf = (id: string) => path.join(folderOf(id), 'edl.json');

function isEdl(value: unknown): value is EDL {
  if (!isRecord(value) || !isEdlId(value.id) || !isFiniteNumber(value.updatedAt)) return false;
  const { sources, ranges, cuts, overlays, output, captions, audio } = value;
  return [sources, ranges, cuts, overlays].every(Array.isArray) && [output, captions, audio].every(isRecord);
}

/** Gives the edit as it was saved. What incognito has touched stays in memory from then on. */
export function saveEdl(edl: EDL): EDL {
  if (!isEdlId(edl.id)) throw new Error('not an edit id');
  const saved = { ...edl, updatedAt: Date.now() };
  if (isIncognito() || privateEdits.has(edl.id)) privateEdits.set(edl.id, saved);
  else writeStoredJson(fileOf(edl.id), saved, { indent: 2 });
  return saved;
}

/** For a change that took a while: an export of the edit may have ended meanwhile. */
export function saveChanged(edl: EDL): EDL {
  const exports = { ...edl.exports, ...loadEdl(edl.id)?.exports };
  return saveEdl({ ...edl, ...(Object.keys(exports).length > 0 && { exports }) });
}

/** Null when there is no such edit, or none that can be read. */
export function loadEdl(id: string): EDL | null {
  if (!isEdlId(id)) return null;
  return privateEdits.get(id) ?? readStoredJson(fileOf(id), isEdl) ?? null;
}

/** The one that changed last comes first. */
export async function listEdls(): Promise<EDL[]> {
  const stored = await readdir(footageRoot()).catch(() => []);
  const pause = pacer();
  const edls: EDL[] = [];
  for (const id of new Set([...privateEdits.keys(), ...stored])) {
    await pause();
    const edl = loadEdl(id);
    if (edl) edls.push(edl);
  }
  return edls.sort((one, other) => other.updatedAt - one.updatedAt);
}

/** Passes over the shorts and parts of other edits. */
export async function latestEdlFor(file: string): Promise<EDL | null> {
  const keyOf = (given: string) => path.resolve(given).toLowerCase();
  const wanted = keyOf(file);
  const edls = await listEdls();
  return (
    edls.find(({ parent, sources }) => !parent && sources.some((source) => keyOf(source.path) === wanted)) ??
    null
  );
}

/** Null when the source has changed since it was opened, or is gone. */
export function cacheFor({ sources }: Pick<EDL, 'sources'>, sourceId = sources[0]?.id): FootageCache | null {
  const source = sources.find(({ id }) => id === sourceId);
  return source ? readCache(source.path) : null;
}

/** By source. */
export function loadWords(edl: Pick<EDL, 'sources'>): TranscriptWords {
  return Object.fromEntries(edl.sources.map(({ id }) => [id, cacheFor(edl, id)?.words ?? []]));
}

/** Beside the recording, under a name that is free. */
export function exportPath({ sources, id, name, output }: EDL): string {
  const folder = sources[0] ? path.dirname(sources[0].path) : folderOf(id);
  const title = path.join(
    folder,
    `${shortEnough(nameFrom(name)) || 'video'} (edited ${output.format.replace(':', 'x')})`,
  );
  for (let copy = 1; ; copy++) {
    const file = `${title}${copy > 1 ? ` ${copy}` : ''}.mp4`;
    if (copy === LAST_COPY || !existsSync(file)) return file;
  }
}

/** Only when a model was asked. */
export function persistTelemetry({ id }: EDL, telemetry: VideoTelemetry): void {
  if (telemetry.totals.calls === 0 || isIncognito() || privateEdits.has(id)) return;
  noteVideo(folderOf(id), telemetry);
}

export function forgetPrivateEdits(): void {
  privateEdits.clear();
}
