// Where music lies that the program has fetched for an edit: among its own data, in no folder of the user's.
import path from 'node:path';
import { dataPath } from '../../../core/store/data-folder.ts';

export const cacheDir = (): string => dataPath('sound', 'catalog');

export const isFetched = (file: string): boolean => path.dirname(path.resolve(file)) === cacheDir();
