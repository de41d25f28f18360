// Asks many sites at once whether they have a public profile at a handle.
import { asList, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { outsideUrl } from '../../../core/net/addresses.ts';
import { fetchText } from '../records/fetch-text.ts';
import {
  classifyProfile,
  cleanHandle,
  fillTemplate,
  handleFor,
  type ProfileResult,
  renderUsernames,
} from './profiles.ts';
import { BY_HAND, type SiteCheck, USERNAME_SITES } from './sites.ts';

const USERNAME_BUDGET_MS = 25 * SECOND_MS;
const USERNAME_LANES = 8;
const USERNAME_REQUEST_MS = 10 * SECOND_MS;
const MAX_BYTES = 3_000_000;
/** In less time no site answers. */
const LEAST_MS = 1500;

const STATUS_NOTES: Partial<Record<number, string>> = { 429: 'rate-limited', 403: 'blocked', 503: 'blocked' };

/** Works on so many items at a time, in their order, and gives the results in the same order. */
async function pooled<Item, Result>(
  items: readonly Item[],
  lanes: number,
  work: (item: Item) => Promise<Result>,
): Promise<Result[]> {
  const results = new Map<number, Result>();
  const waiting = items.entries();
  async function lane(): Promise<void> {
    for (const [place, item] of waiting) results.set(place, await work(item));
  }
  await Promise.all(Array.from({ length: Math.min(lanes, items.length) }, lane));
  return Array.from(items.keys(), (place) => results.get(place)).filter((result) => result !== undefined);
}

/** "x" and "twitter" both mean "X (Twitter)", and so does a site's address. */
function isWanted({ name }: { name: string }, wanted: readonly string[]): boolean {
  const known = name.toLowerCase();
  const [firstWord = known] = known.split(' ', 1);
  return wanted.length === 0 || wanted.some((site) => known.includes(site) || site.includes(firstWord));
}

async function askSite(
  site: SiteCheck,
  asked: string,
  timeLeft: number,
  signal: AbortSignal,
): Promise<ProfileResult> {
  const handle = handleFor(site, asked);
  const about = { name: site.name, url: fillTemplate(site.profile ?? site.check, handle) };
  const client = site.client ? process.env[site.client]?.trim() : '';
  if (client === undefined || (site.client && !client))
    return { ...about, verdict: 'unknown', note: `not asked: ${site.client} is not set` };

  const address = fillTemplate(site.check, handle).replace('{client}', encodeURIComponent(client));
  const answer = await fetchText(outsideUrl(address), {
    signal,
    timeoutMs: Math.min(USERNAME_REQUEST_MS, timeLeft),
    agent: site.agent ?? 'browser',
    redirect: site.redirect ?? 'manual',
    maxBytes: MAX_BYTES,
  });
  if (!answer.ok) return { ...about, verdict: 'unknown', note: answer.why };
  const { status, body } = answer;
  const verdict = classifyProfile(site, handle, status, body);
  const note = verdict === 'unknown' ? (STATUS_NOTES[status] ?? `answered ${status}`) : undefined;
  return { ...about, verdict, note: verdict === 'found' ? site.caveat : note };
}

export async function usernameCheck(
  args: UnknownRecord,
  { signal, progress }: Pick<ToolContext, 'signal' | 'progress'>,
): Promise<ToolResult> {
  const handle = cleanHandle(str(args.username));
  if (!handle)
    return failed(
      'pass "username" — one handle, letters, numbers, dots, dashes or underscores, without spaces',
    );
  const wanted = asList(args.sites).flatMap((site) => toText(site).trim().toLowerCase() || []);
  const sites = USERNAME_SITES.filter((site) => isWanted(site, wanted));
  const byHand = BY_HAND.filter((site) => isWanted(site, wanted));
  if (sites.length + byHand.length === 0) {
    const known = [...USERNAME_SITES, ...BY_HAND].map(({ name }) => name);
    return failed(`none of the sites asked for are known. Known: ${known.join(', ')}`);
  }

  progress(said('checking "{handle}" on {n} sites', { handle, n: sites.length }));
  const deadline = Date.now() + USERNAME_BUDGET_MS;
  const results = await pooled(sites, USERNAME_LANES, async (site) => {
    const timeLeft = deadline - Date.now();
    const isTooLate = timeLeft < LEAST_MS || signal.aborted;
    return isTooLate ? site.name : askSite(site, handle, timeLeft, signal);
  });
  if (signal.aborted) return failed('cancelled');
  return succeeded(
    renderUsernames(
      handle,
      results.filter((result) => typeof result !== 'string'),
      byHand.map(({ name, profile }) => ({ name, url: fillTemplate(profile, handle) })),
      results.filter((result) => typeof result === 'string'),
    ),
  );
}
