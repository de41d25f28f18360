// Finds the folder of the project behind a window.
import { stat } from 'node:fs/promises';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import type { QuilletContext } from '../context.ts';
import { bracketRoot } from './editor-title.ts';
import { knownFolders } from './known-folders.ts';

const ROOT_MARKERS = [
  '.git',
  'package.json',
  'pyproject.toml',
  'go.mod',
  'Cargo.toml',
  'pom.xml',
  'build.gradle',
  'composer.json',
  'Gemfile',
  'deno.json',
];
const MAX_FOLDERS_UP = 6;

interface RootRequest {
  workspace: string;
  fullPath: string;
  explicitRoot: string;
  /** Where the editors keep their state. */
  appData: string;
  recent: string;
}

let recentRoot = '';

/** The root that was found last, for a window that names no project. */
export function lastRoot(): string {
  return recentRoot;
}

function statOf(file: string) {
  return stat(file).catch(() => null);
}

async function firstExisting(folders: readonly string[]): Promise<string> {
  for (const folder of folders) {
    if (folder && (await statOf(folder))?.isDirectory()) return folder;
  }
  return '';
}

async function rootAbove(file: string): Promise<string> {
  let folder = path.dirname(file);
  for (let looked = 0; looked < MAX_FOLDERS_UP; looked++) {
    const markers = await Promise.all(ROOT_MARKERS.map((marker) => statOf(path.join(folder, marker))));
    if (markers.some(Boolean)) return folder;
    if (path.dirname(folder) === folder) break;
    folder = path.dirname(folder);
  }
  return '';
}

async function findWorkspaceRoot({
  workspace,
  fullPath,
  explicitRoot,
  appData,
  recent,
}: RootRequest): Promise<string> {
  if (await firstExisting([explicitRoot])) return explicitRoot;
  if (fullPath) return (await rootAbove(fullPath)) || path.dirname(fullPath);
  if (!workspace)
    return (await firstExisting([recent])) || firstExisting([(await knownFolders(appData)).last]);
  // Another project's files would be worse than none, so the recent root is no fallback here.
  const { last, folders } = await knownFolders(appData);
  return firstExisting(
    [last, ...folders].filter((folder) => path.basename(folder).toLowerCase() === workspace.toLowerCase()),
  );
}

/** The empty text when there is none. */
export async function rootFor({ title, rawTitle }: QuilletContext): Promise<string> {
  const root = await findWorkspaceRoot({
    workspace: title?.workspace ?? '',
    fullPath: title?.fullPath ?? '',
    explicitRoot: bracketRoot(rawTitle),
    appData: platform().app.paths.appData,
    recent: recentRoot,
  }).catch(() => '');
  if (root) recentRoot = root;
  return root;
}
