// Media at the pages' own origin: Chromium offers no schemes over its pipe.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { VIDEO_MEDIA_SCHEME } from '../../studio.ts';

export type MediaAnswerer = (request: Request) => Promise<Response>;

/** What follows it is what follows the scheme elsewhere. */
export const MEDIA_PATH = '/host/media/';

/** A granted picture may hold scripts. Shown as a page, it must not run them at our own origin. */
const AS_A_PAGE = { 'content-security-policy': "default-src 'none'; sandbox" };

export async function sendMedia(
  answer: MediaAnswerer | undefined,
  pathname: string,
  { headers }: IncomingMessage,
  response: ServerResponse,
  pageHeaders: Record<string, string>,
): Promise<void> {
  try {
    const address = `${VIDEO_MEDIA_SCHEME}://${pathname.slice(MEDIA_PATH.length)}`;
    const range = headers.range ? { range: headers.range } : undefined;
    const answered = await answer?.(new Request(address, { headers: range }));
    if (!answered) return void response.writeHead(404).end();
    response.writeHead(answered.status, {
      ...pageHeaders,
      ...AS_A_PAGE,
      ...Object.fromEntries(answered.headers),
    });
    if (answered.body) await pipeline(answered.body, response);
    else response.end();
  } catch {
    // The page left, or the file could not be read to its end: a cut connection tells the page so.
    response.destroy();
  }
}
