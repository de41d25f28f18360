// Requests to the servers that the user added and to their sites. What is on this computer is asked directly.
import { isLoopbackHost } from '../../../shared/mcp/loopback.ts';
import { outsideUrl } from '../../core/net/addresses.ts';

export type FetchLike = (address: string, init?: RequestInit) => Promise<Response>;

export const outsideFetch: FetchLike = (address, init) => {
  const isHere = isLoopbackHost(URL.parse(address)?.hostname ?? '');
  return fetch(isHere ? address : outsideUrl(address), init);
};
