// Google as a row of the relay's table: which API and which account a call goes to.
import { outsideAddress } from '../../../src/main/core/net/addresses.ts';
import { asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { Refused } from '../../http/route.ts';
import type { Connector, ConnectorCall } from '../connector.ts';
import { GOOGLE_CLIENT_VARIABLES } from './grants.ts';
import { GOOGLE_APIS } from './products.ts';

function apiOf({ api }: UnknownRecord) {
  const name = asString(api);
  if (!Object.hasOwn(GOOGLE_APIS, name) || !GOOGLE_APIS[name])
    throw new Refused(400, `Dorvane's server knows no Google API called "${name}".`);
  return GOOGLE_APIS[name];
}

async function headers({ request, context }: ConnectorCall, renew = false) {
  const { product } = apiOf(request);
  const token = await context.google.accessToken(product, asString(request.account).toLowerCase(), renew);
  return { authorization: `Bearer ${token}` };
}

export const googleConnector: Connector = {
  variables: GOOGLE_CLIENT_VARIABLES,
  base: ({ request }) => outsideAddress(apiOf(request).address),
  headers: (call) => headers(call),
  renew: (call) => headers(call, true),
};
