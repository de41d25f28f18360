// People's names that look like misspelt English: "marcus" is no slip for "marks".
import { readFileSync } from 'node:fs';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordFilePath } from './word-files.ts';

const log = logger('words');

const names = lazy((): ReadonlySet<string> => {
  const path = wordFilePath('names.txt');
  try {
    return wordSet(readFileSync(path, 'utf8'));
  } catch (error) {
    log.error(`could not read ${path} — names may be spelled as words:`, error);
    return new Set();
  }
});

/** The lookup is exact: pass a normalised word. */
export function isName(word: string): boolean {
  return names().has(word);
}
