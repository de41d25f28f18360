// Where the program has no display, its page shows the notifications that the desktop would: a reminder that is due, or
// a task that has ended. Each stays until it is closed, but for a tip, which would only stand in the way.
import { Bell, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import {
  NOTICE_ANSWER_EVENT,
  NOTICE_EVENT,
  type NoticeAnswer,
  SHOWS_NOTICES_EVENT,
  type VisitorNotice,
} from '../../../shared/bridge/visitor.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { playEarcon } from '../../kit/sound/cue-player.ts';
import { DisconnectedNotice } from './disconnected.tsx';
import styles from './visitor.module.css';

const PASSING_MS = 8000;

/** What stands over a page that it leaves readable, so that what was typed there can be copied. */
export function VisitorNotices() {
  const t = useTranslate();
  const [notices, setNotices] = useState<VisitorNotice[]>([]);
  useWindowEvent(NOTICE_EVENT, (event) => {
    const notice: VisitorNotice = Reflect.get(event, 'detail');
    setNotices((shown) => shown.filter(({ id }) => id !== notice.id));
    if (notice.isOver) return;
    setNotices((shown) => [...shown, notice]);
    // A notice says itself whether it sounds, whatever the cues of dictation do.
    if (!notice.silent) playEarcon('wake', true);
    if (notice.isPassing) setTimeout(() => answer(notice.id, false), PASSING_MS);
  });
  useEffect(() => void window.dispatchEvent(new Event(SHOWS_NOTICES_EVENT)), []);

  function answer(id: number, isPressed: boolean): void {
    setNotices((shown) => shown.filter((notice) => notice.id !== id));
    const detail: NoticeAnswer = { id, isPressed };
    window.dispatchEvent(new CustomEvent(NOTICE_ANSWER_EVENT, { detail }));
  }

  return (
    <div className={styles.layer}>
      <DisconnectedNotice />
      {notices.map(({ id, title, body }) => (
        <div key={id} role="alert" className={styles.notice} data-surface="dark">
          <Bell size={17} aria-hidden />
          <div dir="auto">
            <strong>{title}</strong>
            <Words as="p" text={body} />
          </div>
          <Button size="sm" onClick={() => answer(id, true)}>
            {t('Show')}
          </Button>
          <IconButton quiet label={t('Close')} onClick={() => answer(id, false)}>
            <X size={15} aria-hidden />
          </IconButton>
        </div>
      ))}
    </div>
  );
}
