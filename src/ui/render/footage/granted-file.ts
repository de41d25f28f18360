// One of the user's files, at the address that the main process has granted.
import type { Source } from 'mediabunny';

/** Of what was read. It is read again as quickly as it was the first time. */
const MOST_KEPT = 8 * 1024 * 1024;

export const grantedFile =
  (address: string) =>
  ({ UrlSource }: typeof import('mediabunny')): Source =>
    // It lies on this computer, so a failed read will not get better.
    new UrlSource(address, { getRetryDelay: () => null, maxCacheSize: MOST_KEPT });
