// Fetches what a link points to, within limits on its time and its size.
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { readWhole } from '../../../core/net/read-body.ts';
import { outsideFetch, type FetchLike } from '../../mcp/outside-fetch.ts';

const MAX_LINK_BYTES = 25 * 1024 * 1024;
const TIMEOUT_MS = 25 * SECOND_MS;
const SIGN_IN_PAGE_WORDS = 120;
const SIGN_IN = /\b(?:sign in|log in|login|password|single sign-on|sso)\b/i;

const HEADERS = {
  'user-agent':
    'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0 Safari/537.36 Dorvane',
  accept: 'text/html,application/xhtml+xml,application/pdf,text/plain,text/csv,*/*;q=0.8',
};

/** The first row that the content type holds gives the extension. */
const TYPES: readonly [pattern: RegExp, extension: string][] = [
  [/application\/pdf/i, '.pdf'],
  [/text\/csv/i, '.csv'],
  [/spreadsheetml|ms-excel/i, '.xlsx'],
  [/wordprocessingml/i, '.docx'],
  [/presentationml/i, '.pptx'],
  [/text\/markdown/i, '.md'],
  [/application\/json/i, '.json'],
  [/text\/plain/i, '.txt'],
  [/html|xml/i, '.html'],
];
const PATH_EXTENSIONS = wordSet('.pdf .csv .tsv .xlsx .docx .pptx .md .txt .json .htm .html');

export interface FetchedLink {
  /** After redirects. */
  finalUrl: string;
  bytes: Uint8Array;
  /** With its dot. */
  extension: string;
}

/** Undefined for what is no web link. One without a scheme is taken to be secure. */
function normaliseLink(value: unknown): string | undefined {
  const text = toText(value).trim();
  const url = text ? URL.parse(/^[a-z][a-z\d+.-]*:/i.test(text) ? text : `https://${text}`) : null;
  if (!url || !/^https?:$/.test(url.protocol)) return undefined;
  return url.hostname.includes('.') || url.hostname === 'localhost' ? url.href : undefined;
}

function extensionFor(contentType: string, address: string): string {
  const known = TYPES.find(([pattern]) => pattern.test(contentType));
  if (known) return known[1];
  const ending = /\.[a-z]+$/i.exec(URL.parse(address)?.pathname ?? '')?.[0].toLowerCase() ?? '';
  return PATH_EXTENSIONS.has(ending) ? ending : '.html';
}

function refuseStatus({ status, ok }: Response): void {
  if (status === 401 || status === 403)
    throw new SaidError(
      said('that page needs signing in, so it cannot be read by its link — paste its text instead'),
    );
  if (!ok) throw new SaidError(said('the page answered {status}', { status }));
}

/** "fetch failed" says nothing. What it was caused by does. */
function causeOf(error: unknown): unknown {
  const cause = error instanceof TypeError ? error.cause : undefined;
  return cause ? new Error(errorMessage(cause) || errorCode(cause) || 'the page did not answer') : error;
}

export async function fetchLink(
  link: unknown,
  fetcher: FetchLike = outsideFetch,
  timeoutMs = TIMEOUT_MS,
): Promise<FetchedLink> {
  const url = normaliseLink(link);
  if (!url) throw new SaidError(said('that is not a web link'));
  const request = new AbortController();
  const clock = AbortSignal.timeout(timeoutMs);
  const signal = AbortSignal.any([request.signal, clock]);
  try {
    const response = await fetcher(url, { redirect: 'follow', headers: HEADERS, signal });
    refuseStatus(response);
    const bytes = await readWhole(response, MAX_LINK_BYTES);
    if (!bytes) throw new SaidError(said('that file is over 25 MB — download it and add the file instead'));
    const contentType = response.headers.get('content-type') ?? '';
    const finalUrl = response.url || url;
    return { finalUrl, bytes, extension: extensionFor(contentType, finalUrl) };
  } catch (error) {
    throw clock.aborted ? new SaidError(said('the page took too long to answer')) : causeOf(error);
  } finally {
    // What is left of an answer that was refused is not waited for.
    request.abort();
  }
}

/** A short page that speaks of signing in has nothing else to say. */
export function looksLikeSignIn(markdown: string): boolean {
  return splitWords(markdown).length < SIGN_IN_PAGE_WORDS && SIGN_IN.test(markdown);
}
