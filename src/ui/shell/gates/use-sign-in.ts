// The two halves of signing in: waiting for the browser, and recording the policy acknowledgement.
import { useEffect, useState } from 'react';
import type { Account, SignInProvider } from '../../../shared/account/account.ts';
import type { OkResult } from '../../../shared/basics/errors.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useSignalAfter } from '../../kit/data/use-timers.ts';
import { phrase } from '../../kit/language/phrase.ts';

const signInSlowMs = 45_000;
const BROWSER_FAILED = phrase('Dorvane could not open your browser. Try again.');
const SERVER_FAILED = phrase('Dorvane could not reach its server. Check your connection and try again.');

async function failureOf(call: Promise<OkResult>, fallback: string): Promise<string | null> {
  const answer = await call.catch((): OkResult => ({ ok: false }));
  return answer.ok ? null : answer.message || fallback;
}

export function useBrowserSignIn(account: Account | null, gateError: string | null, isLocal: boolean) {
  const [wait, setWait] = useState<{ provider: SignInProvider; slow: boolean } | null>(null);
  const [starting, setStarting] = useState(false);
  const [startError, setStartError] = useState<string | null>(null);
  /** The gate error that was on screen when the user started again or cancelled. It does not come back. */
  const [dismissedError, setDismissedError] = useState<string | null>(null);

  const [seen, setSeen] = useState({ account, gateError });
  if (seen.account !== account || seen.gateError !== gateError) {
    setSeen({ account, gateError });
    if (account || gateError) setWait(null);
  }
  // A second sign-in can fail with the text that is there already.
  useEffect(() => dorvane.account.onError(() => setWait(null)), []);

  useSignalAfter(!wait?.slow && wait, signInSlowMs, () => setWait(wait && { ...wait, slow: true }));

  function start(provider: SignInProvider) {
    setStartError(null);
    setDismissedError(gateError);
    setStarting(true);
    // A local account needs no tab, and is signed in when the call returns.
    if (!isLocal) setWait({ provider, slow: false });
    void failureOf(dorvane.account.signIn(provider), BROWSER_FAILED).then((failure) => {
      setStarting(false);
      setStartError(failure);
      if (failure) setWait(null);
    });
  }

  function cancel() {
    setWait(null);
    setDismissedError(gateError);
    dorvane.account
      .cancelSignIn()
      .catch((error: unknown) => console.warn('[account] could not cancel:', error));
  }

  const shownGateError = gateError === dismissedError ? null : gateError;
  return { starting, wait, start, cancel, error: (account ? null : startError) ?? shownGateError };
}

/** Runs for every fresh account record. Success changes the account, which opens the gate. */
export function useConsentStep(account: Account | null) {
  const [attempt, setAttempt] = useState(0);
  const [outcome, setOutcome] = useState<{ account: Account; attempt: number; error: string | null }>();

  useEffect(() => {
    // Asking again for an account that has acknowledged would announce a change, which would ask again.
    if (!account || account.policyAcknowledged) return;
    void failureOf(dorvane.account.consent({ policy: true }), SERVER_FAILED).then((error) =>
      setOutcome({ account, attempt, error }),
    );
  }, [account, attempt]);

  const isCurrent = outcome?.account === account && outcome.attempt === attempt;
  return { error: isCurrent ? outcome.error : null, retry: () => setAttempt(attempt + 1) };
}
