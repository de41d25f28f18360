// Getting tokens from an authorization server, and renewing them.
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import type { AuthServerInfo } from './discover.ts';
import type { RegisteredClient } from './registration.ts';
import { type Channel, MAX_DETAIL, OAuthError, post } from './requests.ts';

export interface TokenSet {
  access_token: string;
  token_type: 'Bearer';
  refresh_token?: string;
  /** In milliseconds since 1970. */
  expires_at?: number;
  scope?: string;
}

export interface TokenRequest extends Channel {
  authServer: AuthServerInfo;
  client: RegisteredClient;
  /** The canonical address of the tool server that the tokens are for. */
  resource: string;
  now?: number;
}

/** What the answer leaves out is kept from the previous set. */
export function tokenSetFrom(body: UnknownRecord, now: number, previous?: TokenSet): TokenSet {
  const accessToken = asString(body.access_token);
  if (!accessToken) throw new OAuthError(said('The server sent no access token.'), 'no_token');
  const type = asString(body.token_type, 'Bearer');
  if (type.toLowerCase() !== 'bearer')
    throw new OAuthError(
      said('The server sent a "{type}" token, which MCP does not use.', { type: type.slice(0, 20) }),
      'bad_token_type',
    );
  const tokens: TokenSet = { access_token: accessToken, token_type: 'Bearer' };
  const refreshToken = asString(body.refresh_token) || previous?.refresh_token;
  const lifetime = Number(body.expires_in);
  const scope = typeof body.scope === 'string' ? body.scope : previous?.scope;
  if (refreshToken) tokens.refresh_token = refreshToken;
  if (Number.isFinite(lifetime) && lifetime > 0) tokens.expires_at = now + lifetime * SECOND_MS;
  if (scope !== undefined) tokens.scope = scope;
  return tokens;
}

export function needsRefresh(tokens: TokenSet | undefined, now: number): boolean {
  return tokens?.expires_at !== undefined && tokens.expires_at - MINUTE_MS <= now;
}

const formEncoded = (text: string) => new URLSearchParams({ '': text }).toString().slice(1);

type ClientRequest = Omit<TokenRequest, 'resource'>;

async function postAsClient(
  { authServer, client, ...channel }: ClientRequest,
  fields: Record<string, string>,
  endpoint = authServer.token_endpoint,
): Promise<UnknownRecord> {
  const form = new URLSearchParams(fields);
  const headers: Record<string, string> = { 'content-type': 'application/x-www-form-urlencoded' };
  const { client_id: id, client_secret: secret } = client;
  if (secret && client.token_endpoint_auth_method === 'client_secret_basic') {
    const pair = `${formEncoded(id)}:${formEncoded(secret)}`;
    headers.authorization = `Basic ${Buffer.from(pair).toString('base64')}`;
  } else {
    form.set('client_id', id);
    if (secret) form.set('client_secret', secret);
  }
  const { ok, status, body } = await post(channel, endpoint, {
    headers,
    body: form.toString(),
  });
  if (ok) return body;
  const code = asString(body.error) || `http_${status}`;
  const detail = asString(body.error_description, code).slice(0, MAX_DETAIL);
  throw new OAuthError(said('The server did not accept the sign-in ({detail}).', { detail }), code);
}

export async function exchangeCode(
  request: TokenRequest & { code: string; verifier: string; redirectUri: string },
): Promise<TokenSet> {
  const body = await postAsClient(request, {
    grant_type: 'authorization_code',
    code: request.code,
    redirect_uri: request.redirectUri,
    code_verifier: request.verifier,
    resource: request.resource,
  });
  return tokenSetFrom(body, request.now ?? Date.now());
}

export async function refreshTokens(request: TokenRequest & { tokens: TokenSet }): Promise<TokenSet> {
  const { refresh_token: refreshToken } = request.tokens;
  if (!refreshToken)
    throw new OAuthError(said('The sign-in has expired. Sign in again.'), 'no_refresh_token');
  const body = await postAsClient(request, {
    grant_type: 'refresh_token',
    refresh_token: refreshToken,
    resource: request.resource,
  });
  return tokenSetFrom(body, request.now ?? Date.now(), request.tokens);
}

/** With the refresh token its access tokens end too. Not every server can do it. */
export async function revokeTokens(request: ClientRequest & { tokens: TokenSet }): Promise<void> {
  const { revocation_endpoint: endpoint } = request.authServer;
  const { refresh_token: refreshToken, access_token: accessToken } = request.tokens;
  if (endpoint) await postAsClient(request, { token: refreshToken ?? accessToken }, endpoint);
}
