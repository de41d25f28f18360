// The Notes page: everything that the user wrote down, with their alarms and what is coming up beside it.
import { NotebookPen, SearchX } from 'lucide-react';
import { useState } from 'react';
import {
  isOfKind,
  NOTEBOOK_KINDS,
  type NotebookEntry,
  type NotebookKind,
} from '../../../../shared/notes/notebook.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { SearchField } from '../../../kit/controls/fields.tsx';
import { keptState } from '../../../kit/data/kept-state.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useCanSay } from '../../../kit/data/what-works.tsx';
import { useIncognito } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { EmptyState } from '../../../kit/status/states.tsx';
import { AlarmsList } from './alarms-list.tsx';
import { ComingUp } from './coming-up.tsx';
import { Composer } from './composer.tsx';
import { NoteList } from './note-list.tsx';
import styles from './notes.module.css';
import { type Notebook, useNotebook } from './use-notebook.ts';

const SEARCH_REST_MS = 140;

const ONLY_REMINDERS = phrase('Notes are read-only in Incognito. Reminders are still saved.');

const KIND_LABELS: Record<NotebookKind, string> = {
  all: phrase('All'),
  notes: phrase('Notes'),
  meetings: phrase('Meetings'),
};

/** The entries that match, best first; null without a search. */
function useSearch(query: string): NotebookEntry[] | null {
  const [rested, setRested] = useState('');
  useSignalAfter(query, SEARCH_REST_MS, () => setRested(query));
  const hits = useBridgeData(async () => (rested.trim() ? dorvane.notes.searchEverything(rested) : null), {
    key: rested,
    reloadOn: (reload) => dorvane.notes.onChange(() => reload()),
    area: 'notes',
  });
  return (query.trim() && hits.data) || null;
}

const useNoteText = keptState('');

/** What is typed stays until it is saved. */
function NewNote({ notebook }: { notebook: Notebook }) {
  const t = useTranslate();
  const [isIncognito] = useIncognito();
  const hint = useCanSay()
    ? phrase('Say “remind me to send the deck at 4” and it becomes a reminder.')
    : phrase('Write “remind me to send the deck at 4” and it becomes a reminder.');
  const [text, change] = useNoteText();
  const failure = notebook.failureAt();
  function setText(typed: string): void {
    notebook.settle();
    change(() => typed);
  }
  async function save(): Promise<void> {
    if (await notebook.add(text)) setText('');
  }
  return (
    <Card>
      <Composer
        label={t('New note')}
        placeholder={t('Write a note. Ctrl+Enter to save.')}
        rows={3}
        text={text}
        busy={notebook.saving}
        message={failure && t(failure)}
        hint={t(isIncognito ? ONLY_REMINDERS : hint)}
        onText={setText}
        onSave={() => void save()}
      />
    </Card>
  );
}

export function NotesPage() {
  const t = useTranslate();
  const notebook = useNotebook();
  const { view, show, upcoming } = notebook;
  const [query, setQuery] = useState('');
  const found = useSearch(query)?.filter((note) => isOfKind(note, view.kind));

  return (
    <Page width="wide">
      <PageHeader
        title="Notes"
        lede="Everything you write down, in one place: your notes, your meetings and the notes you took in them, and the follow-ups linked to each. Kept on this machine. A note with a time in it can become a reminder."
      />
      <div className={styles.columns}>
        <Stack gap={4}>
          <NewNote notebook={notebook} />
          <SearchField label={t('Search notes and meetings')} value={query} onChange={setQuery} />
          <Row>
            {NOTEBOOK_KINDS.map((kind) => (
              <Chip key={kind} selected={kind === view.kind} onClick={() => show({ kind })}>
                {t(KIND_LABELS[kind])}
              </Chip>
            ))}
          </Row>
          <NoteList notebook={notebook} found={found}>
            {found ? (
              <EmptyState icon={SearchX} title={t('Nothing matches “{query}”.', { query: query.trim() })} />
            ) : (
              <EmptyState
                icon={NotebookPen}
                title={t(view.kind === 'meetings' ? 'No meetings.' : 'No notes.')}
              />
            )}
          </NoteList>
        </Stack>
        <Stack gap={6}>
          <AlarmsList />
          <ComingUp upcoming={upcoming.data} onDone={upcoming.reload} />
        </Stack>
      </div>
    </Page>
  );
}
