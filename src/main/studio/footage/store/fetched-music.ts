// Where music lies that the program has fetched for an edit: among its own data, in no folder of the user's.
import path from 'node:path';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { openPrivateFolder } from '../../video-projects/projects/private-folders.ts';

/** What incognito fetches, until the program quits. */
let privateDir = '';

const lastingDir = (): string => dataPath('sound', 'catalog');

export function cacheDir(): string {
  if (!isIncognito()) return lastingDir();
  if (!isFolder(privateDir)) privateDir = openPrivateFolder();
  return privateDir;
}

export const isFetched = (file: string): boolean =>
  [lastingDir(), privateDir].includes(path.dirname(path.resolve(file)));
