// The served model routes, which are fetched and cached together with the term libraries.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { call } from '../../../core/account/api-call.ts';
import { logger } from '../../../core/log/logger.ts';
import { applyRouteConfig, routes } from '../../../core/routes/route-table.ts';
import { readCopy, TIMEOUT_MS, writeCopy } from './cache.ts';

const log = logger('routing');

const ROUTES_FILE = 'routes.json';

function adopt(config: unknown, source: string): boolean {
  if (!applyRouteConfig(config).applied) return false;
  const { version, dictationCleanup, editCleanup, agentDeepseek, agentPlanner } = routes();
  log.info(
    `v${version} from ${source}: dictation ${dictationCleanup.join(' > ')}, edits ${editCleanup.join(' > ')}, ` +
      `agent ${agentDeepseek} / ${agentPlanner}`,
  );
  return true;
}

export function loadCachedRoutes(): void {
  try {
    adopt(readCopy(ROUTES_FILE), 'disk');
  } catch (error) {
    log.warn('the copy on disk was unreadable — using the built-in order:', error);
  }
}

export async function fetchRoutes(): Promise<void> {
  try {
    const response = await call(`/api/config/routes?have=${routes().version}`, {}, TIMEOUT_MS);
    const text = await response.text();
    if (response.ok && adopt(JSON.parse(text), 'the server')) writeCopy(ROUTES_FILE, text);
  } catch (error) {
    log.warn(`could not refresh — keeping v${routes().version}:`, errorMessage(error));
  }
}
