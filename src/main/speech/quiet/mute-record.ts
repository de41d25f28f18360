// The file that exists for exactly as long as the speakers may be muted by us, so that a crash can be undone.
import { existsSync } from 'node:fs';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { removePatiently } from '../../core/store/atomic-file.ts';
import { writeStoredJson } from '../../core/store/stored-json.ts';

const log = logger('media');

const recordFile = () => dataPath('mute-held.json');

export function hasMuteRecord(): boolean {
  return existsSync(recordFile());
}

/** False when it cannot be written; the mute must then not be taken. */
export function writeMuteRecord(): boolean {
  try {
    writeStoredJson(recordFile(), { at: new Date().toISOString() });
    return true;
  } catch (error) {
    log.error('could not record the mute — not taking it:', error);
    return false;
  }
}

export function deleteMuteRecord(): void {
  removePatiently(recordFile());
}
