// Asks for a review when the main process says that the moment is good, and takes one whenever the user offers it.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { asStrings } from '../../../../shared/basics/records.ts';
import { MOMENTS_DONE_EVENT, WRITE_REVIEW_EVENT } from '../../../../shared/feedback/review.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useVisit } from '../../../kit/data/use-visit.ts';
import { useSitePages } from '../../../kit/data/use-site-pages.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import type { PageProps } from '../../../shell/page-props.ts';
import { firstWord } from '../../../shell/route.ts';
import { ReviewForm } from './review-form.tsx';
import styles from './review.module.css';
import { useReviewDraft } from './use-review-draft.ts';

type Stage = 'closed' | 'ask' | 'form' | 'done';

function focusFirstControl(stage: HTMLElement | null): void {
  stage?.querySelector<HTMLElement>('button, input')?.focus({ preventScroll: true });
}

export function ReviewPrompt({ route }: Pick<PageProps, 'route'>) {
  const t = useTranslate();
  const draft = useReviewDraft();
  const [stage, setStage] = useState<Stage>('closed');
  // Whoever wants to write one does not wait.
  const canAsk = useVisit(firstWord(route) === 'home', stage === 'ask');
  useEffect(() => void (canAsk && dorvane.reviews.shown()), [canAsk]);
  // A ref, because the answer about a moment can arrive after something else has opened the dialog.
  const openedBy = useRef<'program' | 'user' | null>(null);

  function openAsk(): void {
    if (openedBy.current) return;
    openedBy.current = 'program';
    setStage('ask');
    void draft.loadProfile();
  }

  /** Only an ask of the program's own can be turned down. */
  function close(answer?: 'later' | 'never'): void {
    if (answer && openedBy.current === 'program') void dorvane.reviews.dismiss(answer === 'never');
    openedBy.current = null;
    setStage('closed');
  }

  const onAsk = useEffectEvent(openAsk);
  useEffect(() => dorvane.reviews.onAsk(() => onAsk()), []);
  useWindowEvent(MOMENTS_DONE_EVENT, (event) => {
    const ids = event instanceof CustomEvent ? asStrings(event.detail) : [];
    if (ids.length > 0 && !openedBy.current)
      void dorvane.reviews.moment(ids).then((isGood) => isGood && openAsk());
  });
  useWindowEvent(WRITE_REVIEW_EVENT, () => {
    if (!openedBy.current) void draft.loadProfile();
    openedBy.current ??= 'user';
    setStage('form');
  });

  return (
    <Modal
      open={stage === 'ask' ? canAsk : stage !== 'closed'}
      ariaLabel={t('Enjoying Dorvane?')}
      className={stage === 'form' ? styles.formSheet : styles.sheet}
      maxHeight={1}
      showClose={false}
      closeOnOverlayClick={false}
      closeOnEscape={!draft.sending}
      onClose={() => close(stage === 'done' ? undefined : 'later')}
    >
      <div key={stage} ref={focusFirstControl}>
        {stage === 'ask' && <Ask onWrite={() => setStage('form')} onDecline={close} />}
        {stage === 'form' && (
          <ReviewForm draft={draft} onSent={() => setStage('done')} onCancel={() => close('later')} />
        )}
        {stage === 'done' && <Done isPublic={draft.fields.consent} onClose={() => close()} />}
      </div>
    </Modal>
  );
}

function Ask({
  onWrite,
  onDecline,
}: {
  onWrite: () => void;
  onDecline: (answer: 'later' | 'never') => void;
}) {
  const t = useTranslate();
  return (
    <div className={styles.stage}>
      <h2>{t('Enjoying Dorvane?')}</h2>
      <p className={styles.lede}>
        {t("A few words from you help other people decide whether it's for them. It takes a minute.")}
      </p>
      <Row>
        <Button variant="primary" onClick={onWrite}>
          {t('Write a review')}
        </Button>
        <Button onClick={() => onDecline('later')}>{t('Not now')}</Button>
      </Row>
      <Button size="sm" variant="ghost" className={styles.never} onClick={() => onDecline('never')}>
        {t("Don't ask again")}
      </Button>
    </div>
  );
}

function Done({ isPublic, onClose }: { isPublic: boolean; onClose: () => void }) {
  const t = useTranslate();
  const { siteHost } = useSitePages();
  return (
    <div className={styles.stage}>
      <h2>{t('Thank you')}</h2>
      <p className={styles.lede}>
        {isPublic
          ? t("We read every review. Once we've checked yours, it appears on {site}.", { site: siteHost })
          : t('We read every review. Yours stays with us and is never published.')}
      </p>
      <Row>
        <Button variant="primary" onClick={onClose}>
          {t('Close')}
        </Button>
      </Row>
    </div>
  );
}
