// Small routes that keep the program's background work quiet and truthful.
import { WARM_PATH } from '../../src/main/core/net/warmer.ts';
import { readSyncAnswer } from '../../src/shared/account/sync.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, type Reply, type Route } from '../http/route.ts';

/** Only the user's own bot, and assistants on this computer, can bring anything to a server that nobody else reaches. */
async function whatWaits(
  _request: ApiRequest,
  { telegram, accessKeys, jobDesk }: ServerContext,
): Promise<Reply> {
  const bot = await telegram.open();
  const claude = { active: accessKeys.list().length > 0, pending: jobDesk.pending };
  return json(readSyncAnswer({ telegram: bot?.sync(), claude }, null));
}

export const SERVICE_ROUTES: readonly Route[] = [
  { method: 'GET', path: WARM_PATH, access: 'anyone', answer: () => ({ status: 204 }) },
  { method: 'GET', path: '/api/sync', access: 'signed-in', answer: whatWaits },
  // A copy that runs on its own publishes no releases.
  { method: 'GET', path: '/updates/latest.json', access: 'anyone', answer: () => json({ available: false }) },
  // The install count. There is nobody to tell, so it ends here.
  { method: 'POST', path: '/api/beacon', access: 'anyone', answer: () => ({ status: 204 }) },
];
