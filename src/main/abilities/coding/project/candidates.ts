// Gathers the project folders that the person is likely to mean: those open in an editor, those of earlier coding jobs,
// and the editors' own lists of recent folders.
import { join } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { asList, asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { isFolder, textOf } from '../../../core/store/file-facts.ts';
import { fileNamesIn } from '../../../core/store/upkeep.ts';
import { normalFolder } from '../handoff/editor-windows.ts';

const PER_EDITOR = 30;
const MAX_CANDIDATES = 60;

/** In order of precedence. */
const PROJECT_MARKERS = [
  '.git',
  'package.json',
  'pyproject.toml',
  'requirements.txt',
  'setup.py',
  'Cargo.toml',
  'go.mod',
  'pom.xml',
  'build.gradle',
  'build.gradle.kts',
  'composer.json',
  'Gemfile',
  'CMakeLists.txt',
  'deno.json',
  'pubspec.yaml',
  'Makefile',
  // A website of plain pages.
  'index.html',
];
const DOTNET_PROJECT = /\.(?:sln|csproj|fsproj|vbproj)$/i;

type Editor = 'vscode' | 'cursor' | 'windsurf';

export interface ProjectCandidate {
  path: string;
  source: 'open-editor' | 'recent-job' | 'on-disk' | Editor;
  /** The file that makes it a project. */
  marker: string | null;
  /** When it was last worked in, if that is known. */
  at?: number;
}

export function projectMarker(names: readonly string[]): string | null {
  const known = PROJECT_MARKERS.find((marker) => names.includes(marker));
  return known ?? names.find((name) => DOTNET_PROJECT.test(name)) ?? null;
}

export function markerOnDisk(folder: string): string | null {
  return projectMarker(fileNamesIn(folder));
}

export function fileUriToPath(uri: string, os = runningOs()): string | null {
  const written = /^file:\/\/(\/.*)$/is.exec(uri.trim())?.[1];
  if (!written) return null;
  let path: string;
  try {
    path = decodeURIComponent(written);
  } catch {
    return null;
  }
  if (!isWindows(os)) return path.replace(/\/+$/, '') || '/';
  const [, drive, rest = ''] = /^\/([a-z]):(|\/.*)$/is.exec(path) ?? [];
  if (!drive) return null;
  const inside = rest.replaceAll('/', '\\').replace(/\\+$/, '');
  return `${drive.toUpperCase()}:${inside || '\\'}`;
}

/** The folders that an editor's storage file names. */
export function editorFolders(text: string, os = runningOs()): string[] {
  const stored = asRecord(parseJson(text));
  const windows = asRecord(stored.windowsState);
  const opened = asRecord(stored.openedPathsList);
  const uris = [
    asRecord(windows.lastActiveWindow).folder,
    ...asList(windows.openedWindows).map((window) => asRecord(window).folder),
    ...asList(asRecord(stored.backupWorkspaces).folders).map((folder) =>
      typeof folder === 'string' ? folder : asRecord(folder).folderUri,
    ),
    ...asList(opened.entries).map((entry) => asRecord(entry).folderUri),
    ...asList(opened.workspaces3),
  ];
  return distinctFolders(
    uris.flatMap((uri) => fileUriToPath(asString(uri), os) ?? []),
    (path) => path,
    os,
  );
}

/** The first of each folder. */
export function distinctFolders<T>(items: readonly T[], pathOf: (item: T) => string, os = runningOs()): T[] {
  const seen = new Set<string>();
  return items.filter((item) => {
    const key = normalFolder(pathOf(item), os);
    return !seen.has(key) && seen.add(key);
  });
}

function editorStorageFiles(): { file: string; source: Editor }[] {
  const storage = (program: string) =>
    join(platform().app.paths.appData, program, 'User', 'globalStorage', 'storage.json');
  return [
    { file: storage('Code'), source: 'vscode' },
    { file: storage('Cursor'), source: 'cursor' },
    { file: storage('Windsurf'), source: 'windsurf' },
  ];
}

export function gatherProjects(inputs: {
  /** Those open in an editor now. */
  openEditor: readonly string[];
  recentJobs: readonly { cwd: string; at: number }[];
}): ProjectCandidate[] {
  const now = Date.now();
  const named: Omit<ProjectCandidate, 'marker'>[] = [
    ...inputs.openEditor.map((path) => ({ path, source: 'open-editor' as const, at: now })),
    ...inputs.recentJobs.map(({ cwd, at }) => ({ path: cwd, source: 'recent-job' as const, at })),
    ...editorStorageFiles().flatMap(({ file, source }) =>
      editorFolders(textOf(file))
        .slice(0, PER_EDITOR)
        .map((path) => ({ path, source })),
    ),
  ];
  return distinctFolders(named, ({ path }) => path)
    .filter(({ path }) => path && isFolder(path))
    .slice(0, MAX_CANDIDATES)
    .map((candidate) => ({ ...candidate, marker: markerOnDisk(candidate.path) }));
}
