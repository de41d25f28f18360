// The page bundle's files: from the build, or from the development server.
import { readFile } from 'node:fs/promises';
import path from 'node:path';

export interface Served {
  type: string;
  body: string | Buffer;
}

export const HTML = 'text/html; charset=utf-8';
export const SCRIPT = 'text/javascript; charset=utf-8';

const TYPES: Record<string, string> = {
  '.html': HTML,
  '.js': SCRIPT,
  '.mjs': SCRIPT,
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.wav': 'audio/wav',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.webm': 'video/webm',
  '.mp4': 'video/mp4',
};

export async function readBundleFile(folder: string, url: URL): Promise<Served | undefined> {
  const file = path.join(folder, decodeURIComponent(url.pathname));
  if (!file.startsWith(folder + path.sep)) return undefined;
  const body = await readFile(file).catch(() => undefined);
  return body && { type: TYPES[path.extname(file)] ?? 'application/octet-stream', body };
}

/** Passed on rather than linked to, so that the pages keep the origin of their bridge. */
export async function fetchFromDevServer(
  devServer: string,
  url: URL,
  accept = '*/*',
): Promise<Served | undefined> {
  const response = await fetch(`${new URL(devServer).origin}${url.pathname}${url.search}`, {
    headers: { accept },
  });
  if (!response.ok) return undefined;
  return {
    type: response.headers.get('content-type') ?? SCRIPT,
    body: Buffer.from(await response.arrayBuffer()),
  };
}
