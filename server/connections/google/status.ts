// How the user's Google accounts stand, as the program is told.
import { GOOGLE_PRODUCTS } from '../../../src/shared/connections/catalogue.ts';
import type { ServerContext } from '../../context.ts';
import { GOOGLE_CLIENT_VARIABLES, MAX_GOOGLE_ACCOUNTS } from './grants.ts';

export function googleStatus({ google, variables }: ServerContext) {
  const read = variables();
  const toSet = GOOGLE_CLIENT_VARIABLES.filter((name) => !read(name));
  const available = toSet.length === 0;
  const accounts = available ? google.accounts() : [];
  const products = GOOGLE_PRODUCTS.map((product) => {
    const granted = accounts.filter((entry) => entry.products.includes(product));
    const usable = granted.find(({ reconnect }) => !reconnect);
    const state = usable ? 'connected' : granted.length > 0 ? 'reconnect' : 'not_connected';
    return [product, { connected: usable !== undefined, account: (usable ?? granted[0])?.account, state }];
  });
  return {
    available,
    ...(!available && { toSet }),
    maxAccounts: MAX_GOOGLE_ACCOUNTS,
    accounts,
    ...Object.fromEntries(products),
  };
}
