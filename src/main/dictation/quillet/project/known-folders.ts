// The project folders that the editors remember. A title gives only a workspace's name; these give its place.
import { readdir, readFile, stat } from 'node:fs/promises';
import path from 'node:path';
import { asList, asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

const EDITOR_STATE_DIRS = [
  'Code',
  'Code - Insiders',
  'Cursor',
  'Windsurf',
  'VSCodium',
  'Trae',
  'Kiro',
  'Void',
];
const MAX_WORKSPACES = 400;
const CACHE_MS = MINUTE_MS;

const QUOTED_FILE_URI = /(?<=")file:\/\/\/[^"]*/g;
const FOLDER_VALUE = /"folder"\s*:\s*"([^"]*)"/;

export interface KnownFolders {
  folders: string[];
  /** Of the window that was last active. */
  last: string;
}

let cached: { appData: string; at: number; known: Promise<KnownFolders> } | undefined;

function uriToPath(uri: string): string {
  if (!/^file:\/\/./i.test(uri)) return '';
  try {
    const decoded = decodeURIComponent(uri.slice('file://'.length));
    return path.normalize(decoded.replace(/^\/([a-z]:)/i, (_, drive: string) => drive.toUpperCase()));
  } catch {
    return '';
  }
}

function foldersInState(text: string): KnownFolders {
  const { lastActiveWindow, openedWindows } = asRecord(asRecord(parseJson(text)).windowsState);
  const folderOf = (editorWindow: unknown) => uriToPath(asString(asRecord(editorWindow).folder));
  const mentioned = (text.match(QUOTED_FILE_URI) ?? []).map(uriToPath);
  return {
    last: folderOf(lastActiveWindow),
    folders: [...asList(openedWindows).map(folderOf), ...mentioned],
  };
}

function textOf(...segments: string[]): Promise<string> {
  return readFile(path.join(...segments), 'utf8').catch(() => '');
}

/** 0 for a file that cannot be read. */
export function modifiedAt(file: string): Promise<number> {
  return stat(file).then(
    ({ mtimeMs }) => mtimeMs,
    () => 0,
  );
}

async function readEditor(userFolder: string): Promise<KnownFolders & { lastAt: number }> {
  const stateFile = path.join(userFolder, 'globalStorage', 'storage.json');
  const { last, folders } = foldersInState(await textOf(stateFile));
  const storage = path.join(userFolder, 'workspaceStorage');
  const workspaces = await readdir(storage).catch(() => []);
  for (const name of workspaces.slice(0, MAX_WORKSPACES)) {
    folders.push(uriToPath(FOLDER_VALUE.exec(await textOf(storage, name, 'workspace.json'))?.[1] ?? ''));
  }
  return { last, folders, lastAt: await modifiedAt(stateFile) };
}

async function readKnownFolders(appData: string): Promise<KnownFolders> {
  const editors = await Promise.all(
    EDITOR_STATE_DIRS.map((name) => readEditor(path.join(appData, name, 'User'))),
  );
  const [newest] = editors
    .filter(({ last }) => last)
    .toSorted((first, second) => second.lastAt - first.lastAt);
  return {
    last: newest?.last ?? '',
    folders: [...new Set(editors.flatMap(({ folders }) => folders))].filter(Boolean),
  };
}

export function knownFolders(appData: string): Promise<KnownFolders> {
  if (cached?.appData !== appData || Date.now() - cached.at > CACHE_MS) {
    cached = { appData, at: Date.now(), known: readKnownFolders(appData) };
  }
  return cached.known;
}
