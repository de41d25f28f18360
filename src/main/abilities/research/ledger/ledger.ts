// Counts a run's web searches and keeps what they found, so that it stops searching when it has enough.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { REPLICATE_TAG } from '../../../agent/reasoning/research/replicate-task.ts';
import type { SourceStore } from '../precedents/source-store.ts';
import { type Finding, findingsIn, renderFindings } from './findings.ts';
import { rankFindings } from './ranking.ts';

const SEARCH_NUDGE_AFTER = 4;
const SEARCH_HARD_LIMIT = 10;
const DEEP_SEARCH_LIMIT = 30;
export const REPLICATE_SEARCH_LIMIT = 16;
const DRY_SEARCHES_LIMIT = 3;
const MAX_FINDINGS = 60;
const FINDINGS_SHOWN = 6;

const DEEP_SEARCH_TAGS = wordSet(
  'investigate missing-person original-source username-search timeline scam-recovery',
);

export interface ResearchLedger {
  /** Findings are ranked against it. */
  task: string;
  /** Those that succeeded. */
  searches: number;
  /** How many of the latest searches in a row found nothing new. */
  dry: number;
  /** Oldest first. */
  findings: Finding[];
  limit?: number;
  /** Only of a replication. */
  sources?: SourceStore;
}

export function newResearchLedger(task = '', tags: readonly string[] = []): ResearchLedger {
  const ledger = { task, searches: 0, dry: 0, findings: [] };
  if (tags.some((tag) => DEEP_SEARCH_TAGS.has(tag))) return { ...ledger, limit: DEEP_SEARCH_LIMIT };
  return tags.includes(REPLICATE_TAG) ? { ...ledger, limit: REPLICATE_SEARCH_LIMIT } : ledger;
}

/** Gives the number of findings that were new. */
export function noteResult(ledger: ResearchLedger, tool: string, text: string, ok: boolean): number {
  if (!ok) return 0;
  const known = new Set(ledger.findings.map(({ url }) => url.toLowerCase()));
  const added = findingsIn(tool, text).filter(({ url }) => {
    const isNew = !known.has(url.toLowerCase());
    known.add(url.toLowerCase());
    return isNew;
  });
  ledger.findings = [...ledger.findings, ...added].slice(-MAX_FINDINGS);
  if (tool === 'web.search') {
    ledger.searches++;
    ledger.dry = added.length > 0 ? 0 : ledger.dry + 1;
  }
  return added.length;
}

function limitReached({ searches, limit = SEARCH_HARD_LIMIT }: ResearchLedger): boolean {
  return searches >= limit;
}

export function searchBudgetSpent(ledger: ResearchLedger): boolean {
  return limitReached(ledger) || ledger.dry >= DRY_SEARCHES_LIMIT;
}

/** What was found, best first, or null when there is nothing. */
export function foundSoFar({ findings }: ResearchLedger, question: string): string | null {
  return findings.length > 0 ? renderFindings(rankFindings(findings, question, FINDINGS_SHOWN)) : null;
}

export function searchRefusal(ledger: ResearchLedger, question: string): string {
  const reason = limitReached(ledger)
    ? `this run has already searched the web ${ledger.searches} times`
    : `the last ${ledger.dry} searches turned up nothing you had not already seen`;
  const found = foundSoFar(ledger, question);
  return `FAILED [SEARCH_BUDGET]: web.search did not run — ${reason}. Searching again will not change the answer. Answer now with done, using what you already have${found ? `:\n${found}\n` : '. '}Lead with the thing they asked for. If a name or detail could not be pinned down, say so in one line — do not keep looking for it.`;
}

/** Asks the model whether it can answer already. Null until it has searched a few times and found something. */
export function convergeNote(
  { searches, findings }: ResearchLedger,
  question: string,
  stillRequired: readonly string[] = [],
): string | null {
  if (searches < SEARCH_NUDGE_AFTER || findings.length === 0) return null;
  const note = `CHECK BEFORE SEARCHING AGAIN (${searches} searches so far). You already have:\n${renderFindings(rankFindings(findings, question))}\nDoes this already answer what the user asked? If it does, answer now with done — do not search again to be thorough, and do not chase a detail they did not ask for. A name you could not place after one search (often a mis-heard word) is not a reason to keep searching: answer with what you have and say which name you could not place.`;
  return stillRequired.length > 0
    ? `${note}\nStill required before this is finished: ${stillRequired.join('; ')}.`
    : note;
}
