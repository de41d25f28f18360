// Connecting Google accounts: the consent page, its way back, and ending and testing what was granted.
import { randomBytes } from 'node:crypto';
import { MINUTE_MS } from '../../../src/shared/basics/time.ts';
import { isGoogleProduct } from '../../../src/shared/connections/catalogue.ts';
import { PERMISSIONS_PAGE } from '../../../src/shared/connections/google-access.ts';
import { GOOGLE_SCOPES } from '../../../src/shared/connections/google-scopes.ts';
import { said, sentence } from '../../../src/shared/language/said.ts';
import type { ServerContext } from '../../context.ts';
import { type ApiRequest, json, Refused, type Reply, type Route } from '../../http/route.ts';
import { setUpFirst } from '../connector.ts';
import { checkAccounts } from './check.ts';
import {
  connectedPage,
  notConnectedPage,
  nothingGrantedPage,
  oldLinkPage,
  tooManyPage,
} from './consent-pages.ts';
import { MAX_GOOGLE_ACCOUNTS } from './grants.ts';
import { consentUrl, exchangeCode, GrantEnded, revoke } from './oauth.ts';
import { productsOf } from './products.ts';

const CALLBACK_PATH = '/api/integrations/google/callback';
const CONSENT_LIFE_MS = 10 * MINUTE_MS;

function start({ url }: ApiRequest, { google }: ServerContext): Reply {
  const client = google.client();
  if (!client) throw new Refused(409, setUpFirst('Google'));
  const asked = (url.searchParams.get('scope') ?? '').split(',').filter(isGoogleProduct);
  if (asked.length === 0) throw new Refused(400, said('Tick at least one Google product.'));
  const mode = url.searchParams.get('account');
  const accounts = google.accounts();
  if (mode === 'add' && accounts.length >= MAX_GOOGLE_ACCOUNTS)
    throw new Refused(409, said('At most {n} Google accounts can be connected.', { n: MAX_GOOGLE_ACCOUNTS }));

  // A new grant takes the old one's place, so it asks again for what the account has.
  const own = mode ? undefined : accounts[0];
  const products = new Set([...asked, ...(own?.products ?? [])]);
  const now = Date.now();
  for (const [state, { startedAt }] of google.consents)
    if (now - startedAt > CONSENT_LIFE_MS) google.consents.delete(state);
  const state = randomBytes(32).toString('base64url');
  const consent = {
    verifier: randomBytes(64).toString('base64url'),
    redirect: url.origin + CALLBACK_PATH,
    startedAt: now,
    asDefault: mode === 'choose',
  };
  google.consents.set(state, consent);
  return json({
    url: consentUrl(client, {
      ...consent,
      state,
      scopes: [...products].flatMap((product) => GOOGLE_SCOPES[product]),
      prompt: own ? 'consent' : 'consent select_account',
      hint: own?.account,
    }),
  });
}

/** The user's browser comes here from Google. */
async function callback({ url }: ApiRequest, { google }: ServerContext): Promise<Reply> {
  const state = url.searchParams.get('state') ?? '';
  const consent = google.consents.get(state);
  google.consents.delete(state);
  const client = google.client();
  if (!consent || !client || Date.now() - consent.startedAt > CONSENT_LIFE_MS) return oldLinkPage();
  const code = url.searchParams.get('code');
  if (!code) return nothingGrantedPage();
  try {
    const tokens = await exchangeCode(client, { ...consent, code });
    const grantsNothing = productsOf(tokens.scopes).length === 0;
    if (!grantsNothing && google.add(tokens, consent)) return connectedPage();
    // Revoking ends every grant of an account, so one that is connected already is left alone.
    if (!google.holds(tokens.owner)) await revoke(tokens.refresh);
    return grantsNothing ? nothingGrantedPage() : tooManyPage();
  } catch (error) {
    if (error instanceof GrantEnded) return oldLinkPage();
    if (error instanceof Refused) return notConnectedPage();
    throw error;
  }
}

async function disconnect({ url }: ApiRequest, { google }: ServerContext): Promise<Reply> {
  const account = url.searchParams.get('account')?.toLowerCase();
  const label = account ?? 'Google';
  const told = await google.remove(account);
  return json(
    sentence(
      told
        ? said('{label} is disconnected.', { label })
        : said(
            '{label} is disconnected here, but Google could not be told. Remove Dorvane at {address} too.',
            { label, address: PERMISSIONS_PAGE },
          ),
    ),
  );
}

const ROOT = '/api/integrations/google';

export const CONSENT_ROUTES: readonly Route[] = [
  { method: 'GET', path: `${ROOT}/start`, access: 'signed-in', answer: start },
  { method: 'GET', path: CALLBACK_PATH, access: 'anyone', answer: callback },
  { method: 'DELETE', path: ROOT, access: 'signed-in', answer: disconnect },
  {
    method: 'POST',
    path: `${ROOT}/check`,
    access: 'signed-in',
    answer: async (request, context) => json(await checkAccounts(context, request.signal)),
  },
];
