// The entries of the notebook that are shown, and the follow-up that is being written to one of them.
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type Note, type NoteLink, noteMeetingId } from '../../../../shared/notes/note.ts';
import type { NotebookEntry } from '../../../../shared/notes/notebook.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';
import { ErrorState, LoadingState } from '../../../kit/status/states.tsx';
import { Composer } from './composer.tsx';
import { NoteRow } from './note-row.tsx';
import { flashNoteRow } from './note-rows.ts';
import styles from './notes.module.css';
import type { Notebook } from './use-notebook.ts';

function linkTo(note: Note): NoteLink {
  const meetingId = noteMeetingId(note);
  return meetingId
    ? { kind: 'meeting', id: meetingId, label: note.title }
    : { kind: 'note', id: note.id, label: note.title };
}

interface NoteListProps {
  notebook: Notebook;
  /** What a search found, in place of the newest entries. */
  found: readonly NotebookEntry[] | undefined;
  /** Stands in place of the list when nothing is shown. */
  children: ReactNode;
}

export function NoteList({ notebook, found, children }: NoteListProps) {
  const t = useTranslate();
  const { notes, saving, show } = notebook;
  const shown = found ?? notes.data?.entries ?? [];
  /** Kept here, so that a search does not lose what was written. */
  const [followUp, setFollowUp] = useState<{ link: NoteLink; text: string } | null>(null);
  const [sought, setSought] = useState({ id: '' });
  const flashed = useRef(sought);
  const reach = shown.findIndex(({ id }) => id === sought.id);
  const isThere = reach >= 0;

  // An old entry is read first.
  useEffect(() => {
    if (!isThere || flashed.current === sought) return;
    flashed.current = sought;
    flashNoteRow(sought.id);
  }, [sought, isThere]);

  function find(id: string): void {
    setSought({ id });
    show({ upTo: id });
  }

  function write(changed: typeof followUp): void {
    notebook.settle();
    setFollowUp(changed);
  }

  async function save(link: NoteLink, text: string): Promise<void> {
    if (await notebook.followUp(link, text)) setFollowUp(null);
  }

  function rowOf(note: NotebookEntry) {
    const link = linkTo(note);
    const isAnswered = followUp?.link.id === link.id;
    return (
      <NoteRow
        key={note.id}
        note={note}
        failure={notebook.failureAt(link.id)}
        onFind={find}
        onFollowUp={() => setFollowUp({ link, text: '' })}
        onRemind={() => void notebook.remind(note.id)}
        onDelete={() => notebook.remove(note)}
      >
        {isAnswered && (
          <Composer
            label={t('Write a follow-up note')}
            placeholder={t('Write a follow-up. Ctrl+Enter to save.')}
            rows={2}
            text={followUp.text}
            busy={saving}
            onText={(text) => write({ link, text })}
            onSave={() => void save(link, followUp.text)}
            onCancel={() => write(null)}
          />
        )}
      </NoteRow>
    );
  }

  if (notes.data === undefined) {
    if (notes.error === undefined) return <LoadingState label={t('Reading your notes…')} />;
    return <ErrorState onRetry={notes.reload} />;
  }
  if (shown.length === 0) return children;
  return (
    <FirstRows
      items={shown}
      reach={reach}
      total={found ? undefined : notes.data.total}
      onMore={(count) => show({ count })}
    >
      {(rows) => <ul className={styles.notes}>{rows.map(rowOf)}</ul>}
    </FirstRows>
  );
}
