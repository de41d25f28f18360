// Asks the Internet Archive about a page's past.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import {
  archiveTimestamp,
  type Capture,
  MAX_CAPTURES,
  parseAvailable,
  parseCdx,
  renderArchive,
} from './captures.ts';
import { fetchJson, type FetchFailure } from './fetch-text.ts';

const LIST_MS = 25 * SECOND_MS;
const INDEX_MS = 20 * SECOND_MS;
const AVAILABLE_MS = 12 * SECOND_MS;

const CDX_FIELDS = 'output=json&fl=timestamp,original,statuscode';

export type CaptureAnswer = { ok: true; captures: Capture[] } | FetchFailure;

/** The index answers a refusal with an empty list, or with none, which would read as "never captured". */
export async function askIndex(
  url: string,
  query: string,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<CaptureAnswer> {
  const address = `${outsideAddress('webArchive')}/cdx/search/cdx?url=${encodeURIComponent(url)}&${CDX_FIELDS}&${query}`;
  const answer = await fetchJson(address, { signal, timeoutMs });
  if (!answer.ok) return answer;
  const { status, json } = answer;
  if (status >= 400) return { ok: false, why: `the service answered ${status}`, status };
  return { ok: true, captures: parseCdx(json) };
}

interface Nearest {
  capture: Capture | null;
  /** Why it is not known. */
  why?: string;
}

async function askAvailability(url: string, digits: string, signal: AbortSignal): Promise<Nearest> {
  const address = `${outsideAddress('archiveAvailable')}?url=${encodeURIComponent(url)}&timestamp=${digits}`;
  const answer = await fetchJson(address, { signal, timeoutMs: AVAILABLE_MS });
  if (!answer.ok) return { capture: null, why: answer.why };
  if (answer.status >= 400) return { capture: null, why: `the service answered ${answer.status}` };
  return { capture: parseAvailable(answer.json) };
}

export async function archive(
  args: UnknownRecord,
  { signal, progress }: Pick<ToolContext, 'signal' | 'progress'>,
): Promise<ToolResult> {
  const url = str(args.url).trim();
  if (!url)
    return failed(
      'which page? pass "url" — an address, a domain, or "example.com/*" for every page under it',
    );
  const wanted = str(args.date).trim();
  const digits = archiveTimestamp(wanted);
  if (wanted && !digits)
    return failed(`"date" must be written YYYY-MM-DD (or YYYY, YYYY-MM), not "${wanted}"`);

  progress(said('asking the Wayback Machine'));
  const [versions, latest, near] = await Promise.all([
    askIndex(url, `collapse=digest&limit=${MAX_CAPTURES}`, LIST_MS, signal),
    askIndex(url, 'fastLatest=true&limit=-1', INDEX_MS, signal),
    digits ? askIndex(url, `closest=${digits}&sort=closest&limit=1`, INDEX_MS, signal) : null,
  ]);
  const found = near?.ok ? near.captures[0] : undefined;
  const nearest: Nearest =
    found || !digits || signal.aborted
      ? { capture: found ?? null }
      : await askAvailability(url, digits, signal);
  if (signal.aborted) return failed('cancelled');
  if (!versions.ok && !latest.ok)
    return failed(
      `the Wayback Machine did not answer — ${versions.why}. HINT: it is often slow; try once more in a minute, or open ${outsideAddress('webArchive')}/web/*/${url} with tabs.open and read it.`,
    );

  const captures = versions.ok ? versions.captures : [];
  const history = renderArchive({
    url,
    captures,
    capped: captures.length >= MAX_CAPTURES,
    last: (latest.ok && latest.captures[0]) || null,
    wanted: wanted || null,
    closest: nearest.capture,
    // When the index did answer, it has said that there is none.
    whyNoClosest: near?.ok ? undefined : nearest.why,
  });
  if (versions.ok) return succeeded(history);
  return succeeded(
    `(the full capture list did not load — ${versions.why}; first capture and count unknown)\n${history}`,
  );
}
