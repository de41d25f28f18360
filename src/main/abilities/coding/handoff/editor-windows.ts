// The folders that are open right now in an editor connected to Claude Code: "this project" means one of them.
import fs from 'node:fs';
import { join } from 'node:path';
import { asRecord, asString, asStrings, parseJson } from '../../../../shared/basics/records.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { pidAlive } from '../../../core/process/running.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { claudeHome } from './claude-files.ts';

const MAX_LOCK_BYTES = 64 * 1024;

export interface EditorWindow {
  pid: number;
  folders: string[];
  /** The editor's name. */
  ide: string;
  /** When it was opened. */
  at: number;
}

async function readLock(file: string): Promise<EditorWindow[]> {
  const stats = statOrNull(file);
  const text = stats && (await readRange(file, 0, MAX_LOCK_BYTES).catch(() => null));
  if (!text) return [];
  const { pid, workspaceFolders, ideName } = asRecord(parseJson(text.toString('utf8')));
  const folders = asStrings(workspaceFolders).filter((folder) => folder.trim());
  if (typeof pid !== 'number' || pid <= 0 || folders.length === 0 || !pidAlive(pid)) return [];
  return [{ pid, folders, ide: asString(ideName) || 'VS Code', at: stats.mtimeMs }];
}

/** Newest first. */
export async function openIdeWindows(): Promise<EditorWindow[]> {
  const folder = join(claudeHome(), 'ide');
  const names = (await fs.promises.readdir(folder).catch(() => [])).filter((name) => name.endsWith('.lock'));
  const windows = await Promise.all(names.map((name) => readLock(join(folder, name))));
  const byKey = new Map<string, EditorWindow>();
  for (const window of windows.flat().sort((one, other) => other.at - one.at)) {
    const key = [window.pid, ...window.folders.map((path) => normalFolder(path))].join('\n');
    if (!byKey.has(key)) byKey.set(key, window);
  }
  return [...byKey.values()];
}

/** One spelling for a folder, to compare by. */
export function normalFolder(path: string, os = runningOs()): string {
  const plain = path.replaceAll('\\', '/').replace(/\/+$/, '');
  return isWindows(os) ? plain.toLowerCase() : plain;
}

export function insideAny(path: string, folders: readonly string[], os = runningOs()): boolean {
  const place = `${normalFolder(path, os)}/`;
  return folders.some((folder) => {
    const root = normalFolder(folder, os);
    return root !== '' && place.startsWith(`${root}/`);
  });
}

export function openFolders(windows: readonly EditorWindow[]): string[] {
  const byKey = new Map<string, string>();
  for (const folder of windows.flatMap(({ folders }) => folders)) {
    const key = normalFolder(folder);
    if (!byKey.has(key)) byKey.set(key, folder);
  }
  return [...byKey.values()];
}

/** For the model; empty when nothing is open. */
export function openFoldersLine(windows: readonly EditorWindow[]): string {
  const [first] = windows;
  if (!first) return '';
  return `Open in ${first.ide} right now: ${openFolders(windows).join('; ')}. When the user means the project they have open ("this code", "the project in VS Code"), that is the folder — not a look-alike copy found by searching the disk.`;
}
