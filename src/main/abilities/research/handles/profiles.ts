// Reads a handle, judges what a site answered about it, and shows the outcome.
import type { Marker, SiteCheck } from './sites.ts';

/** Dots alone would lead to another page of the site. */
const HANDLE = /^(?=.*\w)[\w.-]{1,40}$/;

export type Verdict = 'found' | 'missing' | 'unknown';

export interface ProfileResult {
  name: string;
  url: string;
  verdict: Verdict;
  note?: string;
}

/** Also out of "@name" and of a profile's address. Null when it cannot be one. */
export function cleanHandle(text: string): string | null {
  const handle = text
    .trim()
    .replace(/^@+/, '')
    .replace(/^https?:\/\/\S*\/@?/i, '');
  return HANDLE.test(handle) ? handle : null;
}

export function handleFor({ strip = '' }: SiteCheck, handle: string): string {
  return Array.from(handle)
    .filter((character) => !strip.includes(character))
    .join('');
}

export function fillTemplate(template: string, handle: string): string {
  return template.replaceAll('{account}', encodeURIComponent(handle));
}

function holds({ text }: Marker, body: string, { fold }: SiteCheck, handle: string): boolean {
  if (text === undefined) return true;
  if (text instanceof RegExp) return text.test(body);
  const marker = text.replaceAll('{account}', handle);
  return fold ? body.toLowerCase().includes(marker.toLowerCase()) : body.includes(marker);
}

/** An answer that shows both signs, or neither, proves nothing. */
export function classifyProfile(site: SiteCheck, handle: string, status: number, body = ''): Verdict {
  const { hit, miss } = site;
  const isMiss = status === miss.status && holds(miss, body, site, handle);
  if (status === hit.status && holds(hit, body, site, handle))
    return isMiss && miss.text !== undefined ? 'unknown' : 'found';
  return isMiss ? 'missing' : 'unknown';
}

const noted = ({ note }: ProfileResult) => (note ? ` (${note})` : '');
const namesOf = (sites: readonly { name: string }[]) => sites.map(({ name }) => name).join(', ');

export function renderUsernames(
  handle: string,
  results: readonly ProfileResult[],
  byHand: readonly { name: string; url: string }[],
  notAsked: readonly string[],
): string {
  const by = (verdict: Verdict) => results.filter((result) => result.verdict === verdict);
  const [found, missing, unknown] = [by('found'), by('missing'), by('unknown')];
  const lines = [
    `Public profiles at the exact handle "${handle}" (${results.length} sites asked):`,
    `FOUND (${found.length}):`,
    ...found.map((result) => `- ${result.name}: ${result.url}${noted(result)}`),
    ...(found.length > 0 ? [] : ['- none']),
    `NOT FOUND (${missing.length}): ${namesOf(missing) || 'none'}`,
  ];
  if (unknown.length > 0) {
    lines.push(`UNKNOWN — blocked, rate-limited or did not answer (${unknown.length}):`);
    lines.push(...unknown.map((result) => `- ${result.name}${noted(result)}: ${result.url}`));
  }
  if (notAsked.length > 0) lines.push(`NOT ASKED — out of time: ${notAsked.join(', ')}`);
  if (byHand.length > 0) {
    lines.push(
      'CHECK BY HAND — these sites cannot be checked without signing in or a browser, so no answer is given:',
      ...byHand.map(({ name, url }) => `- ${name}: ${url}`),
    );
  }
  lines.push(
    'A matching handle is NOT proof it is the same person — anyone can take any name. Confirm each FOUND profile by its photo, bio, links, location and dates (page.read it) before saying it is theirs.',
  );
  return lines.join('\n');
}
