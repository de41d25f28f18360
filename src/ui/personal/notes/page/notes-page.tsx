// The Notes page: everything that the user wrote down, with their alarms and what is coming up beside it.
import { NotebookPen, SearchX } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { type Note, type NoteLink, noteLinkTarget, noteMeetingId } from '../../../../shared/notes/note.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { SearchField } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';
import { Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { EmptyState, ErrorState, LoadingState } from '../../../kit/status/states.tsx';
import { AlarmsList } from './alarms-list.tsx';
import { ComingUp } from './coming-up.tsx';
import { Composer } from './composer.tsx';
import { NoteRow } from './note-row.tsx';
import { flashNoteRow } from './note-rows.ts';
import styles from './notes.module.css';

const SEARCH_REST_MS = 140;
const NOT_SAVED = phrase('That note could not be saved.');
const NO_TIME = phrase('There was no time in that note to set a reminder for.');

const FILTERS = {
  all: { label: phrase('All'), holds: () => true },
  notes: { label: phrase('Notes'), holds: (note: Note) => noteMeetingId(note) === null },
  meetings: { label: phrase('Meetings'), holds: (note: Note) => noteMeetingId(note) !== null },
};
type Filter = keyof typeof FILTERS;
const FILTER_NAMES: readonly Filter[] = ['all', 'notes', 'meetings'];

function linkTo(note: Note): NoteLink {
  const meetingId = noteMeetingId(note);
  return meetingId
    ? { kind: 'meeting', id: meetingId, label: note.title }
    : { kind: 'note', id: note.id, label: note.title };
}

/** The notebook, following every change. */
function useAllNotes() {
  return useBridgeData(() => dorvane.notes.everything(), {
    reloadOn: (reload) => dorvane.notes.onChange(() => reload()),
    area: 'notes',
  });
}

/** The entries that match, best first; null without a search. */
function useSearch(query: string): Note[] | null {
  const [rested, setRested] = useState('');
  useSignalAfter(query, SEARCH_REST_MS, () => setRested(query));
  const hits = useBridgeData(async () => (rested.trim() ? dorvane.notes.searchEverything(rested) : null), {
    key: rested,
    reloadOn: (reload) => dorvane.notes.onChange(() => reload()),
    area: 'notes',
  });
  return (query.trim() && hits.data?.map(({ note }) => note)) || null;
}

export function NotesPage() {
  const t = useTranslate();
  const notebook = useAllNotes();
  // A note that was said can hold a reminder.
  const upcoming = useBridgeData(() => dorvane.reminders.upcoming(), {
    reloadOn: (reload) => dorvane.notes.onChange(() => reload()),
    onFocus: true,
    area: 'notes',
  });
  const [text, setText] = useState('');
  const [message, setMessage] = useState('');
  const [query, setQuery] = useState('');
  const [filter, setFilter] = useState<Filter>('all');
  const [followUp, setFollowUp] = useState<{ link: NoteLink; text: string } | null>(null);
  const [saving, setSaving] = useState(false);
  const [sought, setSought] = useState({ id: '' });
  const found = useSearch(query);

  const shown = (found ?? notebook.data ?? []).filter(FILTERS[filter].holds);
  /** By the note or meeting that they follow. */
  const followUps = useMemo(
    () => Map.groupBy(notebook.data ?? [], (note) => noteLinkTarget(note)?.id),
    [notebook.data],
  );

  useEffect(() => flashNoteRow(sought.id), [sought]);

  /** What was typed stays when it could not be saved. */
  async function attempt(work: () => Promise<void>, failure: string): Promise<void> {
    setSaving(true);
    try {
      await work();
      setMessage('');
    } catch (error) {
      console.warn('[notes] that did not work:', error);
      setMessage(failure);
    }
    setSaving(false);
  }

  const save = () =>
    attempt(async () => {
      await dorvane.notes.add(text.trim(), 'typed');
      notebook.reload();
      setText('');
    }, NOT_SAVED);

  const saveFollowUp = (link: NoteLink, words: string) =>
    attempt(async () => {
      notebook.set(await dorvane.notes.followUp(words.trim(), link));
      setFollowUp(null);
    }, NOT_SAVED);

  const remind = (id: string) =>
    attempt(async () => {
      await dorvane.notes.promote(id, 'reminder');
      notebook.reload();
      upcoming.reload();
    }, NO_TIME);

  function remove(id: string): void {
    void dorvane.notes
      .remove(id)
      .catch((error: unknown) => console.warn('[notes] could not delete the note:', error))
      .finally(notebook.reload);
  }

  function rowOf(note: Note) {
    const link = linkTo(note);
    const isAnswered = followUp?.link.id === link.id;
    return (
      <NoteRow
        key={note.id}
        note={note}
        followUps={followUps.get(link.id) ?? []}
        onFind={(id) => setSought({ id })}
        onFollowUp={() => setFollowUp({ link, text: '' })}
        onRemind={() => void remind(note.id)}
        onDelete={() => remove(note.id)}
      >
        {isAnswered && (
          <Composer
            label={t('Write a follow-up note')}
            placeholder={t('Write a follow-up. Ctrl+Enter to save.')}
            rows={2}
            text={followUp.text}
            busy={saving}
            onText={(words) => setFollowUp({ link, text: words })}
            onSave={() => void saveFollowUp(link, followUp.text)}
            onCancel={() => setFollowUp(null)}
          />
        )}
      </NoteRow>
    );
  }

  function list() {
    if (notebook.data === undefined) {
      if (notebook.error === undefined) return <LoadingState label={t('Reading your notes…')} />;
      return <ErrorState onRetry={notebook.reload} />;
    }
    if (shown.length > 0)
      return (
        <FirstRows items={shown} reach={shown.findIndex(({ id }) => id === sought.id)}>
          {(rows) => <ul className={styles.notes}>{rows.map(rowOf)}</ul>}
        </FirstRows>
      );
    return found ? (
      <EmptyState icon={SearchX} title={t('Nothing matches “{query}”.', { query: query.trim() })} />
    ) : (
      <EmptyState icon={NotebookPen} title={t('No notes yet.')} />
    );
  }

  return (
    <Page width="wide">
      <PageHeader
        title="Notes"
        lede="Everything you write down, in one place: your notes, your meetings and the notes you took in them, and the follow-ups linked to each. Kept on this machine. A note with a time in it can become a reminder."
      />
      <div className={styles.columns}>
        <Stack gap={4}>
          <Card>
            <Composer
              label={t('New note')}
              placeholder={t('Write a note. Ctrl+Enter to save.')}
              rows={3}
              text={text}
              busy={saving}
              message={message && t(message)}
              hint={t('Say “remind me to send the deck at 4” and it becomes a reminder.')}
              onText={setText}
              onSave={() => void save()}
            />
          </Card>
          <SearchField label={t('Search notes and meetings')} value={query} onChange={setQuery} />
          <Row>
            {FILTER_NAMES.map((name) => (
              <Chip key={name} selected={name === filter} onClick={() => setFilter(name)}>
                {t(FILTERS[name].label)}
              </Chip>
            ))}
          </Row>
          {list()}
        </Stack>
        <Stack gap={6}>
          <AlarmsList />
          <ComingUp upcoming={upcoming.data} onDone={upcoming.reload} />
        </Stack>
      </div>
    </Page>
  );
}
