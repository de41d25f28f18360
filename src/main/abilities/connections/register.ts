// The user's connected services: their accounts, the calls that reach them, and what the agent is told of them.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { isLiveService, SERVICE_ORDER, SERVICES } from '../../../shared/connections/catalogue.ts';
import { type ServiceEntry, servicesLink } from '../../agent/loop/links.ts';
import { googleDocsService } from '../../agent/safety/editing/doc-text.ts';
import { ownTool } from '../../agent/tools/registry.ts';
import { connectedServices } from '../../core/account/slots.ts';
import { usesLocalApi } from '../../core/net/addresses.ts';
import { serviceCall } from './calls/service-call.ts';
import { connectedNames, isConnected } from './connected-set.ts';
import { cancelGithubConnect } from './github/connection.ts';
import { accountsLine, isGoogleDataTool } from './google/accounts.ts';
import { forgetIntegrationStatus } from './google/connecting.ts';
import { forgetIntegrations, registerIntegrationIpc } from './handlers.ts';
import { registerIntegrationHub } from './hub/hub.ts';
import { cancelServiceWatches } from './status/service-connect.ts';
import { freshIntegrationStatus, googleAccounts, integrationStatus } from './status/status.ts';
import { buildView } from './view.ts';

/** A service whose own key the user set is theirs to use, whether or not it gets a card. */
function catalogue(): ServiceEntry[] {
  return SERVICE_ORDER.map((id) => {
    const { label, browser, tools } = SERVICES[id];
    const built = tools.filter((name) => ownTool(name));
    const isOffered = isLiveService(id) || (usesLocalApi() && isConnected(id));
    return { id, label, browser, tools: built, live: isOffered && built.length > 0 };
  });
}

export function registerConnections(): Unsubscribe {
  registerIntegrationIpc();
  registerIntegrationHub();
  const undos = [
    connectedServices.fill({ connectedNames, forgetIntegrations }),
    googleDocsService.fill((request, signal) => serviceCall('google', request, signal)),
    servicesLink.fill({
      catalogue,
      isConnected,
      freshIntegrationStatus: () => freshIntegrationStatus(),
      googleAccountsLine: () => accountsLine(googleAccounts()),
      isGoogleDataTool,
    }),
  ];
  return combinedUndo(undos);
}

/** Learns early what is connected, for the agent's first run. */
export async function startConnections(): Promise<void> {
  buildView(await integrationStatus());
}

export function stopConnections(): void {
  cancelGithubConnect();
  cancelServiceWatches();
  forgetIntegrationStatus();
}
