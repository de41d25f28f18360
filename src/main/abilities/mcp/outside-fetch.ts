// Requests to the servers that the user added and to their sites. What is on this computer is asked directly.
import { SaidError } from '../../../shared/basics/failures.ts';
import { said } from '../../../shared/language/said.ts';
import { isLoopbackHost } from '../../../shared/mcp/loopback.ts';
import { outsideUrl } from '../../core/net/addresses.ts';

export type FetchLike = (address: string, init?: RequestInit) => Promise<Response>;

export const outsideFetch: FetchLike = (address, init) => {
  const isHere = isLoopbackHost(URL.parse(address)?.hostname ?? '');
  return fetch(isHere ? address : outsideUrl(address), init);
};

const MAX_REDIRECTS = 5;

/**
 * For requests that carry a key or a message, which are for this server alone. By itself, a request that is sent on takes all but
 * the header "Authorization" along, wherever that leads.
 */
export async function fetchAtOrigin(
  fetchImpl: FetchLike,
  address: string,
  init: RequestInit,
): Promise<Response> {
  const { origin } = new URL(address);
  let [url, sent] = [address, init];
  for (let count = 0; count <= MAX_REDIRECTS; count++) {
    const response = await fetchImpl(url, { ...sent, redirect: 'manual' });
    const location = response.status >= 300 && response.status < 400 && response.headers.get('location');
    if (!location) return response;
    await response.body?.cancel();
    const next = URL.parse(location, url);
    if (next?.origin !== origin)
      throw new SaidError(
        said('The server sends its messages on to another site: {site}. Nothing was sent there.', {
          site: next?.host ?? location,
        }),
      );
    url = next.href;
    if (response.status === 303) sent = { ...init, method: 'GET', body: null };
  }
  throw new SaidError(said('The server sends its messages on in a circle.'));
}
