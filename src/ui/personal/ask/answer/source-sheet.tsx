// What an answer cites, shown in full over the page.
import { useState } from 'react';
import type { AskCitation, AskSourceView } from '../../../../shared/ask/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { copyText } from '../../../kit/controls/copy-button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { LoadingState, Notice } from '../../../kit/status/states.tsx';
import { goTo } from '../../../shell/route.ts';
import { AnswerText } from './answer-text.tsx';
import { longDateTime } from './long-date-time.ts';
import styles from './source-sheet.module.css';

const sourceKindLabels: Partial<Record<AskCitation['kind'], string>> = {
  note: phrase('Note'),
  memory: phrase('Memory'),
  dictation: phrase('What you said'),
  session: phrase("Dorvane's work"),
  reminder: phrase('Reminder'),
  document: phrase('File or page'),
  commitment: phrase('Promise'),
};
const NOT_OPENED = phrase('That could not be opened. It may have been moved or deleted.');

function SourceFacts({ view, citation }: { view: AskSourceView; citation: AskCitation }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { app, dueMs } = view;
  const due = longDateTime(dueMs, code);
  const facts = [
    longDateTime(view.ts || citation.ts, code),
    app && t('in {app}', { app }),
    due && t('Due {when}', { when: due }),
  ].filter(Boolean);
  return facts.length > 0 && <Muted>{facts.join(' · ')}</Muted>;
}

function SourceText({ view }: { view: AskSourceView }) {
  const t = useTranslate();
  const { kind, title, text, answer, location } = view;
  return (
    <>
      {title && !text.startsWith(title) && <Words as="h3" text={title} />}
      {kind === 'session' && <h4>{t('You asked')}</h4>}
      {text && <Words as="p" className={styles.text} text={text} />}
      {answer && (
        <>
          <h4>{t('Dorvane answered')}</h4>
          <AnswerText text={answer} rich />
        </>
      )}
      {location && (
        <p className={styles.location} dir="ltr">
          {location}
        </p>
      )}
    </>
  );
}

export function SourceSheet({ citation, onClose }: { citation: AskCitation; onClose: () => void }) {
  const t = useTranslate();
  const { key, kind } = citation;
  const { data: view, error } = useBridgeData(() => dorvane.meet.askSource(key), { key });
  const [copied, setCopied] = useState(false);
  const open = useAction(async () => {
    const { ok } = await dorvane.meet.openAskSource(key).catch(() => ({ ok: false }));
    return { ok, message: NOT_OPENED };
  });
  const copyable = [view?.title, view?.text, view?.answer].filter(Boolean).join('\n\n');

  function content() {
    if (view === undefined && error === undefined) return <LoadingState />;
    if (!view) return <Muted>{t('This is no longer on this computer.')}</Muted>;
    return (
      <div className={styles.source}>
        <SourceFacts view={view} citation={citation} />
        <SourceText view={view} />
        {open.error && <Notice tone="danger">{t(open.error)}</Notice>}
      </div>
    );
  }

  function goToNotes() {
    onClose();
    goTo('notes');
  }

  const actions = view && (
    <>
      {view.open && (
        <Button onClick={() => open.run()} busy={open.busy}>
          {t(view.open === 'link' ? 'Open in your browser' : 'Open the file')}
        </Button>
      )}
      {view.kind === 'note' && <Button onClick={goToNotes}>{t('Go to Notes')}</Button>}
      {copyable && (
        <Button onClick={() => void copyText(copyable).then(setCopied)}>
          {t(copied ? 'Copied' : 'Copy')}
        </Button>
      )}
    </>
  );
  return (
    <Modal
      open
      onClose={onClose}
      title={t(sourceKindLabels[view?.kind ?? kind] ?? 'Source')}
      footer={actions}
    >
      {content()}
    </Modal>
  );
}
