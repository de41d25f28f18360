// What the page of a recording's words asks for. Editing is loaded with it, so not before a page asks.
import { asList } from '../../../shared/basics/records.ts';
import { isVideoId } from '../../../shared/video/project.ts';
import { handle } from '../../core/bridge/handle.ts';
import { showMainWindow } from '../../core/windows/main-window.ts';

const loadWords = () => import('./transcript/recording-words.ts');

export function registerFootageIpc(): void {
  handle('footage:show', (id) => {
    if (isVideoId(id)) showMainWindow(`/recording/${id}`);
  });
  handle('footage:words', async (id) => (await loadWords()).recordingWords(id));
  handle('footage:cut', async (id, words, isCut) => {
    const numbers = asList(words).filter((word): word is number => Number.isInteger(word));
    return { ok: (await loadWords()).setWordsCut(id, numbers, isCut === true) };
  });
  handle('footage:step', async (id, direction) => ({
    ok: (await loadWords()).stepThroughEdits(id, direction === 'redo' ? 'redo' : 'undo'),
  }));
  handle('footage:save', async (id) => (await loadWords()).saveRecording(id));
}
