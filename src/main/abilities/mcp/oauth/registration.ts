// Makes the program known to an authorization server that has never heard of it (RFC 7591).
import { asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { siteOrigin, usesLocalApi } from '../../../core/net/addresses.ts';
import type { AuthServerInfo } from './discover.ts';
import { type Channel, MAX_DETAIL, OAuthError, post } from './requests.ts';

/** What the program is to one authorization server. The names are those of the standard. */
export interface RegisteredClient {
  client_id: string;
  client_secret?: string;
  redirect_uri: string;
  token_endpoint_auth_method: string;
  /** In seconds since 1970; 0 for never. */
  client_secret_expires_at?: number;
}

export function registrationRequest(redirectUri: string, scope?: string | null) {
  // Without a hosted service there is no site that others could open.
  const site = usesLocalApi()
    ? {}
    : { client_uri: siteOrigin(), logo_uri: `${siteOrigin()}/icons/icon-192.png` };
  return {
    client_name: 'Dorvane',
    redirect_uris: [redirectUri],
    grant_types: ['authorization_code', 'refresh_token'],
    response_types: ['code'],
    token_endpoint_auth_method: 'none',
    application_type: 'native',
    ...site,
    ...(scope && { scope }),
  };
}

export async function registerClient(
  { registration_endpoint: endpoint }: AuthServerInfo,
  redirectUri: string,
  scope: string | null,
  channel: Channel,
): Promise<RegisteredClient> {
  if (!endpoint)
    throw new OAuthError(
      said(
        'This server does not let apps register themselves. Paste a client ID from its developer settings.',
      ),
      'no_registration',
    );
  const { ok, status, body } = await post(channel, endpoint, {
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(registrationRequest(redirectUri, scope)),
  });
  const id = asString(body.client_id);
  if (!ok || !id) {
    const detail = (asString(body.error_description) || `HTTP ${status}`).slice(0, MAX_DETAIL);
    throw new OAuthError(
      said('The server refused to register Dorvane ({detail}).', { detail }),
      'registration_refused',
    );
  }
  const secret = asString(body.client_secret);
  const client: RegisteredClient = {
    client_id: id,
    redirect_uri: redirectUri,
    token_endpoint_auth_method:
      asString(body.token_endpoint_auth_method) || (secret ? 'client_secret_basic' : 'none'),
  };
  if (secret) client.client_secret = secret;
  if (isFiniteNumber(body.client_secret_expires_at))
    client.client_secret_expires_at = body.client_secret_expires_at;
  return client;
}
