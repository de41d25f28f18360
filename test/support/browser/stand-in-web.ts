// Well-known sites on this computer, under their true names: the program tells Google's pages by their hosts.
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:https';
import path from 'node:path';
import { asNumber, asRecord } from '../../../src/shared/basics/records.ts';

/** Made for this alone, and trusted by nobody. */
const CERTIFICATE = readFileSync(path.join(import.meta.dirname, 'fixtures/stand-in.pem'));

export interface StandInFile {
  body: string | Buffer;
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
    response.writeHead(200, { 'content-type': type, 'access-control-allow-origin': '*' }).end(body);
  });

  static async start(): Promise<StandInWeb> {
    const web = new StandInWeb();
    await once(web.#server.listen(0, '127.0.0.1'), 'listening');
    return web;
  }

  /** For the browser: these hosts are here, other names under .test are this computer, and no other is anywhere. */
  browserArgs(...hosts: string[]): string[] {
    const { port } = asRecord(this.#server.address());
    const rules = hosts.map((host) => `MAP ${host} 127.0.0.1:${asNumber(port)}`);
    return [
      `--host-resolver-rules=${[...rules, 'MAP *.test 127.0.0.1', 'MAP * ~NOTFOUND', 'EXCLUDE 127.0.0.1'].join(', ')}`,
      '--ignore-certificate-errors',
    ];
  }

  close(): void {
    this.#server.close().closeAllConnections();
  }
}
