// Finds the sound files in a folder.
import type { Dirent } from 'node:fs';
import path from 'node:path';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { entryFilter } from '../../../core/files/guard.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { pacer } from '../../../core/process/pacer.ts';

const AUDIO_EXTS = wordSet('wav aif aiff mp3 flac ogg opus m4a aac caf');

const SKIP_DIRS = new Set([
  'node_modules',
  '$recycle.bin',
  'system volume information',
  '__macosx',
  '.git',
  '.trash',
  '.trashes',
  'recycler',
]);
/** Hidden, or left by a program that was writing. */
const SKIPPED_NAME = /^[.$~]/;

export interface Walked {
  files: string[];
  /** False when it was stopped, or there were too many files. */
  isComplete: boolean;
  /** Folders that would not be listed, such as those of a drive that is unplugged. */
  unlisted: string[];
}

export const extensionOf = (file: string) => path.extname(file).slice(1).toLowerCase();

export async function walk(root: string, maxFiles: number, signal?: AbortSignal): Promise<Walked> {
  const files: string[] = [];
  const unlisted: string[] = [];
  const folders = [root];
  const pause = pacer();
  for (let folder = folders.pop(); folder !== undefined; folder = folders.pop()) {
    if (signal?.aborted) return { files, isComplete: false, unlisted };
    let items: Dirent[];
    try {
      items = await readEntries(folder);
    } catch {
      unlisted.push(folder);
      continue;
    }
    const mayUse = entryFilter(folder);
    for (const item of items) {
      await pause();
      const { name } = item;
      if (SKIPPED_NAME.test(name) || item.isSymbolicLink()) continue;
      const isWanted = item.isDirectory()
        ? !SKIP_DIRS.has(name.toLowerCase())
        : item.isFile() && AUDIO_EXTS.has(extensionOf(name));
      if (!isWanted || !mayUse(item)) continue;
      if (item.isDirectory()) folders.push(path.join(folder, name));
      else if (files.length < maxFiles) files.push(path.join(folder, name));
      else return { files, isComplete: false, unlisted };
    }
  }
  return { files, isComplete: true, unlisted };
}
