// The published list of English words, with the everyday words that it leaves out as impolite or informal.
import { readFileSync } from 'node:fs';
import wordListPath from 'word-list';
import { logger } from '../../core/log/logger.ts';
import { eachLine, SlicedLoad, type Slices } from './sliced-load.ts';
import { wordFilePath } from './word-files.ts';

const log = logger('phonetics');

function* loadEnglish(): Slices<ReadonlySet<string>> {
  const words = new Set<string>();
  try {
    for (const path of [wordListPath, wordFilePath('english-extra.txt')]) {
      yield* eachLine(readFileSync(path, 'utf8'), (line) => words.add(line.trimEnd()));
    }
  } catch (error) {
    log.error('the English dictionary could not be loaded:', error);
    return new Set();
  }
  log.info(`English dictionary loaded — ${words.size} words`);
  return words;
}

const englishDictionary = new SlicedLoad(loadEnglish);

/** Loads the list on first use. Empty for good when it could not be loaded. */
export function englishWords(): ReadonlySet<string> {
  return englishDictionary.now();
}

export function warmEnglishWords(): Promise<ReadonlySet<string>> {
  return englishDictionary.inSlices();
}
