// The one dictionary that the program holds in memory. Whoever changes it calls `saveLexicon`.
import type { LexiconState } from '../../../shared/data/lexicon.ts';
import { learningThresholdOf } from '../../../shared/settings/settings.ts';
import { push } from '../../core/bridge/push.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { readLexicon, writeLexicon } from '../../core/store/data/lexicon.ts';
import { getSettings } from '../../core/store/settings.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import type { LexiconOptions } from './records/options.ts';

const log = logger('lexicon');

let loaded: { folder: string; state: LexiconState; stale: boolean } | undefined;

function held(): NonNullable<typeof loaded> {
  const folder = dataPath();
  if (loaded?.folder !== folder) loaded = { folder, state: readLexicon(), stale: false };
  return loaded;
}

/** Always the same object, even across a reload, so that a review that is under way goes on changing the real one. */
export function lexicon(): LexiconState {
  const current = held();
  if (current.stale) {
    Object.assign(current.state, readLexicon());
    current.stale = false;
  }
  return current.state;
}

/** The next use reads the dictionary again, which seeds it from the library now in force. */
export function reloadLexicon(): void {
  if (loaded) loaded.stale = true;
}

/** A failed write is logged; the change stays in memory and goes out with the next one. */
export function saveLexicon(): LexiconState {
  const { state } = held();
  try {
    writeLexicon(state);
  } catch (error) {
    log.error('could not save:', error);
  }
  return state;
}

export function lexiconOptions(): LexiconOptions {
  const settings = getSettings();
  return {
    threshold: Math.max(1, learningThresholdOf(settings)),
    fuzzy: settings.personalDictionary && settings.dictionaryGuessing,
  };
}

export function snapshot(): LexiconState {
  return { ...lexicon() };
}

/** For a change that no page asked for. Only the main window shows the dictionary, and reads it while it does. */
export function announceLexicon(): void {
  push(mainWindow(), 'lexicon:changed');
}
