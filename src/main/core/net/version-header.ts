// Marks every request to the product API with the program's version, and hears the server demand a newer one.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { logger } from '../log/logger.ts';
import { readAnswer } from './answers.ts';

const log = logger('update');

const VERSION_HEADER = 'x-dorvane-version';
const UPGRADE_REQUIRED = 426;

type UpgradeHandler = (minAppVersion: string | null) => void;

let uninstall: Unsubscribe | undefined;

/** Wraps the global `fetch`, once. */
export function installApiVersionHeader(
  origin: () => string,
  version: string,
  onUpgrade: UpgradeHandler,
): Unsubscribe {
  if (uninstall) return uninstall;
  const plainFetch = globalThis.fetch;

  globalThis.fetch = async (input, init) => {
    const request = input instanceof Request ? input : undefined;
    const url = input instanceof Request ? input.url : input.toString();
    if (!url.startsWith(`${origin().replace(/\/+$/, '')}/`)) return plainFetch(input, init);

    const headers = new Headers(init?.headers ?? request?.headers);
    if (!headers.has(VERSION_HEADER)) headers.set(VERSION_HEADER, version);
    const response = await plainFetch(input, { ...init, headers });
    if (response.status === UPGRADE_REQUIRED) void reportUpgrade(response.clone(), onUpgrade);
    return response;
  };

  uninstall = () => {
    globalThis.fetch = plainFetch;
    uninstall = undefined;
  };
  return uninstall;
}

async function reportUpgrade(response: Response, onUpgrade: UpgradeHandler): Promise<void> {
  const { minAppVersion } = await readAnswer(response);
  try {
    onUpgrade(typeof minAppVersion === 'string' ? minAppVersion : null);
  } catch (error) {
    log.error('the 426 handler threw:', error);
  }
}
