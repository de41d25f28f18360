// The shelf: open a file, find a free book, or carry on with one that was begun.
import { BookOpen, Pencil, RotateCcw, Search, X } from 'lucide-react';
import { useState, type FormEvent } from 'react';
import type { FailedResult } from '../../../shared/basics/failures.ts';
import type { FoundBook, LibraryBook } from '../../../shared/reader/reader.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { RenameField } from '../../kit/controls/rename-field.tsx';
import { type Action, useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { hotkeyLabel } from '../../kit/keys/key-names.ts';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted, PageHeader } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { EmptyState, ErrorState, Notice } from '../../kit/status/states.tsx';
import styles from './reader.module.css';

/** One thing at a time: each opens a book, or may take a while. */
type Work = Action<[work: () => Promise<unknown>]>;

function FoundRow({
  book,
  busy,
  onFetch,
}: {
  book: FoundBook;
  busy: boolean;
  onFetch: () => Promise<unknown>;
}) {
  const t = useTranslate();
  const [isComing, setComing] = useState(false);
  const about = [book.author || t('unknown author'), book.extension.slice(1).toUpperCase()].join(' · ');
  return (
    <li className={styles.book}>
      <div className={styles.bookTexts}>
        <strong>
          <Words text={book.title} />
        </strong>
        <Muted>
          <Words text={about} />
        </Muted>
      </div>
      <Button
        size="sm"
        disabled={busy}
        onClick={() => {
          setComing(true);
          void onFetch().finally(() => setComing(false));
        }}
      >
        {isComing ? t('Getting it…') : t('Read this')}
      </Button>
    </li>
  );
}

function FindFreeBook({ work }: { work: Work }) {
  const t = useTranslate();
  const [query, setQuery] = useState('');
  const [found, setFound] = useState<{ query: string; books: FoundBook[] }>();
  const [isLooking, setLooking] = useState(false);

  async function look(): Promise<FailedResult | undefined> {
    setLooking(true);
    try {
      const books = await dorvane.read.find(query);
      if (!Array.isArray(books)) return books;
      setFound({ query, books });
      return undefined;
    } finally {
      setLooking(false);
    }
  }
  function submit(event: FormEvent): void {
    event.preventDefault();
    if (query.trim() && !work.busy) work.run(look);
  }

  return (
    <Stack gap={2}>
      <form className={styles.search} onSubmit={submit}>
        <TextField
          label={t('…or find a free book by title or author')}
          hideLabel
          placeholder={t('…or find a free book by title or author')}
          value={query}
          onChange={setQuery}
        />
        <Button type="submit" icon={Search} disabled={work.busy || !query.trim()}>
          {isLooking ? t('Looking…') : t('Search')}
        </Button>
      </form>
      <Muted>{t('Public domain titles from Project Gutenberg. Downloaded once, then read offline.')}</Muted>
      {found?.books.length === 0 && (
        <Muted role="status">
          {t(
            'Nothing found for “{query}”. Gutenberg has public domain books only — anything still in copyright will not be there.',
            { query: found.query },
          )}
        </Muted>
      )}
      {found && found.books.length > 0 && (
        <ul className={styles.books}>
          {found.books.map((book) => (
            <FoundRow
              key={book.id}
              book={book}
              busy={work.busy}
              onFetch={() =>
                new Promise((resolve) =>
                  work.run(() => dorvane.read.fetch(book).finally(() => resolve(undefined))),
                )
              }
            />
          ))}
        </ul>
      )}
    </Stack>
  );
}

function BookRow({ book, work, onChange }: { book: LibraryBook; work: Work; onChange: () => void }) {
  const t = useTranslate();
  const { id, title, kind, pages, position } = book;
  const place = position
    ? t('page {page} of {pages}', { page: position.page + 1, pages })
    : t('not started · {n} pages', { n: pages });
  const [renaming, setRenaming] = useState(false);
  const change = (call: (id: string) => Promise<void>) => () => void call(id).then(onChange, onChange);
  function endRenaming(changed?: string): void {
    setRenaming(false);
    if (changed) change(() => dorvane.read.rename(id, changed))();
  }
  return (
    <li className={styles.book}>
      <div className={styles.bookTexts}>
        {renaming ? (
          <RenameField name={title} onDone={endRenaming} />
        ) : (
          <strong>
            <Words text={title} />
          </strong>
        )}
        <Muted>
          {place} · <bdi>{kind.toUpperCase()}</bdi>
        </Muted>
      </div>
      <Row>
        <Button size="sm" disabled={work.busy} onClick={() => work.run(() => dorvane.read.open(book.path))}>
          {position ? t('Carry on') : t('Read')}
        </Button>
        <IconButton quiet label={t('Rename')} onClick={() => setRenaming(true)}>
          <Pencil size={15} aria-hidden />
        </IconButton>
        {position && (
          <IconButton
            quiet
            label={t('Start again from the beginning')}
            onClick={change(dorvane.read.restart)}
          >
            <RotateCcw size={15} aria-hidden />
          </IconButton>
        )}
        <IconButton
          quiet
          label={t('Take it off the shelf. The file is not touched.')}
          onClick={change(dorvane.read.forget)}
        >
          <X size={16} aria-hidden />
        </IconButton>
      </Row>
    </li>
  );
}

function Shelf({ work }: { work: Work }) {
  const t = useTranslate();
  const { data, error, reload } = useBridgeData(() => dorvane.read.books(), { onFocus: true });
  const nothing = useEmptyText(phrase('Nothing here. Open something and it will remember where you got to.'));
  if (!data && error)
    return <ErrorState message={t('Nothing was lost. Try again in a moment.')} onRetry={reload} />;
  if (!data) return <Muted role="status">{t('Looking at the shelf…')}</Muted>;
  if (data.length === 0) return <EmptyState icon={BookOpen} title={t(nothing)} />;
  return (
    <Card flush>
      <ul className={styles.books}>
        {data.map((book) => (
          <BookRow key={book.id} book={book} work={work} onChange={reload} />
        ))}
      </ul>
    </Card>
  );
}

const ABOUT = phrase(
  'A book, read on this computer, in a voice that is downloaded once for each language. Nothing of the book is sent anywhere, and it remembers the sentence you stopped on.',
);
const GO_ON = {
  pressOrSay: phrase('Press {key} or say “continue reading” to pick it back up.'),
  press: phrase('Press {key} to pick it back up.'),
  say: phrase('Say “continue reading” to pick it back up.'),
};

export function BookShelf() {
  const t = useTranslate();
  const { readHotkey } = useSettings().settings;
  const work = useAction((task: () => Promise<unknown>) => task());
  const { noKeys, dictates } = useWhatWorks();
  const byKey = dictates ? GO_ON.pressOrSay : GO_ON.press;
  const goOn = readHotkey && !noKeys ? byKey : dictates && GO_ON.say;
  const lede = [t(ABOUT), goOn && t(goOn, { key: hotkeyLabel(readHotkey) })].filter(Boolean).join(' ');
  return (
    <Stack gap={5}>
      <PageHeader title="Read aloud" lede={lede} />
      {work.error && <Notice tone="danger">{t(work.error)}</Notice>}
      <Row gap={3}>
        <Button
          variant="primary"
          icon={BookOpen}
          disabled={work.busy}
          onClick={() => work.run(() => dorvane.read.pick())}
        >
          {t('Open a book…')}
        </Button>
        <Muted>{t('PDF, EPUB, Word, plain text, or a saved web page.')}</Muted>
      </Row>
      <FindFreeBook work={work} />
      <Shelf work={work} />
    </Stack>
  );
}
