// Channels of connected services and tool servers.
import type { FindOutcome, SaveOutcome } from '../../gdocs/outcome.ts';
import type {
  ConnectOptions,
  GoogleCheck,
  IntegrationAnswer,
  IntegrationsView,
  OpenedAddress,
} from '../../connections/view.ts';
import type { ConnectorAnswer, ConnectorView, NewConnector } from '../../mcp/view.ts';
import type {
  AccessPatch,
  ClaudeAccessState,
  KeyRequest,
  KeyResult,
  RevokeResult,
} from '../../team/claude-access.ts';
import { call, subscription } from '../member.ts';

export const integrations = {
  status: call('integrations:status').typed<[], IntegrationsView>(),
  connect: call('integrations:connect', 'serviceId', 'options').typed<
    [id: string, options?: ConnectOptions],
    IntegrationAnswer
  >(),
  key: call('integrations:key', 'serviceId', 'key').typed<[id: string, key: string], IntegrationAnswer>(),
  /** Sets a service's own credentials, by the names that its `toSet` gives. For the local API only. */
  setUp: call('integrations:set-up', 'values').typed<
    [values: Readonly<Record<string, string>>],
    IntegrationAnswer
  >(),
  disconnect: call('integrations:disconnect', 'serviceId', 'options').typed<
    [id: string, options?: { account?: string }],
    IntegrationAnswer
  >(),
  cancel: call('integrations:cancel').typed<[], IntegrationsView>(),
  check: call('integrations:check').typed<[], GoogleCheck & { view: IntegrationsView }>(),
  onChanged: subscription('integrations:changed').typed<[view: IntegrationsView]>(),
};

export const integrationsHub = {
  comeBack: call('hub:come-back').typed<[], boolean>(),
  open: call('hub:open', 'url').typed<[url: string], OpenedAddress>(),
  openInBrowser: call('hub:open-in-browser', 'browserId', 'url').typed<
    [browserId: string, url: string],
    OpenedAddress
  >(),
  explore: call('hub:explore', 'connectorId').typed<[id: string], ConnectorView[]>(),
};

export const googleDocs = {
  save: call('gdocs:save', 'request').typed<
    [request: { markdown: string; title?: string; document?: string; append?: boolean }],
    SaveOutcome
  >(),
  read: call('gdocs:read', 'request').typed<
    [request: { document?: string; name?: string; latest?: boolean; aloud?: boolean }],
    FindOutcome
  >(),
};

export const mcpConnectors = {
  list: call('mcp:connectors').typed<[], ConnectorView[]>(),
  add: call('mcp:add', 'request').typed<[request: NewConnector], ConnectorAnswer>(),
  signIn: call('mcp:sign-in', 'request').typed<
    [request: { id: string; clientId?: string; clientSecret?: string }],
    ConnectorAnswer
  >(),
  signOut: call('mcp:sign-out', 'connectorId').typed<[id: string], ConnectorView[]>(),
  setKey: call('mcp:set-key', 'request').typed<[request: { id: string; apiKey: string }], ConnectorView[]>(),
  setTool: call('mcp:tool', 'request').typed<
    [request: { id: string; tool: string; enabled?: boolean; ask?: boolean }],
    ConnectorView[]
  >(),
  toggle: call('mcp:toggle', 'request').typed<[request: { id: string; enabled: boolean }], ConnectorView[]>(),
  remove: call('mcp:remove', 'connectorId').typed<[id: string], ConnectorView[]>(),
};

export const claudeAccess = {
  get: call('claude:get').typed<[], ClaudeAccessState>(),
  createToken: call('claude:create-token', 'request').typed<[request: KeyRequest], KeyResult>(),
  revokeToken: call('claude:revoke-token', 'tokenId').typed<[id: string], RevokeResult>(),
  revokeApp: call('claude:revoke-app', 'appId').typed<[id: string], RevokeResult>(),
  set: call('claude:set', 'patch').typed<[patch: AccessPatch], ClaudeAccessState>(),
};
