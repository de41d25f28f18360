// The published list of English words, with the everyday words that it leaves out as impolite or informal.
import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import wordListPath from 'word-list';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { logger } from '../../../core/log/logger.ts';
import { SlicedLoad, type Slices } from './sliced-load.ts';
import { wordFilePath } from './word-files.ts';
import { WordList } from './word-list.ts';

const log = logger('phonetics');

/** The published list, from when it was read ahead until it is put together with the other. */
let published: Buffer | undefined;

/** Beside the event loop. What fails here fails again, and is logged, when the lists are put together. */
const readAhead = lazy(async () => {
  published = await readFile(wordListPath).catch(() => undefined);
});

function* readLists(): Slices<Buffer> {
  try {
    const lists = [readFileSync(wordFilePath('english-extra.txt')), published ?? readFileSync(wordListPath)];
    // So long a text takes a turn to read, and another to copy.
    yield;
    return Buffer.concat(lists);
  } catch (error) {
    log.error('the English dictionary could not be loaded:', error);
    return Buffer.alloc(0);
  } finally {
    published = undefined;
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

export async function warmEnglishWords(): Promise<WordList> {
  await readAhead();
  return englishDictionary.inSlices();
}
