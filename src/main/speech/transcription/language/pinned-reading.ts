// Further readings of a clip, each pinned to one language. One that fails counts as no reading, and is not retried.
import type { LanguageChoice } from '../../../../shared/language/languages.ts';
import { logger } from '../../../core/log/logger.ts';
import { waitBudgetMs } from '../../../core/net/transfer-budget.ts';
import type { DictationClip } from '../clip.ts';
import { attemptWindow } from '../cloud/attempt-window.ts';
import { readingOf, sendClip } from '../cloud/request.ts';
import { asrPromptFor } from '../prompt/context.ts';
import { stripPrimerEcho } from '../prompt/echo.ts';
import {
  describeDecode,
  fallbackDecode,
  isComparable,
  type LanguageDecode,
  pickDecoded,
  scored,
} from './choose-decode.ts';

const log = logger('transcribe');

export const MAX_LANGUAGE_CANDIDATES = 3;

export async function decodePinned(
  clip: DictationClip,
  model: string,
  language: string,
  signal: AbortSignal | undefined,
  primed = false,
): Promise<LanguageDecode | null> {
  // The dictation, or the recovery of all kept ones, waits for this second opinion.
  const window = attemptWindow(signal, waitBudgetMs('whole', clip.audioBuffer.byteLength));
  try {
    const response = await sendClip(
      clip,
      { model, language, prompt: primed ? asrPromptFor(clip, true) : '' },
      window?.signal ?? signal,
    );
    if (!response.ok) {
      await response.body?.cancel();
      return null;
    }
    const { text, segments } = await readingOf(response);
    return scored({ text: language === 'ar' ? stripPrimerEcho(text).text : text, language, segments });
  } catch {
    return null;
  } finally {
    window?.close();
  }
}

/** Reads the clip in every enabled language at once, and gives the best reading. */
export async function pickLanguage(
  clip: DictationClip,
  model: string,
  choice: LanguageChoice,
  signal: AbortSignal | undefined,
): Promise<LanguageDecode | null> {
  const languages = choice.languages.slice(0, MAX_LANGUAGE_CANDIDATES);
  const readings = await Promise.all(languages.map((code) => decodePinned(clip, model, code, signal)));
  if (languages.length === 1) return readings[0] ?? null;
  const decodes = readings.filter(isComparable);
  if (decodes.length === 0) return null;
  const winner = pickDecoded(decodes, languages[0]) ?? fallbackDecode(decodes);
  const scores = decodes.map((decode) => describeDecode(decode) + (decode === winner ? ' (chosen)' : ''));
  log.info(`language decided by decode confidence: ${scores.join(', ')}`);
  return winner;
}
