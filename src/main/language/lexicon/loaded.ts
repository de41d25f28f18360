// The one dictionary that the program holds in memory. Whoever changes it calls `saveLexicon`.
import type { LexiconEntry, LexiconState } from '../../../shared/data/lexicon.ts';
import { learningThresholdOf } from '../../../shared/settings/settings.ts';
import { push } from '../../core/bridge/push.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { readLexicon, writeLexicon } from '../../core/store/data/lexicon.ts';
import { getSettings } from '../../core/store/settings.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import type { LexiconOptions } from './records/options.ts';

/** With the list of the data file that it was taken from. */
let loaded: { state: LexiconState; source: readonly LexiconEntry[] | undefined } | undefined;

/**
 * Always the same object, so that a review that is under way goes on changing the real one. When the data file was read
 * again, since another program had held or changed it, the dictionary is what the file says.
 */
export function lexicon(): LexiconState {
  if (loaded && loaded.source === readData().lexicon) return loaded.state;
  const state = Object.assign(loaded?.state ?? {}, readLexicon());
  loaded = { state, source: readData().lexicon };
  return state;
}

/** The next use reads the dictionary again, which seeds it from the library now in force. */
export function reloadLexicon(): void {
  if (loaded) loaded.source = undefined;
}

/** Call it in the same turn as the change: what the file says by a later one comes before it. */
export function saveLexicon(): void {
  const state = lexicon();
  writeLexicon(state);
  loaded = { state, source: state.entries };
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
