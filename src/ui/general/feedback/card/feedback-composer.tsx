// The feedback card: say or type a few words, tag them, and send.
import { ChevronDown, Mic, X } from 'lucide-react';
import { useEffect, useId, useRef, useState, type RefObject } from 'react';
import type { FeedbackShow, SentCode } from '../../../../shared/feedback/card.ts';
import {
  FEEDBACK_MAX_CHARS,
  FEEDBACK_TAGS,
  type FeedbackTag,
  type FeedbackTrigger,
} from '../../../../shared/feedback/report.ts';
import { BrandMarkTwoTone, CheckMark } from '../../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { Checkbox, TextArea } from '../../../kit/controls/fields.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { hotkeyLabel } from '../../../kit/keys/key-names.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { hintFor, TAG_LABELS, THANKS, titleFor, whatIsSent } from './card-texts.ts';
import styles from './feedback-card.module.css';
import { useComposer } from './use-composer.ts';

/** The card's margin above and below, where its shadow falls. */
const FRAME_PX = 16;
/** The window takes the keyboard a moment after it is shown. */
const FOCUS_DELAY_MS = 30;

const later = () => void dorvane.feedbackCard.later();

/** The window is as high as the card's content. */
function useHeightReport(content: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const box = content.current;
    if (!box) return undefined;
    const observer = new ResizeObserver(() => void dorvane.feedbackCard.height(box.scrollHeight + FRAME_PX));
    observer.observe(box);
    return () => observer.disconnect();
  }, [content]);
}

export function FeedbackComposer({ show }: { show: FeedbackShow }) {
  const t = useTranslate();
  const titleId = useId();
  const content = useRef<HTMLDivElement>(null);
  const textBox = useRef<HTMLTextAreaElement>(null);
  const composer = useComposer(show, textBox);
  const { listening, notice, result } = composer;

  useHeightReport(content);
  useWindowEvent('pointerdown', composer.touch);
  useWindowEvent('keydown', (event) => {
    composer.touch();
    if (event instanceof KeyboardEvent && event.key === 'Escape') later();
  });
  useSignalAfter(!show.automatic, FOCUS_DELAY_MS, () => textBox.current?.focus());

  const form = (
    <div role="dialog" aria-labelledby={titleId} className={styles.form}>
      <header className={styles.header}>
        <BrandMarkTwoTone size={26} />
        <h1 id={titleId}>{t(titleFor(show.trigger))}</h1>
        <IconButton quiet label={t('Later')} onClick={later}>
          <X size={16} aria-hidden />
        </IconButton>
      </header>
      {show.task && <Words as="p" className={styles.task} text={show.task} />}
      <p className={styles.muted}>
        <TemplateText
          text={t(hintFor(show))}
          slots={{ key: <kbd dir="ltr">{hotkeyLabel(show.hotkey)}</kbd> }}
        />
      </p>
      <Button
        block
        icon={Mic}
        variant={listening ? 'accent' : 'secondary'}
        className={styles.mic}
        aria-pressed={listening}
        data-listening={listening || undefined}
        // The caret stays in the text box, where the words are to land.
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => void composer.dictate()}
      >
        {listening ? t('Listening… click to stop') : t('Click and speak')}
      </Button>
      <TextArea
        ref={textBox}
        hideLabel
        label={t('Your feedback')}
        placeholder={t('Or type here — English, Arabic, or both.')}
        maxLength={FEEDBACK_MAX_CHARS}
        className={styles.text}
        value={composer.text}
        onChange={composer.setText}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey)) return;
          event.preventDefault();
          void composer.send();
        }}
      />
      <Tags chosen={composer.tag} onChoose={composer.setTag} />
      {show.canScreenshot && (
        <Checkbox checked={composer.screenshot} onChange={composer.setScreenshot}>
          {t('Attach a screenshot of the Dorvane window')}
        </Checkbox>
      )}
      <WhatIsSent trigger={show.trigger} />
      {notice && <Notice tone="danger">{t(notice)}</Notice>}
      <Answers automatic={show.automatic} composer={composer} />
    </div>
  );

  return (
    <div className={styles.card}>
      <div ref={content}>{result ? <Thanks result={result} /> : form}</div>
    </div>
  );
}

function Answers({ automatic, composer }: { automatic: boolean; composer: ReturnType<typeof useComposer> }) {
  const t = useTranslate();
  const { sending } = composer;
  return (
    <Row justify="flex-end">
      {automatic && (
        <Button
          size="sm"
          variant="ghost"
          className={styles.never}
          onClick={() => void dorvane.feedbackCard.never()}
        >
          {t("Don't ask again")}
        </Button>
      )}
      <Button size="sm" variant="ghost" onClick={later}>
        {t('Later')}
      </Button>
      <Button
        size="sm"
        variant="primary"
        busy={sending}
        disabled={!composer.canSend}
        onClick={() => void composer.send()}
      >
        {t(sending ? 'Sending…' : 'Send')}
      </Button>
    </Row>
  );
}

function Tags({
  chosen,
  onChoose,
}: {
  chosen: FeedbackTag | null;
  onChoose: (tag: FeedbackTag | null) => void;
}) {
  const t = useTranslate();
  return (
    <Row role="group" aria-label={t('What is it about?')}>
      {FEEDBACK_TAGS.map((tag) => (
        <Chip key={tag} selected={tag === chosen} onClick={() => onChoose(tag === chosen ? null : tag)}>
          {t(TAG_LABELS[tag])}
        </Chip>
      ))}
      <span className={styles.muted}>{t('optional')}</span>
    </Row>
  );
}

function WhatIsSent({ trigger }: { trigger: FeedbackTrigger }) {
  const t = useTranslate();
  const system = usePlatformCapabilities().os === 'linux' ? 'Linux' : 'Windows';
  const [isOpen, setOpen] = useState(false);
  return (
    <div className={styles.disclosure}>
      <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {t("What's sent?")}
        <ChevronDown size={13} aria-hidden />
      </button>
      {isOpen && <p>{t(whatIsSent(trigger), { system })}</p>}
    </div>
  );
}

function Thanks({ result }: { result: SentCode }) {
  const t = useTranslate();
  const { title, line, shownMs } = THANKS[result];
  useSignalAfter(true, shownMs, later);
  return (
    <output className={styles.thanks}>
      <span className={styles.check}>
        <CheckMark size={22} />
      </span>
      <strong>{t(title)}</strong>
      <span className={styles.muted}>{t(line)}</span>
    </output>
  );
}
