// The dictionary, the term library and the snippets, as the application starts and stops them.
import { resolveChoice } from '../../../shared/language/languages.ts';
import { lexiconPasses } from '../../core/store/data/lexicon.ts';
import { getSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { libraryLookup } from '../../core/telemetry/improvement/hooks.ts';
import { installDictionaryHandlers } from './handlers/dictionary.ts';
import { installHistoryHandlers } from './handlers/history.ts';
import { installSnippetHandlers } from './handlers/snippets.ts';
import { findLibraryTerm } from './library/library.ts';
import { followLibraryLanguages, startLibrarySync, stopLibrarySync } from './library/sync.ts';
import { reloadLexicon } from './loaded.ts';
import { joinTwins } from './records/entries.ts';
import {
  demoteDictationLearned,
  pruneInferredRules,
  pruneOrdinaryVariants,
  pruneStaleCandidates,
} from './records/prune.ts';
import { seedLockedBrands, seedTermLibrary, syncProfileEntries } from './records/seed.ts';

export { reviewDictionaryOnce, sweepDictionary } from './upkeep.ts';

export function registerLexicon(): void {
  lexiconPasses.fill({
    joinTwins,
    seedLockedBrands,
    seedTermLibrary,
    demoteDictationLearned,
    pruneInferredRules,
    pruneOrdinaryVariants,
    pruneStaleCandidates,
    syncProfileEntries,
  });
  installDictionaryHandlers();
  installSnippetHandlers();
  installHistoryHandlers();
  libraryLookup.fill(findLibraryTerm);
  settingsEffects.fill('termLibraries', followLibraryLanguages);
}

export function startLexicon(): Promise<void> {
  return startLibrarySync(reloadLexicon, () => resolveChoice(getSettings().language).languages);
}

export function stopLexicon(): void {
  stopLibrarySync();
}
