// The copies of the server's answers that keep the last served state in force offline.
import fs from 'node:fs';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';

export const TIMEOUT_MS = 8000;

/** Undefined when there is no copy; throws when it is unreadable. The next answer replaces a damaged one. */
export function readCopy(name: string): unknown {
  try {
    return JSON.parse(fs.readFileSync(dataPath('library', name), 'utf8'));
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return undefined;
    throw error;
  }
}

export function writeCopy(name: string, text: string): void {
  writeFileAtomic(dataPath('library', name), text);
}
