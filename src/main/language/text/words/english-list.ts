// The published list of English words, with the everyday words that it leaves out as impolite or informal.
import { readFileSync } from 'node:fs';
import wordListPath from 'word-list';
import { logger } from '../../../core/log/logger.ts';
import { SlicedLoad, type Slices } from './sliced-load.ts';
import { wordFilePath } from './word-files.ts';
import { WordList } from './word-list.ts';

const log = logger('phonetics');

function* readLists(): Slices<Buffer> {
  try {
    const lists = [readFileSync(wordFilePath('english-extra.txt')), readFileSync(wordListPath)];
    // So long a text takes a turn to read, and another to copy.
    yield;
    return Buffer.concat(lists);
  } catch (error) {
    log.error('the English dictionary could not be loaded:', error);
    return Buffer.alloc(0);
  }
}

function* loadEnglish(): Slices<WordList> {
  const lists = yield* readLists();
  yield;
  const words = yield* WordList.from(lists);
  if (words.size > 0) log.info(`English dictionary loaded — ${words.size} words`);
  return words;
}

const englishDictionary = new SlicedLoad(loadEnglish);

/** Loads the list on first use. Empty for good when it could not be loaded. */
export function englishWords(): WordList {
  return englishDictionary.now();
}

export function warmEnglishWords(): Promise<WordList> {
  return englishDictionary.inSlices();
}
