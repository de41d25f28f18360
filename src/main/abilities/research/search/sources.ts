// The links of a results page that lead to other people's pages.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { hostOfUrl } from '../../credentials/origins.ts';

const MAX_SOURCES = 8;
const TITLE_CHARS = 140;
const MIN_TITLE_CHARS = 3;

const GOOGLE_HOST = /(?:^|\.)google\.[a-z.]{2,8}$/;
/** Google's hosts for scripts, uploads, advertisements and campaigns, and the one that names kinds of data. */
const GOOGLE_OWN =
  /(?:^|\.)(?:gstatic|googleusercontent|googleadservices|doubleclick|googlesyndication|withgoogle|schema)\.(?:com|net|org)$/;

export interface SourceLink {
  url: string;
  title: string;
}

export function isGoogleHost(host: string): boolean {
  return GOOGLE_HOST.test(host);
}

/** Where a link really leads, or null when that is nowhere outside. */
export function sourceUrl(href: string): string | null {
  const url = URL.parse(href);
  if (!url || !isWebLink(url.href)) return null;
  const { hostname, pathname, searchParams } = url;
  if (isGoogleHost(hostname)) {
    const target = searchParams.get('q') ?? searchParams.get('url') ?? '';
    return pathname === '/url' && isWebLink(target) ? sourceUrl(target) : null;
  }
  if (GOOGLE_OWN.test(hostname)) return null;
  url.hash = '';
  return url.href;
}

/** Two addresses with the same key are one page. */
export function pageKey(url: string): string {
  return url.toLowerCase().replace(/\/$/, '');
}

export function sourcesFrom(links: readonly unknown[]): SourceLink[] {
  const sources = new Map<string, SourceLink>();
  for (const link of links) {
    if (sources.size >= MAX_SOURCES) break;
    const { href, text } = asRecord(link);
    const url = sourceUrl(asString(href));
    if (!url || sources.has(pageKey(url))) continue;
    const words = collapseSpaces(asString(text));
    const isTitle = words.length >= MIN_TITLE_CHARS && !isWebLink(words);
    const title = isTitle ? cutText(words, TITLE_CHARS) : hostOfUrl(url).replace(/^www\./, '');
    sources.set(pageKey(url), { url, title });
  }
  return [...sources.values()];
}
