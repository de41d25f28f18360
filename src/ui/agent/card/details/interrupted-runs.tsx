// The runs that the last quit or crash cut short, offered once when the card starts.
import { useState } from 'react';
import { OFFERED_AT_START, type ResumableRun } from '../../../../shared/agent/run-record.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import styles from './details.module.css';

interface Offer {
  runs: ResumableRun[];
  resume: (runId: string) => void;
  decline: () => void;
}

/** Null when there is nothing to offer, and for good once the card has had something else to show. */
export function useInterruptedRuns(cardIsFree: boolean): Offer | null {
  // Asked for as well, because the push at start-up can come before this page listens.
  const { data = [], reload } = useBridgeData(dorvane.agent.resumable, { follow: dorvane.agent.onResumable });
  const [isOver, setIsOver] = useState(false);
  if (!cardIsFree && !isOver) setIsOver(true);
  if (isOver || data.length === 0) return null;
  return {
    runs: data.slice(0, OFFERED_AT_START),
    resume: (runId) => void dorvane.agent.resume(runId).then(reload),
    decline() {
      setIsOver(true);
      void dorvane.agent.dismiss();
    },
  };
}

export function InterruptedRuns({ runs, resume, decline }: Offer) {
  const t = useTranslate();
  return (
    <div className={styles.details}>
      <div className={styles.others}>
        <p className={styles.label}>{t('Interrupted when Dorvane closed')}</p>
        {runs.map(({ id, label }) => (
          <button key={id} type="button" title={label} onClick={() => resume(id)}>
            <span>
              <OneLine as="b" text={label} />
            </span>
            <small>{t('Continue')}</small>
          </button>
        ))}
      </div>
      <div className={styles.foot}>
        <Button variant="ghost" size="sm" onClick={decline}>
          {t('Not now')}
        </Button>
      </div>
    </div>
  );
}
