// Connecting Google's products on one consent, and ending and testing the connection.
import { platform } from '../../../../platform/current.ts';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { isGoogleProduct } from '../../../../shared/connections/catalogue.ts';
import {
  type ConnectOptions,
  type GoogleCheck,
  readCheckAccount,
} from '../../../../shared/connections/view.ts';
import { said } from '../../../../shared/language/said.ts';
import { openableUrl } from '../../../core/net/addresses.ts';
import { isConsentUrlFor } from '../services/consent.ts';
import { askServer, CHANGE_TIMEOUT_MS, type Outcome, START_TIMEOUT_MS } from '../status/ask-server.ts';
import { ConnectWatch, type OnConnected } from '../status/connect-watch.ts';
import {
  forgetStatus,
  type IntegrationStatus,
  isProductConnected,
  lastIntegrationStatus,
  noteGoogleDisconnected,
  readIntegrationStatus,
  recentIntegrationStatus,
} from '../status/status.ts';

const CHECK_TIMEOUT_MS = 30 * SECOND_MS;
const PAGE_MAX_AGE_MS = 2 * MINUTE_MS;

const GOOGLE = { label: 'Google' };

const watch = new ConnectWatch();

/** The status for a page: always a new one while a consent is open. */
export function pageIntegrationStatus(): Promise<IntegrationStatus> {
  return recentIntegrationStatus(watch.isRunning ? 0 : PAGE_MAX_AGE_MS);
}

export function forgetIntegrationStatus(): void {
  watch.stop();
  forgetStatus();
}

function grantAccount({ services }: IntegrationStatus, products: readonly string[]): string | null {
  const held = products.filter(isGoogleProduct).map((id) => services[id]?.account);
  return held.find(Boolean) ?? null;
}

/** Whether a consent has brought what it was opened for. */
function googleConnectDone(
  products: readonly string[],
  now: IntegrationStatus,
  before: IntegrationStatus | null,
  chooseAccount = false,
): boolean {
  if (products.length === 0 || !products.every((id) => isProductConnected(now, id))) return false;
  // Another account for products that were connected already shows only by its name.
  if (!chooseAccount || !before || !products.every((id) => isProductConnected(before, id))) return true;
  return grantAccount(now, products) !== grantAccount(before, products);
}

/** `scope` names the products, with commas between them. */
export async function connectGoogle(
  onDone: OnConnected,
  scope = 'calendar',
  { addAccount, chooseAccount }: ConnectOptions = {},
): Promise<Outcome> {
  const mode = addAccount ? '&account=add' : chooseAccount ? '&account=choose' : '';
  return askServer(
    `/api/integrations/google/start?scope=${scope}${mode}`,
    {},
    START_TIMEOUT_MS,
    'could not start the Google connect',
    async ({ ok, message, answer }) => {
      const url = asString(answer.url);
      if (!ok || !url)
        return { ok: false, message: message || said('{label} could not be connected right now.', GOOGLE) };
      if (!isConsentUrlFor('calendar', url))
        return { ok: false, message: said('The server answered with an unexpected address.') };
      const before = lastIntegrationStatus();
      await platform().shell.openExternal(openableUrl(url));

      const products = scope.split(',').filter(Boolean);
      const accountsBefore = before?.googleAccounts?.length ?? 0;
      watch.start(
        (now) =>
          addAccount
            ? (now.googleAccounts?.length ?? 0) > accountsBefore
            : googleConnectDone(products, now, before, chooseAccount),
        onDone,
      );
      return { ok: true, message: said('Finish connecting in your browser.') };
    },
  );
}

/** One account by its address, or all of Google. */
export function disconnectGoogle(account?: string): Promise<Outcome> {
  const query = account ? `?account=${encodeURIComponent(account)}` : '';
  return askServer(
    `/api/integrations/google${query}`,
    { method: 'DELETE' },
    CHANGE_TIMEOUT_MS,
    'could not disconnect Google',
    async ({ ok, message }) => {
      if (account) {
        await readIntegrationStatus();
        const usual = ok
          ? said('{label} is disconnected.', { label: account })
          : said('That account could not be disconnected.');
        return { ok, message: message || usual };
      }
      if (ok) noteGoogleDisconnected();
      const usual = ok
        ? said('{label} is disconnected.', GOOGLE)
        : said('{label} could not be disconnected.', { label: 'Google Calendar' });
      return { ok, message: message || usual };
    },
  );
}

export async function checkGoogleConnection(): Promise<GoogleCheck> {
  const result = await askServer(
    '/api/integrations/google/check',
    { method: 'POST' },
    CHECK_TIMEOUT_MS,
    'could not check Google',
    async ({ ok, message, answer }): Promise<Partial<GoogleCheck> & Outcome> => {
      await readIntegrationStatus();
      if (!ok) {
        const usual = said('Google could not be checked right now. Try again in a moment.');
        return { ok: false, message: message || usual };
      }
      const accounts = asList(answer.accounts);
      const works = accounts.every((entry) => asRecord(entry).state === 'ok');
      return {
        ok: works,
        message: !works
          ? said('Some Google products need attention — see below.')
          : accounts.length > 0
            ? said('Every connected Google product answered.')
            : said('No Google account is connected.'),
        checkedAt: asString(answer.checkedAt) || null,
        accounts: accounts.map(readCheckAccount),
      };
    },
  );
  return { checkedAt: null, accounts: [], ...result };
}
