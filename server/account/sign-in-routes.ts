// The local sign-in: one click in the browser, for this install's device only, collected with its PKCE verifier.
import { proofOf } from '../../src/main/core/account/sign-in/pending.ts';
import { isSameSecret } from '../../src/main/core/store/digest.ts';
import { asRecord, asString, type UnknownRecord } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, hostedOnly, json, refuse, Refused, type Reply, type Route } from '../http/route.ts';
import { approvalPage, approvedPage, localAccountPage, refusedPage } from './sign-in-pages.ts';

const START_PATH = '/auth/google/start';
/** Anybody on this computer can send one. */
const MAX_REDEMPTION_BYTES = 64 * 1024;
const CHALLENGE = /^[\w-]{43}$/;

/** The challenge of a start address that this very program made, or null. */
function ownChallenge({ url }: ApiRequest, { deviceId, signInKey }: ServerContext): string | null {
  const given = (name: string) => url.searchParams.get(name) ?? '';
  const challenge = given('challenge');
  const isOwn = given('device') === deviceId && isSameSecret(proofOf(challenge, signInKey), given('proof'));
  return isOwn && CHALLENGE.test(challenge) ? challenge : null;
}

function approve(request: ApiRequest, context: ServerContext): Reply {
  const challenge = ownChallenge(request, context);
  return challenge ? approvedPage(context.approvals.approve(challenge)) : refusedPage();
}

async function readRedemption(request: ApiRequest, { deviceId }: ServerContext) {
  const body = await request.json(MAX_REDEMPTION_BYTES);
  const { id, label, osVersion, appVersion } = asRecord(body.device);
  if (id !== deviceId) throw new Refused(403, 'This local account signs in only the computer it is on.');
  const device = { id, label, osVersion, appVersion };
  return { verifier: asString(body.verifier), code: asString(body.code), device };
}

function signedIn(device: UnknownRecord, { accounts }: ServerContext): Reply {
  // A local token lasts until it is revoked.
  return json({ ...accounts.signIn(device), expiresAt: null });
}

async function redeemCode(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { verifier, code, device } = await readRedemption(request, context);
  return context.approvals.redeem(verifier, code)
    ? signedIn(device, context)
    : refuse(400, 'That sign-in does not match the one Dorvane started. Sign in again.');
}

async function poll(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { verifier, device } = await readRedemption(request, context);
  return context.approvals.redeem(verifier) ? signedIn(device, context) : json({ pending: true }, 202);
}

function signOut({ token }: ApiRequest, { accounts }: ServerContext): Reply {
  accounts.revoke(token);
  return json({ ok: true });
}

export const SIGN_IN_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: START_PATH,
    access: 'anyone',
    answer: (request, context) => (ownChallenge(request, context) ? approvalPage() : refusedPage()),
  },
  { method: 'POST', path: START_PATH, access: 'anyone', answer: approve },
  { method: 'GET', path: '/terms', access: 'anyone', answer: localAccountPage },
  { method: 'GET', path: '/privacy', access: 'anyone', answer: localAccountPage },
  { method: 'GET', path: '/trust', access: 'anyone', answer: localAccountPage },
  { method: 'GET', path: '/api/auth/providers', access: 'anyone', answer: () => json({ apple: false }) },
  { method: 'POST', path: '/api/auth/token', access: 'anyone', answer: redeemCode },
  { method: 'POST', path: '/api/auth/poll', access: 'anyone', answer: poll },
  { method: 'POST', path: '/api/auth/signout', access: 'signed-in', answer: signOut },
  hostedOnly('/api/auth/apple/start', 'Sign in with Apple'),
];
