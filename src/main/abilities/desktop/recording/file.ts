// The file of a recording: choosing and creating it, and measuring it afterwards.
import { stat, writeFile } from 'node:fs/promises';
import { sep } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { createUnderFreeName } from '../../files/free-name.ts';
import { makeFolderFor } from '../../../core/files/folder-for.ts';
import { mediaSeconds } from '../../../core/files/media-file.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { recordingTarget } from './state.ts';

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
export async function measureRecording(path: string): Promise<RecordingSize> {
  const bytes = await stat(path).then(
    (facts) => (facts.isFile() ? facts.size : 0),
    () => 0,
  );
  const seconds = bytes > 0 ? await mediaSeconds(path) : null;
  return { bytes, durationMs: seconds && Math.round(seconds * SECOND_MS) };
}

export function isUsable({ bytes, durationMs }: RecordingSize): boolean {
  return bytes > 0 && (durationMs ?? 0) > 0;
}
