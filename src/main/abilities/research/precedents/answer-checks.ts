// Holds the answer of a replication to what the run has read: in its own words, with links that it has seen.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { Finding } from '../ledger/findings.ts';
import type { ResearchLedger } from '../ledger/ledger.ts';
import { COPY_RUN_WORDS, hostOf, normalised, shinglesOf, urlsIn, wordsOf } from './source-store.ts';

export const MAX_REPLICATE_SENDBACKS = 2;
const SNIPPET_WORDS = 20;
const LINKS_LISTED = 6;
const MOST_COUNTED = 9;
const CODE_CHARS = 4;

const COPIED_PROMPT = serverPrompt('agent-replicate-copied', 1);
const UNOPENED_PROMPT = serverPrompt('agent-replicate-unopened', 1);
const UNCITED_PROMPT = serverPrompt('agent-replicate-uncited', 1);

const HOLDS_ADDRESS = /https?:\/\//i;

const NOT_VERIFIED = phrases(
  [
    "(?:couldn't|couldnt|could not) (?:verify|find|confirm|open)|unable to (?:verify|find|confirm)",
    '(?:no verified|no verifiable) (?:precedents?|examples?|cases?|sources?)|not verified|unverified',
  ],
  ['لم ?(?:[اأ]تمكن|[اأ]ستطع|[اأ]جد)|معرفتش|ما?قدرتش|ملقيتش|مش ?متأكد|غير ?موثق'],
);

export interface ReplicateNote {
  code: string;
  note: string;
}

function withoutQuery(address: string): string {
  return trimEndOf(address.split('?', 1)[0] ?? '', /\//);
}

/** The first stretch that stands in a source, with how many words long it is. A line with a link may quote. */
function copiedStretch(
  answer: string,
  { sources }: ResearchLedger,
): { words: number; snippet: string } | null {
  if (!sources?.shingles.size) return null;
  for (const line of answer.split('\n').filter((written) => !HOLDS_ADDRESS.test(written))) {
    const words = wordsOf(line);
    const copied = Array.from(shinglesOf(words), (shingle) => sources.shingles.has(shingle));
    const start = copied.indexOf(true);
    if (start < 0) continue;
    const end = copied.indexOf(false, start);
    const length = (end < 0 ? copied.length : end) - start + COPY_RUN_WORDS - 1;
    return { words: length, snippet: words.slice(start, start + Math.min(length, SNIPPET_WORDS)).join(' ') };
  }
  return null;
}

/** The answer's links that no result of the run has held. */
export function unopenedLinks(
  answer: string,
  { sources }: ResearchLedger,
  findings: readonly Finding[] = [],
): string[] {
  const found = findings.map(({ url }) => normalised(url));
  const urls = new Set([...(sources?.urls ?? []), ...found]);
  const hosts = new Set([...(sources?.hosts ?? []), ...found.map(hostOf)]);
  const pages = new Set(Array.from(urls, withoutQuery));
  return urlsIn(answer).filter(
    (url) => !urls.has(url) && !pages.has(withoutQuery(url)) && !(!url.includes('/') && hosts.has(url)),
  );
}

function copiedWords(answer: string, ledger: ResearchLedger): string | null {
  const copied = copiedStretch(answer, ledger);
  return copied && `${COPIED_PROMPT}\n"${copied.snippet}…" (${copied.words} words in a row)`;
}

function linksNeverSeen(answer: string, ledger: ResearchLedger): string | null {
  const links = unopenedLinks(answer, ledger, ledger.findings);
  const listed = links.slice(0, LINKS_LISTED).map((url) => `\n- https://${url}`);
  return links.length > 0 ? UNOPENED_PROMPT + listed.join('') : null;
}

/** A run that read no page, such as one for an advert with the user's own photo and price, has no source to tell. */
function nothingCited(answer: string, { sources }: ResearchLedger): string | null {
  if (!sources?.shingles.size || NOT_VERIFIED.test(answer)) return null;
  return urlsIn(answer).length === 0 ? UNCITED_PROMPT : null;
}

const CHECKS: readonly [code: string, check: (answer: string, ledger: ResearchLedger) => string | null][] = [
  ['REPLICATE_COPIED', copiedWords],
  ['REPLICATE_UNOPENED', linksNeverSeen],
  ['REPLICATE_UNCITED', nothingCited],
];

/** What the answer must mend, each problem once in a run. The code of the one that is given joins `sent`. */
export function checkReplicateAnswer(
  answer: string,
  ledger: ResearchLedger,
  sent: Set<string>,
): ReplicateNote | null {
  if (!answer.trim()) return null;
  for (const [code, check] of CHECKS) {
    const note = sent.has(code) ? null : check(answer, ledger);
    if (!note) continue;
    sent.add(code);
    return { code, note };
  }
  return null;
}

/** A word for the usage report, such as "end:x_cited_0:unci". */
export function replicateOutcome(text: string, ok: boolean, sent: ReadonlySet<string> = new Set()): string {
  const cited = Math.min(MOST_COUNTED, urlsIn(text).length);
  const codes = Array.from(sent, (code) =>
    code.replace('REPLICATE_', '').toLowerCase().slice(0, CODE_CHARS),
  ).toSorted();
  return `end:${ok ? '' : 'x_'}cited_${cited}${codes.length > 0 ? `:${codes.join('_')}` : ''}`;
}
