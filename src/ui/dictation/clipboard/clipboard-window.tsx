// The floating list of recent dictations. Picking one pastes it where the user was typing.
import { ClipboardList, CornerDownLeft, SearchX } from 'lucide-react';
import { useEffect, useState } from 'react';
import { agoLabel } from '../../../shared/agent/views/session-labels.ts';
import { PASTE_FAILED_NOTICE, pasteFailed, type ClipboardEntry } from '../../../shared/panels/clipboard.ts';
import { searchFor, searchForm } from '../../../shared/language/search.ts';
import { wordsDirection } from '../../../shared/language/direction.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Badge } from '../../kit/controls/chips.tsx';
import { useLiveSettings } from '../../kit/data/use-settings.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { FloatingPanel } from '../../kit/layout/floating-panel.tsx';
import { PanelSearch } from '../../kit/layout/panel-search.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './clipboard.module.css';

const CLIPBOARD_SEARCH_MIN = 6;

const close = () => void dorvane.transcriptClipboard.close();

function metaLine({ timestamp, wordCount }: ClipboardEntry, t: Translate): string {
  const words = wordCount === 1 ? t('1 word') : wordCount > 0 && t('{n} words', { n: wordCount });
  const at = Date.parse(timestamp);
  const when = !Number.isNaN(at) && t(agoLabel(at, Date.now()));
  return [when, words].filter(Boolean).join(' · ');
}

function NothingToShow({ isSearching }: { isSearching: boolean }) {
  const t = useTranslate();
  const isOff = useLiveSettings().settings?.transcriptClipboard === false;
  const empty = useEmptyText(phrase('Nothing here. What you dictate lands here.'));
  const nothing = isOff ? phrase('This list is off in Settings → Delivery.') : empty;
  const Icon = isSearching ? SearchX : ClipboardList;
  return (
    <div className={styles.nothing}>
      <Icon size={26} strokeWidth={1.5} aria-hidden />
      <p dir="auto">{t(isSearching ? 'Nothing here matches that.' : nothing)}</p>
    </div>
  );
}

export function ClipboardWindow() {
  const t = useTranslate();
  const [entries, setEntries] = useState<ClipboardEntry[]>();
  const [query, setQuery] = useState('');
  const [pastingId, setPastingId] = useState<string>();
  const [notice, setNotice] = useState('');
  // Each opening starts afresh: the list at its top, and the focus in the search field.
  const [openings, setOpenings] = useState(0);

  useEffect(() => {
    const load = () =>
      void dorvane.transcriptClipboard
        .entries()
        .then(setEntries, (error: unknown) => console.warn('[clipboard] could not read the list:', error));
    load();
    return dorvane.transcriptClipboard.onOpened(() => {
      load();
      setQuery('');
      setNotice('');
      setOpenings((count) => count + 1);
    });
  }, []);

  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent) || event.key !== 'Escape') return;
    event.preventDefault();
    close();
  });

  /** After a failure the main process brings the window back, so that the notice is seen. */
  async function paste({ id, text }: ClipboardEntry): Promise<void> {
    setPastingId(id);
    const result = await dorvane.transcriptClipboard.paste(text).catch((error: unknown) => {
      console.warn('[clipboard] could not paste that entry:', error);
      return { ok: false };
    });
    setNotice(pasteFailed(result) ? PASTE_FAILED_NOTICE : '');
    setPastingId(undefined);
  }

  const all = entries ?? [];
  const wanted = searchFor(query);
  const shown = all.filter(({ text }) => wanted.isIn(searchForm(text)));

  return (
    <FloatingPanel
      key={openings}
      title={t('Clipboard')}
      badge={<Badge>{all.length}</Badge>}
      closeTitle={t('Close (Esc)')}
      onClose={close}
      onHeight={(height) => void dorvane.transcriptClipboard.height(height)}
      above={
        <>
          {all.length >= CLIPBOARD_SEARCH_MIN && (
            <PanelSearch
              keepsFocus
              label={t('Search your dictations')}
              placeholder={t('Search what you said')}
              className={styles.search}
              value={query}
              onChange={setQuery}
            />
          )}
          {notice && (
            <Notice tone="warning" className={styles.notice}>
              <bdi>{t(notice)}</bdi>
            </Notice>
          )}
        </>
      }
    >
      {entries && shown.length === 0 && <NothingToShow isSearching={query !== ''} />}
      {shown.map((entry) => (
        <button
          key={entry.id}
          type="button"
          className={styles.entry}
          dir={wordsDirection(entry.text)}
          title={t('Paste this where you were typing')}
          disabled={entry.id === pastingId}
          onClick={() => void paste(entry)}
        >
          <Words as="span" className={styles.text} text={entry.text} />
          <span className={styles.meta}>
            <bdi>{metaLine(entry, t)}</bdi>
            <CornerDownLeft size={13} aria-hidden />
          </span>
        </button>
      ))}
    </FloatingPanel>
  );
}
