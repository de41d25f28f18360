// The release notes that ship with the program.
import fs from 'node:fs';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import type { Release } from '../../../../shared/updates/release.ts';
import { logger } from '../../../core/log/logger.ts';
import { parseChangelog } from './parse.ts';

const NOTES_FILES = ['RELEASE-NOTES.md', 'CHANGELOG.md'];

const MAX_VERSION_NOTES = 12;

let cache: { file: string; mtimeMs: number; size: number; releases: Release[] } | undefined;

/** Undefined when the file is not there or cannot be read. */
function releasesIn(name: string): Release[] | undefined {
  // Only our own folder: the working directory is wherever the user stood, and may hold another project's notes.
  const file = path.join(platform().app.paths.root, name);
  try {
    const found = fs.statSync(file, { throwIfNoEntry: false });
    if (!found) return undefined;
    const { mtimeMs, size } = found;
    if (cache?.file !== file || cache.mtimeMs !== mtimeMs || cache.size !== size) {
      cache = { file, mtimeMs, size, releases: parseChangelog(fs.readFileSync(file, 'utf8')) };
    }
    return cache.releases;
  } catch (error) {
    logger('changelog').error(`could not read ${file}:`, error);
    return undefined;
  }
}

export function readChangelog(): Release[] {
  for (const name of NOTES_FILES) {
    const releases = releasesIn(name);
    if (releases) return releases;
  }
  return [];
}

/** The first list items of the running version's section, for the update page. */
export function runningVersionNotes(): string[] {
  const running = releasesIn('CHANGELOG.md')?.find(({ version }) => version === platform().app.version);
  return running?.sections.flatMap(({ bullets }) => bullets).slice(0, MAX_VERSION_NOTES) ?? [];
}
