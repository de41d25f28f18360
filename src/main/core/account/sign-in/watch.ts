// Follows a sign-in that is open in the browser, and tells every window how it ended.
import type { SignInOutcome } from '../../../../shared/account/account.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { broadcastAll } from '../../bridge/push.ts';
import { logger } from '../../log/logger.ts';
import { account } from '../credentials.ts';
import { completeSignIn, pollSignIn } from './flow.ts';
import { cancelSignIn, pendingSignIn } from './pending.ts';
import { signInExpired } from './rules.ts';
import { signInTexts } from './texts.ts';

const log = logger('account');

const SIGN_IN_POLL_MS = 2000;

const announced = new Emitter<[SignInOutcome]>();
/** The user is in the browser when a sign-in ends: this is the moment to bring the main window forward. */
export const onSignInAnnounced = announced.on;

let signInWatch: Timer | undefined;

export function stopWatchingSignIn(): void {
  clearTimeout(signInWatch);
  signInWatch = undefined;
}

export function watchSignIn(): void {
  stopWatchingSignIn();
  signInWatch = setTimeout(() => void checkSignIn(), SIGN_IN_POLL_MS);
}

async function checkSignIn(): Promise<void> {
  const thisWatch = signInWatch;
  const pending = pendingSignIn();
  if (!pending) return;
  if (signInExpired(pending, Date.now())) return timeOut();

  const answer = await pollSignIn();
  if (answer === 'unsupported') {
    log.info('the server cannot be asked about a sign-in; waiting for the browser to hand it over');
  } else if (answer) {
    announceSignIn(answer);
  } else if (signInWatch === thisWatch) {
    watchSignIn();
  }
}

function timeOut(): void {
  cancelSignIn();
  log.warn('the sign-in was not finished within ten minutes');
  broadcastAll('account:error', signInTexts().timedOut);
}

/** Redeems the code of a callback address. */
export async function handleAuthCode(code: string): Promise<void> {
  broadcastAll('account:progress', 'finishing');
  await finishSignInWith(code);
}

export async function finishSignInWith(code: string): Promise<void> {
  announceSignIn(await completeSignIn(code));
}

function announceSignIn(outcome: SignInOutcome): void {
  log.info(outcome.ok ? 'signed in' : `sign-in failed: ${outcome.message}`);
  if (outcome.ok) stopWatchingSignIn();
  announced.emit(outcome);
  broadcastAll('account:changed', outcome.account ?? account());
  if (!outcome.ok) broadcastAll('account:error', outcome.message);
}
