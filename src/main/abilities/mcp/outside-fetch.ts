// Requests to the servers that the user added and to their sites. What is on this computer is asked directly.
import { isLoopbackHost } from '../../../shared/mcp/loopback.ts';
import { outsideUrl } from '../../core/net/addresses.ts';

export type FetchLike = (address: string, init?: RequestInit) => Promise<Response>;

export const outsideFetch: FetchLike = (address, init) => {
  const isHere = isLoopbackHost(URL.parse(address)?.hostname ?? '');
  return fetch(isHere ? address : outsideUrl(address), init);
};

/** At most the first `max` bytes of an answer. The rest is not waited for. */
export async function readUpTo(response: Response, max: number): Promise<Buffer> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of response.body ?? []) {
    chunks.push(chunk);
    length += chunk.length;
    if (length >= max) break;
  }
  return Buffer.concat(chunks).subarray(0, max);
}
