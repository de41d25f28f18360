// Files and folders that are being made among the user's own. A program that is killed leaves them half made, and the
// next one removes them by this list, which is there only while it holds something.
import fs from 'node:fs';
import { asList, asString, parseJson } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { dataPath } from './data-folder.ts';
import { readSealedText, writeSealedFile } from './sealed.ts';
import { removeQuietly } from './upkeep.ts';

/** Nothing else is ever removed, whatever the list says. */
const ENDING = '.part';

const held = new Set<string>();

const listFile = () => dataPath('unfinished-files.sealed');

function saveList(): void {
  if (held.size === 0) removeQuietly(listFile());
  else writeSealedFile(listFile(), JSON.stringify([...held]));
}

/** Their names end in ".part". Gives the function to call once they are finished or removed. */
export function holdUnfinished(...files: string[]): () => void {
  for (const file of files) held.add(file);
  saveList();
  return () => {
    for (const file of files) held.delete(file);
    saveList();
  };
}

/** Before anything new is made. */
export function removeUnfinishedFiles(): void {
  if (!fs.existsSync(listFile())) return;
  const left = asList(parseJson(readSealedText(listFile()) ?? '')).map((file) => asString(file));
  for (const file of left) if (file.endsWith(ENDING) && !held.has(file)) removeQuietly(file);
  logger('store').info(`removed what was half made when the program ended (${left.length})`);
  saveList();
}
