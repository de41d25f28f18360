// Which services are set up and connected, and connecting and disconnecting them. A service whose token the user set is
// connected as long as it is set, so there is nothing to start here.
import { isDateAgreed } from '../../src/main/core/net/network-date.ts';
import {
  type ConnectorService,
  CONNECTOR_SERVICES,
  isConnectorService,
  SERVICES,
} from '../../src/shared/connections/catalogue.ts';
import { said, sentence } from '../../src/shared/language/said.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, Refused, type Reply, type Route } from '../http/route.ts';
import { missingVariables } from './connect-routes.ts';
import { type Connector, type ConnectorCall, type ConnectorState, setUpFirst } from './connector.ts';
import { CONNECTORS } from './connectors.ts';
import { googleStatus } from './google/status.ts';

const STATUS_PATH = '/api/integrations';

interface ConnectorStatus extends ConnectorState {
  available: boolean;
  /** What to set before it is available. */
  toSet?: string[];
}

async function statusOf(
  id: ConnectorService,
  call: Pick<ConnectorCall, 'context' | 'read'>,
): Promise<ConnectorStatus> {
  const connector = CONNECTORS.get(id);
  if (!connector) return { available: false, connected: false, account: null };
  const toSet = missingVariables(connector, call.read);
  if (toSet.length > 0) return { available: false, connected: false, account: null, toSet };
  if (call.context.refusedCredentials.has(id, connector, call.read))
    return { available: false, connected: false, account: null, toSet: [...connector.variables] };
  return { available: true, ...((await connector.status?.(call)) ?? { connected: true, account: null }) };
}

async function status(_request: ApiRequest, context: ServerContext): Promise<Reply> {
  // By a clock that is a year ahead, every connection would be idle.
  if (isDateAgreed()) void context.google.sweepIdle();
  const read = context.variables();
  const connectors = await Promise.all(
    CONNECTOR_SERVICES.map(async (id) => [id, await statusOf(id, { context, read })]),
  );
  return json({
    google: googleStatus(context),
    connectors: Object.fromEntries(connectors),
    github: { clientId: read('DORVANE_GITHUB_CLIENT_ID') },
  });
}

/** The connector that a path names, as in "/api/integrations/slack/start". */
function connectorIn({ url }: ApiRequest): { id: ConnectorService; connector: Connector; action: string } {
  const [id = '', action = ''] = url.pathname.slice(STATUS_PATH.length + 1).split('/');
  const connector = isConnectorService(id) && CONNECTORS.get(id);
  if (!isConnectorService(id) || !connector)
    throw new Refused(404, said('Dorvane cannot connect {label}.', { label: id }));
  return { id, connector, action };
}

async function start(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { id, connector, action } = connectorIn(request);
  if (action !== 'start' && action !== 'key') throw new Refused(404, 'There is no such action.');
  const { label } = SERVICES[id];
  const read = context.variables();
  const toSet = missingVariables(connector, read);
  if (toSet.length > 0) throw new Refused(409, setUpFirst(label));
  if (action === 'start' && connector.start)
    return json(
      await connector.start({ request: Object.fromEntries(request.url.searchParams), context, read }),
    );
  if (context.refusedCredentials.has(id, connector, read))
    throw new Refused(
      409,
      said('{label} refused its credentials. Enter new ones on the Integrations page.', { label }),
    );
  throw new Refused(409, said('{label} is connected already.', { label }));
}

async function disconnect(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { id, connector } = connectorIn(request);
  const read = context.variables();
  if (connector.disconnect) return json(sentence(await connector.disconnect({ context, read })));
  const { label } = SERVICES[id];
  const isSet = (name: string) => context.variables()(name) !== '';
  const set = connector.variables.filter(isSet);
  if (set.length === 0) return json(sentence(said('{label} is not connected.', { label })));
  context.saveVariables(Object.fromEntries(set.map((name) => [name, ''])));
  const fixed = set.filter(isSet);
  if (fixed.length === 0) return json(sentence(said('{label} is disconnected.', { label })));
  throw new Refused(
    409,
    said('To disconnect {label}, remove {names} from the environment, which sets it.', {
      label,
      names: fixed.join(', '),
    }),
  );
}

export const STATUS_ROUTES: readonly Route[] = [
  { method: 'GET', path: STATUS_PATH, access: 'signed-in', answer: status },
  { method: 'GET', path: `${STATUS_PATH}/*`, access: 'signed-in', answer: start },
  { method: 'POST', path: `${STATUS_PATH}/*`, access: 'signed-in', answer: start },
  { method: 'DELETE', path: `${STATUS_PATH}/*`, access: 'signed-in', answer: disconnect },
];
