// Starts, stops and tells of the tool servers in the user's list. The code that talks to them is loaded with the first
// that is switched on.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { slugFor } from '../../../../shared/mcp/identity.ts';
import type { McpServerStatus } from '../../../../shared/mcp/view.ts';
import { backOff, MINUTE_MS, SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { logger } from '../../../core/log/logger.ts';
import { dropCard, exploreServer } from '../cards/cards.ts';
import type { ConnectorCard } from '../cards/card-text.ts';
import { offerOf } from '../cards/server-offer.ts';
import { builtinFor } from '../launch/builtins.ts';
import { localServers, unstartable } from '../local/table.ts';
import { remoteBySlug, remoteServers } from '../remote/table.ts';

const log = logger('mcp');

const FIRST_RETRY_MS = 2 * SECOND_MS;
const LAST_RETRY_MS = 10 * MINUTE_MS;

const loadLocal = () => import('../local/local-servers.ts');
const loadRemote = () => import('../remote/remote-servers.ts');

/** Which server of the list has each slug, by the start that took it. Two servers of one name cannot both run. */
const owners = new Map<string, { id: string }>();

export const isRemote = ({ url }: McpServerConfig) => Boolean(url?.trim());

function takesPart(config: McpServerConfig): boolean {
  return config.enabled && (isRemote(config) || config.command.trim() !== '');
}

async function startServer(config: McpServerConfig): Promise<void> {
  const slug = slugFor(config);
  const owner = owners.get(slug);
  if (owner && owner.id !== config.id) {
    log.warn(`${slug}: not started — another server has the same name`);
    return;
  }
  const start = { id: config.id };
  owners.set(slug, start);
  try {
    const [local, remote] = isRemote(config) ? [null, await loadRemote()] : [await loadLocal(), null];
    // It may have been stopped, or started again, while its code was loaded.
    if (owners.get(slug) !== start) return;
    await local?.startLocal(config);
    await remote?.startRemote({ ...config, name: slug }, slug);
    if (!remote) return;
    void exploreRemote(slug).catch(() => {});
    void keepTrying(config, slug, () => owners.get(slug) === start);
  } catch (error) {
    unstartable.set(slug, errorMessage(error));
    log.error(`${slug}: could not start:`, error);
  }
}

/** Dorvane starts with the computer, which is often not on the network yet. */
async function keepTrying(config: McpServerConfig, slug: string, isWanted: () => boolean): Promise<void> {
  for (let attempt = 0; remoteBySlug(slug)?.mayRecover; attempt++) {
    await sleep(backOff(attempt, FIRST_RETRY_MS, LAST_RETRY_MS));
    const { startRemote } = await loadRemote();
    // The user may have signed in, or started it again.
    if (!isWanted() || !remoteBySlug(slug)?.mayRecover) return;
    const { state } = await startRemote({ ...config, name: slug }, slug);
    if (state === 'connected') void exploreRemote(slug).catch(() => {});
  }
}

async function exploreRemote(slug: string, force = false): Promise<ConnectorCard | null> {
  const server = remoteBySlug(slug);
  if (server?.state !== 'connected') return null;
  const offer = offerOf(server.config, server, server.instructions);
  return exploreServer(offer, { force, serverUrl: server.config.url });
}

/** Resolves when every start has ended, however it did. */
export async function startMcpServers(configs: readonly McpServerConfig[]): Promise<void> {
  unstartable.clear();
  await Promise.all(configs.filter(takesPart).map(startServer));
}

/** A slow stop must not end what a later restart has started. */
const inTurn = oneAtATime();

export function stopMcpServers(): Promise<void> {
  return inTurn(stopAll);
}

/** Loads nothing when nothing runs. */
async function stopAll(): Promise<void> {
  if (owners.size === 0) return;
  owners.clear();
  const [{ stopLocals }, { stopRemotes }] = await Promise.all([loadLocal(), loadRemote()]);
  void stopRemotes();
  await stopLocals();
}

export async function reloadMcpServers(configs: readonly McpServerConfig[]): Promise<void> {
  await stopMcpServers();
  await startMcpServers(configs);
}

/** Stops one server, and starts it again when it is switched on. */
export async function restartMcpServer(config: McpServerConfig): Promise<void> {
  const slug = slugFor(config);
  if (owners.get(slug)?.id === config.id) {
    owners.delete(slug);
    unstartable.delete(slug);
    if (localServers.has(slug) || !isRemote(config))
      await (await loadLocal()).stopLocal(slug, 'shutting down');
    if (!takesPart(config) && remoteBySlug(slug)) (await loadRemote()).forgetRemote(slug);
  }
  if (takesPart(config)) await startServer(config);
}

/** Everything that the server listed, whatever is switched off. */
export function rawToolsFor(slug: string): readonly UnknownRecord[] {
  return (remoteBySlug(slug) ?? localServers.get(slug))?.tools ?? [];
}

export function mcpStatus(): McpServerStatus[] {
  const remote = remoteServers().map(({ slug, state, tools, error }) => ({
    name: slug,
    running: state === 'connected',
    tools: tools.length,
    error: state === 'needs_sign_in' ? (error ?? said('Needs you to sign in.')) : error,
  }));
  const local = Array.from(localServers, ([name, { process, offered, error }]) => ({
    name,
    running: process.isRunning,
    tools: offered,
    error,
  }));
  const refused = Array.from(unstartable, ([name, error]) => ({ name, running: false, tools: 0, error }));
  return [...remote, ...local, ...refused].toSorted((one, other) => one.name.localeCompare(other.name, 'en'));
}

/** Makes the server's card anew; null when it has none to make. */
export async function exploreMcpServer(config: McpServerConfig): Promise<ConnectorCard | null> {
  const slug = slugFor(config);
  if (remoteBySlug(slug)) return exploreRemote(slug, true);
  const server = localServers.get(slug);
  if (!server || builtinFor(config)) return null;
  return exploreServer(offerOf(config, server, server.instructions), { force: true });
}

export function forgetMcpCard(config: McpServerConfig): void {
  dropCard(slugFor(config));
}
