// Spoken requests that could not be transcribed yet, or that wait for the browser. They stay until the user tries them again or dismisses them.
import { useMemo, useState } from 'react';
import type { KeptRequest } from '../../../../shared/agent/listening.ts';
import { hourMinute, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useLocalSetUp } from '../../../kit/data/use-local-set-up.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import styles from './details.module.css';

/** Long enough to read them and to press something. After that the card folds, and shows them to the pointer. */
const NEWS_MS = 30 * SECOND_MS;

export interface KeptRequests {
  requests: KeptRequest[];
  /** What their button says. Until a browser is connected, and a language model set up, it leads to that. */
  start: string;
}

/** They are news when they change, and again when they can go on. */
export function useKeptRequests(takesSpoken: boolean): { kept: KeptRequests; isNews: boolean } {
  const { data } = useBridgeData(dorvane.agent.keptSpeech, { follow: dorvane.agent.onKeptSpeech });
  const lacksModel = useLocalSetUp()?.language === false;
  const start = !takesSpoken ? 'Connect your browser' : lacksModel ? 'Set up a language model' : 'Start';
  const kept = useMemo(() => ({ requests: data ?? [], start }), [data, start]);
  const [seen, setSeen] = useState<KeptRequests>();
  useSignalAfter(kept, NEWS_MS, () => setSeen(kept));
  return { kept, isNews: seen !== kept };
}

export function KeptRequestList({ requests, start }: KeptRequests) {
  const t = useTranslate();
  return (
    <div className={styles.details}>
      <p className={styles.label}>{t('Said, but not done yet')}</p>
      {requests.map(({ id, at, words }) => (
        <div key={id} className={styles.kept}>
          <span>
            {words ? <Words text={words} /> : t('Your request of {time}', { time: said(hourMinute(at)) })}
          </span>
          <Button size="sm" onClick={() => void dorvane.agent.trySpeechAgain(id)}>
            {t(words ? start : 'Try again')}
          </Button>
          <Button variant="ghost" size="sm" onClick={() => void dorvane.agent.dismissSpeech(id)}>
            {t('Dismiss')}
          </Button>
        </div>
      ))}
    </div>
  );
}
