// The small window of a session: a bar while it records, then the review of what was captured, then the procedures.
import { useState } from 'react';
import type { LearnEvidence } from '../../../../shared/agent/skills/learn-evidence.ts';
import type {
  EvidenceExclusions,
  LearnState,
  ProcedureDraft,
} from '../../../../shared/agent/skills/learn-session.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useNow } from '../../../kit/data/use-timers.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { DraftsReview } from './drafts-review.tsx';
import { EvidenceReview } from './evidence-review.tsx';
import styles from './learn.module.css';
import { elapsedClock, useTimedLearnState } from './use-learn-state.ts';

const REDRAW_MS = 500;
const SENDING = phrase('Reading the selected evidence and preparing private skill drafts…');
const DID_NOT_WORK = phrase('That did not work. Try again.');

function RecordingBar({ state, at }: { state: LearnState; at: number }) {
  const t = useTranslate();
  const { dir } = useUiLanguage();
  const { paused, elapsedMs } = state;
  const now = useNow(REDRAW_MS);
  const sinceSample = paused ? 0 : Math.max(0, now - at);
  return (
    <div
      role="status"
      aria-label={t('Learning your job')}
      dir={dir}
      className={styles.bar}
      data-surface="dark"
      data-paused={paused || undefined}
    >
      <span className={styles.dot} />
      <div>
        <strong>{t(paused ? 'Paused' : 'Learning your job')}</strong>
        <time>{elapsedClock(elapsedMs + sinceSample)}</time>
      </div>
      <Button size="sm" variant="ghost" onClick={() => void dorvane.learn.pause(!paused)}>
        {t(paused ? 'Resume' : 'Pause')}
      </Button>
      <Button size="sm" variant="ghost" onClick={() => void dorvane.learn.stop()}>
        {t('Stop')}
      </Button>
    </div>
  );
}

interface Reviewed {
  session: LearnEvidence | null;
  drafts: ProcedureDraft[] | null;
}

async function readReview(): Promise<Reviewed> {
  const session = await dorvane.learn.review();
  return { session, drafts: session ? null : await dorvane.learn.drafts() };
}

/** There from the beginning of a review to its end. */
function Review() {
  const t = useTranslate();
  const review = useBridgeData(readReview);
  const { session = null, drafts = null } = review.data ?? {};
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState('');

  async function whileBusy(work: () => Promise<void>) {
    setBusy(true);
    await work().catch(() => {});
    setBusy(false);
  }

  const send = (removed: EvidenceExclusions) =>
    whileBusy(async () => {
      setMessage(t(SENDING));
      const answer = await dorvane.learn.send(removed).catch(() => ({ ok: false, message: '', skills: [] }));
      setMessage(t(answer.message || DID_NOT_WORK));
      if (!answer.ok) return;
      review.set({ session: null, drafts: answer.skills ?? [] });
    });

  if (!session && drafts) {
    return (
      <DraftsReview
        drafts={drafts}
        message={message}
        onMessage={setMessage}
        busy={busy}
        whileBusy={whileBusy}
      />
    );
  }
  return (
    <EvidenceReview
      session={session}
      message={message}
      busy={busy}
      onSend={(removed) => void send(removed)}
      onDelete={() => void whileBusy(() => dorvane.learn.discard())}
    />
  );
}

export function LearnReviewWindow() {
  const { state, at } = useTimedLearnState();
  if (state.reviewing) return <Review />;
  return state.running ? <RecordingBar state={state} at={at} /> : null;
}
