// What the recogniser and the clean-up are told beforehand about the user's words and the window they speak into.
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { buildContextInstructions, buildRecognizerPrompt } from '../../speech/cleanup/prompt/context.ts';
import { getSettings } from '../../core/store/settings.ts';
import { logKeyterms } from '../../language/lexicon/apply/audit-log.ts';
import {
  correctionHints,
  recognizerTerms,
  type CorrectionHints,
} from '../../language/lexicon/apply/prompt-terms.ts';
import { LOCKED_BRANDS, productGlossary } from '../../language/lexicon/library/brands.ts';
import { libraryTerms } from '../../language/lexicon/library/library.ts';
import { arabicPromptTerms } from '../../language/lexicon/library/sync.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { isCommonWord } from '../../language/text/words/common-words.ts';
import type { DictationClip } from '../../speech/transcription/clip.ts';
import { asrTerms } from '../../speech/transcription/prompt/terms.ts';
import { dictationState } from '../session/state.ts';
import { knowledgeTerms, voiceCoding } from '../slots.ts';

const OWN_TERMS_BUDGET_CHARS = 700;

type RecogniserHints = Pick<DictationClip, 'asrPrompt' | 'keyterms'>;

function inDorvane(focus: FocusContext | null): boolean {
  return !!focus && /dorvane/i.test(`${focus.process} ${focus.title}`);
}

function promptTerms({ quillet }: Settings): string[] {
  const focus = dictationState.lastFocusContext;
  const own = recognizerTerms(lexicon(), OWN_TERMS_BUDGET_CHARS, { library: false });
  const folders = knowledgeTerms.current?.(own) ?? [];
  const glossary = productGlossary(isCommonWord);
  return asrTerms({
    own,
    library: [...libraryTerms().map(({ term }) => term), ...LOCKED_BRANDS, ...folders, ...glossary],
    title: focus?.title,
    process: focus?.process,
    quillet: quillet && !!voiceCoding.current?.quilletContext(focus),
    always: [...(inDorvane(focus) ? glossary : []), ...arabicPromptTerms()],
  });
}

export function dictationHints(): RecogniserHints {
  const settings = getSettings();
  if (!settings.personalDictionary) {
    logKeyterms({ state: 'dictionary-off', keyterms: [], entries: 0 });
    return {};
  }
  const entries = lexicon().entries.length;
  if (!settings.biasRecognizer) {
    logKeyterms({ state: 'biasing-off', keyterms: [], entries });
    return {};
  }
  const keyterms = promptTerms(settings);
  logKeyterms({ state: keyterms.length > 0 ? 'sent' : 'empty', keyterms, entries });
  return { keyterms, asrPrompt: keyterms.length > 0 ? `${keyterms.join(', ')}.` : undefined };
}

/** Where the text goes, how it is written there, and what was said before it. */
export function placeInstructions(
  transcripts: readonly TranscriptEntry[],
  toneInstruction = '',
): string | undefined {
  if (!getSettings().contextAwareness) return undefined;
  return buildContextInstructions(dictationState.lastFocusContext, transcripts, toneInstruction) || undefined;
}

export function dictationContext(
  transcripts: readonly TranscriptEntry[],
  toneInstruction = '',
): RecogniserHints & Pick<DictationClip, 'contextInstructions'> {
  const hints = dictationHints();
  if (!getSettings().contextAwareness) return hints;
  return {
    ...hints,
    asrPrompt: buildRecognizerPrompt(hints.asrPrompt ?? '') || undefined,
    contextInstructions: placeInstructions(transcripts, toneInstruction),
  };
}

export function cleanupHints(text: string, { personalDictionary }: Settings): CorrectionHints | undefined {
  return personalDictionary ? correctionHints(lexicon(), text) : undefined;
}
