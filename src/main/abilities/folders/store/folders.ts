// Document folders: each is an ordinary directory under the user's documents, whose name is the folder's id.
// What fails throws the end of a sentence, which the pages and the tools complete.
import { mkdir, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { oneAtATime, type InTurn } from '../../../../shared/basics/in-turn.ts';
import { asString, oneOf, toText } from '../../../../shared/basics/records.ts';
import { folderKinds, type FolderSummary } from '../../../../shared/folders/folder.ts';
import { meantBy, nameKey } from '../../../../shared/language/names.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { knowledgeRoot, notifyChange } from './changes.ts';
import { writeIndexes } from './index-page.ts';
import {
  loadManifest,
  MAX_NOTE_CHARS,
  MAX_TITLE_CHARS,
  readManifest,
  writeManifest,
  type FolderManifest,
} from './manifest.ts';
import { nameFrom } from '../../files/free-name.ts';

const log = logger('folders');

export interface Folder extends FolderManifest {
  path: string;
}

/** Disposes of a file or a directory, such as by moving it to the Recycle Bin. */
export type Dispose = (path: string) => Promise<void>;

export const deleteForGood: Dispose = (path) => rm(path, { recursive: true, force: true });

const queues = new Map<string, InTurn>();

/** Changes of one folder come one after another. Each loads the folder, changes it and saves it. */
export function inFolderQueue<T>(name: string, change: () => Promise<T>): Promise<T> {
  const key = name.toLowerCase();
  const queue = queues.get(key) ?? oneAtATime();
  queues.set(key, queue);
  return queue(change);
}

export async function getFolder(name: string): Promise<Folder> {
  if (!name || nameFrom(name) !== name) throw new SaidError(said('there is no folder by that name'));
  const path = join(knowledgeRoot(), name);
  if (!isFolder(path)) throw new SaidError(said('there is no folder called "{name}"', { name }));
  return { ...(await loadManifest(path, name)), path };
}

export async function saveFolder(folder: Folder): Promise<void> {
  folder.updated = Date.now();
  writeManifest(folder.path, folder);
  // The items are safe by now. An index that somebody has open is written with the next change.
  await writeIndexes(folder.path, folder).catch((error: unknown) => {
    log.warn(`an index could not be written: ${errorMessage(error)}`);
  });
}

export function summariseFolder({ id, name, kind, note, entries, updated, path }: Folder): FolderSummary {
  const subs = [...new Set(entries.map(({ sub }) => sub).filter(Boolean))].sort();
  const unread = entries.filter(({ error }) => error).length;
  return { id, name, kind, note, files: entries.length, unread, subs, updated, path };
}

/** The last changed first. A directory that cannot be loaded is left out. */
export async function listFolders(): Promise<FolderSummary[]> {
  const names = await readdir(knowledgeRoot()).catch(() => []);
  const loaded = names
    .filter((name) => !name.startsWith('.'))
    .map((name) => getFolder(name).catch(() => null));
  const folders = (await Promise.all(loaded)).filter((folder) => folder !== null);
  return folders
    .map(summariseFolder)
    .sort((first, second) => second.updated - first.updated || first.name.localeCompare(second.name));
}

/** From the start of a word, which in Arabic may be its article: "HR" is not in "Chris". */
function holds(text: string, part: string): boolean {
  const [words, wanted] = [nameKey(text), nameKey(part)];
  return wanted !== '' && [` ${wanted}`, ` ال${wanted}`].some((start) => ` ${words}`.includes(start));
}

/** The folder that a person or the model means: by its exact name, else by the only one that is alike. */
export function findFolder<F extends Pick<FolderSummary, 'id' | 'name'>>(
  folders: readonly F[],
  text: string,
): F | undefined {
  const [meant, another] = meantBy(folders, text, ({ id, name }) => [id, name]);
  if (meant && !another) return meant;
  const alike = folders.filter(({ name }) => holds(name, text) || holds(text, name));
  return alike.length === 1 ? alike[0] : undefined;
}

interface FolderFields {
  name?: unknown;
  kind?: unknown;
  note?: unknown;
}

const displayName = (value: unknown) => cutText(toText(value).trim(), MAX_TITLE_CHARS);
const noteText = (value: unknown) => cutText(asString(value).trim(), MAX_NOTE_CHARS);

/** A directory without a sound manifest is taken over. */
export function createFolder({ name, kind, note }: FolderFields): Promise<FolderSummary> {
  const id = nameFrom(toText(name));
  if (!id) return Promise.reject(new SaidError(said('a folder needs a name')));
  return inFolderQueue(id, async () => {
    const path = join(knowledgeRoot(), id);
    if (isFolder(path) && readManifest(path))
      throw new SaidError(said('there is already a folder called "{name}"', { name: id }));
    await mkdir(path, { recursive: true });
    const now = Date.now();
    const folder: Folder = {
      id,
      name: displayName(name) || id,
      kind: oneOf(kind, folderKinds, 'other'),
      note: noteText(note),
      created: now,
      updated: now,
      nextId: 1,
      entries: [],
      path,
    };
    await saveFolder(folder);
    notifyChange(id);
    return summariseFolder(folder);
  });
}

/** Changes only what is given. The directory keeps its name. */
export async function updateFolder(id: string, { name, kind, note }: FolderFields): Promise<FolderSummary> {
  const summary = await inFolderQueue(id, async () => {
    const folder = await getFolder(id);
    folder.name = displayName(name) || folder.name;
    folder.kind = oneOf(kind, folderKinds, folder.kind);
    if (typeof note === 'string') folder.note = noteText(note);
    await saveFolder(folder);
    return summariseFolder(folder);
  });
  notifyChange(id);
  return summary;
}

export async function removeFolder(id: string, dispose: Dispose): Promise<void> {
  const isGone = await inFolderQueue(id, async () => {
    const path = join(knowledgeRoot(), nameFrom(id));
    if (!id || nameFrom(id) !== id || !isFolder(path)) return false;
    await dispose(path);
    return true;
  });
  if (isGone) notifyChange(id);
}
