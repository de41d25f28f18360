// A web site on this computer, under any name that ends in .test.
import { buffer } from 'node:stream/consumers';
import { serveOnLoopback } from '../local-api/loopback-server.ts';

/** Enough text that a page does not count as empty. */
export const FILLER = `<p>${'These words are here so that the page has something to say. '.repeat(5)}</p>`;

/** `files` maps a path to its HTML or script, in which PORT stands for the site's port. */
export async function serveSite(files: Record<string, string>) {
  const posted: FormData[] = [];
  const { port, server } = await serveOnLoopback(async (request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://site.test');
    if (request.method === 'POST') {
      const headers = { 'content-type': request.headers['content-type'] ?? '' };
      posted.push(await new Response(new Uint8Array(await buffer(request)), { headers }).formData());
    }
    const isScript = pathname.endsWith('.js');
    const content = files[pathname] ?? 'Not found';
    response.writeHead(pathname in files ? 200 : 404, {
      'content-type': `text/${isScript ? 'javascript' : 'html'}; charset=utf-8`,
    });
    response.end(isScript ? content : `<!doctype html>${content.replaceAll('PORT', String(port))}`);
  });
  return {
    posted,
    url: (path = '/', host = 'shop.test') => `http://${host}:${port}${path}`,
    close: () => server.close().closeAllConnections(),
  };
}
