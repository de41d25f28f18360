// Finds where a tool server lets its users sign in (RFC 9728, RFC 8414 and OpenID Connect Discovery).
import {
  asList,
  asRecord,
  asString,
  asStrings,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { secureEndpoint } from '../../../../shared/mcp/loopback.ts';
import type { AuthChallenge } from './challenge.ts';
import { type Channel, getJson, OAuthError } from './requests.ts';

/** An authorization server's metadata, checked. The names are those of the standard. */
export interface AuthServerInfo {
  issuer: string;
  authorization_endpoint: string;
  token_endpoint: string;
  registration_endpoint?: string;
  revocation_endpoint?: string;
  scopes_supported?: string[];
  code_challenge_methods_supported?: string[];
  grant_types_supported?: string[];
  token_endpoint_auth_methods_supported?: string[];
}

export interface SignInDiscovery {
  /** The server's address in its canonical form, which names it in every request for a token. */
  resource: string;
  authServer: AuthServerInfo;
  scope: string | null;
}

const withoutSlashes = (address: string) => address.replace(/\/+$/, '');

/** Without query and fragment, and with no slash at the end. Throws on what is no address. */
export function canonicalResource(address: string): string {
  const { protocol, host, pathname } = new URL(address);
  return `${protocol}//${host}${pathname.replace(/\/$/, '')}`;
}

export function protectedResourceMetadataUrls(serverAddress: string, named?: string): string[] {
  const { origin, pathname } = new URL(serverAddress);
  const wellKnown = `${origin}/.well-known/oauth-protected-resource`;
  const stated = named && secureEndpoint(named) ? [named] : [];
  return [...new Set([...stated, wellKnown + withoutSlashes(pathname), wellKnown])];
}

export function authServerMetadataUrls(address: string): string[] {
  const { origin, pathname } = new URL(address);
  const path = withoutSlashes(pathname);
  const oauth = `${origin}/.well-known/oauth-authorization-server${path}`;
  const openid = `${origin}/.well-known/openid-configuration${path}`;
  return path ? [oauth, openid, `${origin}${path}/.well-known/openid-configuration`] : [oauth, openid];
}

const LISTS = [
  'scopes_supported',
  'code_challenge_methods_supported',
  'grant_types_supported',
  'token_endpoint_auth_methods_supported',
] as const;

/** Null when the document is not that server's, or has no endpoints that are safe to use. */
export function readAuthServer(document: unknown, address: string): AuthServerInfo | null {
  const metadata = asRecord(document);
  const endpoint = (name: string) => {
    const value = asString(metadata[name]);
    return secureEndpoint(value) ? value : undefined;
  };
  const authorization = endpoint('authorization_endpoint');
  const token = endpoint('token_endpoint');
  const issuer = withoutSlashes(asString(metadata.issuer) || address);
  if (!authorization || !token || issuer !== withoutSlashes(address)) return null;
  const info: AuthServerInfo = { issuer, authorization_endpoint: authorization, token_endpoint: token };
  const registration = endpoint('registration_endpoint');
  const revocation = endpoint('revocation_endpoint');
  if (registration) info.registration_endpoint = registration;
  if (revocation) info.revocation_endpoint = revocation;
  for (const name of LISTS) if (Array.isArray(metadata[name])) info[name] = asStrings(metadata[name]);
  return info;
}

async function readResourceMetadata(channel: Channel, addresses: string[]): Promise<UnknownRecord | null> {
  for (const address of addresses) {
    const document = await getJson(channel, address);
    if (Array.isArray(document?.authorization_servers)) return document;
  }
  return null;
}

async function findAuthServer(channel: Channel, addresses: string[]): Promise<AuthServerInfo> {
  for (const address of addresses) {
    for (const place of authServerMetadataUrls(address)) {
      const info = readAuthServer(await getJson(channel, place), address);
      if (!info) continue;
      const methods = info.code_challenge_methods_supported ?? [];
      if (methods.length > 0 && !methods.includes('S256'))
        throw new OAuthError(
          said("The server's sign-in does not support the secure method this app requires (PKCE S256)."),
          'no_pkce',
        );
      return info;
    }
  }
  throw new OAuthError(
    said(
      'This server asks for a sign-in but does not say where. Connect it with a key instead, if it has one.',
    ),
    'no_metadata',
  );
}

export async function discover(
  serverUrl: string,
  challenge: AuthChallenge | null,
  channel: Channel,
): Promise<SignInDiscovery> {
  const resource = canonicalResource(serverUrl);
  const { origin } = new URL(serverUrl);
  const named = challenge?.params.resource_metadata;
  const resourceMetadata = await readResourceMetadata(
    channel,
    protectedResourceMetadataUrls(serverUrl, named),
  );
  const claimed = asString(resourceMetadata?.resource);
  const canonical = claimed && URL.canParse(claimed) ? canonicalResource(claimed) : claimed;
  if (canonical && canonical !== resource && canonical !== canonicalResource(origin))
    throw new OAuthError(
      said("The server's sign-in details are for a different address."),
      'resource_mismatch',
    );

  const listed = asStrings(resourceMetadata?.authorization_servers).filter(secureEndpoint);
  const authServer = await findAuthServer(channel, listed.length > 0 ? listed : [origin]);
  const scopes = asStrings(asList(resourceMetadata?.scopes_supported));
  const scope = challenge?.params.scope || scopes.join(' ') || null;
  return { resource, authServer, scope };
}
