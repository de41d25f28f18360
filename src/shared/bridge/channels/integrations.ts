// Channels of connected services and tool servers.
import { call, subscription } from '../member.ts';

export const integrations = {
  status: call('integrations:status'),
  connect: call('integrations:connect', 'serviceId', 'options'),
  key: call('integrations:key', 'serviceId', 'key'),
  disconnect: call('integrations:disconnect', 'serviceId', 'options'),
  cancel: call('integrations:cancel'),
  check: call('integrations:check'),
  onChanged: subscription('integrations:changed'),
};

export const integrationsHub = {
  comeBack: call('hub:come-back'),
  open: call('hub:open', 'url'),
  openInBrowser: call('hub:open-in-browser', 'browserId', 'url'),
  explore: call('hub:explore', 'connectorId'),
};

export const googleDocs = {
  save: call('gdocs:save', 'request'),
  read: call('gdocs:read', 'request'),
};

export const mcpConnectors = {
  list: call('mcp:connectors'),
  add: call('mcp:add', 'request'),
  signIn: call('mcp:sign-in', 'request'),
  signOut: call('mcp:sign-out', 'connectorId'),
  setKey: call('mcp:set-key', 'request'),
  setTool: call('mcp:tool', 'request'),
  toggle: call('mcp:toggle', 'request'),
  remove: call('mcp:remove', 'connectorId'),
};

export const claudeAccess = {
  get: call('claude:get'),
  createToken: call('claude:create-token', 'request'),
  revokeToken: call('claude:revoke-token', 'tokenId'),
  revokeApp: call('claude:revoke-app', 'appId'),
  set: call('claude:set', 'patch'),
};
