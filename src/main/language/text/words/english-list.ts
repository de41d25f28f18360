// The published list of English words, with the everyday words that it leaves out as impolite or informal.
import { readFileSync } from 'node:fs';
import { open, readFile } from 'node:fs/promises';
import wordListPath from 'word-list';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { logger } from '../../../core/log/logger.ts';
import { SlicedLoad, type Slices } from './sliced-load.ts';
import { wordFilePath } from './word-files.ts';
import { WordList } from './word-list.ts';

const log = logger('phonetics');

const EXTRA_PATH = wordFilePath('english-extra.txt');

/** Both lists as one text, from when they were read ahead until the words in it are found. */
let listsAhead: Buffer | undefined;

/** Into one piece of memory, and beside the event loop, which the first touch of so much of it would hold. */
async function readBoth(): Promise<Buffer> {
  const extra = await readFile(EXTRA_PATH);
  const published = await open(wordListPath);
  try {
    const { size } = await published.stat();
    const lists = Buffer.allocUnsafeSlow(extra.length + size);
    extra.copy(lists);
    const { bytesRead } = await published.read(lists, extra.length, size);
    return lists.subarray(0, extra.length + bytesRead);
  } finally {
    await published.close();
  }
}

/** What fails here fails again, and is logged, when the lists are needed. */
const readAhead = lazy(async () => {
  listsAhead = await readBoth().catch(() => undefined);
});

function takeLists(): Buffer {
  try {
    return listsAhead ?? Buffer.concat([readFileSync(EXTRA_PATH), readFileSync(wordListPath)]);
  } catch (error) {
    log.error('the English dictionary could not be loaded:', error);
    return Buffer.alloc(0);
  } finally {
    listsAhead = undefined;
  }
}

function* loadEnglish(): Slices<WordList> {
  const words = yield* WordList.from(takeLists());
  if (words.size > 0) log.info(`English dictionary loaded — ${words.size} words`);
  return words;
}

const englishDictionary = new SlicedLoad(loadEnglish);

/** Loads the list on first use. Empty for good when it could not be loaded. */
export function englishWords(): WordList {
  return englishDictionary.now();
}

export async function warmEnglishWords(): Promise<WordList> {
  if (!englishDictionary.current) await readAhead();
  return englishDictionary.inSlices();
}
