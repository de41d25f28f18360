// A thought that a page recorded.
import type { Note } from '../../../../shared/notes/note.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito, privacyScoped } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { lexicon } from '../../../language/lexicon/loaded.ts';
import { repairText } from '../../../language/text/repair/repair-text.ts';
import { transcribe } from '../../../speech/transcription/transcribe.ts';
import { saveQuickNote } from '../quick/quick-note.ts';
import { listNotes } from '../store/notes.ts';

async function wordsOf(audioBuffer: Uint8Array, mimeType: string): Promise<{ heard: string; words: string }> {
  const settings = getSettings();
  const clip = { audioBuffer, mimeType, durationMs: 0, appContext: 'agent', formatMode: 'prose' } as const;
  const { text } = await transcribe(settings, clip);
  const dictionary = settings.personalDictionary ? lexicon() : null;
  return { heard: text, words: repairText(text, { lexicon: dictionary, grammar: true }).text.trim() || text };
}

/** The list as it is when nothing was heard, and in private. */
export const captureSpeech = privacyScoped(
  async (audio: Uint8Array, mimeType: string): Promise<readonly Note[]> => {
    const { heard, words } = await wordsOf(audio, mimeType).catch((error: unknown) => {
      logger('notes').error('could not transcribe that:', error);
      return { heard: '', words: '' };
    });
    if (words.trim() && !isIncognito()) await saveQuickNote(words, { heard });
    return listNotes();
  },
);
