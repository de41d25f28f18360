// The text of the page that is open in the user's browser.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { asNumber, asRecord, asString, asTrimmed } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { askDocumentWorker } from '../../../abilities/documents/document-worker.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { outsideUrl } from '../../../core/net/addresses.ts';
import { readUpTo } from '../../../core/net/read-body.ts';
import { linesAsParagraphs } from '../pages/reading-pages.ts';

const MIN_READABLE_CHARS = 200;
const MAX_READ_CHARS = 1_500_000;
const MAX_PAGE_BYTES = 32 * 1024 ** 2;
const FETCH_TIMEOUT_MS = 20 * SECOND_MS;
const HELPER_CHARS = 40_000;
const HELPER_TIMEOUT_MS = 30 * SECOND_MS;

/** The whole of a long page, fetched without the browser. Empty when that does not work out. */
async function fetchText(url: string, signal: AbortSignal): Promise<string> {
  if (!/^https?:\/\//i.test(url)) return '';
  try {
    const response = await fetch(outsideUrl(url), {
      headers: { accept: 'text/html,application/xhtml+xml' },
      signal: AbortSignal.any([signal, AbortSignal.timeout(FETCH_TIMEOUT_MS)]),
    });
    if (!response.ok || !/text\/|xml|xhtml/.test(response.headers.get('content-type') ?? '')) {
      await response.body?.cancel();
      return '';
    }
    const bytes = await readUpTo(response, MAX_PAGE_BYTES);
    const page = await askDocumentWorker('readBytes', { bytes, kind: 'html' });
    return page?.text.trim() ?? '';
  } catch {
    return '';
  }
}

/** Rejects with a sentence for the model. */
export async function openPageText(signal: AbortSignal): Promise<{ title: string; text: string }> {
  if (!isBrowserConnected()) {
    throw new Error(
      'the browser extension is not connected, so there is no page to read. Read a file instead by passing "file", or pass the text itself as "text".',
    );
  }
  const answer = await browserCommand('page.read', { maxChars: HELPER_CHARS }, HELPER_TIMEOUT_MS);
  if (!answer.ok) throw new Error(answer.error || 'the browser did not answer');
  const page = asRecord(answer.result);
  const [text, url] = [asTrimmed(page.text), asString(page.url)];
  // Nobody wants to hear the menus, but a page can have all its words in them.
  const main = text.slice(0, asNumber(page.mainChars, text.length)).trim();
  const seen = main.length < MIN_READABLE_CHARS ? text : main;
  if (seen.length < MIN_READABLE_CHARS) {
    throw new Error(
      `${url || 'the page'} has only ${seen.length} characters of text on it. It is probably still loading, or it builds itself with JavaScript. Wait and try again, or read the file instead.`,
    );
  }
  const whole = page.truncated === true ? await fetchText(url, signal) : '';
  const longest = whole.length > seen.length ? whole : seen;
  return {
    title: asTrimmed(page.title) || 'This page',
    text: linesAsParagraphs(cutText(longest, MAX_READ_CHARS)),
  };
}
