// An open book: its page as sentences that can be clicked, the one being read lit, and the controls.
import { ChevronLeft, ChevronRight, Pause, Play, RotateCcw, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { clamp } from '../../../shared/basics/numbers.ts';
import { wordsDirection } from '../../../shared/language/direction.ts';
import {
  keepsPlace,
  type PageContent,
  readerSpeeds,
  type ReaderState,
  type ReadingPiece,
  type ReadingPosition,
  SELECTION_ID,
} from '../../../shared/reader/reader.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useIncognito } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { OneLine } from '../../kit/language/one-line.tsx';
import { ReaderOptions } from './reader-options.tsx';
import styles from './reader.module.css';
import type { ReaderPlayback } from './use-reader-playback.ts';

interface ViewProps {
  reader: ReaderState;
  playback: ReaderPlayback;
}

const ignore = () => undefined;

const HEADING_MARK = /^#{1,6} /;

/** The page on show: that of the reading, or while the user browses, another. */
function useShownPage({ reader, playback }: ViewProps, follows: boolean) {
  const [browsed, setBrowsed] = useState<number>();
  const readPage = (playback.at ?? reader.at).page;
  const shown = follows ? readPage : (browsed ?? readPage);

  function turn(step: 1 | -1): void {
    if (follows) dorvane.read.turnPage(step).catch(ignore);
    else setBrowsed(clamp(shown + step, 0, reader.pages - 1));
  }
  // Switching the option on ends any browsing.
  if (follows && browsed !== undefined) setBrowsed(undefined);
  return { readPage, shown, turn, isElsewhere: shown !== readPage, comeBack: () => setBrowsed(undefined) };
}

type ShownPage = ReturnType<typeof useShownPage>;

function PageLine({ reader, page }: { reader: ReaderState; page: ShownPage }) {
  const t = useTranslate();
  const [incognito] = useIncognito();
  const { shown, readPage, isElsewhere, comeBack } = page;
  const parts = [
    t('page {page} of {pages}', { page: shown + 1, pages: reader.pages }),
    ...(isElsewhere ? [t('reading page {n}', { n: readPage + 1 })] : []),
    ...(keepsPlace(reader, incognito) ? [t('the place is saved as you go')] : []),
  ];
  return (
    <div className={styles.place}>
      {parts.join(' · ')}
      {isElsewhere && (
        <Button size="sm" variant="ghost" title={t('Back to the page being read')} onClick={comeBack}>
          {t('page {n}', { n: readPage + 1 })}
        </Button>
      )}
    </div>
  );
}

function Controls({ reader, playback, page, follows }: ViewProps & { page: ShownPage; follows: boolean }) {
  const t = useTranslate();
  const isPlaying = reader.reading && !playback.error;
  const previous = follows ? t('Previous page') : t('Previous page — the reading carries on where it is');
  const next = follows ? t('Next page') : t('Next page — the reading carries on where it is');
  const playLabel = playback.paused ? t('Carry on') : t('Read');
  const act = (work: () => Promise<unknown>) => () => void work().catch(ignore);
  const speeds: readonly number[] = readerSpeeds;
  const [incognito] = useIncognito();
  const closeLabel = keepsPlace(reader, incognito) ? t('Close the book. The place is kept.') : t('Close');

  return (
    <div className={styles.controls}>
      <IconButton label={previous} onClick={() => page.turn(-1)}>
        <ChevronLeft size={18} className={styles.mirrored} aria-hidden />
      </IconButton>
      <IconButton label={t('Say that sentence again')} onClick={act(dorvane.read.again)}>
        <RotateCcw size={16} aria-hidden />
      </IconButton>
      <IconButton
        label={isPlaying ? t('Pause') : playLabel}
        className={styles.play}
        onClick={act(isPlaying ? dorvane.read.pause : dorvane.read.start)}
      >
        {isPlaying ? <Pause size={18} aria-hidden /> : <Play size={18} aria-hidden />}
      </IconButton>
      <IconButton label={next} onClick={() => page.turn(1)}>
        <ChevronRight size={18} className={styles.mirrored} aria-hidden />
      </IconButton>
      <select
        className={styles.speed}
        dir="ltr"
        aria-label={t('Speed — applies to the sentence already playing')}
        title={t('Speed — applies to the sentence already playing')}
        value={playback.rate}
        onChange={(event) => void dorvane.read.setSpeed(Number(event.target.value)).catch(ignore)}
      >
        {!speeds.includes(playback.rate) && <option value={playback.rate}>{playback.rate}×</option>}
        {speeds.map((speed) => (
          <option key={speed} value={speed}>
            {speed}×
          </option>
        ))}
      </select>
      <ReaderOptions rate={playback.rate} isReading={isPlaying} />
      <IconButton label={closeLabel} quiet onClick={act(dorvane.read.close)}>
        <X size={18} aria-hidden />
      </IconButton>
    </div>
  );
}

function paragraphsOf(pieces: readonly ReadingPiece[]): { piece: ReadingPiece; index: number }[][] {
  const paragraphs = Map.groupBy(
    pieces.map((piece, index) => ({ piece, index })),
    ({ piece }) => piece.paragraph,
  );
  return [...paragraphs.values()];
}

/** `lit` is the piece being read, when it is on this page. */
function PageText({ content, lit, scrolls }: { content: PageContent; lit?: number; scrolls: boolean }) {
  const t = useTranslate();
  const litPiece = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (scrolls && lit !== undefined)
      litPiece.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [scrolls, lit, content]);

  if (content.pieces.length === 0) {
    return (
      <p className={styles.empty}>{t('There is no text on this page — it may be an image or a divider.')}</p>
    );
  }
  return paragraphsOf(content.pieces).map((paragraph) => (
    <p
      key={paragraph[0]?.index}
      dir={wordsDirection(paragraph.map(({ piece }) => piece.text).join(' '))}
      className={HEADING_MARK.test(paragraph[0]?.piece.text ?? '') ? styles.heading : undefined}
    >
      {paragraph.map(({ piece, index }) => (
        <button
          key={index}
          ref={index === lit ? litPiece : undefined}
          type="button"
          className={styles.piece}
          aria-current={index === lit || undefined}
          title={t('Read from here')}
          onClick={() => void dorvane.read.seek(content.index, index).catch(ignore)}
        >
          {piece.text.replace(HEADING_MARK, '')}{' '}
        </button>
      ))}
    </p>
  ));
}

export function ReadingView({ reader, playback }: ViewProps) {
  const t = useTranslate();
  const { settings } = useSettings();
  const follows = settings.readFollowPages;
  const page = useShownPage({ reader, playback }, follows);
  const { shown, isElsewhere } = page;
  // More pages of a scan come while it is read.
  const content = useBridgeData(() => dorvane.read.page(shown), { key: `${shown}/${reader.pieces}` }).data;
  const at: ReadingPosition = playback.at ?? reader.at;

  return (
    <div className={styles.reader}>
      <header className={styles.header}>
        <div className={styles.titles}>
          {/* A book's own title, or the words of the program for a text that has none. */}
          <OneLine as="h1" text={reader.id === SELECTION_ID ? t(reader.title) : reader.title} />
          <PageLine reader={reader} page={page} />
        </div>
        <Controls reader={reader} playback={playback} page={page} follows={follows} />
      </header>
      {playback.error && (
        <button type="button" role="alert" className={styles.error} onClick={playback.clearError}>
          <bdi>{t(playback.error)}</bdi> {t('— click to dismiss')}
        </button>
      )}
      {playback.waitsFor && (
        <p role="status" className={styles.waits}>
          {t(playback.waitsFor)}
        </p>
      )}
      <article className={styles.text} aria-busy={!content}>
        {content && (
          <PageText
            content={content}
            lit={!isElsewhere && content.index === at.page ? at.piece : undefined}
            scrolls={settings.readAutoScroll && reader.reading}
          />
        )}
      </article>
    </div>
  );
}
