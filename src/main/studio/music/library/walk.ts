// Lists the music files under a folder.
import path from 'node:path';
import { readEntries } from '../../../core/files/read-entries.ts';

const MUSIC_EXTENSIONS = new Set(['.mp3', '.m4a', '.flac', '.wav', '.ogg', '.opus', '.aac', '.wma']);
const MAX_DEPTH = 5;

export interface MusicFolder {
  files: string[];
  /** Folders that could not be read, such as one on a drive that is not there. */
  unread: string[];
}

export async function listMusic(folder: string, depth = 0): Promise<MusicFolder> {
  const found: MusicFolder = { files: [], unread: [] };
  const entries = await readEntries(folder).catch(() => null);
  if (!entries) return { files: [], unread: [folder] };
  for (const entry of entries) {
    const full = path.join(folder, entry.name);
    if (entry.isDirectory()) {
      if (depth >= MAX_DEPTH) continue;
      const inside = await listMusic(full, depth + 1);
      found.files.push(...inside.files);
      found.unread.push(...inside.unread);
    } else if (MUSIC_EXTENSIONS.has(path.extname(entry.name).toLowerCase())) {
      found.files.push(full);
    }
  }
  return found;
}
