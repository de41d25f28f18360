// Which file a command puts back as it was, where it does nothing else. It has that in common with what a file tool
// writes: whether anybody need be asked depends on what is there now.
import { backupFolder } from '../../../core/files/backup-folder.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { realPath } from '../../../core/files/resolve-path.ts';
import { isOneCopy, shellFileChanges } from './file-changes.ts';

/** Null for any other command. `folder` is where it starts. */
export function fileToPutBack(command: string, folder: string): string | null {
  const [copy, ...others] = isOneCopy(command) ? shellFileChanges(command, folder) : [];
  if (!copy?.from || others.length > 0) return null;
  return isInside(realPath(backupFolder()), realPath(copy.from)) ? copy.path : null;
}
