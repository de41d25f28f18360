// Once the helper is listed in the store, an installed program accepts only that copy.
import { platform } from '../../../../platform/current.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { CHROME_STORE_ORIGIN } from '../../../../shared/browser/helper-guide.ts';
import { logger } from '../../../core/log/logger.ts';
import { siteOrigin } from '../../../core/net/addresses.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';

const LOOKUP_TIMEOUT_MS = 5000;

let address: string | null = null;
let nextLookupAt = 0;
let toldToReinstall = false;

/** The helper's store page, or null when there is none or the site does not say. */
export async function storeListing(): Promise<string | null> {
  if (Date.now() < nextLookupAt) return address;
  try {
    const response = await fetch(`${siteOrigin()}/api/chrome-helper`, {
      signal: AbortSignal.timeout(LOOKUP_TIMEOUT_MS),
    });
    const listed = response.ok ? asString(asRecord(await response.json()).storeUrl) : '';
    address = listed.startsWith(`${CHROME_STORE_ORIGIN}/detail/`) ? listed : null;
    nextLookupAt = Date.now() + HOUR_MS;
  } catch {
    nextLookupAt = Date.now() + MINUTE_MS;
  }
  return address;
}

const inWords = wordedBy({
  'Install Dorvane from the Chrome Web Store': 'ثبّت Dorvane من Chrome Web Store',
  'The copy loaded from a folder no longer connects. Click to add the official one — your browsers stay signed in.':
    'النسخة المحمّلة من مجلد لم تعد تتصل. انقر لإضافة النسخة الرسمية، وتبقى متصفحاتك مسجلة الدخول.',
});

export function tellToReinstall(storeUrl: string): void {
  const { notifications, shell } = platform();
  if (toldToReinstall || !notifications.isSupported()) return;
  toldToReinstall = true;
  notifications.show({
    title: inWords('Install Dorvane from the Chrome Web Store'),
    body: inWords(
      'The copy loaded from a folder no longer connects. Click to add the official one — your browsers stay signed in.',
    ),
    onClick() {
      shell.openExternal(storeUrl).catch((error: unknown) => {
        logger('bridge').warn('could not open the store page:', error);
      });
    },
  });
}

export function forgetStoreListing(): void {
  address = null;
  nextLookupAt = 0;
  toldToReinstall = false;
}
