// A dictated note is cleaned up as plain prose, with more time than text that the user is waiting to see.
import type { Settings } from '../../../shared/settings/settings.ts';
import { streamCorrection } from '../../speech/cleanup/stream/stream-correction.ts';
import type { CleanupContext } from '../../speech/transcription/clip.ts';

const NOTE_BUDGET_MS = 6000;

export async function formatNote(
  text: string,
  settings: Settings,
  dictionary: readonly { term: string }[],
  clip: CleanupContext,
): Promise<string> {
  if (settings.correctionMode === 'instant') return text;
  const asProse = { ...clip, formatMode: 'prose', polish: false } as const;
  const signal = AbortSignal.timeout(NOTE_BUDGET_MS);
  const cleaned = await streamCorrection(settings, dictionary, asProse, text, signal, () => {}).catch(
    () => '',
  );
  return cleaned.trim() || text;
}
