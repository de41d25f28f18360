// Loads the word knowledge ahead of the first dictation, in slices that leave the event loop free.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { logger } from '../../../core/log/logger.ts';
import { warmEnglishWords } from './english-list.ts';
import { isName } from './names.ts';
import { warmSymspell } from './spelling/symspell.ts';
import { warmPrefixIndex } from './spelling/unknown-words.ts';

const log = logger('words');

/** Runs once, however many wait for it. Never rejects: what could not be warmed is loaded on first use. */
export const warmWords = lazy(async (): Promise<void> => {
  try {
    const { size } = await warmEnglishWords();
    await warmPrefixIndex();
    isName('');
    log.info(`ready — ${size} words`);
  } catch (error) {
    log.error('could not warm the dictionary:', error);
  }
  try {
    await warmSymspell();
  } catch (error) {
    log.error('could not warm the frequency data:', error);
  }
});
