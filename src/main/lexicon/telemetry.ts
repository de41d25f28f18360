// What telemetry learns from the dictionary: that a transcript was corrected, and which words are public terms.
import type { LibraryLookup } from '../../shared/telemetry/improvement/correction-event.ts';
import { captureCorrection } from '../core/telemetry/correction-pairs.ts';
import { libraryLookup, noteImprovedCorrection } from '../core/telemetry/improvement/hooks.ts';
import { noteDictationEdited } from '../core/telemetry/signals/signals.ts';
import { editCollectors } from './handlers/history.ts';
import { isLibraryTerm, libraryTerms } from './library/library.ts';

const findLibraryTerm: LibraryLookup = (text) => {
  if (!isLibraryTerm(text)) return undefined;
  return libraryTerms().find(({ term }) => term.toLowerCase() === text.toLowerCase()) ?? { term: text };
};

export function reportCorrections(): void {
  editCollectors.fill({ captureCorrection, noteImprovedCorrection, noteDictationEdited });
  libraryLookup.fill(findLibraryTerm);
}
