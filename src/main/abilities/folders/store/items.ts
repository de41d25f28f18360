// Adding items to a folder and removing them.
import { existsSync } from 'node:fs';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { basename, extname, join, resolve } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { randomHex } from '../../../../shared/basics/ids.ts';
import { said } from '../../../../shared/language/said.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { forgetIndex } from '../../files/chunk-index/cache.ts';
import { canConvert, notConvertible } from '../convert/convert-file.ts';
import { convertText, textParts, TOO_MUCH_TEXT } from '../convert/text-parts.ts';
import { fetchLink, looksLikeSignIn, type FetchedLink } from '../links/fetch-link.ts';
import { notifyChange } from './changes.ts';
import { deleteForGood, getFolder, inFolderQueue, saveFolder, type Dispose, type Folder } from './folders.ts';
import { MAX_TITLE_CHARS, type FolderEntry } from './manifest.ts';
import { nameFrom } from '../../files/free-name.ts';
import { OWN_FOLDER, safeSub } from './names.ts';
import {
  findEntry,
  findSame,
  freeItemFile,
  importFile,
  isUntouched,
  keepEdited,
  keepOriginal,
  newEntry,
  noteSize,
  writeConverted,
  type AddOutcome,
} from './new-item.ts';

const MAX_TEXT_CHARS = 4_000_000;

type FetchOptions = { fetcher?: Parameters<typeof fetchLink>[1] };

/** The sub-folder that is meant, as the folder's items write it where they are in it already. */
function subOf({ entries }: Folder, wanted: unknown): string {
  const sub = safeSub(wanted);
  return entries.find((entry) => searchForm(entry.sub) === searchForm(sub))?.sub ?? sub;
}

/** Adds to a folder in its turn, and saves it when something was added. */
async function addInTurn(name: string, add: (folder: Folder) => Promise<AddOutcome>): Promise<AddOutcome> {
  const outcome = await inFolderQueue(name, async () => {
    const folder = await getFolder(name);
    const added = await add(folder);
    if (!added.duplicate) await saveFolder(folder);
    return added;
  });
  notifyChange(name);
  return outcome;
}

export async function addFile(name: string, path: string, { sub = '' } = {}): Promise<AddOutcome> {
  if (!canConvert(path)) throw notConvertible(path);
  const source = resolve(path);
  return addInTurn(name, (folder) =>
    importFile(folder, { path: source, sub: subOf(folder, sub), origin: 'file', source }),
  );
}

async function addPage(folder: Folder, file: string, source: string, sub: string): Promise<AddOutcome> {
  const { title, markdown } = await askDocumentWorker('readPage', file, 'page');
  if (!markdown)
    throw new SaidError(
      said('that page has no readable text — if it shows after signing in, paste its text instead'),
    );
  if (looksLikeSignIn(markdown))
    throw new SaidError(
      said('that page asks to sign in, so its content cannot be read by the link — paste the text instead'),
    );
  const base = nameFrom(title || (URL.parse(source)?.hostname ?? '')) || 'Web page';
  const original = await keepOriginal(folder, { path: file, sub, origin: 'link', source, move: true, base });
  const entry = newEntry(folder, {
    title: title || base,
    kind: 'web page',
    origin: 'link',
    source,
    sub,
    md: freeItemFile(folder, sub, base),
    original,
    sha256: '',
  });
  await noteSize(entry, join(folder.path, original));
  const converted = { title: entry.title, kind: 'web page', parts: textParts(markdown), notes: [] };
  await writeConverted(folder.path, entry, converted);
  folder.entries.push(entry);
  return { entry, duplicate: false };
}

/** The last part of an address as a file name with the extension that its content calls for. */
function downloadName({ finalUrl, extension }: FetchedLink): string {
  const segment = URL.parse(finalUrl)?.pathname.split('/').at(-1) ?? '';
  const name = orElse(() => decodeURIComponent(segment), segment) || 'download';
  return (nameFrom(basename(name, extname(name))) || 'Download') + extension;
}

/** What was fetched waits in a directory of its own, so that it can take no other file's place. */
async function addFetched(folder: Folder, link: FetchedLink, sub: string): Promise<AddOutcome> {
  const sha256 = sha256Hex(link.bytes);
  const same = await findSame(folder, sub, sha256);
  if (same) return { entry: same, duplicate: true };
  const scratch = join(folder.path, OWN_FOLDER, `download-${randomHex(12)}`);
  try {
    await mkdir(scratch, { recursive: true });
    const path = join(scratch, downloadName(link));
    await writeFile(path, link.bytes);
    const source = link.finalUrl;
    if (link.extension !== '.html')
      return await importFile(folder, { path, sub, origin: 'link', source, move: true });
    const added = await addPage(folder, path, source, sub);
    added.entry.sha256 = sha256;
    return added;
  } finally {
    await rm(scratch, { recursive: true, force: true });
  }
}

/** A slow page holds up nothing else in the folder. */
export async function addLink(
  name: string,
  address: string,
  { sub = '', fetcher }: { sub?: string } & FetchOptions = {},
): Promise<AddOutcome> {
  const link = await fetchLink(address, fetcher);
  return addInTurn(name, (folder) => addFetched(folder, link, subOf(folder, sub)));
}

export interface TextToAdd {
  text: string;
  /** May be empty. */
  title: string;
  sub?: string;
  origin?: 'agent' | 'paste';
  /** The id of an item that the agent wrote, to write over. */
  replace?: string;
}

async function replaceText(
  folder: Folder,
  entry: FolderEntry,
  title: string,
  text: string,
): Promise<AddOutcome> {
  if (entry.origin !== 'agent')
    throw new Error(
      `${entry.id} is not something Dorvane wrote, so it is not written over — save this as a new file`,
    );
  // A refresh forgets the hash of what was changed by hand.
  if (!entry.sha256 || !(await isUntouched(folder, entry)))
    throw new Error(
      `the user has changed ${entry.id} since Dorvane wrote it, so it is not written over — save this as a new file`,
    );
  const converted = convertText(title, text);
  entry.sha256 = sha256Hex(text);
  entry.title = cutText(converted.title, MAX_TITLE_CHARS);
  await writeConverted(folder.path, entry, converted);
  return { entry, duplicate: false };
}

export async function addText(
  name: string,
  { text: given, title, sub: wantedSub, origin = 'paste', replace = '' }: TextToAdd,
): Promise<AddOutcome> {
  const text = given.trim();
  if (!text) throw new SaidError(said('there is no text to save'));
  if (text.length > MAX_TEXT_CHARS) throw new SaidError(TOO_MUCH_TEXT);
  return addInTurn(name, async (folder) => {
    const replaced = findEntry(folder, replace);
    if (replaced) return replaceText(folder, replaced, title, text);
    const sub = subOf(folder, wantedSub);
    const sha256 = sha256Hex(text);
    const same = await findSame(folder, sub, sha256);
    if (same) return { entry: same, duplicate: true };
    const converted = convertText(title, text);
    const isDraft = origin === 'agent';
    const base = nameFrom(converted.title) || (isDraft ? 'Dorvane draft' : 'Pasted text');
    const entry = newEntry(folder, {
      title: converted.title,
      kind: converted.kind,
      origin,
      source: isDraft ? 'written by Dorvane' : 'pasted',
      sub,
      md: freeItemFile(folder, sub, base),
      sha256,
    });
    await writeConverted(folder.path, entry, converted);
    folder.entries.push(entry);
    return { entry, duplicate: false };
  });
}

async function disposeOf(folder: Folder, { md, original }: FolderEntry, dispose: Dispose): Promise<void> {
  for (const file of [md, original]) {
    const path = file && join(folder.path, file);
    if (!path || !existsSync(path)) continue;
    await dispose(path);
    await forgetIndex(path);
  }
}

/** False when there was no such item. */
export async function removeEntry(
  name: string,
  id: string,
  dispose = deleteForGood,
  { keepsEdited = false } = {},
): Promise<boolean> {
  const isRemoved = await inFolderQueue(name, async () => {
    const folder = await getFolder(name);
    const entry = findEntry(folder, id);
    if (!entry) return false;
    if (keepsEdited) await keepEdited(folder, entry);
    await disposeOf(folder, entry, dispose);
    folder.entries = folder.entries.filter((other) => other !== entry);
    await saveFolder(folder);
    return true;
  });
  if (isRemoved) notifyChange(name);
  return isRemoved;
}

/** Reads a link again. A changed page is a new item, and the old one stays until the new one can be read. */
export async function refreshLink(
  name: string,
  id: string,
  fetcher?: FetchOptions['fetcher'],
): Promise<'same' | 'changed'> {
  const old = findEntry(await getFolder(name), id);
  if (old?.origin !== 'link') throw new SaidError(said('that file did not come from a link'));
  const link = await fetchLink(old.source, fetcher);
  if (sha256Hex(link.bytes) === old.sha256) return 'same';
  const { entry, duplicate } = await addInTurn(name, async (folder) => {
    const added = await addFetched(folder, link, old.sub);
    if (!added.entry.error || added.duplicate) return added;
    await disposeOf(folder, added.entry, deleteForGood);
    throw new SaidError(added.entry.error);
  });
  if (!duplicate || entry.id !== old.id)
    await removeEntry(name, old.id, deleteForGood, { keepsEdited: true });
  return 'changed';
}
