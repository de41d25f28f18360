// Lets the agent look at a page that its run has written, as the user will see it. The browser gets it from here, since a
// page that is opened as a file can show all other files of the user's, also those that the file guard keeps.
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { basename, dirname, extname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { wasMadeBy } from '../../../agent/store/made-files.ts';
import { refuse } from '../../../core/files/guard.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

const HOST = '127.0.0.1';
/** To a browser this is another site. */
const OTHER_HOST = 'localhost';
const IS_PAGE = /\.html?$/i;
/** What a browser tells by itself, such as a picture, has no row. */
const TYPES = new Map([
  ['.html', 'text/html; charset=utf-8'],
  ['.htm', 'text/html; charset=utf-8'],
  ['.css', 'text/css; charset=utf-8'],
  ['.js', 'text/javascript; charset=utf-8'],
  ['.mjs', 'text/javascript; charset=utf-8'],
  ['.svg', 'image/svg+xml'],
]);
/** What a page shows and runs. Its scripts cannot fetch the files beside it, as in a page that is opened as a file. */
const PARTS = wordSet('style script image font audio video track');
/** A page shows these, but its scripts could read and send them if they came from its own site. */
const ONLY_SHOWN = wordSet('image audio video');

interface MadePage {
  runId: string;
  file: string;
}

/** By the secret in its address, which no other page knows. */
const pages = new Map<string, MadePage>();

function fileFor({ url = '', headers }: IncomingMessage): string | null {
  const [, secret = '', name = ''] = /^\/([^/]+)\/([^?#]*)/.exec(url) ?? [];
  const page = pages.get(secret);
  if (!page) return null;
  const folder = dirname(page.file);
  const file = join(
    folder,
    orElse(() => decodeURIComponent(name), ''),
  );
  const isPart = PARTS.has(String(headers['sec-fetch-dest']));
  const mayShow = isPart ? isInside(folder, file) : IS_PAGE.test(file) && wasMadeBy(page.runId, file);
  return mayShow && !refuse(file, { strict: true }) ? file : null;
}

async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const { host = '', 'sec-fetch-dest': use } = request.headers;
  if (ONLY_SHOWN.has(String(use)) && host.startsWith(HOST))
    return void response
      .writeHead(302, { location: `http://${host.replace(HOST, OTHER_HOST)}${request.url}` })
      .end();
  const file = fileFor(request);
  const bytes = file ? await readFile(file).catch(() => null) : null;
  if (!file || !bytes) return void response.writeHead(404).end();
  const type = TYPES.get(extname(file).toLowerCase());
  response.writeHead(200, { 'cache-control': 'no-store', ...(type && { 'content-type': type }) }).end(bytes);
}

let port: Promise<number> | undefined;

async function listen(): Promise<number> {
  const server = createServer((request, response) => void answer(request, response));
  await once(server.listen(0, HOST).unref(), 'listening');
  return asNumber(asRecord(server.address()).port);
}

/** Where the browser finds a page that the run has written. Null for every other text. */
export async function addressOfMadePage(written: string, runId = ''): Promise<string | null> {
  const file = /^file:/i.test(written) ? orElse(() => fileURLToPath(written), '') : resolvePath(written);
  if (!IS_PAGE.test(file) || !wasMadeBy(runId, file)) return null;
  const known = [...pages].find(([, page]) => page.file === file && page.runId === runId)?.[0];
  const secret = known ?? randomUUID();
  pages.set(secret, { runId, file });
  port ??= listen();
  return `http://${HOST}:${await port}/${secret}/${encodeURIComponent(basename(file))}`;
}
