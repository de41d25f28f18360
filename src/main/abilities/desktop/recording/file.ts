// The file of a recording: choosing and creating it, and measuring it afterwards.
import { closeSync, fstatSync, openSync, readSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { sep } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { createUnderFreeName } from '../../files/free-name.ts';
import { makeFolderFor } from '../../../core/files/folder-for.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { recordingTarget } from './state.ts';
import { webmDurationMs } from './webm-duration.ts';

export interface RecordingSize {
  bytes: number;
  durationMs: number | null;
}

/** Where a recording goes when the request is a file, a folder or nothing. The path still has to be vetted. */
export function recordingPath(requested: string): ReturnType<typeof recordingTarget> {
  // Resolving drops the closing separator that marks a folder which is yet to be made.
  const resolved = resolvePath(requested) + (/[\\/]\s*$/.test(requested) ? sep : '');
  return recordingTarget(resolved, isFolder, new Date(), knownFolder('desktop'));
}

/** Creates it empty. A name that is taken is numbered, so no file is ever replaced. */
export async function createRecordingFile(wanted: string): Promise<{ path: string } | { error: string }> {
  try {
    await makeFolderFor(wanted);
  } catch (error) {
    return { error: `the folder for ${wanted} could not be created — ${errorMessage(error)}` };
  }
  try {
    return { path: await createUnderFreeName(wanted, (path) => writeFile(path, '', { flag: 'wx' })) };
  } catch (error) {
    return { error: `${wanted} could not be created — ${errorMessage(error)}` };
  }
}

/** No bytes and no duration for a file that is missing or cannot be read. */
export function measureRecording(path: string): RecordingSize {
  let file: number | undefined;
  try {
    const opened = (file = openSync(path, 'r'));
    const stats = fstatSync(opened);
    const bytes = stats.isFile() ? stats.size : 0;
    const read = (position: number, count: number) => {
      const buffer = Buffer.alloc(count);
      return buffer.subarray(0, readSync(opened, buffer, 0, count, position));
    };
    return { bytes, durationMs: bytes > 0 ? webmDurationMs(read, bytes) : null };
  } catch {
    return { bytes: 0, durationMs: null };
  } finally {
    if (file !== undefined) closeSync(file);
  }
}

export function isUsable({ bytes, durationMs }: RecordingSize): boolean {
  return bytes > 0 && (durationMs ?? 0) > 0;
}
