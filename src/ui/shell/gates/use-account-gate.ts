// Whether the main window may show its pages: the user is signed in and has acknowledged the data policy.
import { useCallback, useEffect, useRef, useState } from 'react';
import type { Account } from '../../../shared/account/account.ts';
import { combinedUndo } from '../../../shared/basics/emitter.ts';
import { within } from '../../../shared/basics/time.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { phrase } from '../../kit/language/phrase.ts';

const CHECK_TIMEOUT_MS = 12_000;
const CHECK_FAILED = phrase('Dorvane could not load your account. Close and reopen the app, or try again.');

export interface AccountGateState {
  /** False until the first answer or failure. */
  loaded: boolean;
  account: Account | null;
  open: boolean;
  error: string | null;
  /** "finishing" while the code that the browser handed back is being exchanged. */
  stage: string | null;
  recheck: () => void;
}

type GateFacts = Omit<AccountGateState, 'recheck'>;

async function askGate(): Promise<Pick<GateFacts, 'account' | 'open'> | null> {
  const answers = Promise.all([dorvane.account.get(), dorvane.account.gate()]);
  return within(
    CHECK_TIMEOUT_MS,
    answers.then(([account, open]) => ({ account, open })),
    null,
  ).catch(() => null);
}

export function useAccountGate(): AccountGateState {
  const [facts, setFacts] = useState<GateFacts>({
    loaded: false,
    account: null,
    open: false,
    error: null,
    stage: null,
  });
  const counts = useRef({ checks: 0, errors: 0 });

  const recheck = useCallback(() => {
    const check = ++counts.current.checks;
    const errorsBefore = counts.current.errors;
    void askGate().then((answer) => {
      if (check !== counts.current.checks) return;
      // A failed sign-in sends a change and then its error. The check for the change must not wipe that error.
      const cleared = errorsBefore === counts.current.errors ? { error: null } : {};
      const change = answer ? { ...answer, ...cleared } : { open: false, error: CHECK_FAILED };
      setFacts((before) => ({ ...before, ...change, loaded: true }));
    });
  }, []);

  useEffect(() => {
    const show = (error: string | null, stage: string | null) =>
      setFacts((before) => ({ ...before, error, stage }));
    const subscriptions = [
      dorvane.account.onChanged(() => {
        show(null, null);
        recheck();
      }),
      dorvane.account.onError((error) => {
        counts.current.errors++;
        show(error, null);
      }),
      dorvane.account.onProgress((stage) => show(null, stage)),
    ];
    recheck();
    return combinedUndo(subscriptions);
  }, [recheck]);

  useWindowEvent('focus', recheck);

  return { ...facts, recheck };
}
