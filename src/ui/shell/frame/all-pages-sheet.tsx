// Every page with a line about it, standing beside the rail.
import { Compass, Keyboard, PanelLeft, X } from 'lucide-react';
import { useEffect, type RefObject } from 'react';
import { emitTourSignal, TOUR_SIGNALS } from '../../../shared/onboarding/tour.ts';
import { PAGES, type PageId } from '../../../shared/settings/pages.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { PageIcon } from './page-icons.ts';
import styles from './popovers.module.css';

interface AllPagesSheetProps {
  ref: RefObject<HTMLDivElement | null>;
  page: string;
  known: readonly PageId[];
  focusOnOpen: boolean;
  onClose: () => void;
  onMouseEnter: () => void;
  onMouseLeave: () => void;
}

export function AllPagesSheet({ ref, page, known, focusOnOpen, onClose, ...hover }: AllPagesSheetProps) {
  const t = useTranslate();

  useEffect(() => {
    if (focusOnOpen) ref.current?.querySelector<HTMLElement>('a, button')?.focus({ preventScroll: true });
  }, [focusOnOpen, ref]);

  function startTour() {
    onClose();
    emitTourSignal(TOUR_SIGNALS.start);
  }

  return (
    <div
      ref={ref}
      role="dialog"
      className={styles.sheet}
      aria-label={t('All pages')}
      data-tour="all-pages"
      {...hover}
    >
      <div className={styles.sheetHeader}>
        <h2>{t('All pages')}</h2>
        <IconButton quiet label={t('Close')} onClick={onClose}>
          <X />
        </IconButton>
      </div>
      <div className={styles.sheetPages}>
        {PAGES.filter(({ id }) => known.includes(id)).map(({ id, label, summary }) => (
          <a
            key={id}
            href={`#/${id}`}
            className={styles.pageRow}
            aria-current={id === page ? 'page' : undefined}
            onClick={onClose}
          >
            <span className={styles.pageIcon}>
              <PageIcon id={id} size={18} />
            </span>
            <strong>{t(label)}</strong>
            <span className={styles.summary}>{t(summary)}</span>
          </a>
        ))}
      </div>
      <div className={styles.items}>
        <a href="#/settings/keys" onClick={onClose}>
          <Keyboard size={16} aria-hidden />
          {t('Keyboard shortcuts')}
        </a>
        <a href="#/settings/appearance" onClick={onClose}>
          <PanelLeft size={16} className="mirrored" aria-hidden />
          {t('Choose what the sidebar shows')}
        </a>
        <button type="button" onClick={startTour}>
          <Compass size={16} aria-hidden />
          {t('Take the tour')}
        </button>
      </div>
    </div>
  );
}
