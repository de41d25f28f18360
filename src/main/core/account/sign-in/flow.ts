// Sign-in through the user's browser with PKCE. It ends by a code that the browser hands over, or by a poll.
import { platform } from '../../../../platform/current.ts';
import {
  readAccount,
  type SignInOutcome,
  type SignInProvider,
  type SignInProviders,
} from '../../../../shared/account/account.ts';
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../log/logger.ts';
import { apiOrigin, siteOrigin, usesLocalApi } from '../../net/addresses.ts';
import { jsonRequest, readAnswer } from '../../net/answers.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, unreachable } from '../api-call.ts';
import { account, save } from '../credentials.ts';
import { deviceId, deviceInfo } from '../device.ts';
import { setConsent } from '../operations.ts';
import { signedIn } from '../slots.ts';
import { cancelSignIn, ensurePendingSignIn, pendingSignIn, signInPending, proofOf } from './pending.ts';
import { handOffOutcome, readPollAnswer } from './rules.ts';
import { signInTexts } from './texts.ts';

const log = logger('account');

const PROVIDERS_TIMEOUT_MS = 5000;

/** The redemption or poll that is out. One at a time, so that a sign-in is finished once. */
let inFlight: Promise<unknown> | undefined;

function alone<T>(redemption: Promise<T>): Promise<T> {
  const marked = redemption.finally(() => (inFlight = undefined));
  inFlight = marked.catch(() => {});
  return marked;
}

function post(path: string, body: UnknownRecord): Promise<Response> {
  return fetch(apiOrigin() + path, {
    ...jsonRequest({ ...body, device: deviceInfo() }),
    signal: AbortSignal.timeout(ACCOUNT_REQUEST_TIMEOUT_MS),
  });
}

export async function signInProviders(): Promise<SignInProviders> {
  try {
    const signal = AbortSignal.timeout(PROVIDERS_TIMEOUT_MS);
    const response = await fetch(`${apiOrigin()}/api/auth/providers`, { signal });
    return { google: true, apple: response.ok && (await readAnswer(response)).apple === true };
  } catch {
    return { google: true, apple: false };
  }
}

export function signInAddress(provider: SignInProvider): string {
  const { challenge } = ensurePendingSignIn();
  const page =
    provider === 'apple' ? `${apiOrigin()}/api/auth/apple/start` : `${siteOrigin()}/auth/google/start`;
  const query = new URLSearchParams({ device: deviceId(), challenge });
  if (usesLocalApi()) query.set('proof', proofOf(challenge));
  return `${page}?${query}`;
}

/**
 * Opens the browser, and rejects when the system cannot. The local account asks for nothing there: it is approved at
 * once, which gives the code that the browser would hand over.
 */
export async function beginSignIn(provider: SignInProvider = 'google'): Promise<string | null> {
  const address = signInAddress(provider);
  if (usesLocalApi() && provider === 'google') return approveLocally(address);
  await platform().shell.openExternal(address);
  return null;
}

/** Where that fails, the code is empty, and collecting the sign-in with it says why. */
async function approveLocally(address: string): Promise<string> {
  const signal = AbortSignal.timeout(ACCOUNT_REQUEST_TIMEOUT_MS);
  const response = await fetch(address, { method: 'POST', signal }).catch(() => undefined);
  return response ? asString((await readAnswer(response)).code) : '';
}

export async function completeSignIn(code: string): Promise<SignInOutcome> {
  while (inFlight) await inFlight;
  const verifier = pendingSignIn()?.verifier;
  return verifier ? alone(redeem(code, verifier)) : failUnlessSignedIn(signInTexts().linkUsed);
}

function failUnlessSignedIn(message: string): SignInOutcome {
  const current = account();
  const outcome = handOffOutcome({ ok: false, message }, current?.email);
  return current ? { ...outcome, account: current } : outcome;
}

async function redeem(code: string, verifier: string): Promise<SignInOutcome> {
  try {
    const response = await post('/api/auth/token', { code, verifier });
    const answer = await readAnswer(response);
    if (response.ok) return await finishSignIn(answer);
    return failUnlessSignedIn(asString(answer.message) || signInTexts().notCompleted);
  } catch (error) {
    return { ok: false, message: unreachable(error) };
  }
}

/** Gives nothing while there is no answer yet. */
export async function pollSignIn(): Promise<SignInOutcome | 'unsupported' | undefined> {
  const verifier = signInPending() && pendingSignIn()?.verifier;
  return inFlight || !verifier ? undefined : alone(poll(verifier));
}

async function poll(verifier: string): Promise<SignInOutcome | 'unsupported' | undefined> {
  const response = await post('/api/auth/poll', { verifier }).catch(() => undefined);
  if (!response) return undefined;
  const answer = await readAnswer(response);
  const verdict = readPollAnswer(response.status, answer);
  if (verdict === 'signed-in') return finishSignIn(answer);
  if (verdict === 'unsupported') return verdict;
  if (verdict !== 'refused') return undefined;
  cancelSignIn();
  return { ok: false, message: asString(answer.message) || signInTexts().notCompleted };
}

/** Signing in is agreeing to the data policy, as the sign-in screen says; so the agreement is recorded here. */
async function finishSignIn(answer: UnknownRecord): Promise<SignInOutcome> {
  const token = asString(answer.token);
  if (!token) return { ok: false, message: signInTexts().notCompleted };
  const user = readAccount(answer.user);
  cancelSignIn();
  signedIn.current?.(user.id || user.email);
  save({ token, expiresAt: answer.expiresAt, account: user });

  if (user.policyAcknowledged !== true) {
    const consent = await setConsent({ policy: true });
    if (!consent.ok) log.warn(`signed in, but the agreement was not recorded yet: ${consent.message}`);
  }
  return { ok: true, message: `Signed in as ${user.email}.`, account: account() ?? user };
}
