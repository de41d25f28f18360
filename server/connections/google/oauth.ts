// Google's sign-in for a desktop client: the consent address, and the calls that trade codes and tokens.
import { apiDispatcher, httpClient } from '../../../src/main/core/net/pool.ts';
import { outsideAddress } from '../../../src/main/core/net/addresses.ts';
import { pkceChallenge } from '../../../src/main/core/store/digest.ts';
import { errorCode, errorMessage } from '../../../src/shared/basics/errors.ts';
import { asNumber, asRecord, asString, parseJson } from '../../../src/shared/basics/records.ts';
import { SECOND_MS } from '../../../src/shared/basics/time.ts';
import { said } from '../../../src/shared/language/said.ts';
import { Refused } from '../../http/route.ts';
import { unreachable } from '../connector.ts';

/** Deleting the account waits for this, and gives up after 15 s. */
const CALL_TIMEOUT_MS = 8 * SECOND_MS;
/** The real host: the program checks it before it opens the page. */
const CONSENT_PAGE = 'https://accounts.google.com/o/oauth2/v2/auth';

export interface GoogleClient {
  id: string;
  secret: string;
}

export interface Tokens {
  access: string;
  expiresAt: number;
  /** Empty where Google gave none. */
  refresh: string;
  scopes: string[];
  /** Whose they are, as Google told over its own connection. */
  owner: { id: string; email: string };
}

/** Google ended the grant: the user must connect again. */
export class GrantEnded extends Error {}

export function consentUrl(
  client: GoogleClient,
  request: {
    state: string;
    verifier: string;
    redirect: string;
    scopes: string[];
    prompt: string;
    hint?: string;
  },
): string {
  const query = new URLSearchParams({
    client_id: client.id,
    redirect_uri: request.redirect,
    response_type: 'code',
    scope: ['openid', 'email', ...request.scopes].join(' '),
    state: request.state,
    code_challenge: pkceChallenge(request.verifier),
    code_challenge_method: 'S256',
    access_type: 'offline',
    prompt: request.prompt,
    ...(request.hint && { login_hint: request.hint }),
  });
  return `${CONSENT_PAGE}?${query.toString()}`;
}

async function post(
  path: string,
  fields: Record<string, string>,
): Promise<{ status: number; answer: unknown }> {
  try {
    const { request } = await httpClient();
    const { statusCode, body } = await request(outsideAddress('googleOauth') + path, {
      dispatcher: apiDispatcher(),
      method: 'POST',
      headers: { 'content-type': 'application/x-www-form-urlencoded' },
      body: new URLSearchParams(fields).toString(),
      signal: AbortSignal.timeout(CALL_TIMEOUT_MS),
    });
    return { status: statusCode, answer: parseJson(await body.text()) };
  } catch (error) {
    throw unreachable('Google', errorCode(error) || errorMessage(error));
  }
}

/** The claims of an ID token. It came straight from Google, so its signature adds nothing. */
function ownerOf(idToken: string): Tokens['owner'] {
  const claims = asRecord(parseJson(Buffer.from(idToken.split('.')[1] ?? '', 'base64url').toString()));
  return { id: asString(claims.sub), email: asString(claims.email).toLowerCase() };
}

async function askForTokens(client: GoogleClient, fields: Record<string, string>): Promise<Tokens> {
  const { status, answer } = await post('/token', {
    client_id: client.id,
    client_secret: client.secret,
    ...fields,
  });
  const given = asRecord(answer);
  const access = asString(given.access_token);
  if (status === 200 && access) {
    return {
      access,
      expiresAt: Date.now() + asNumber(given.expires_in) * SECOND_MS,
      refresh: asString(given.refresh_token),
      scopes: asString(given.scope).split(/\s+/),
      owner: ownerOf(asString(given.id_token)),
    };
  }
  if (given.error === 'invalid_grant') throw new GrantEnded('Google ended the grant.');
  const reason = asString(given.error_description) || asString(given.error) || status;
  throw new Refused(502, said('Google refused to give a token: {reason}', { reason }));
}

/** For a lasting grant of a known account, or not at all. */
export async function exchangeCode(
  client: GoogleClient,
  { code, verifier, redirect }: { code: string; verifier: string; redirect: string },
): Promise<Tokens> {
  const grant = { grant_type: 'authorization_code', code_verifier: verifier, redirect_uri: redirect };
  const tokens = await askForTokens(client, { ...grant, code });
  if (!tokens.refresh || !tokens.owner.id) throw new Refused(502, said('Google gave no lasting permission.'));
  return tokens;
}

export function refreshTokens(client: GoogleClient, refresh: string): Promise<Tokens> {
  return askForTokens(client, { grant_type: 'refresh_token', refresh_token: refresh });
}

/** True once the grant is gone at Google. */
export async function revoke(token: string): Promise<boolean> {
  const answered = await post('/revoke', { token }).catch(() => null);
  // Google answers 400 for a token that was revoked already.
  return answered !== null && (answered.status === 200 || answered.status === 400);
}
