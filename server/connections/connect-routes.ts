// Calls to connected services: the program names the service, and the table of connectors says how it is reached.
import { isConnectorService, SERVICES } from '../../src/shared/connections/catalogue.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, Refused, type Reply, type Route } from '../http/route.ts';
import { type Connector, type ConnectorCall, notConnected, setUpFirst } from './connector.ts';
import { CONNECTORS } from './connectors.ts';
import { refusesCredentials } from './refused-credentials.ts';
import { relayCall } from './relay.ts';

const CONNECT_PATH = '/api/connect/';

export function missingVariables({ variables }: Connector, read: ConnectorCall['read']): string[] {
  return variables.filter((name) => !read(name));
}

async function connect(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const id = request.url.pathname.slice(CONNECT_PATH.length);
  const connector = CONNECTORS.get(id);
  if (!connector) {
    if (isConnectorService(id)) throw notConnected("Dorvane's local server cannot connect this service.");
    throw new Refused(404, "Dorvane's local server knows no such service.");
  }
  const read = context.variables();
  const missing = missingVariables(connector, read);
  if (missing.length > 0)
    throw notConnected(setUpFirst(isConnectorService(id) ? SERVICES[id].label : 'Google'));
  const call = { request: await request.json(), context, read, signal: request.signal };
  const answer = await relayCall(connector, call);
  // Google and the Telegram bot know by themselves whether they are connected.
  if (isConnectorService(id) && id !== 'telegram') {
    const isRefused = refusesCredentials(answer);
    context.refusedCredentials.note(id, connector, read, isRefused);
    if (isRefused) throw notConnected(`${SERVICES[id].label} refused the credentials that are set for it.`);
  }
  return json(answer);
}

export const CONNECT_ROUTES: readonly Route[] = [
  { method: 'POST', path: `${CONNECT_PATH}*`, access: 'signed-in', answer: connect },
];
