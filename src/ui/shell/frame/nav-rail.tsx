// The rail's page links, and the button that opens the sheet of all pages.
import { LayoutGrid } from 'lucide-react';
import { useRef, useState } from 'react';
import type { Timer } from '../../../shared/basics/time.ts';
import { emitTourSignal, TOUR_SIGNALS } from '../../../shared/onboarding/tour.ts';
import { pageInfo } from '../../../shared/settings/pages.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { normalizeSidebar, railPages } from '../../../shared/settings/sidebar.ts';
import { useDismiss } from '../../kit/controls/use-dismiss.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import { AllPagesSheet } from './all-pages-sheet.tsx';
import { PageIcon } from './page-icons.ts';
import styles from './rail.module.css';
import { useKnownPages } from './use-known-pages.ts';

const HOVER_CLOSE_MS = 200;

function RailLink({ id, active, visiting }: { id: string; active: boolean; visiting?: boolean }) {
  const t = useTranslate();
  const label = t(pageInfo(id)?.label ?? id);
  return (
    <a
      href={`#/${id}`}
      className={classNames(styles['rail-link'], visiting && styles['rail-visiting'])}
      title={label}
      aria-label={label}
      aria-current={active ? 'page' : undefined}
    >
      <PageIcon id={id} />
    </a>
  );
}

export function NavRail({ page, settings }: { page: string; settings: Settings }) {
  const t = useTranslate();
  const known = useKnownPages();
  const { pinned, visiting } = railPages(settings.sidebar, page, known);
  const [openedBy, setOpenedBy] = useState<'click' | 'hover' | null>(null);
  const button = useRef<HTMLButtonElement>(null);
  const sheet = useRef<HTMLDivElement>(null);
  const closeTimer = useRef<Timer>(undefined);

  const keepOpen = () => clearTimeout(closeTimer.current);
  const close = () => setOpenedBy(null);

  function closeSoon() {
    keepOpen();
    if (openedBy) closeTimer.current = setTimeout(close, HOVER_CLOSE_MS);
  }

  function show(by: typeof openedBy) {
    setOpenedBy(by);
    emitTourSignal(TOUR_SIGNALS.viewAllOpened);
  }

  function closeAndReturnFocus() {
    if (sheet.current?.contains(document.activeElement)) button.current?.focus();
    close();
  }

  useWindowEvent('hashchange', close);
  useDismiss(openedBy !== null, [sheet, button], closeAndReturnFocus);

  return (
    <>
      <nav
        className={styles.pages}
        aria-label="Dorvane"
        data-tour="rail-pages"
        onMouseEnter={keepOpen}
        onMouseLeave={closeSoon}
      >
        {pinned.map((id) => (
          <RailLink key={id} id={id} active={id === page} />
        ))}
        {visiting && (
          <>
            <hr className={styles.divider} />
            <RailLink id={visiting} active visiting />
          </>
        )}
        {normalizeSidebar(settings.sidebar).mode !== 'all' && (
          <button
            ref={button}
            type="button"
            className={styles['rail-link']}
            title={t('View all')}
            aria-label={t('View all')}
            aria-expanded={openedBy !== null}
            data-tour="rail-view-all"
            // A mouse always hovers before it clicks, so that first click keeps the sheet instead of closing it.
            onClick={() => show(openedBy === 'click' ? null : 'click')}
            onMouseEnter={() => !openedBy && show('hover')}
          >
            <LayoutGrid size={19} strokeWidth={1.8} aria-hidden />
          </button>
        )}
      </nav>
      {openedBy && (
        <AllPagesSheet
          ref={sheet}
          page={page}
          known={known}
          focusOnOpen={openedBy === 'click'}
          onClose={closeAndReturnFocus}
          onMouseEnter={keepOpen}
          onMouseLeave={closeSoon}
        />
      )}
    </>
  );
}
