// Well-known sites on this computer, under their true names: the program tells Google's pages by their hosts.
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:https';
import path from 'node:path';
import { Readable } from 'node:stream';
import { asNumber, asRecord } from '../../../src/shared/basics/records.ts';

/** Made for this alone, and trusted by nobody who was not told to (`NODE_EXTRA_CA_CERTS`). It names 127.0.0.1. */
export const CERTIFICATE_FILE = path.join(import.meta.dirname, 'fixtures/stand-in.pem');
const CERTIFICATE = readFileSync(CERTIFICATE_FILE);

export interface StandInFile {
  body: string | Buffer | Readable;
  type: string;
}

/** For each address that the browser asks for: a page's HTML, another file, or null to hang up. */
type Sites = (url: URL) => string | StandInFile | null;

export class StandInWeb {
  /** Oldest first. */
  readonly visits: URL[] = [];
  pages: Sites = () => '';
  readonly #server = createServer({ key: CERTIFICATE, cert: CERTIFICATE }, ({ url, headers }, response) => {
    const address = new URL(url ?? '/', `https://${headers.host}`);
    if (address.pathname === '/favicon.ico') return void response.writeHead(404).end();
    this.visits.push(address);
    const page = this.pages(address);
    if (page === null) return void response.destroy();
    const { body, type } =
      typeof page === 'string' ? { body: `<!doctype html>${page}`, type: 'text/html; charset=utf-8' } : page;
    response.writeHead(200, { 'content-type': type, 'access-control-allow-origin': '*' });
    if (body instanceof Readable) body.pipe(response);
    else response.end(body);
  });

  static async start(): Promise<StandInWeb> {
    const web = new StandInWeb();
    await once(web.#server.listen(0, '127.0.0.1'), 'listening');
    return web;
  }

  /** For a program that asks for 127.0.0.1, and trusts the certificate. */
  get origin(): string {
    return `https://127.0.0.1:${this.#port}`;
  }

  /** For the browser: these hosts are here, other names under .test are this computer, and no other is anywhere. */
  browserArgs(...hosts: string[]): string[] {
    const rules = hosts.map((host) => `MAP ${host} 127.0.0.1:${this.#port}`);
    return [
      `--host-resolver-rules=${[...rules, 'MAP *.test 127.0.0.1', 'MAP * ~NOTFOUND', 'EXCLUDE 127.0.0.1'].join(', ')}`,
      '--ignore-certificate-errors',
    ];
  }

  get #port(): number {
    return asNumber(asRecord(this.#server.address()).port);
  }

  close(): void {
    this.#server.close().closeAllConnections();
  }
}
