// Looks for projects among the person's own files, for a request that names one by its name.
import { join } from 'node:path';
import { homeFolder, KNOWN_FOLDERS, knownFolder } from '../../../core/files/known-folders.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { distinctFolders, type ProjectCandidate, projectMarker } from './candidates.ts';

/** As deep as "Documents/GitHub/shop". */
const MAX_DEPTH = 3;
/** Those closest to the top are looked into first. */
const MAX_FOLDERS = 3000;
/** Programs keep their own files there. */
const OF_PROGRAMS = /^(?:[.$].*|appdata|library|node_modules)$/i;

/** What lies inside a project is a part of it, and no project of its own. */
export async function projectsOnDisk(): Promise<ProjectCandidate[]> {
  const own = distinctFolders([homeFolder(), ...KNOWN_FOLDERS.map(knownFolder)], (path) => path);
  const queue = own.map((path) => ({ path, depth: 0 }));
  const found: ProjectCandidate[] = [];
  // The queue grows while it is read.
  for (const { path, depth } of queue) {
    const entries = await readEntries(path).catch(() => []);
    const marker = depth > 0 && projectMarker(entries.map(({ name }) => name));
    if (marker) found.push({ path, source: 'on-disk', marker, at: statOrNull(path)?.mtimeMs });
    if (marker || depth === MAX_DEPTH) continue;
    const inside = entries
      .filter((entry) => entry.isDirectory() && !OF_PROGRAMS.test(entry.name))
      .map(({ name }) => join(path, name))
      .filter((folder) => !own.includes(folder));
    queue.push(
      ...inside.slice(0, MAX_FOLDERS - queue.length).map((folder) => ({ path: folder, depth: depth + 1 })),
    );
  }
  return found;
}
