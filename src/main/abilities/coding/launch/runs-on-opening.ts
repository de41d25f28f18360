// Whether opening a folder in a code editor may run something: a project can bring tasks for that, and not every editor asks
// before it runs what somebody else has written.
import { join } from 'node:path';
import { isInside } from '../../../core/files/inside-folder.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';
import { beginningOf } from '../../../core/files/secret-text.ts';

/** `file` can be a workspace, which has tasks of its own. */
export function mayRunOnOpening(folder: string, file = ''): boolean {
  const settings = [join(folder, '.vscode', 'tasks.json'), join(folder, file)];
  return (
    isInside(knownFolder('downloads'), folder) ||
    settings.some((path) => beginningOf(path).includes('"folderOpen"'))
  );
}
