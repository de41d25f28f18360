// The window beside the call: the transcript as it is written down, and the user's own notes.
import { useLayoutEffect, useRef } from 'react';
import { clock } from '../../../../shared/meetings/display.ts';
import type { LiveLine } from '../../../../shared/meetings/live-transcript.ts';
import { isRecordingPhase } from '../../../../shared/meetings/view.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { captionStatusLine } from '../../../kit/language/meeting-texts.tsx';
import { useSettingsTranslate } from '../../../kit/language/small-window-language.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { shownName } from '../shown-name.ts';
import styles from './live-transcript.module.css';
import { useOwnNotes } from './use-own-notes.ts';

/** Scrolled up by more than this, the list stays where the user reads. */
const FOLLOW_WITHIN_PX = 40;

function Lines({ lines, empty }: { lines: readonly LiveLine[]; empty: string }) {
  const t = useSettingsTranslate();
  const list = useRef<HTMLDivElement>(null);
  const follows = useRef(true);
  useLayoutEffect(() => {
    if (follows.current) list.current?.scrollTo({ top: list.current.scrollHeight });
  }, [lines.length]);

  function noteScroll(): void {
    const { scrollTop = 0, scrollHeight = 0, clientHeight = 0 } = list.current ?? {};
    follows.current = scrollHeight - scrollTop - clientHeight <= FOLLOW_WITHIN_PX;
  }

  return (
    // Focusable, so that the keyboard can scroll it.
    <div ref={list} role="log" tabIndex={0} className={styles.lines} onScroll={noteScroll}>
      {lines.length === 0 && (
        <p className={styles.empty} dir="auto">
          {empty}
        </p>
      )}
      {lines.map(({ id, speaker, atMs, text }) => (
        <article key={id}>
          <p className={styles.speaker}>
            <Words text={shownName(speaker, t)} /> <time>{clock(atMs)}</time>
          </p>
          <Words as="p" text={text} />
        </article>
      ))}
    </div>
  );
}

export function LiveTranscriptWindow() {
  const t = useSettingsTranslate();
  const { data } = useBridgeData(() => dorvane.meet.live(), { follow: dorvane.meet.onLive, area: 'meet' });
  const [notes, setNotes] = useOwnNotes(data);
  const unhidden = usePlatformCapabilities().missing('share-hiding');
  const active = !data || isRecordingPhase(data.phase);
  const listening = data?.note ?? 'Listening. Words appear here as they are written down.';
  const captions = captionStatusLine(data?.captions, t);
  return (
    <main className={styles.window}>
      <header>
        <Words as="h1" text={data?.title || t('Live transcript')} />
        <p dir="auto">
          {t(
            unhidden ??
              'Only on your screen — Windows keeps this window out of screen shares and recordings.',
          )}
        </p>
      </header>
      <Lines lines={data?.lines ?? []} empty={t(active ? listening : 'The meeting has ended.')} />
      <p className={styles.caveat} dir="auto">
        {captions && `${captions} `}
        {t('Names can still change when the meeting is written up.')}
      </p>
      <TextArea
        label={t('My thoughts')}
        placeholder={t("Anything you want to remember. It goes on the meeting's notes.")}
        value={notes}
        rows={4}
        disabled={!active}
        onChange={setNotes}
      />
    </main>
  );
}
