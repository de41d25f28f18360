// The configured tool servers as the "Custom connectors" panel shows them.
import { asRecord, asString, oneOf, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { type ConnectorAuth, MCP_DIRECTORY } from '../../../../shared/mcp/directory.ts';
import { guessIdentity, slugFor } from '../../../../shared/mcp/identity.ts';
import { firstLine, isWriteTool, toolAsks, toolEnabled } from '../../../../shared/mcp/tool-switches.ts';
import type { ConnectorTool, ConnectorView, McpServerStatus } from '../../../../shared/mcp/view.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { canSealFiles } from '../../../core/store/sealed.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { cardFor } from '../cards/cards.ts';
import { localServers } from '../local/table.ts';
import { remoteBySlug, type RemoteServer } from '../remote/table.ts';
import { markOf } from '../servers/offers.ts';
import { isRemote, mcpStatus, rawToolsFor } from '../servers/servers.ts';
import { logoOf } from './logos.ts';
import { hasSignIn } from './secrets.ts';

const MAX_LISTED = 50;

const AUTH_KINDS = ['oauth', 'bearer', 'none'] as const;

function authOf(config: McpServerConfig): ConnectorAuth {
  return oneOf(config.auth, AUTH_KINDS, isRemote(config) ? 'oauth' : 'none');
}

/** The first text that there is, on one line. */
function label(max: number, ...texts: unknown[]): string {
  return texts.map((text) => firstLine(text, max)).find(Boolean) ?? '';
}

function toolView(config: McpServerConfig, listed: UnknownRecord): ConnectorTool {
  const name = asString(listed.name);
  const choice = config.tools?.[name];
  const { annotations } = listed;
  return {
    name,
    title: label(80, listed.title, asRecord(annotations).title, name),
    description: firstLine(listed.description, 240),
    write: isWriteTool(annotations),
    enabled: toolEnabled(choice),
    ask: toolAsks(choice, annotations, markOf(listed)),
  };
}

function stateOf(
  config: McpServerConfig,
  remote: RemoteServer | undefined,
  status: McpServerStatus | undefined,
): ConnectorView['state'] {
  if (!config.enabled) return 'off';
  if (isRemote(config)) return remote?.state ?? 'connecting';
  if (status?.error) return 'error';
  return status?.running ? 'connected' : 'connecting';
}

function exploredOf(slug: string): ConnectorView['explored'] {
  const card = cardFor(slug);
  return card ? { at: card.exploredAt, ...card.counts, docs: card.docsFrom !== null } : null;
}

function viewOf(config: McpServerConfig, statuses: readonly McpServerStatus[]): ConnectorView {
  const slug = slugFor(config);
  const isHttp = isRemote(config);
  const remote = isHttp ? remoteBySlug(slug) : undefined;
  const status = isHttp ? undefined : statuses.find(({ name }) => name === slug);
  const identity = isHttp ? guessIdentity(config.url ?? '') : null;
  const listed = MCP_DIRECTORY.find(({ id }) => id === config.directoryId);
  const { resources = [], prompts = [] } = remote ?? localServers.get(slug) ?? {};
  return {
    id: config.id,
    name: config.name || identity?.name || slug,
    transport: isHttp ? 'http' : 'stdio',
    url: config.url || null,
    command: isHttp ? null : [config.command, ...config.args].join(' ').trim() || null,
    auth: authOf(config),
    enabled: config.enabled,
    state: stateOf(config, remote, status),
    error: remote?.error ?? status?.error ?? null,
    logo: logoOf(config.id),
    mark: identity?.mark ?? null,
    description: label(220, remote?.instructions, listed?.description),
    version: asString(remote?.info?.version) || null,
    tools: rawToolsFor(slug).map((tool) => toolView(config, tool)),
    resources: resources.slice(0, MAX_LISTED).map(({ title, name, uri, description }) => ({
      name: label(80, title, name, uri),
      description: firstLine(description),
      uri: asString(uri),
    })),
    prompts: prompts.slice(0, MAX_LISTED).map(({ title, name, description }) => ({
      name: label(80, title, name),
      description: firstLine(description),
    })),
    signedIn: isHttp && hasSignIn(config),
    sealed: canSealFiles(),
    explored: exploredOf(slug),
  };
}

export function connectorViews(): ConnectorView[] {
  const statuses = mcpStatus();
  return getSettings().mcpServers.map((config) => viewOf(config, statuses));
}
