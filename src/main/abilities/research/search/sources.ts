// The links of a results page that lead to other people's pages.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { liesAt } from '../../../../shared/browser/lies-at.ts';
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

/** One for each page, under the first of its links that is a title. The page of results itself lies at `own`. */
export function sourcesFrom(links: readonly unknown[], own = ''): SourceLink[] {
  const outside = links.flatMap((link) => {
    const { href, text } = asRecord(link);
    const url = sourceUrl(asString(href));
    return url && !liesAt(hostOfUrl(url), own) ? { url, words: collapseSpaces(asString(text)) } : [];
  });
  const isTitle = ({ words }: { words: string }) => words.length >= MIN_TITLE_CHARS && !isWebLink(words);
  return [...Map.groupBy(outside, ({ url }) => pageKey(url)).values()].slice(0, MAX_SOURCES).map((same) => {
    const [{ url } = { url: '' }] = same;
    const title = same.find(isTitle)?.words;
    return { url, title: title ? cutText(title, TITLE_CHARS) : hostOfUrl(url).replace(/^www\./, '') };
  });
}

/** The form in which the research ledger reads them. */
export const listSources = (sources: readonly SourceLink[]): string =>
  `top results:\n${sources.map(({ url, title }) => `- ${url}\n- ${title}`).join('\n')}`;
