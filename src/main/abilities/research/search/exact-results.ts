// Reads Google's results page into titles, addresses, dates and snippets.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { either, wholeText } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { hostOfUrl } from '../../credentials/origins.ts';
import { isGoogleHost, pageKey, sourceUrl } from './sources.ts';

const MAX_RESULTS = 10;
const TITLE_CHARS = 160;
const SNIPPET_CHARS = 320;
const SNIPPET_LINES = 8;
const MIN_LINK_CHARS = 12;
const MIN_TITLE_CHARS = 6;
/** A line that is shorter and holds this mark is a breadcrumb. */
const BREADCRUMB = ' › ';
const BREADCRUMB_CHARS = 90;
/** A page that refuses says so at its top. */
const REFUSAL_CHARS = 4000;

const ROBOT_CHECK = new RegExp(
  either('unusual traffic from your computer network|not a robot|recaptcha'),
  'i',
);
const CONSENT = new RegExp(either('before you continue to google'), 'i');
const FOUND_NOTHING =
  /did not match any documents|no results found for|your search (?:[^\n]{0,80} )?did not match/i;

const LINK_LABEL = wholeText(
  'cached|similar|translate this page|more results from.*|images|videos|news|maps|shopping|books|flights|finance',
  String.raw`web|sign in|(?:send )?feedback|learn more|privacy|terms|settings|help|more|tools|all|next|previous|\d+`,
);
const LAYOUT_LINE = wholeText(
  '[⋮·]|translate this page|read more|more results|cached|similar|ad|sponsored|people also ask',
  'related searches|next|previous|›.*',
);
const ADDRESS_LINE = /^https?:\/\/\S+(?: › .*)?$/i;

const MONTH = '(?:jan|feb|mar|apr|may|june?|july?|aug|sept?|oct|nov|dec)[a-z]*';
const DATE = either(
  String.raw`(?:\d{1,2} )?${MONTH} \d{1,2},? \d{4}|\d{1,2} ${MONTH} \d{4}|\d{4}-\d{1,2}-\d{1,2}`,
  String.raw`\d+ (?:minute|hour|day|week|month|year)s? ago`,
);
const DATED = new RegExp(String.raw`^(${DATE})\s*[—–-]\s*`, 'i');

export interface ExactResult {
  title: string;
  url: string;
  date?: string;
  snippet?: string;
}

export interface GoogleBlock {
  kind: 'captcha' | 'consent';
  why: string;
}

/** `hasResults`: then the words of a refusal are only what the results are about. */
export function googlePageBlocked(url: string, text: string, hasResults = false): GoogleBlock | null {
  const host = hostOfUrl(url);
  const isSorry = URL.parse(url)?.pathname.split('/').includes('sorry');
  const isConsent = host.startsWith('consent.google.') && isGoogleHost(host);
  const says = (words: RegExp) => !hasResults && words.test(text.slice(0, REFUSAL_CHARS));
  if (isSorry || says(ROBOT_CHECK))
    return { kind: 'captcha', why: 'Google is asking to prove this is not a robot ("unusual traffic")' };
  if (isConsent || says(CONSENT))
    return { kind: 'consent', why: 'Google is showing its cookie consent page' };
  return null;
}

export function googleFoundNothing(text: string): boolean {
  return FOUND_NOTHING.test(text);
}

interface Candidate {
  url: string;
  words: string;
  /** The line with its title, or -1. */
  line: number;
}

function findCandidates(lines: readonly string[], links: readonly unknown[]): Candidate[] {
  const found = new Map<string, Candidate>();
  const claimed = new Set<number>();
  for (const link of links) {
    if (found.size >= MAX_RESULTS) break;
    const { href, text } = asRecord(link);
    const url = sourceUrl(asString(href));
    const words = collapseSpaces(asString(text));
    if (!url || words.length < MIN_LINK_CHARS || LINK_LABEL.test(words) || found.has(pageKey(url))) continue;
    const spaced = `${words} `;
    const line = lines.findIndex(
      (title, at) => title.length >= MIN_TITLE_CHARS && !claimed.has(at) && spaced.startsWith(`${title} `),
    );
    claimed.add(line);
    found.set(pageKey(url), { url, words, line });
  }
  return [...found.values()];
}

function isSnippetLine(line: string, { words }: Candidate): boolean {
  const isBreadcrumb = line.includes(BREADCRUMB) && line.length < BREADCRUMB_CHARS;
  return (
    !!line && !LAYOUT_LINE.test(line) && !words.includes(line) && !ADDRESS_LINE.test(line) && !isBreadcrumb
  );
}

function snippetUnder(lines: readonly string[], candidate: Candidate, titles: ReadonlySet<number>): string {
  let snippet = '';
  for (let at = candidate.line + 1; at <= candidate.line + SNIPPET_LINES; at++) {
    const line = lines[at];
    if (line === undefined || titles.has(at) || snippet.length > SNIPPET_CHARS) break;
    if (isSnippetLine(line, candidate)) snippet += `${snippet && ' '}${line}`;
  }
  return snippet;
}

/** The link's words without the address that Google puts after a title. */
function titleInWords(words: string): string {
  const [title = ''] = words.split(/ https?:\/\/| › /, 1);
  return title.trim();
}

function resultOf(lines: readonly string[], candidate: Candidate, titles: ReadonlySet<number>): ExactResult {
  const { url, words, line } = candidate;
  if (line < 0) return { url, title: cutText(titleInWords(words), TITLE_CHARS) || url };
  const gathered = snippetUnder(lines, candidate, titles);
  const [lead = '', date] = DATED.exec(gathered) ?? [];
  const said = gathered.slice(lead.length).trim();
  const snippet = said.length > SNIPPET_CHARS ? `${cutText(said, SNIPPET_CHARS - 3).trimEnd()}…` : said;
  return {
    url,
    title: cutText(lines[line] ?? '', TITLE_CHARS),
    ...(date && { date }),
    ...(snippet && { snippet }),
  };
}

export function googleResultsFrom(text: string, links: readonly unknown[]): ExactResult[] {
  const lines = text.split('\n').map(collapseSpaces);
  const candidates = findCandidates(lines, links);
  const titles = new Set(candidates.map(({ line }) => line));
  return candidates.map((candidate) => resultOf(lines, candidate, titles));
}

/** The research ledger reads the numbered results, so their form is fixed. */
export function renderExactResults(query: string, page: number, results: readonly ExactResult[]): string {
  if (results.length === 0)
    return `Google (verbatim) found nothing for: ${query}${page > 1 ? ` (page ${page})` : ''}\nHINT: loosen it one step at a time — drop a quoted phrase, a date or the site — rather than all at once.`;
  const shown = results.map(({ title, url, date, snippet }, at) => {
    const details = [date, snippet].filter(Boolean).join(' — ');
    return `${at + 1}. ${title}\n   ${url}${details && `\n   ${details}`}`;
  });
  return [
    `Google (verbatim) results for: ${query} — page ${page}`,
    shown.join('\n'),
    `More: the same call with "page": ${page + 1}. A result is what a page says about itself — page.read it before relying on it.`,
  ].join('\n\n');
}
