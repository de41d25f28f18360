// The notebook and what is coming up, following every change; and what can be done to a note.
import { useState } from 'react';
import { combinedUndo } from '../../../../shared/basics/emitter.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { ipcErrorText } from '../../../../shared/bridge/ipc-error-text.ts';
import type { NoteLink } from '../../../../shared/notes/note.ts';
import { FIRST_ENTRIES, type NotebookEntry, type NotebookView } from '../../../../shared/notes/notebook.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { deleteWithUndo } from '../../../kit/controls/deletions.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useIncognito } from '../../../kit/incognito/incognito.tsx';
import { phrase } from '../../../kit/language/phrase.ts';

const NOT_SAVED = phrase('That note could not be saved.');
const READ_ONLY = phrase('Notes are read-only in Incognito.');
const NOT_REMINDED = phrase('No reminder could be set for that note.');

/** Where a new note is written, beside the ids of the entries. */
const NEW_NOTE = '';

export function useNotebook() {
  const [view, setView] = useState<NotebookView>({ kind: 'all', count: FIRST_ENTRIES, upTo: '' });
  const notes = useBridgeData(() => dorvane.notes.everything(view), {
    key: Object.values(view).join(' '),
    reloadOn: (reload) => dorvane.notes.onChange(() => reload()),
    area: 'notes',
  });
  const upcoming = useBridgeData(() => dorvane.reminders.upcoming(), {
    // A note that was said can hold a reminder. The routines among them belong to the agent.
    reloadOn: (reload) =>
      combinedUndo([dorvane.notes.onChange(() => reload()), dorvane.agent.tasks.onChange(() => reload())]),
    // What is coming passes, and "tomorrow" becomes "today".
    everyMs: MINUTE_MS,
    onFocus: true,
    area: 'notes',
  });
  const [saving, setSaving] = useState(false);
  const [isIncognito] = useIncognito();
  const [failure, setFailure] = useState({ place: NEW_NOTE, reason: '' });
  const settle = () => setFailure({ place: NEW_NOTE, reason: '' });

  /** Gives whether it worked. */
  async function attempt(place: string, work: () => Promise<void>, whenNot: string): Promise<boolean> {
    setSaving(true);
    try {
      await work();
      settle();
      return true;
    } catch (error) {
      console.warn('[notes] that did not work:', error);
      setFailure({ place, reason: ipcErrorText(error, '') === READ_ONLY ? READ_ONLY : whenNot });
      return false;
    } finally {
      setSaving(false);
    }
  }

  return {
    notes,
    view,
    show: (change: Partial<NotebookView>) => setView((before) => ({ ...before, ...change })),
    upcoming,
    saving,
    /** Why the last thing that was tried there did not work, in English; or empty. */
    failureAt(place = NEW_NOTE): string {
      const isOver = failure.reason === READ_ONLY && !isIncognito;
      return failure.place === place && !isOver ? failure.reason : '';
    },
    /** What did not work was changed. */
    settle,

    add: (text: string) => attempt(NEW_NOTE, () => dorvane.notes.add(text.trim(), 'typed'), NOT_SAVED),

    followUp: (link: NoteLink, text: string) =>
      attempt(link.id, () => dorvane.notes.followUp(text.trim(), link), NOT_SAVED),

    remind: (id: string) =>
      attempt(
        id,
        async () => {
          await dorvane.notes.promote(id, 'reminder');
          upcoming.reload();
        },
        NOT_REMINDED,
      ),

    // The page follows every change of the notes.
    remove: ({ id, title }: NotebookEntry) =>
      deleteWithUndo({ id, name: title, remove: () => dorvane.notes.remove(id) }),
  };
}

export type Notebook = ReturnType<typeof useNotebook>;
