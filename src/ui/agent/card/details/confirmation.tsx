// The card's request for a yes or a no, with the message that is about to be sent when there is one.
import { useLayoutEffect, useRef, useState } from 'react';
import { type ConfirmCard, type SendPreview, questionOf } from '../../../../shared/agent/confirm-card.ts';
import { initialsOf } from '../../../../shared/agent/safety/send-labels.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { ServiceMark, serviceMarkInfo } from '../../../kit/brand/service-mark.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { KeyCap } from '../../../kit/keys/key-caps.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { playEarcon } from '../../../kit/sound/cue-player.ts';
import { takeInput, useKeyboardGift } from '../window/card-input.ts';
import { answerForKey, detailFields } from './confirm-rules.ts';
import styles from './confirmation.module.css';
import shared from './details.module.css';

const LEAST_ROWS = 3;
const MOST_ROWS = 8;

interface Draft {
  draft: string;
  onDraft: (draft: string) => void;
}

function SendPreviewCard({ preview, draft, onDraft }: Draft & { preview: SendPreview }) {
  const t = useTranslate();
  const { app, appName, toDetail, subject } = preview;
  const to = preview.public ? t('Everyone who can see your posts') : preview.to;
  const rows = clamp(draft.split('\n').length + 1, LEAST_ROWS, MOST_ROWS);
  return (
    <div className={styles.preview} data-surface="light">
      <p className={styles.app}>
        {serviceMarkInfo(app) ? (
          <ServiceMark id={app} size={16} />
        ) : (
          <span className={styles.letter} aria-hidden>
            {Array.from(appName)[0]?.toUpperCase() ?? '?'}
          </span>
        )}
        <Words text={appName || t('Message')} />
      </p>
      {to && (
        <p className={styles.recipient}>
          <span className={styles.avatar} aria-hidden>
            {preview.public ? '@' : initialsOf(to)}
          </span>
          <span className={styles.person}>
            <Words as="b" text={to} />
            {toDetail && <Words as="small" text={toDetail} />}
          </span>
        </p>
      )}
      {subject && <Words as="p" className={styles.subject} text={subject} />}
      <textarea
        dir="auto"
        aria-label={t('Message')}
        rows={rows}
        style={{ '--rows': rows }}
        value={draft}
        onChange={(event) => onDraft(event.target.value)}
        onPointerDown={takeInput}
      />
    </div>
  );
}

function ConfirmDetail({ detail }: { detail: string }) {
  const fields = detailFields(detail);
  if (!fields) {
    return <Words as="p" className={styles.detail} text={detail} />;
  }
  return (
    <dl className={styles.fields}>
      {fields.map(({ label, value }, index) => (
        <div key={index}>
          <dt>{label}</dt>
          <Words as="dd" text={value} />
        </div>
      ))}
    </dl>
  );
}

/** How many lines of a text lie below what is in sight. */
function linesBelow(text: HTMLElement): number {
  const hidden = text.scrollHeight - text.clientHeight - text.scrollTop;
  return Math.round(hidden / Number.parseFloat(getComputedStyle(text).lineHeight)) || 0;
}

/** What the program itself says beyond its question, apart from the model's words. */
function Listed({ text }: { text: string }) {
  const t = useTranslate();
  const ref = useRef<HTMLParagraphElement>(null);
  const [below, setBelow] = useState(0);
  const measure = () => setBelow(ref.current ? linesBelow(ref.current) : 0);
  useLayoutEffect(measure, [text]);
  return (
    <section className={styles.listed}>
      <Words as="p" ref={ref} tabIndex={0} onScroll={measure} text={text} />
      {below > 0 && <small>{t('More lines below: {count}', { count: below })}</small>}
    </section>
  );
}

function isTypedIntoField({ target }: Event): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));
}

/** Whether the person has given the card the keyboard since this question came. What they were typing before is no answer. */
function useLettersAnswer(): boolean {
  const gift = useKeyboardGift();
  const [before] = useState(gift);
  return gift !== undefined && gift !== before;
}

interface ConfirmationProps extends Draft {
  card: ConfirmCard;
  /** Gives the card the keyboard. */
  agentKey: string;
  endInput: () => void;
}

export function Confirmation({ card, draft, onDraft, agentKey, endInput }: ConfirmationProps) {
  const t = useTranslate();
  const { send, list } = card;
  const { title, detail } = questionOf(card, t);
  const canApprove = !send || draft.trim() !== '';
  const lettersAnswer = useLettersAnswer();

  function answer(approved: boolean): void {
    if (approved && !canApprove) return;
    endInput();
    if (!approved) playEarcon('refused');
    const edited = approved && send && draft !== send.text ? draft : undefined;
    void dorvane.agent.confirm(card.id, approved, edited);
  }

  useWindowEvent('keydown', (event) => {
    const approved =
      event instanceof KeyboardEvent && !isTypedIntoField(event) ? answerForKey(event) : undefined;
    if (approved === undefined || !lettersAnswer) return;
    event.preventDefault();
    answer(approved);
  });

  return (
    <>
      {send ? (
        <>
          <SendPreviewCard preview={send} draft={draft} onDraft={onDraft} />
          {list && <Listed text={list} />}
        </>
      ) : (
        <>
          <Words as="h2" className={shared.headline} text={title} />
          {detail && <ConfirmDetail detail={detail} />}
          {list && <Listed text={list} />}
        </>
      )}
      <div className={styles.answers}>
        <Button aria-keyshortcuts={lettersAnswer ? 'X' : undefined} onClick={() => answer(false)}>
          {send ? t('Cancel') : t("Don't")}
          {lettersAnswer && <KeyCap>X</KeyCap>}
        </Button>
        <Button
          className={styles.approve}
          disabled={!canApprove}
          aria-keyshortcuts={lettersAnswer ? 'Y' : undefined}
          onClick={() => answer(true)}
        >
          {send ? t('Send') : t(card.confirmLabel)}
          {lettersAnswer && <KeyCap>Y</KeyCap>}
        </Button>
        {send && (
          <p className={shared.note} dir="auto">
            {t('Or say “send it”.')}
          </p>
        )}
        {!lettersAnswer && agentKey && (
          <p className={shared.note} dir="auto">
            <TemplateText text={t('Press {key} to reply')} slots={{ key: <KeyCap>{agentKey}</KeyCap> }} />
          </p>
        )}
      </div>
    </>
  );
}
