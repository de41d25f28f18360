// The connections to remote tool servers: their authorization, their state, and the calls of their tools.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { platform } from '../../../../platform/current.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { fillPlaceholders, said, type Sayable } from '../../../../shared/language/said.ts';
import { slugFor } from '../../../../shared/mcp/identity.ts';
import { secureEndpoint } from '../../../../shared/mcp/loopback.ts';
import { isLostAnswer, mayHaveArrived } from '../../../core/net/network-reason.ts';
import { usableEntries, usableTools } from '../cards/server-offer.ts';
import { logger } from '../../../core/log/logger.ts';
import { type ConnectorSecrets, loadSecrets, saveSecrets } from '../connectors/secrets.ts';
import { OAuthError } from '../oauth/requests.ts';
import { signIn } from '../oauth/sign-in.ts';
import { needsRefresh, refreshTokens, revokeTokens, type TokenSet } from '../oauth/tokens.ts';
import { outsideFetch } from '../outside-fetch.ts';
import { offerTools, withdrawTools } from '../servers/offers.ts';
import { McpAuthRequired, McpHttpError, McpRpcError } from './errors.ts';
import { type McpProgress, StreamableHttpClient } from './http-client.ts';
import { type RenderedResult, renderToolResult } from './render-result.ts';
import { dropRemote, keepRemote, remoteBySlug, remoteServers, type RemoteServer } from './table.ts';

const log = logger('mcp');

const MAX_INSTRUCTIONS = 2000;

/** The renewals under way, by the server's id. Many requests may wait for one. */
const renewals = new Map<string, Promise<TokenSet | null>>();

/** A key that travels in a header of its own; null when it goes into "Authorization". */
function keyHeader({ authHeader = '' }: McpServerConfig): string | null {
  return /^[a-z\d-]{1,64}$/i.test(authHeader) && authHeader.toLowerCase() !== 'authorization'
    ? authHeader.toLowerCase()
    : null;
}

async function authorizationFor(config: McpServerConfig): Promise<string | null> {
  if (config.auth === 'none') return null;
  if (config.auth === 'bearer') {
    const key = loadSecrets(config.id)?.apiKey;
    return key && !keyHeader(config) ? `Bearer ${key}` : null;
  }
  const tokens = await freshTokens(config);
  return tokens && `Bearer ${tokens.access_token}`;
}

/** The server's tokens, renewed when they are about to expire, or in any case with `force`. */
async function freshTokens(config: McpServerConfig, force = false): Promise<TokenSet | null> {
  const secrets = loadSecrets(config.id);
  const tokens = secrets?.tokens;
  if (!tokens || (!force && !needsRefresh(tokens, Date.now()))) return tokens ?? null;
  const { authServer, client } = secrets;
  if (!tokens.refresh_token || !authServer || !client) return force ? null : tokens;
  const underWay = renewals.get(config.id);
  if (underWay) return underWay;
  const resource = secrets.resource ?? config.url ?? '';
  const renewal = renew(config.id, tokens, { authServer, client, resource }).finally(() =>
    renewals.delete(config.id),
  );
  renewals.set(config.id, renewal);
  return renewal;
}

async function renew(
  id: string,
  tokens: TokenSet,
  from: Required<Pick<ConnectorSecrets, 'authServer' | 'client' | 'resource'>>,
): Promise<TokenSet | null> {
  // The user may have signed out, or in again, while the server was asked.
  const save = (renewed: TokenSet | undefined) => {
    const secrets = loadSecrets(id);
    if (secrets?.tokens?.access_token === tokens.access_token)
      saveSecrets(id, { ...secrets, tokens: renewed });
  };
  try {
    const renewed = await refreshTokens({ ...from, tokens, fetchImpl: outsideFetch });
    save(renewed);
    return renewed;
  } catch (error) {
    const isRevoked =
      error instanceof OAuthError && /invalid_grant|invalid_client|unauthorized_client/.test(error.code);
    if (!isRevoked) return tokens;
    save(undefined);
    return null;
  }
}

/** Whether a new sign-in could help. A 403 mostly means that this user may not do this one thing. */
function asksForSignIn({ status, challenge }: McpAuthRequired, { auth }: McpServerConfig): boolean {
  if (auth === 'none') return false;
  return status === 401 || (auth === 'oauth' && challenge?.params.error === 'insufficient_scope');
}

/** Runs `work`, and once more with renewed tokens when the server no longer takes the old ones. */
async function withSignIn<T>(config: McpServerConfig, work: () => Promise<T>): Promise<T> {
  const token = () => loadSecrets(config.id)?.tokens?.access_token;
  const before = token();
  try {
    return await work();
  } catch (error) {
    const mayRenew =
      config.auth === 'oauth' && error instanceof McpAuthRequired && asksForSignIn(error, config);
    // Another request may have renewed them already.
    if (!mayRenew || !(await freshTokens(config, token() === before))) throw error;
    return work();
  }
}

function describe(error: unknown): Sayable {
  if (error instanceof SaidError) return error.said;
  const message = errorMessage(error);
  const cause = errorMessage(asRecord(error).cause);
  return /fetch failed|ENOTFOUND|ECONNREFUSED|ETIMEDOUT|network/i.test(`${message} ${cause}`)
    ? said('Dorvane could not reach this server. Check the address and your connection.')
    : message.slice(0, 300);
}

/** Whether the server may have done what it was asked for. */
function isLost(error: unknown): boolean {
  if (!(error instanceof McpHttpError)) return !(error instanceof SaidError) && mayHaveArrived(error);
  return error.status < 300 || error.status === 408 || isLostAnswer(error.status);
}

function passesByItself(error: unknown): boolean {
  if (error instanceof McpHttpError) return error.status >= 500 || [408, 429].includes(error.status);
  return !(error instanceof OAuthError || error instanceof McpRpcError);
}

function newRecord(config: McpServerConfig, slug: string): RemoteServer {
  const header = config.auth === 'bearer' ? keyHeader(config) : null;
  const key = header && loadSecrets(config.id)?.apiKey;
  const client = new StreamableHttpClient({
    url: config.url ?? '',
    fetchImpl: outsideFetch,
    authorization: () => authorizationFor(config),
    headers: header && key ? { [header]: key } : {},
  });
  return {
    config,
    slug,
    client,
    state: 'connecting',
    error: null,
    mayRecover: false,
    challenge: null,
    info: null,
    instructions: null,
    tools: [],
    resources: [],
    prompts: [],
  };
}

async function readServer(server: RemoteServer): Promise<void> {
  const { client, config } = server;
  const info = await withSignIn(config, () => client.connect());
  server.info = asRecord(info.serverInfo);
  server.instructions = asString(info.instructions).slice(0, MAX_INSTRUCTIONS) || null;
  const { tools, resources, prompts } = asRecord(info.capabilities);
  server.tools = tools ? usableTools(await client.listTools()) : [];
  server.resources = resources ? await client.listResources().catch(() => []) : [];
  server.prompts = prompts ? await client.listPrompts().catch(() => []) : [];
}

function refuse(server: RemoteServer, { challenge }: McpAuthRequired): void {
  server.state = 'needs_sign_in';
  server.challenge = challenge;
  if (remoteBySlug(server.slug) === server) withdrawTools(server.slug);
}

/** Puts the tools of a connected server on offer, as its switches are now. */
export function offerRemote({ slug, config, tools, resources, prompts }: RemoteServer): void {
  offerTools(slug, config, {
    tools,
    resources: usableEntries(resources, 'uri'),
    prompts: usableEntries(prompts, 'name'),
  });
}

/** Connects in place of any earlier connection of that name. What came of it is in the record; never rejects. */
export async function startRemote(config: McpServerConfig, slug: string): Promise<RemoteServer> {
  const before = remoteBySlug(slug);
  const server = newRecord(config, slug);
  keepRemote(server);
  withdrawTools(slug);
  await before?.client.close();
  try {
    await readServer(server);
    server.state = 'connected';
  } catch (error) {
    server.tools = [];
    if (error instanceof McpAuthRequired) {
      refuse(server, error);
      server.error = config.auth === 'bearer' ? said('The server did not accept this key.') : null;
    } else {
      server.state = 'error';
      server.error = describe(error);
      server.mayRecover = passesByItself(error);
    }
  }
  // It may have been stopped or replaced meanwhile.
  if (remoteBySlug(slug) !== server) await server.client.close();
  else if (server.state === 'connected') offerRemote(server);
  return server;
}

export async function stopRemotes(): Promise<void> {
  const servers = remoteServers();
  for (const { slug } of servers) {
    dropRemote(slug);
    withdrawTools(slug);
  }
  await Promise.all(servers.map(({ client }) => client.close()));
}

export function forgetRemote(slug: string): void {
  void remoteBySlug(slug)?.client.close();
  dropRemote(slug);
  withdrawTools(slug);
}

async function openBrowser(address: string): Promise<void> {
  if (!secureEndpoint(address))
    throw new OAuthError(said("The server's sign-in page is not a secure address."), 'insecure');
  await platform().shell.openExternal(address);
}

export interface PastedClient {
  clientId?: string | null;
  clientSecret?: string | null;
}

/**
 * Signs in through the user's browser, and keeps the tokens for the next start of the server. Rejects with a
 * `SaidError`.
 */
export async function signInRemote(
  config: McpServerConfig,
  { clientId, clientSecret }: PastedClient = {},
  signal?: AbortSignal,
): Promise<void> {
  const secrets = loadSecrets(config.id);
  const { tokens, client, discovery } = await signIn({
    serverUrl: config.url ?? '',
    challenge: remoteBySlug(slugFor(config))?.challenge ?? null,
    fetchImpl: outsideFetch,
    open: openBrowser,
    savedClient: secrets?.client ?? null,
    savedIssuer: secrets?.authServer?.issuer,
    clientId: clientId || config.clientId || null,
    clientSecret: clientSecret || null,
    signal,
  });
  const { authServer, resource } = discovery;
  saveSecrets(config.id, { ...loadSecrets(config.id), tokens, client, authServer, resource });
}

/** Forgets the sign-in, and has its server end it. The connection goes on until the tool server is started again. */
export function signOutRemote({ id }: McpServerConfig): void {
  const { client, authServer, resource, tokens } = loadSecrets(id) ?? {};
  saveSecrets(id, client ? { client, authServer, resource } : null);
  if (!client || !authServer || !tokens) return;
  revokeTokens({ client, authServer, tokens, fetchImpl: outsideFetch }).catch((error: unknown) =>
    log.warn(`a sign-in could not be ended at its server: ${errorMessage(error)}`),
  );
}

export interface CallOptions {
  signal?: AbortSignal;
  onProgress?: (progress: McpProgress) => void;
}

const failed = (text: string): RenderedResult => ({ ok: false, text: `FAILED: ${text}` });

function signInNeeded({ config }: RemoteServer): RenderedResult {
  return {
    ok: false,
    text: `FAILED [SIGN_IN]: ${config.name} needs the user to sign in again (Integrations → Custom connectors). Tell them in one sentence.`,
  };
}

/** Never rejects. */
export async function callRemoteTool(
  slug: string,
  tool: string,
  args: UnknownRecord,
  options: CallOptions = {},
): Promise<RenderedResult> {
  const server = remoteBySlug(slug);
  if (!server) return failed(`${slug} is not connected`);
  if (server.state === 'needs_sign_in') return signInNeeded(server);
  try {
    const result = await withSignIn(server.config, () => server.client.callTool(tool, args, options));
    const { ok, text } = renderToolResult(result);
    return ok ? { ok, text } : failed(text);
  } catch (error) {
    if (!(error instanceof McpAuthRequired))
      return { ...failed(fillPlaceholders(describe(error))), ...(isLost(error) && { isLost: true }) };
    if (!asksForSignIn(error, server.config))
      return failed(`${server.config.name} refused this call${error.detail && `: ${error.detail}`}`);
    refuse(server, error);
    return signInNeeded(server);
  }
}
