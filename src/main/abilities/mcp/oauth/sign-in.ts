// One whole sign-in to a remote tool server: in the user's browser, with PKCE, back to this computer.
import { randomBytes } from 'node:crypto';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { isSameSecret, pkceChallenge } from '../../../core/store/digest.ts';
import type { AuthChallenge } from './challenge.ts';
import { type AuthServerInfo, discover, type SignInDiscovery } from './discover.ts';
import { openLoopback, portOf } from './loopback-redirect.ts';
import { type RegisteredClient, registerClient } from './registration.ts';
import { type Channel, MAX_DETAIL, OAuthError } from './requests.ts';
import { exchangeCode, type TokenSet } from './tokens.ts';

interface PkcePair {
  verifier: string;
  challenge: string;
  method: 'S256';
}

function makePkce(): PkcePair {
  const verifier = randomBytes(32).toString('base64url');
  return { verifier, challenge: pkceChallenge(verifier), method: 'S256' };
}

interface AuthorizationRequest {
  authServer: AuthServerInfo;
  client: RegisteredClient;
  redirectUri: string;
  pkce: PkcePair;
  state: string;
  resource: string;
  scope: string | null;
}

function authorizeUrl(request: AuthorizationRequest): string {
  const url = new URL(request.authServer.authorization_endpoint);
  const fields = {
    response_type: 'code',
    client_id: request.client.client_id,
    redirect_uri: request.redirectUri,
    code_challenge: request.pkce.challenge,
    code_challenge_method: request.pkce.method,
    state: request.state,
    resource: request.resource,
    ...(request.scope && { scope: request.scope }),
  };
  for (const [name, value] of Object.entries(fields)) url.searchParams.set(name, value);
  return url.href;
}

/** The code that a redirect brings. Throws unless it answers this very sign-in. */
export function readCallback(params: URLSearchParams, expectedState: string, issuer: string): string {
  const error = params.get('error');
  if (error) {
    const detail = (params.get('error_description') ?? error).slice(0, MAX_DETAIL);
    const refused = said('The server refused the sign-in ({detail}).', { detail });
    throw new OAuthError(error === 'access_denied' ? said('The sign-in was cancelled.') : refused, error);
  }
  const state = params.get('state');
  if (!state || !isSameSecret(expectedState, state))
    throw new OAuthError(said('The sign-in answer did not match the request. Try again.'), 'bad_state');
  const stated = params.get('iss');
  const plain = (address: string) => address.replace(/\/+$/, '');
  if (stated && issuer && plain(stated) !== plain(issuer))
    throw new OAuthError(said('The sign-in answer came from a different server. Try again.'), 'bad_issuer');
  const code = params.get('code');
  if (!code) throw new OAuthError(said('The sign-in answer had no code. Try again.'), 'no_code');
  return code;
}

export interface SignInRequest extends Channel {
  serverUrl: string;
  /** What the server last answered a refused request with. */
  challenge: AuthChallenge | null;
  /** Shows an address in the user's browser. */
  open: (address: string) => Promise<void>;
  savedClient: RegisteredClient | null;
  /** The authorization server that `savedClient` is registered with. No other is shown its secret. */
  savedIssuer?: string;
  /** What the user pasted. */
  clientId: string | null;
  clientSecret: string | null;
}

export interface SignInResult {
  tokens: TokenSet;
  client: RegisteredClient;
  discovery: SignInDiscovery;
}

function isCurrent({ client_secret_expires_at: expiry }: RegisteredClient): boolean {
  return !expiry || expiry * SECOND_MS > Date.now();
}

async function chooseClient(
  request: SignInRequest,
  { authServer, scope }: SignInDiscovery,
  redirectUri: string,
): Promise<RegisteredClient> {
  const { clientId, clientSecret, savedClient, savedIssuer = authServer.issuer } = request;
  if (clientId)
    return {
      client_id: clientId,
      ...(clientSecret && { client_secret: clientSecret }),
      redirect_uri: redirectUri,
      token_endpoint_auth_method: clientSecret ? 'client_secret_post' : 'none',
    };
  const isSameServer = savedIssuer === authServer.issuer;
  if (savedClient?.redirect_uri === redirectUri && isSameServer && isCurrent(savedClient)) return savedClient;
  return registerClient(authServer, redirectUri, scope, request);
}

export async function signIn(request: SignInRequest): Promise<SignInResult> {
  const discovery = await discover(request.serverUrl, request.challenge, request);
  const { authServer, resource, scope } = discovery;
  const state = randomBytes(24).toString('base64url');
  // On its earlier port a client that is registered already can serve again.
  const port = portOf(request.savedClient?.redirect_uri ?? '');
  const loopback = await openLoopback(state, port, request);
  const { redirectUri } = loopback;
  try {
    const client = await chooseClient(request, discovery, redirectUri);
    const pkce = makePkce();
    await request.open(authorizeUrl({ authServer, client, redirectUri, pkce, state, resource, scope }));
    const code = readCallback(await loopback.next, state, authServer.issuer);
    const { fetchImpl, signal } = request;
    const tokens = await exchangeCode({
      authServer,
      client,
      code,
      verifier: pkce.verifier,
      redirectUri,
      resource,
      fetchImpl,
      signal,
    });
    return { tokens, client, discovery };
  } finally {
    loopback.close();
  }
}
