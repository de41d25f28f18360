// Bridge handlers of the Integrations page: every answer carries the view as it is after the action.
import type { AppWindow } from '../../../platform/windows.ts';
import { asRecord, asString, asTrimmed, type UnknownRecord } from '../../../shared/basics/records.ts';
import {
  isConnectorService,
  isGoogleProduct,
  isLiveService,
  isLocalService,
  SERVICES,
} from '../../../shared/connections/catalogue.ts';
import type { IntegrationAnswer, IntegrationsView } from '../../../shared/connections/view.ts';
import { said } from '../../../shared/language/said.ts';
import { handle, handleWithCaller } from '../../core/bridge/handle.ts';
import { broadcastAll } from '../../core/bridge/push.ts';
import { saveVariables } from '../../core/account/local-api/save-variables.ts';
import { usesLocalApi } from '../../core/net/addresses.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { clearConnected } from './connected-set.ts';
import { cancelGithubConnect, connectGithub, disconnectGithub } from './github/connection.ts';
import { isAddress } from './google/accounts.ts';
import {
  checkGoogleConnection,
  connectGoogle,
  disconnectGoogle,
  forgetIntegrationStatus,
  pageIntegrationStatus,
} from './google/connecting.ts';
import { forgetObsidianVault, obsidianVault, pickObsidianVault } from './obsidian/vault.ts';
import type { Outcome } from './status/ask-server.ts';
import {
  cancelServiceWatches,
  connectService,
  connectServiceKey,
  disconnectService,
} from './status/service-connect.ts';
import { integrationStatus, readIntegrationStatus } from './status/status.ts';
import { buildView } from './view.ts';

export async function announceConnections(): Promise<void> {
  broadcastAll('integrations:changed', buildView(await integrationStatus()));
}

const onChange = () => void announceConnections();

async function withView<Result extends Outcome>(
  action: Result | Promise<Result>,
): Promise<Result & { view: IntegrationsView }> {
  const result = await action;
  // Not a read that began before the action.
  return { ...result, view: buildView(await readIntegrationStatus()) };
}

async function startGithub(): Promise<Outcome> {
  // It brings the client id.
  buildView(await integrationStatus());
  const { error, pending } = await connectGithub(onChange);
  if (error) return { ok: false, message: error };
  if (!pending) return { ok: true };
  return {
    ok: true,
    message: said('Enter {code} on the GitHub page that just opened.', { code: pending.userCode }),
  };
}

function connect(
  id: string,
  { chooseAccount, addAccount, shop }: UnknownRecord,
  caller: AppWindow | undefined,
): Outcome | Promise<Outcome> {
  if (id === 'github') return startGithub();
  if (id.startsWith('google:') || isGoogleProduct(id)) {
    const products = id.replace('google:', '').split(',').filter(isGoogleProduct);
    if (products.length === 0) return { ok: false, message: said('Tick at least one Google product.') };
    const choices = { chooseAccount: chooseAccount === true, addAccount: addAccount === true };
    return connectGoogle(onChange, products.join(','), choices);
  }
  if (!isLiveService(id))
    return {
      ok: false,
      message: said('There is nothing to connect for that. The agent uses it in your own browser or app.'),
    };
  if (isLocalService(id)) return pickObsidianVault(caller);
  if (!isConnectorService(id))
    return { ok: false, message: said('"{id}" is not something Dorvane can connect.', { id }) };
  const { how, label } = SERVICES[id];
  if (how === 'key') return { ok: false, message: said('{label} is connected by pasting a key.', { label }) };
  return connectService(id, onChange, { shop: asString(shop) || undefined });
}

function connectKey(id: string, key: string): Outcome | Promise<Outcome> {
  if (isConnectorService(id) && isLiveService(id) && SERVICES[id].how === 'key')
    return connectServiceKey(id, key);
  return { ok: false, message: said('"{id}" is not connected with a key.', { id }) };
}

/** The variables of a service, as the local API names those that it lacks. */
function setUp(values: UnknownRecord): Outcome {
  const given = Object.entries(values).map(([name, value]) => [name, asTrimmed(value)]);
  if (!usesLocalApi() || given.length === 0 || given.some(([, value]) => !value))
    return { ok: false, message: said('Fill in every field.') };
  saveVariables(dataPath(), Object.fromEntries(given));
  return { ok: true };
}

function disconnect(id: string, { account }: UnknownRecord): Outcome | Promise<Outcome> {
  const address = asTrimmed(account);
  if (id === 'google' || isGoogleProduct(id))
    return disconnectGoogle(isAddress(address) ? address : undefined);
  if (id === 'github') return disconnectGithub();
  if (isLocalService(id)) return forgetObsidianVault();
  if (isConnectorService(id)) return disconnectService(id);
  return { ok: false, message: said('"{id}" is not connected.', { id }) };
}

/** The user signed out, or deleted the account. */
export function forgetIntegrations(): void {
  cancelServiceWatches();
  forgetIntegrationStatus();
  disconnectGithub();
  clearConnected();
  // The vault belongs to this computer, so it is put back.
  obsidianVault();
  onChange();
}

export function registerIntegrationIpc(): void {
  handle('integrations:status', async () => buildView(await pageIntegrationStatus()));
  handleWithCaller('integrations:connect', (caller, id, options): Promise<IntegrationAnswer> =>
    withView(connect(asString(id), asRecord(options), caller)),
  );
  handle('integrations:key', (id, key) => withView(connectKey(asString(id), asString(key))));
  handle('integrations:set-up', (values) => withView(setUp(asRecord(values))));
  handle('integrations:disconnect', (id, options) => withView(disconnect(asString(id), asRecord(options))));
  handle('integrations:check', () => withView(checkGoogleConnection()));
  handle('integrations:cancel', async () => {
    cancelGithubConnect();
    cancelServiceWatches();
    return buildView(await integrationStatus());
  });
}
