// The second, smaller model call beside the clean-up, which looks for names and terms that the recogniser misheard.
import { eitherSignal } from '../../../shared/basics/signals.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { misheardBrief } from '../../speech/cleanup/misheard/brief.ts';
import { findMisheard, type MisheardCheck } from '../../speech/cleanup/misheard/find-misheard.ts';
import { mayBeMisheard, misheardVocabulary } from '../../speech/cleanup/misheard/vocabulary.ts';
import { deepseekChat, groqChat } from '../../core/routes/model-routes.ts';
import { recognizerTerms } from '../../language/lexicon/apply/prompt-terms.ts';
import { libraryTerms } from '../../language/lexicon/library/library.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';

/** From the start of the clean-up. */
export const MISHEARD_WAIT_MS = 1200;
/** A check made while the user speaks has no release to hold up, and may take this much longer. */
const ABANDON_AFTER_MS = MISHEARD_WAIT_MS + 3000;
const MIN_WORDS = 4;
const VOCABULARY_BUDGET_CHARS = 4000;

export interface PendingCheck {
  vocabulary: string[];
  /** Never rejects. */
  pending: Promise<MisheardCheck | null>;
}

export function mayAskAModel({ correctionMode }: Settings): boolean {
  return correctionMode !== 'instant' && (groqChat().key !== '' || deepseekChat().key !== '');
}

export function misheardTerms({ personalDictionary }: Settings): string[] {
  const own = personalDictionary ? recognizerTerms(lexicon(), VOCABULARY_BUDGET_CHARS) : [];
  return misheardVocabulary([...own, ...libraryTerms().map(({ term }) => term)]);
}

/** With `onlyIfMaybe`, a text in which nothing looks misheard is not sent. */
export function startMisheard(
  settings: Settings,
  text: string,
  options: { contextInstructions: string | undefined; onlyIfMaybe: boolean; signal: AbortSignal },
): PendingCheck | undefined {
  if (!mayAskAModel(settings) || splitWords(text).length < MIN_WORDS) return undefined;
  const vocabulary = misheardTerms(settings);
  if (options.onlyIfMaybe && !mayBeMisheard(text, vocabulary)) return undefined;
  const brief = misheardBrief(vocabulary, options.contextInstructions);
  const signal = eitherSignal(AbortSignal.timeout(ABANDON_AFTER_MS), options.signal);
  return { vocabulary, pending: findMisheard(settings, text, brief, signal) };
}
