// Tests every product of every connected account with one small read.
import { asRecord } from '../../../src/shared/basics/records.ts';
import { GOOGLE_PRODUCTS, type GoogleProduct } from '../../../src/shared/connections/catalogue.ts';
import { said, type Said, sentence } from '../../../src/shared/language/said.ts';
import type { ServerContext } from '../../context.ts';
import { Refused } from '../../http/route.ts';
import type { ServiceRequest } from '../connector.ts';
import { relayCall } from '../relay.ts';
import { googleConnector } from './connector.ts';
import type { GoogleAccount } from './grants.ts';

interface ProductState {
  state: 'connected' | 'reconnect' | 'not_connected' | 'error';
  message?: string;
  said?: Said;
}

/** Docs and Sheets can list nothing, so they are asked for a file that is not there. */
const NO_SUCH_FILE = 'dorvane-connection-test';

const SMALLEST_READ: Record<GoogleProduct, ServiceRequest> = {
  calendar: { path: '/calendars/primary/events', query: { maxResults: 1 } },
  gmail: { path: '/users/me/profile' },
  meet: { path: '/conferenceRecords', query: { pageSize: 1 } },
  docs: { path: `/documents/${NO_SUCH_FILE}` },
  sheets: { path: `/spreadsheets/${NO_SUCH_FILE}` },
  drive: { path: '/files', query: { pageSize: 1 } },
};

async function checkProduct(
  product: GoogleProduct,
  { account, products, reconnect }: GoogleAccount,
  context: ServerContext,
  signal: AbortSignal,
): Promise<ProductState> {
  if (!products.includes(product)) return { state: 'not_connected' };
  if (reconnect) return { state: 'reconnect' };
  const request = { api: product, account, ...SMALLEST_READ[product] };
  try {
    const { ok, status, body } = await relayCall(googleConnector, {
      request,
      context,
      read: context.variables(),
      signal,
    });
    if (ok || status === 404) return { state: 'connected' };
    const { message } = asRecord(asRecord(body).error);
    const own = typeof message === 'string' ? message : said('Google answered {status}.', { status });
    return { state: 'error', ...sentence(own) };
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    return error.code === 'not_connected'
      ? { state: 'reconnect' }
      : { state: 'error', ...sentence(error.said) };
  }
}

export async function checkAccounts(context: ServerContext, signal: AbortSignal) {
  const accounts = await Promise.all(
    context.google.accounts().map(async (entry) => {
      const states = await Promise.all(
        GOOGLE_PRODUCTS.map(
          async (product) => [product, await checkProduct(product, entry, context, signal)] as const,
        ),
      );
      const works = states.every(([, { state }]) => state === 'connected' || state === 'not_connected');
      return {
        id: entry.id,
        account: entry.account,
        state: works ? 'ok' : 'attention',
        products: Object.fromEntries(states),
      };
    }),
  );
  return { checkedAt: new Date().toISOString(), accounts };
}
