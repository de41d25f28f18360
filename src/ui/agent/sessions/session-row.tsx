// One conversation in the sessions window: its latest request and, opened, its answer and what can be done with it.
import { ChevronRight, MessageCircleReply, RotateCw, Trash2 } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { askedFor, lastWords } from '../../../shared/agent/answered-task.ts';
import { roughParts } from '../../../shared/agent/time-saved/human-time.ts';
import { agoLabel, durationLabel } from '../../../shared/agent/views/session-labels.ts';
import type { SessionRow as Session } from '../../../shared/agent/views/sessions.ts';
import { wordsDirection } from '../../../shared/language/direction.ts';
import { markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { CopyButton } from '../../kit/controls/copy-button.tsx';
import { RunQuestionAnswers } from '../../kit/controls/ready-answers.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import type { Translate } from '../../kit/language/phrase.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { Words } from '../../kit/language/words.tsx';
import { Markdown } from '../../kit/markdown/markdown.tsx';
import styles from './sessions.module.css';

export const logFailure = (what: string) => (error: unknown) => console.error(`[sessions] ${what}:`, error);

function savedByHandText(savedMs: number, t: Translate): string {
  const saved = roughParts(savedMs);
  if (!saved) return '';
  return t(saved.unit === 'h' ? '≈{n} h by hand' : '≈{n} min by hand', { n: saved.n });
}

function Actions({ session, onDelete }: { session: Session; onDelete: () => void }) {
  const t = useTranslate();
  const resume = () =>
    dorvane.sessions.resume(session.id).catch(logFailure('could not carry on from that run'));
  const again = () => dorvane.sessions.again(session.id).catch(logFailure('could not start that task again'));
  return (
    <div className={styles.actions}>
      <Button
        size="sm"
        variant="primary"
        icon={MessageCircleReply}
        title={t('Carry on from this one — it keeps what this run worked out')}
        onClick={() => void resume()}
      >
        {t('Ask a follow-up')}
      </Button>
      <Button
        size="sm"
        icon={RotateCw}
        title={t('Start this task over, from nothing')}
        onClick={() => void again()}
      >
        {t('Run again')}
      </Button>
      <Button
        size="sm"
        variant="danger"
        icon={Trash2}
        title={t('Delete this from the history')}
        onClick={onDelete}
      >
        {t('Delete')}
      </Button>
    </div>
  );
}

function Detail({ session, onDelete }: { session: Session; onDelete: () => void }) {
  const t = useTranslate();
  const { task, earlier } = session;
  const result = runAnswer(session, t);
  const byHand = savedByHandText(session.savedMs, t);
  return (
    <div className={styles.detail}>
      {earlier && <p className={styles.label}>{t('Earlier in this conversation')}</p>}
      {earlier?.map((turn) => (
        <div key={turn.id} className={styles.earlier}>
          <Words as="b" text={lastWords(turn.task) || t('Untitled task')} />
          {turn.result && <Markdown text={runAnswer(turn, t)} />}
        </div>
      ))}
      <div className={styles.label}>
        {t('You asked')}
        <CopyButton text={lastWords(task)} label="Copy what you asked" size={13} />
      </div>
      <Words as="p" className={styles.request} text={lastWords(task) || t('Untitled task')} />
      <div className={styles.label}>
        {t('Answer')}
        {result && <CopyButton text={markdownToPlain(result)} label="Copy the answer" size={13} />}
      </div>
      {result ? (
        <Markdown text={result} className={styles.answer} />
      ) : (
        <p dir="auto">{t('This run finished without an answer.')}</p>
      )}
      <RunQuestionAnswers run={{ ...session, outcome: session.status }} size="sm" />
      <p className={styles.facts}>
        <bdi>{t(durationLabel(session.ms))}</bdi>
        {byHand && <bdi data-shade="good">{byHand}</bdi>}
        {session.scheduled && <bdi>{t('Scheduled')}</bdi>}
      </p>
      <Actions session={session} onDelete={onDelete} />
    </div>
  );
}

interface SessionRowProps {
  session: Session;
  now: number;
  open: boolean;
  /** The keyboard's cursor is on it. */
  current: boolean;
  onToggle: () => void;
  onDelete: () => void;
}

export function SessionRow({ session, now, open, current, onToggle, onDelete }: SessionRowProps) {
  const t = useTranslate();
  const row = useRef<HTMLDivElement>(null);
  const task = askedFor(session.task) || t('Untitled task');

  useEffect(() => {
    if (current) row.current?.scrollIntoView({ block: 'nearest' });
  }, [current]);

  useEffect(() => {
    if (!open) return undefined;
    // Two frames, so that the detail has been laid out.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => row.current?.scrollIntoView({ block: 'nearest' }));
    });
    return () => cancelAnimationFrame(frame);
  }, [open]);

  return (
    <div ref={row} className={styles.row} dir={wordsDirection(task)} data-open={open} data-current={current}>
      <button type="button" className={styles.head} aria-expanded={open} onClick={onToggle}>
        <ChevronRight size={14} className="mirrored" aria-hidden />
        <Words as="span" className={styles.task} text={task} />
        <span className={styles.meta}>
          <bdi>
            <span data-shade={session.tone}>{t(session.label)}</span> · {t(agoLabel(session.at, now))}
          </bdi>
        </span>
      </button>
      {open && <Detail session={session} onDelete={onDelete} />}
    </div>
  );
}
