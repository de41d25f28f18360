// What the Integrations page is shown, built from the last status.
import {
  GOOGLE_PRODUCTS,
  isGoogleProduct,
  isLiveService,
  isLocalService,
  SERVICE_ORDER,
  SERVICES,
  type ServiceId,
} from '../../../shared/connections/catalogue.ts';
import type { IntegrationRow, IntegrationsView } from '../../../shared/connections/view.ts';
import { credentials } from '../../core/account/credentials.ts';
import { usesLocalApi } from '../../core/net/addresses.ts';
import { githubStatus, setGithubClientId } from './github/connection.ts';
import { obsidianVault, obsidianVaultName } from './obsidian/vault.ts';
import type { IntegrationStatus } from './status/status.ts';

const ACCESS_ENDED = "Google ended Dorvane's access. Connect it again to keep using it.";

function obsidianRow(): IntegrationRow {
  const { id, label, how, connected, offer } = SERVICES.obsidian;
  const vault = obsidianVault();
  return {
    id,
    label,
    how,
    available: true,
    connected: vault !== null,
    account: obsidianVaultName(vault),
    detail: vault ? connected : offer,
  };
}

function rowOf(id: ServiceId, status: IntegrationStatus): IntegrationRow {
  if (isLocalService(id)) return obsidianRow();
  const { label, how, connected: use, offer } = SERVICES[id];
  const entry = status.services[id];
  const { connected, account } = entry ?? { connected: false, account: null };
  const reconnect = !connected && entry?.reconnect === true;
  return {
    id,
    label,
    how,
    available: entry?.available === true,
    connected,
    account,
    detail: connected ? use : reconnect ? ACCESS_ENDED : offer,
    ...(reconnect && { reconnect }),
    ...(entry?.toSet && { toSet: entry.toSet }),
  };
}

export function buildView(status: IntegrationStatus): IntegrationsView {
  setGithubClientId(status.githubClientId);
  const { available, googleAccounts = [], maxGoogleAccounts = 1 } = status;
  const { connected, account } = rowOf('calendar', status);
  const products = GOOGLE_PRODUCTS.map((id) => rowOf(id, status));
  const services = SERVICE_ORDER.filter((id) => isLiveService(id) && !isGoogleProduct(id));
  return {
    signedIn: credentials() !== null,
    calendar: { available, connected, account },
    github: githubStatus(),
    google: {
      available,
      account: products.find((row) => row.account)?.account ?? null,
      products,
      accounts: googleAccounts,
      canAdd: googleAccounts.length > 0 && googleAccounts.length < maxGoogleAccounts,
    },
    services: services.map((id) => rowOf(id, status)),
    local: usesLocalApi(),
  };
}
