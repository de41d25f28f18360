// The rest of the internet, on loopback. The program reaches https://host/path as <origin>/host/path.
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';

export class Outside {
  /** Each request's "host/path", oldest first. */
  readonly requests: string[] = [];
  readonly #answers: [prefix: string, listener: RequestListener][] = [];
  readonly #server = createServer((request, response) => {
    const address = request.url?.slice(1) ?? '';
    this.requests.push(address);
    const listener = this.#answers.findLast(([prefix]) => address.startsWith(prefix))?.[1];
    if (listener) listener(request, response);
    else response.writeHead(404).end();
  });

  static async start(): Promise<Outside> {
    const outside = new Outside();
    await once(outside.#server.listen(0, '127.0.0.1'), 'listening');
    return outside;
  }

  get origin(): string {
    return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`;
  }

  /** Answers the addresses that begin with `prefix`, such as "example.com/feed". All others get a 404. */
  answer(prefix: string, listener: RequestListener): void {
    this.#answers.push([prefix, listener]);
  }

  stop(): void {
    this.#server.close();
    this.#server.closeAllConnections();
  }
}
