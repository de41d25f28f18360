// Small routes that keep the program's background work quiet and truthful.
import { WARM_PATH } from '../../src/main/core/net/warmer.ts';
import { readSyncAnswer } from '../../src/shared/account/sync.ts';
import { json, type Route } from '../http/route.ts';

/** Nothing can arrive at a server that only this computer reaches. */
const NOTHING_WAITS = readSyncAnswer({}, null);

export const SERVICE_ROUTES: readonly Route[] = [
  { method: 'GET', path: WARM_PATH, access: 'anyone', answer: () => ({ status: 204 }) },
  { method: 'GET', path: '/api/sync', access: 'signed-in', answer: () => json(NOTHING_WAITS) },
  // A copy that runs on its own publishes no releases.
  { method: 'GET', path: '/updates/latest.json', access: 'anyone', answer: () => json({ available: false }) },
  // The install count. There is nobody to tell, so it ends here.
  { method: 'POST', path: '/api/beacon', access: 'anyone', answer: () => ({ status: 204 }) },
];
