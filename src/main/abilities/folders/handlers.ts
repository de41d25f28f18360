// What the Folders page asks for. Whatever fails becomes an answer with a sentence for the person.
import { basename, join } from 'node:path';
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { orFailed, sentenceOf } from '../../../shared/basics/failures.ts';
import { asRecord, asStrings, toText } from '../../../shared/basics/records.ts';
import type {
  AddedEntry,
  AddPathsResult,
  FolderEntryView,
  FolderView,
} from '../../../shared/folders/folder.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { isExecutable } from '../../agent/safety/executables.ts';
import { handle, handleWithCaller } from '../../core/bridge/handle.ts';
import { broadcastAll } from '../../core/bridge/push.ts';
import { chooseFiles, type NamedFiles } from '../../core/windows/system-dialogs.ts';
import { searchKnowledge } from './search/search.ts';
import { onKnowledgeChange } from './store/changes.ts';
import {
  createFolder,
  getFolder,
  listFolders,
  removeFolder,
  summariseFolder,
  updateFolder,
} from './store/folders.ts';
import { addFile, addLink, addText, refreshLink, removeEntry } from './store/items.ts';
import type { FolderEntry } from './store/manifest.ts';
import type { AddOutcome } from './store/new-item.ts';
import { entryPath, readPart } from './store/read-part.ts';
import { refreshFolder } from './store/refresh.ts';

const MAX_PATHS = 500;
const SHOWN_SNIPPETS = 10;
const SHOWN_PART_CHARS = 20_000;
const DOCUMENTS = splitWords(
  'pdf docx xlsx xlsm csv tsv pptx odt ods odp rtf html htm epub txt md json log yml yaml xml png jpg jpeg tif tiff',
);

const toTrash = (path: string) => platform().shell.trash(path);

function viewOf(entry: FolderEntry): FolderEntryView {
  const {
    id,
    title,
    kind,
    origin,
    source,
    sub,
    parts,
    summary,
    notes,
    error,
    added,
    updated,
    sha256,
    original,
  } = entry;
  return {
    id,
    title,
    kind,
    origin,
    source,
    sub,
    parts: parts.length,
    scanned: parts.filter(({ via }) => via === 'ocr').length,
    summary,
    notes,
    ...(error && { error }),
    added,
    updated,
    sha256,
    hasOriginal: original !== undefined,
  };
}

async function folderView(id: string): Promise<FolderView> {
  const folder = await getFolder(id);
  // What was added in the same moment comes in the order of the ids.
  const newestFirst = folder.entries.toReversed().sort((first, second) => second.added - first.added);
  return { ...summariseFolder(folder), entries: newestFirst.map(viewOf) };
}

function added({ entry, duplicate }: AddOutcome): AddedEntry {
  return { ok: true, duplicate, entry: viewOf(entry) };
}

/** One file that cannot be added keeps back no other. */
async function addPaths(folder: string, paths: readonly string[], sub: string): Promise<AddPathsResult> {
  await getFolder(folder);
  const result: AddPathsResult = { ok: true, added: 0, duplicates: 0, failed: [] };
  for (const path of paths.slice(0, MAX_PATHS)) {
    const name = basename(path);
    try {
      const { entry, duplicate } = await addFile(folder, path, { sub });
      if (duplicate) result.duplicates++;
      else if (entry.error) result.failed.push({ name, why: entry.error });
      else result.added++;
    } catch (error) {
      result.failed.push({ name, why: sentenceOf(error) });
    }
  }
  return result;
}

async function pickFiles(
  parent: AppWindow | undefined,
  folder: string,
  sub: string,
): Promise<AddPathsResult> {
  const filters: NamedFiles[] = [
    { name: 'Documents', extensions: DOCUMENTS },
    { name: 'All files', extensions: ['*'] },
  ];
  return addPaths(folder, await chooseFiles({ pick: 'files', filters, parent }), sub);
}

/** The list of files may be somebody else's, who can call a program a document. So programs are only shown. */
async function open(id: string, entryId: string, what: string): Promise<{ ok: true }> {
  const { path, entries } = await getFolder(id);
  const entry = entries.find((item) => item.id === entryId);
  const { shell } = platform();
  if (!entry) {
    await shell.openPath(path);
    return { ok: true };
  }
  const file = what === 'original' && entry.original ? join(path, entry.original) : entryPath(path, entry);
  await (what === 'show' || isExecutable(file) ? shell.showInFolder(file) : shell.openPath(file));
  return { ok: true };
}

function textFields(value: unknown): { name?: string; kind?: string; note?: string } {
  const { name, kind, note } = asRecord(value);
  return {
    ...(typeof name === 'string' && { name }),
    ...(typeof kind === 'string' && { kind }),
    ...(typeof note === 'string' && { note }),
  };
}

/** Gives what undoes it all. */
export function registerKnowledgeIpc(): Unsubscribe[] {
  return [
    handle('knowledge:list', () => listFolders().catch(() => [])),
    handle('knowledge:get', (folder) => orFailed(() => folderView(toText(folder)))),
    handle('knowledge:create', (fields) => orFailed(() => createFolder(textFields(fields)))),
    handle('knowledge:update', (folder, patch) =>
      orFailed(() => updateFolder(toText(folder), textFields(patch))),
    ),
    handle('knowledge:remove', (folder) =>
      orFailed(async () => {
        await removeFolder(toText(folder), toTrash);
        return { ok: true };
      }),
    ),
    handleWithCaller('knowledge:pick-files', (caller, folder, sub) =>
      orFailed(() => pickFiles(caller, toText(folder), toText(sub))),
    ),
    handle('knowledge:add-paths', (folder, paths, sub) =>
      orFailed(() => addPaths(toText(folder), asStrings(paths), toText(sub))),
    ),
    handle('knowledge:add-link', (folder, address, sub) =>
      orFailed(async () => added(await addLink(toText(folder), toText(address), { sub: toText(sub) }))),
    ),
    handle('knowledge:add-text', (folder, fields) =>
      orFailed(async () => {
        const { title, text, sub } = asRecord(fields);
        return added(
          await addText(toText(folder), { title: toText(title), text: toText(text), sub: toText(sub) }),
        );
      }),
    ),
    handle('knowledge:remove-entry', (folder, id) =>
      orFailed(async () => ({ ok: await removeEntry(toText(folder), toText(id), toTrash) })),
    ),
    handle('knowledge:refresh', (folder) =>
      orFailed(async () => ({ ok: true, ...(await refreshFolder(toText(folder))) })),
    ),
    handle('knowledge:refresh-link', (folder, id) =>
      orFailed(async () => ({ ok: true, outcome: await refreshLink(toText(folder), toText(id)) })),
    ),
    handle('knowledge:search', (query, folder) =>
      orFailed(() => {
        const id = toText(folder);
        return searchKnowledge(toText(query), { limit: SHOWN_SNIPPETS, ...(id && { folders: [id] }) });
      }),
    ),
    handle('knowledge:read', (folder, id, part) =>
      orFailed(async () => {
        const read = await readPart(toText(folder), toText(id), part, SHOWN_PART_CHARS);
        const { entry, index, parts, label, text, cut } = read;
        return { ok: true, id: entry.id, title: entry.title, part: index, parts, label, text, cut };
      }),
    ),
    handle('knowledge:open', (folder, id, what) =>
      orFailed(() => open(toText(folder), toText(id), toText(what))),
    ),
    onKnowledgeChange((folder) => broadcastAll('knowledge:changed', folder)),
  ];
}
