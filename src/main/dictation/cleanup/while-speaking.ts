// The clean-up and the misheard-word check of a long dictation's settled text, made while the user is still speaking.
import type { Settings } from '../../../shared/settings/settings.ts';
import type { EarlyChecker, EarlyCleaner } from '../../speech/cleanup/pieces/session.ts';
import { resolveStyle } from '../../speech/cleanup/prompt/style.ts';
import { streamCorrection } from '../../speech/cleanup/stream/stream-correction.ts';
import { readData } from '../../core/store/data/data-file.ts';
import type { CleanupContext } from '../../speech/transcription/clip.ts';
import { cleanupHints, placeInstructions } from '../dictionary/hints.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { dictationState } from '../session/state.ts';
import { earlyLocalPasses } from './local-passes.ts';
import { mayAskAModel, startMisheard } from './misheard.ts';

/** An editor needs a passage to work on; anything shorter is polished at the release. */
const POLISH_SLICE_MIN_CHARS = 400;

function contextInstructions(settings: Settings): string | undefined {
  const { instruction } = resolveStyle(dictationState.lastFocusContext, settings);
  return placeInstructions(readData().transcripts, instruction);
}

export const preCleanPrefix: EarlyCleaner = async (slice, signal, before) => {
  const settings = dictationSettings();
  const polish = settings.polishDictation;
  if (!mayAskAModel(settings) || (polish && slice.length < POLISH_SLICE_MIN_CHARS)) return null;
  try {
    const passed = earlyLocalPasses(slice, settings);
    const context: CleanupContext = {
      appContext: 'general',
      formatMode: 'prose',
      polish,
      hints: cleanupHints(passed, settings),
      contextInstructions: contextInstructions(settings),
      continuation: before || undefined,
    };
    let modelAnswered = false;
    const onAnswer = () => (modelAnswered = true);
    const text = await streamCorrection(
      settings,
      readData().dictionary,
      context,
      passed,
      signal,
      () => {},
      onAnswer,
    );
    return modelAnswered ? { text, polished: polish } : null;
  } catch {
    // The release cleans whatever was not cleaned early.
    return null;
  }
};

export const checkMisheardEarly: EarlyChecker = async (text, signal) => {
  const settings = dictationSettings();
  if (!mayAskAModel(settings)) return null;
  const options = { contextInstructions: contextInstructions(settings), onlyIfMaybe: false, signal };
  const answer = await startMisheard(settings, earlyLocalPasses(text, settings), options)?.pending;
  return answer?.fixes ?? null;
};
