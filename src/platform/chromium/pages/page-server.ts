// Serves the pages on loopback, and lets in the bridge sockets that know a window's secret.
import { once } from 'node:events';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import path from 'node:path';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { VideoRole } from '../../windows.ts';
import { type BridgeLine, newSecret } from './bridge-line.ts';
import { fetchFromDevServer, HTML, readBundleFile, SCRIPT, type Served } from './bundle-files.ts';
import { MEDIA_PATH, type MediaAnswerer, sendMedia } from './media-files.ts';
import {
  BLANK_PATH,
  BRIDGE_PATH,
  type PageSetup,
  type StudioSetup,
  VISITOR_SECRET_KEY,
} from './page-protocol.ts';

const LOOPBACK = '127.0.0.1';
const BUNDLE_PATH = '/index.html';
const VIDEO_PAGE_PATH = '/video-render.html';
const ICON_PATH = '/favicon.ico';
const VISITOR_SCRIPT_PATH = '/host/visitor.js';
const LARGEST_MESSAGE_BYTES = 1024 ** 3;

const HEADERS = {
  'cache-control': 'no-store',
  'content-security-policy': "frame-ancestors 'none'",
  'cross-origin-resource-policy': 'same-origin',
  'referrer-policy': 'no-referrer',
  'x-content-type-options': 'nosniff',
};

/** Whoever takes in the sockets of one page. */
export interface SocketLine {
  /** Each known to one page only. */
  readonly secrets: readonly string[];
  accept(socket: WebSocket, secret: string, pageUrl: string): void;
}

export class PageServer {
  /** Chromium gives a window the icon of its page's site. */
  iconPath: string | undefined;
  /** Answers the requests of the studio's pages for media. */
  answerMedia: MediaAnswerer | undefined;

  readonly #root: string;
  readonly #http = createServer((request, response) => void this.#answer(request, response));
  readonly #sockets = new WebSocketServer({
    noServer: true,
    maxPayload: LARGEST_MESSAGE_BYTES,
    // A page that opens calls many times at once. Each call is a turn of the event loop, as under Electron.
    allowSynchronousEvents: false,
  });
  readonly #lines = new Map<string, SocketLine>();
  readonly #ownPages = new Map<string, string>();
  #host = '';
  #script = '';

  constructor(root: string) {
    this.#root = root;
    this.#http.on('upgrade', (request, socket, head) => this.#upgrade(request, socket, head));
  }

  get origin(): string {
    return `http://${this.#host}`;
  }

  get bundleUrl(): string {
    return this.origin + BUNDLE_PATH;
  }

  videoPageUrl(role: VideoRole): string {
    return `${this.origin}${VIDEO_PAGE_PATH}?role=${role}`;
  }

  /** Local storage and microphone ids belong to an origin, so the port of the last run is tried first. */
  async start(portFile: string): Promise<void> {
    this.#script = await readFile(path.join(this.#root, 'dist/chromium/page-script.js'), 'utf8');
    const lastPort = Number(await readFile(portFile, 'utf8').catch(() => '')) || 0;
    const port = await this.#listen(lastPort).catch(() => this.#listen(0));
    this.#host = `${LOOPBACK}:${port}`;
    if (lastPort) return;
    await mkdir(path.dirname(portFile), { recursive: true, mode: 0o700 });
    await writeFile(portFile, String(port));
  }

  stop(): void {
    for (const socket of this.#sockets.clients) socket.terminate();
    this.#http.close();
    this.#http.closeAllConnections();
  }

  blankUrl(mark: string): string {
    return this.origin + BLANK_PATH + mark;
  }

  isBlank(url: string): boolean {
    return url === 'about:blank' || url.startsWith(this.blankUrl(''));
  }

  windowScript(setup: PageSetup): string {
    return this.#scriptCalling(`startInWindow(${JSON.stringify(setup)})`);
  }

  studioScript(setup: StudioSetup): string {
    return this.#scriptCalling(`startInStudio(${JSON.stringify(setup)})`);
  }

  admit(line: SocketLine): Unsubscribe {
    for (const secret of line.secrets) this.#lines.set(secret, line);
    return () => line.secrets.forEach((secret) => this.#lines.delete(secret));
  }

  /** Serves a page of the main process's own at an address that nobody can guess. */
  publish(html: string): { url: string; withdraw: Unsubscribe } {
    const pathname = `/host/page/${newSecret()}`;
    this.#ownPages.set(pathname, html);
    return { url: this.origin + pathname, withdraw: () => void this.#ownPages.delete(pathname) };
  }

  /** An address that opens `route` in any browser as the page of the line's window. */
  invite(line: BridgeLine, route: string): { url: string; withdraw: Unsubscribe } {
    const quoted = (text: string) => JSON.stringify(text).replaceAll('<', '\\u003c');
    const keepSecret = `sessionStorage.setItem(${quoted(VISITOR_SECRET_KEY)}, ${quoted(line.visitorSecret)})`;
    const goOn = `location.replace(${quoted(`${BUNDLE_PATH}?visitor#${route}`)})`;
    return this.publish(`<!doctype html><script>${keepSecret}; ${goOn}</script>`);
  }

  #scriptCalling(call: string): string {
    return `(() => {\n${this.#script}\npageScript.${call};\n})();`;
  }

  async #listen(port: number): Promise<number> {
    await once(this.#http.listen(port, LOOPBACK), 'listening');
    const address = this.#http.address();
    return typeof address === 'object' && address ? address.port : port;
  }

  /** Undefined under any other host name: that is a foreign site whose name was pointed at this machine. */
  #addressOf({ url = '', headers }: IncomingMessage): URL | undefined {
    return (headers.host === this.#host && URL.parse(url, this.origin)) || undefined;
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = this.#addressOf(request);
    if (!url || request.method !== 'GET') return void response.writeHead(403).end();
    if (url.pathname.startsWith(MEDIA_PATH))
      return sendMedia(this.answerMedia, url.pathname, request, response, HEADERS);
    const served = await this.#find(url, request.headers.accept).catch(() => undefined);
    if (served) response.writeHead(200, { ...HEADERS, 'content-type': served.type }).end(served.body);
    else response.writeHead(url.pathname === ICON_PATH ? 204 : 404).end();
  }

  async #find(url: URL, accept: string | undefined): Promise<Served | undefined> {
    const own = this.#ownPages.get(url.pathname);
    if (own !== undefined) return { type: HTML, body: own };
    if (url.pathname.startsWith(BLANK_PATH))
      return { type: HTML, body: '<!doctype html><title>Dorvane</title>' };
    if (url.pathname === VISITOR_SCRIPT_PATH)
      return { type: SCRIPT, body: this.#scriptCalling('startAsVisitor()') };
    if (url.pathname === ICON_PATH && this.iconPath)
      return { type: 'image/x-icon', body: await readFile(this.iconPath) };
    if (url.pathname.startsWith('/host/')) return undefined;

    const devServer = process.env.DORVANE_DEV_SERVER;
    const file = await (devServer
      ? fetchFromDevServer(devServer, url, accept)
      : readBundleFile(path.join(this.#root, 'dist/pages'), url));
    if (!file || url.pathname + url.search !== `${BUNDLE_PATH}?visitor`) return file;
    return {
      type: HTML,
      body: file.body.toString().replace('<head>', `<head><script src="${VISITOR_SCRIPT_PATH}"></script>`),
    };
  }

  #upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const url = this.#addressOf(request);
    const secret = url?.searchParams.get('secret') ?? '';
    const line = this.#lines.get(secret);
    if (!line || url?.pathname !== BRIDGE_PATH || request.headers.origin !== this.origin) {
      socket.on('error', () => socket.destroy()).end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
      return;
    }
    const pageUrl = url.searchParams.get('page') ?? '';
    this.#sockets.handleUpgrade(request, socket, head, (accepted) => line.accept(accepted, secret, pageUrl));
  }
}
