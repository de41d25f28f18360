// What a run has found on the web: pages with their titles, read out of the results of its tools.
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { wholeText } from '../../../../shared/text/phrases.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';

export interface Finding {
  /** The address itself when there is no title. */
  title: string;
  url: string;
}

const LIST_HEADING = /^top results:/i;
const NUMBERED = /^\d{1,2}\.\s+(.+)$/;
const ADDRESS_ALONE = /^\s+(https?:\/\/\S+)\s*$/;

/** Links of a results page that lead to its other parts. */
const RESULTS_PAGE_LABEL = wholeText(
  'duckduckgo(?: home)?|search assist|search domain.*|open menu|all|images|videos|news|maps|duck\\.ai',
  'search settings|private|all regions|safe search.*|any time|google|bing|web|more',
);

/** An address as results pages write it, with "›" between its parts and an ellipsis at its end. */
function readAddress(line: string): string {
  const joined = line.trim().replace(/(?<!\s)\s*›\s*/g, '/');
  if (!isWebLink(joined)) return '';
  const address = trimEndOf(/^\S+/.exec(joined)?.[0] ?? '', /[.,;)\]]/);
  const isCut = joined.startsWith(`${address}...`) || address.endsWith('…');
  return isCut ? address.slice(0, Math.max(0, address.lastIndexOf('/'))) : address;
}

function pageRead(text: string): Finding[] {
  const url = /^url:\s*(\S+)/im.exec(text)?.[1] ?? '';
  const title = /^title:(.*)$/im.exec(text)?.[1]?.trim();
  return isWebLink(url) ? [{ url, title: title || url }] : [];
}

function numberedResults(lines: readonly string[]): Finding[] {
  return lines.flatMap((line, at) => {
    const title = NUMBERED.exec(line.trim())?.[1];
    const url = ADDRESS_ALONE.exec(lines[at + 1] ?? '')?.[1];
    return title && url ? { title: title.trim(), url } : [];
  });
}

/** After a dash; null for a line that is no list item. */
function itemOf(line: string | undefined): string | null {
  return line?.startsWith('-') ? line.slice(1).trim() : null;
}

function listedResults(lines: readonly string[]): Finding[] {
  const found: Finding[] = [];
  for (let at = 0; at < lines.length; at++) {
    const item = itemOf(lines[at]);
    if (item === null && at > 0) break;
    const url = readAddress(item ?? '');
    if (!url) continue;
    const next = itemOf(lines[at + 1]);
    const hasTitle = !!next && !readAddress(next) && !RESULTS_PAGE_LABEL.test(next);
    if (hasTitle) at++;
    found.push({ url, title: hasTitle ? next : url });
  }
  return found;
}

export function findingsIn(tool: string, text: string): Finding[] {
  if (tool === 'page.read') return pageRead(text);
  if (tool !== 'web.search') return [];
  const lines = text.split('\n');
  const heading = lines.findIndex((line) => LIST_HEADING.test(line));
  if (heading < 0) return numberedResults(lines);
  return listedResults(lines.slice(heading + 1).map((line) => line.trim()));
}

/** One line each. */
export function renderFindings(findings: readonly Finding[]): string {
  return findings
    .map(({ title, url }) => (title && title !== url ? `- ${title} — ${url}` : `- ${url}`))
    .join('\n');
}
