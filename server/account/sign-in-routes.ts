// The local sign-in: approved by the program itself, for this install's device only, and collected with its PKCE verifier.
import { proofOf } from '../../src/main/core/account/sign-in/pending.ts';
import { isSameSecret } from '../../src/main/core/store/digest.ts';
import { asRecord, asString, type UnknownRecord } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, hostedOnly, json, refuse, Refused, type Reply, type Route } from '../http/route.ts';
import { localAccountPage } from './sign-in-page.ts';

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
  if (!challenge) return refuse(403, 'This sign-in was not started by Dorvane on this computer.');
  return json({ code: context.approvals.approve(challenge) });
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
  { method: 'POST', path: '/auth/google/start', access: 'anyone', answer: approve },
  { method: 'GET', path: '/terms', access: 'anyone', answer: localAccountPage },
  { method: 'GET', path: '/privacy', access: 'anyone', answer: localAccountPage },
  { method: 'GET', path: '/trust', access: 'anyone', answer: localAccountPage },
  { method: 'GET', path: '/api/auth/providers', access: 'anyone', answer: () => json({ apple: false }) },
  { method: 'POST', path: '/api/auth/token', access: 'anyone', answer: redeemCode },
  { method: 'POST', path: '/api/auth/poll', access: 'anyone', answer: poll },
  { method: 'POST', path: '/api/auth/signout', access: 'signed-in', answer: signOut },
  hostedOnly('/api/auth/apple/start', 'Sign in with Apple'),
];
