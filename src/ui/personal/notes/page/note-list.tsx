// The entries of the notebook that are shown, and the follow-up that is being written to one of them.
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { type Note, type NoteLink, noteLinkTarget, noteMeetingId } from '../../../../shared/notes/note.ts';
import { Undoable } from '../../../kit/controls/undoable.tsx';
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
  shown: readonly Note[];
  /** Stands in place of the list when nothing is shown. */
  children: ReactNode;
}

export function NoteList({ notebook, shown, children }: NoteListProps) {
  const t = useTranslate();
  const { notes, saving } = notebook;
  /** Kept here, so that a search does not lose what was written. */
  const [followUp, setFollowUp] = useState<{ link: NoteLink; text: string } | null>(null);
  const [sought, setSought] = useState({ id: '' });
  /** By the note or meeting that they follow. */
  const followUps = useMemo(
    () => Map.groupBy(notes.data ?? [], (note) => noteLinkTarget(note)?.id),
    [notes.data],
  );

  useEffect(() => flashNoteRow(sought.id), [sought]);

  async function save(link: NoteLink, text: string): Promise<void> {
    if (await notebook.followUp(link, text)) setFollowUp(null);
  }

  function rowOf(note: Note) {
    const link = linkTo(note);
    const isAnswered = followUp?.link.id === link.id;
    return (
      <Undoable key={note.id} as="li" name={note.title} onDelete={() => notebook.remove(note.id)}>
        {(remove) => (
          <NoteRow
            note={note}
            followUps={followUps.get(link.id) ?? []}
            onFind={(id) => setSought({ id })}
            onFollowUp={() => setFollowUp({ link, text: '' })}
            onRemind={() => void notebook.remind(note.id)}
            onDelete={remove}
          >
            {isAnswered && (
              <Composer
                label={t('Write a follow-up note')}
                placeholder={t('Write a follow-up. Ctrl+Enter to save.')}
                rows={2}
                text={followUp.text}
                busy={saving}
                onText={(text) => setFollowUp({ link, text })}
                onSave={() => void save(link, followUp.text)}
                onCancel={() => setFollowUp(null)}
              />
            )}
          </NoteRow>
        )}
      </Undoable>
    );
  }

  if (notes.data === undefined) {
    if (notes.error === undefined) return <LoadingState label={t('Reading your notes…')} />;
    return <ErrorState onRetry={notes.reload} />;
  }
  if (shown.length === 0) return children;
  return (
    <FirstRows items={shown} reach={shown.findIndex(({ id }) => id === sought.id)}>
      {(rows) => <ul className={styles.notes}>{rows.map(rowOf)}</ul>}
    </FirstRows>
  );
}
