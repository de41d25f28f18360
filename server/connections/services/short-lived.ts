// Services whose tokens last for hours. Lasting credentials are traded for them, and each is kept while it holds.
import { apiDispatcher, httpClient } from '../../../src/main/core/net/pool.ts';
import { outsideAddress } from '../../../src/main/core/net/addresses.ts';
import { errorCode, errorMessage } from '../../../src/shared/basics/errors.ts';
import { asNumber, asRecord, asString, parseJson } from '../../../src/shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../src/shared/basics/time.ts';
import { asciiJson } from '../../../src/shared/text/ascii-json.ts';
import { bearer, type Connector, type ConnectorCall, notConnected, unreachable } from '../connector.ts';
import { Refused } from '../../http/route.ts';

const CALL_TIMEOUT_MS = 15 * SECOND_MS;

interface Trade {
  service: string;
  address: string;
  client: string;
  secret: string;
  fields: Record<string, string>;
}

async function trade({ service, address, client, secret, fields }: Trade) {
  let answer: { status: number; text: string };
  try {
    const { request } = await httpClient();
    const { statusCode, body } = await request(`${address}/token`, {
      dispatcher: apiDispatcher(),
      method: 'POST',
      headers: {
        authorization: `Basic ${Buffer.from(`${client}:${secret}`).toString('base64')}`,
        'content-type': 'application/x-www-form-urlencoded',
      },
      body: new URLSearchParams(fields).toString(),
      signal: AbortSignal.timeout(CALL_TIMEOUT_MS),
    });
    answer = { status: statusCode, text: await body.text() };
  } catch (error) {
    throw unreachable(service, errorCode(error) || errorMessage(error));
  }
  const { access_token: token, expires_in: seconds } = asRecord(parseJson(answer.text));
  if (asString(token))
    return { token: asString(token), endsAt: Date.now() + asNumber(seconds) * SECOND_MS - MINUTE_MS };
  if (answer.status >= 500 || answer.status === 429)
    throw new Refused(502, `${service} gave no token: it answered ${answer.status}.`);
  throw notConnected(`${service} refused the credentials that are set for it.`);
}

/** Headers with a token that still holds. */
function traded(tradeOf: (read: ConnectorCall['read']) => Trade) {
  let known: { for: string; token: string; endsAt: number } | undefined;
  return async ({ read }: ConnectorCall, isRefused = false): Promise<Record<string, string>> => {
    const asked = tradeOf(read);
    const key = JSON.stringify(asked);
    if (isRefused || known?.for !== key || known.endsAt < Date.now())
      known = { for: key, ...(await trade(asked)) };
    return bearer(known.token);
  };
}

const zoomHeaders = traded((read) => ({
  service: 'Zoom',
  address: outsideAddress('zoomOauth'),
  client: read('DORVANE_ZOOM_CLIENT_ID'),
  secret: read('DORVANE_ZOOM_CLIENT_SECRET'),
  fields: { grant_type: 'account_credentials', account_id: read('DORVANE_ZOOM_ACCOUNT_ID') },
}));

export const zoomConnector: Connector = {
  variables: ['DORVANE_ZOOM_ACCOUNT_ID', 'DORVANE_ZOOM_CLIENT_ID', 'DORVANE_ZOOM_CLIENT_SECRET'],
  base: () => outsideAddress('zoomApi'),
  headers: (call) => zoomHeaders(call),
  renew: (call) => zoomHeaders(call, true),
};

const dropboxHeaders = traded((read) => ({
  service: 'Dropbox',
  address: outsideAddress('dropboxOauth'),
  client: read('DORVANE_DROPBOX_APP_KEY'),
  secret: read('DORVANE_DROPBOX_APP_SECRET'),
  fields: { grant_type: 'refresh_token', refresh_token: read('DORVANE_DROPBOX_REFRESH_TOKEN') },
}));

/** A file's content goes to a host of its own, with the arguments beside it. */
async function withArguments(call: ConnectorCall, isRefused = false): Promise<Record<string, string>> {
  const { arg, body } = call.request;
  return {
    ...(await dropboxHeaders(call, isRefused)),
    ...(arg !== undefined && { 'dropbox-api-arg': asciiJson(arg) }),
    ...(arg !== undefined && body !== undefined && { 'content-type': 'application/octet-stream' }),
  };
}

export const dropboxConnector: Connector = {
  variables: ['DORVANE_DROPBOX_APP_KEY', 'DORVANE_DROPBOX_APP_SECRET', 'DORVANE_DROPBOX_REFRESH_TOKEN'],
  base: ({ request }) => outsideAddress(request.arg === undefined ? 'dropboxApi' : 'dropboxContent'),
  headers: (call) => withArguments(call),
  renew: (call) => withArguments(call, true),
  prepare: async (request, call) =>
    call.request.arg === undefined || request.body === undefined
      ? request
      : { ...request, body: Buffer.from(asString(request.body)) },
};
