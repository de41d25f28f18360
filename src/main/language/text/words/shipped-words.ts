// A shipped list of words, from which nothing is needed but whether it has one.
import { readFileSync } from 'node:fs';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordFilePath } from './word-files.ts';

const log = logger('words');

/** Empty where it cannot be read. The log then has `consequence`: what becomes of texts without it. */
export function shippedWords(file: string, consequence: string): ReadonlySet<string> {
  const path = wordFilePath(file);
  try {
    return wordSet(readFileSync(path, 'utf8'));
  } catch (error) {
    log.error(`could not read ${path} — ${consequence}:`, error);
    return new Set();
  }
}
