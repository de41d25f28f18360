// Bridge handlers of the "Custom connectors" panel. The settings hold which servers there are: each change is stored
// there first, and then the server that it is about is started anew. Every answer carries the fresh views.
import type { AppWindow } from '../../../../platform/windows.ts';
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import {
  asRecord,
  asString,
  asTrimmed,
  oneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { checkServerUrl, connectorSlug, guessIdentity, slugFor } from '../../../../shared/mcp/identity.ts';
import type { ConnectorAnswer, ConnectorView } from '../../../../shared/mcp/view.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { handle, handleWithCaller } from '../../../core/bridge/handle.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { comeBack } from '../../../core/windows/come-back.ts';
import { OAuthError } from '../oauth/requests.ts';
import { remoteBySlug } from '../remote/table.ts';
import { markOf } from '../servers/offers.ts';
import { forgetMcpCard, isRemote, rawToolsFor, restartMcpServer } from '../servers/servers.ts';
import { refreshLogo, saveLogo } from './logos.ts';
import { loadSecrets, saveSecrets } from './secrets.ts';
import { connectorViews } from './views.ts';

const MAX_KEY_LENGTH = 4096;
const NO_SUCH_SERVER = said('No such server.');

/** By server, the newest try to sign in. */
const signingIn = new Map<string, { stop: AbortController; answer: Promise<ConnectorAnswer> }>();

const servers = () => getSettings().mcpServers;
const serverWith = (id: unknown) => servers().find((config) => config.id === id);

function writeServers(mcpServers: McpServerConfig[]): void {
  setSettings({ mcpServers });
}

/** Stores a changed server, and gives it back. */
function change(config: McpServerConfig, patch: Partial<McpServerConfig>): McpServerConfig {
  const changed = { ...config, ...patch };
  writeServers(servers().map((other) => (other.id === config.id ? changed : other)));
  return changed;
}

function answer(
  ok: boolean,
  more: Pick<ConnectorAnswer, 'id' | 'message' | 'asksClientId'> = {},
): ConnectorAnswer {
  return { ok, ...more, connectors: connectorViews() };
}

/** The short name of a new server, which no other has. */
function uniqueSlug(name: string): string {
  const base = connectorSlug(name) || 'server';
  const taken = new Set(servers().map(slugFor));
  let slug = base;
  for (let number = 2; taken.has(slug); number++) slug = `${base}_${number}`;
  return slug;
}

function lookForLogo(config: McpServerConfig): void {
  void refreshLogo(config, remoteBySlug(slugFor(config))?.info?.icons).catch(() => {});
}

async function add(request: UnknownRecord): Promise<ConnectorAnswer> {
  const checked = checkServerUrl(asString(request.url));
  if (!checked.ok) return answer(false, { message: checked.reason });
  const { url } = checked;
  if (servers().some((config) => URL.parse(config.url ?? '')?.href === url))
    return answer(false, { message: said('That server is already connected.') });

  const identity = guessIdentity(url);
  const name = asTrimmed(request.name).slice(0, 40) || identity.name;
  const authHeader = asString(request.authHeader);
  const config: McpServerConfig = {
    id: `mcp-${Date.now().toString(36)}`,
    name: uniqueSlug(name),
    command: '',
    args: [],
    enabled: true,
    url,
    auth: oneOf(request.auth, ['bearer', 'none'], 'oauth'),
    ...(/^[a-z\d-]{1,64}$/i.test(authHeader) && { authHeader }),
    ...(identity.directoryId && { directoryId: identity.directoryId }),
  };
  const apiKey = asTrimmed(request.apiKey).slice(0, MAX_KEY_LENGTH);
  if (config.auth === 'bearer' && apiKey) saveSecrets(config.id, { apiKey });
  writeServers([...servers(), config]);
  await restartMcpServer(config);
  lookForLogo(config);
  return answer(true, { id: config.id });
}

/** Starts the server as it is by now: while the browser was open, it may have been switched off or removed. */
async function connectSignedIn(id: string, caller: AppWindow | undefined): Promise<ConnectorAnswer> {
  const config = serverWith(id);
  if (!config) {
    saveSecrets(id, null);
    return answer(false, { message: NO_SUCH_SERVER });
  }
  await restartMcpServer(config);
  lookForLogo(config);
  const server = remoteBySlug(slugFor(config));
  const isConnected = server?.state === 'connected';
  if (isConnected) comeBack(caller);
  return answer(isConnected, server?.error ? { message: server.error } : {});
}

async function signInOnce(
  config: McpServerConfig,
  request: UnknownRecord,
  { caller, signal }: { caller: AppWindow | undefined; signal: AbortSignal },
): Promise<ConnectorAnswer> {
  try {
    const clientId = asTrimmed(request.clientId).slice(0, 300);
    const chosen = clientId && clientId !== config.clientId ? change(config, { clientId }) : config;
    const { signInRemote } = await import('../remote/remote-servers.ts');
    const clientSecret = asString(request.clientSecret).slice(0, 500);
    await signInRemote(chosen, { clientId, clientSecret }, signal);
    return await connectSignedIn(config.id, caller);
  } catch (error) {
    const asksClientId = error instanceof OAuthError && /registration/.test(error.code);
    return answer(false, { message: sentenceOf(error), ...(asksClientId && { asksClientId }) });
  }
}

/** A new try ends the old one, whose answer may never come: a server can turn the user down without a word to us. */
async function signIn(caller: AppWindow | undefined, request: UnknownRecord): Promise<ConnectorAnswer> {
  const config = serverWith(request.id);
  if (!config || !isRemote(config)) return answer(false, { message: NO_SUCH_SERVER });
  signingIn.get(config.id)?.stop.abort();
  const stop = new AbortController();
  const attempt = { stop, answer: signInOnce(config, request, { caller, signal: stop.signal }) };
  signingIn.set(config.id, attempt);
  const own = await attempt.answer;
  const newest = signingIn.get(config.id);
  if (newest && newest !== attempt) return newest.answer;
  signingIn.delete(config.id);
  return own;
}

async function signOut(id: unknown): Promise<ConnectorView[]> {
  const config = serverWith(id);
  if (config && isRemote(config)) {
    const { signOutRemote } = await import('../remote/remote-servers.ts');
    signOutRemote(config);
    await restartMcpServer(config);
  }
  return connectorViews();
}

async function setKey({ id, apiKey }: UnknownRecord): Promise<ConnectorView[]> {
  const config = serverWith(id);
  if (config && isRemote(config) && typeof apiKey === 'string') {
    const { apiKey: _before, ...secrets } = loadSecrets(config.id) ?? {};
    const key = apiKey.trim().slice(0, MAX_KEY_LENGTH);
    saveSecrets(config.id, key ? { ...secrets, apiKey: key } : secrets);
    await restartMcpServer(config.auth === 'bearer' ? config : change(config, { auth: 'bearer' }));
  }
  return connectorViews();
}

async function setTool({ id, tool, enabled, ask }: UnknownRecord): Promise<ConnectorView[]> {
  const config = serverWith(id);
  const name = asString(tool);
  if (!config || !name || name.length > 200) return connectorViews();
  const listed = rawToolsFor(slugFor(config)).find((each) => each.name === name);
  const choice = {
    ...config.tools?.[name],
    ...(typeof enabled === 'boolean' && { enabled }),
    ...(typeof ask === 'boolean' && { ask, as: listed && markOf(listed) }),
  };
  const changed = change(config, { tools: { ...config.tools, [name]: choice } });
  const remote = isRemote(config) ? remoteBySlug(slugFor(config)) : undefined;
  if (!isRemote(config)) await restartMcpServer(changed);
  else if (remote) {
    // A remote server is offered anew, and stays connected.
    remote.config = { ...changed, name: remote.slug };
    if (remote.state === 'connected') (await import('../remote/remote-servers.ts')).offerRemote(remote);
  }
  return connectorViews();
}

async function toggle({ id, enabled }: UnknownRecord): Promise<ConnectorView[]> {
  const config = serverWith(id);
  if (config && typeof enabled === 'boolean') await restartMcpServer(change(config, { enabled }));
  return connectorViews();
}

async function remove(id: unknown): Promise<ConnectorView[]> {
  const config = serverWith(id);
  if (config) {
    saveSecrets(config.id, null);
    saveLogo(config.id, null);
    writeServers(servers().filter((other) => other.id !== config.id));
    await restartMcpServer({ ...config, enabled: false });
    forgetMcpCard(config);
  }
  return connectorViews();
}

export function registerMcpConnectorIpc(): void {
  handle('mcp:connectors', connectorViews);
  handle('mcp:add', (request) => add(asRecord(request)));
  handleWithCaller('mcp:sign-in', (caller, request) => signIn(caller, asRecord(request)));
  handle('mcp:sign-out', signOut);
  handle('mcp:set-key', (request) => setKey(asRecord(request)));
  handle('mcp:tool', (request) => setTool(asRecord(request)));
  handle('mcp:toggle', (request) => toggle(asRecord(request)));
  handle('mcp:remove', remove);
}
