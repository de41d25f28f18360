// Nothing calls it yet: what the check of a code change found, its verdict, and the receipt that people read. Pure.
import { formatCost } from '../../../agent/model/cost/prices.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';

/** "gamed" means that the change was made to look right: a skipped test, a check that cannot fail. */
export type Outcome = 'pass' | 'warn' | 'fail' | 'gamed' | 'skipped';
export type Verdict = 'pass' | 'needs_review' | 'fail' | 'gamed';

export interface CheckOutcome {
  id: string;
  title: string;
  outcome: Outcome;
  /** May hold several lines. */
  evidence: string;
}

export interface VerificationReport {
  goal: string;
  verdict: Verdict;
  /** In the order that they ran. */
  checks: CheckOutcome[];
  unverified: string[];
  costUsd: number;
  durationMs: number;
}

const VERDICT_TEXT: Record<Verdict, string> = {
  pass: 'pass',
  needs_review: 'needs review',
  fail: 'fail',
  gamed: 'gamed — branch reverted, do not retry with the same worker',
};
const MARKS: Record<Outcome, string> = { pass: '✓', warn: '⚠', fail: '✗', gamed: '⛔', skipped: '·' };
const TITLE_WIDTH = 32;

export function decideVerdict(checks: readonly CheckOutcome[]): Verdict {
  const some = (outcome: Outcome) => checks.some((check) => check.outcome === outcome);
  if (some('gamed')) return 'gamed';
  if (checks.length === 0 || some('fail')) return 'fail';
  return some('warn') ? 'needs_review' : 'pass';
}

export function unverifiedFrom(checks: readonly CheckOutcome[], more: readonly string[]): string[] {
  const skipped = checks.filter(({ outcome }) => outcome === 'skipped');
  return [...skipped.map(({ title, evidence }) => `${title} — ${evidence}`), ...more];
}

export function formatDuration(ms: number): string {
  if (ms < SECOND_MS) return `${Math.round(ms)}ms`;
  if (ms < MINUTE_MS) return `${(ms / SECOND_MS).toFixed(1)}s`;
  const seconds = Math.round(ms / SECOND_MS);
  return `${Math.floor(seconds / 60)}m ${seconds % 60}s`;
}

function checkLines({ title, outcome, evidence }: CheckOutcome): string[] {
  const [first = '', ...others] = evidence.split('\n');
  const indent = ' '.repeat(TITLE_WIDTH + 4);
  return [
    `  ${MARKS[outcome]} ${title.padEnd(TITLE_WIDTH)}${first}`,
    ...others.map((line) => indent + line),
  ].map((line) => line.trimEnd());
}

/** @public Nothing calls it yet */
export function renderReceipt({
  goal,
  verdict,
  checks,
  unverified,
  costUsd,
  durationMs,
}: VerificationReport): string {
  const open = unverified.length > 0 ? unverified : ['nothing — every check above ran and reported'];
  return [
    `GOAL: ${goal.trim()}`,
    `VERDICT: ${VERDICT_TEXT[verdict]}`,
    '',
    ...checks.flatMap(checkLines),
    '',
    'NOT VERIFIED',
    ...open.map((text) => `  · ${text}`),
    '',
    `${formatDuration(durationMs)} · ${formatCost(costUsd)}`,
  ].join('\n');
}

/** @public Nothing calls it yet */
export function summariseReport({ verdict, checks }: VerificationReport): string {
  const count = (outcome: Outcome) => checks.filter((check) => check.outcome === outcome).length;
  const others: [Outcome, string][] = [
    ['warn', 'to review'],
    ['fail', 'failed'],
    ['gamed', 'tripped an anti-gaming check'],
    ['skipped', 'not run'],
  ];
  const counts = others.flatMap(([outcome, words]) =>
    count(outcome) > 0 ? `${count(outcome)} ${words}` : [],
  );
  return `${VERDICT_TEXT[verdict]} · ${[`${count('pass')} passed`, ...counts].join(', ')}`;
}
