// Connecting the other services: on a consent page of their own, through a link, or by a pasted key.
import { platform } from '../../../../platform/current.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { type ConnectorService, SERVICES } from '../../../../shared/connections/catalogue.ts';
import { said } from '../../../../shared/language/said.ts';
import { openableUrl } from '../../../core/net/addresses.ts';
import { jsonRequest } from '../../../core/net/answers.ts';
import { setConnected } from '../connected-set.ts';
import { isConsentUrlFor } from '../services/consent.ts';
import { askServer, CHANGE_TIMEOUT_MS, type Outcome, START_TIMEOUT_MS } from './ask-server.ts';
import { ConnectWatch, type OnConnected } from './connect-watch.ts';
import { noteServiceDisconnected } from './status.ts';

const watches = new Map<ConnectorService, ConnectWatch>();

/** Google's own watch keeps running. */
export function cancelServiceWatches(): void {
  for (const watch of watches.values()) watch.stop();
  watches.clear();
}

function watchFor(id: ConnectorService): ConnectWatch {
  const watch = watches.get(id) ?? new ConnectWatch();
  watches.set(id, watch);
  return watch;
}

const nameOf = (id: ConnectorService) => ({ label: SERVICES[id].label });
const unreachable = (id: ConnectorService) => `${id}: the server could not be reached`;

/** Gives Telegram's link, to be opened or scanned. */
export function connectService(
  id: ConnectorService,
  onDone: OnConnected,
  { shop }: { shop?: string } = {},
): Promise<Outcome & { url?: string }> {
  const query = shop ? `?shop=${encodeURIComponent(shop)}` : '';
  return askServer(
    `/api/integrations/${id}/start${query}`,
    {},
    START_TIMEOUT_MS,
    unreachable(id),
    async ({ ok, message, answer }): Promise<Outcome & { url?: string }> => {
      const url = asString(answer.url);
      if (!ok || !url)
        return {
          ok: false,
          message: message || said('{label} could not be connected right now.', nameOf(id)),
        };
      if (!isConsentUrlFor(id, url))
        return { ok: false, message: said('The server answered with an unexpected address.') };
      if (id !== 'telegram') await platform().shell.openExternal(openableUrl(url));
      watchFor(id).start((status) => status.services[id]?.connected === true, onDone);
      if (id !== 'telegram') return { ok: true, message: said('Finish connecting in your browser.') };
      return {
        ok: true,
        message: said('Scan the code with your phone, or open Telegram on this computer, then press Start.'),
        url,
      };
    },
  );
}

/** The key is neither logged nor kept here. */
export function connectServiceKey(id: ConnectorService, key: string): Promise<Outcome> {
  return askServer(
    `/api/integrations/${id}/key`,
    jsonRequest({ key }),
    CHANGE_TIMEOUT_MS,
    unreachable(id),
    ({ ok, message }) => {
      if (ok) setConnected(id, true);
      const usual = ok
        ? said('{label} is connected.', nameOf(id))
        : said('{label} could not be connected.', nameOf(id));
      return { ok, message: message || usual };
    },
  );
}

export function disconnectService(id: ConnectorService): Promise<Outcome> {
  return askServer(
    `/api/integrations/${id}`,
    { method: 'DELETE' },
    CHANGE_TIMEOUT_MS,
    unreachable(id),
    ({ ok, message }) => {
      if (ok) {
        setConnected(id, false);
        noteServiceDisconnected(id);
      }
      const usual = ok
        ? said('{label} is disconnected.', nameOf(id))
        : said('{label} could not be disconnected.', nameOf(id));
      return { ok, message: message || usual };
    },
  );
}
