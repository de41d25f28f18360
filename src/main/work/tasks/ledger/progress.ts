// How far a long task has come. An item that is ticked without proof does not count.
import type { LedgerItem, LongTask } from '../../../../shared/agent/tasks/long-task.ts';
import { fillPlaceholders, joined, said, type Said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';

const CURRENT_ITEM_CHARS = 80;

export type ItemVerdict = 'verified' | 'unverified' | 'skipped' | 'failed' | 'open';

export interface LongProgress {
  /** Verified or not. */
  done: number;
  verified: number;
  skipped: number;
  failed: number;
  total: number;
  fraction: number;
  current: string | null;
  etaMs: number | null;
  line: string;
  words: Said;
}

export function verdictOf({ status, proof }: LedgerItem): ItemVerdict {
  if (status === 'done') return proof.length > 0 ? 'verified' : 'unverified';
  return status === 'skipped' || status === 'failed' ? status : 'open';
}

export function itemsThatAre({ items }: LongTask, verdict: ItemVerdict): LedgerItem[] {
  return items.filter((item) => verdictOf(item) === verdict);
}

export function unverifiedItems(ledger: LongTask): LedgerItem[] {
  return itemsThatAre(ledger, 'unverified');
}

/** What stands between the brackets of an item's check box. */
export function boxOf(item: LedgerItem): string {
  const open = item.status === 'active' ? '>' : ' ';
  return { verified: 'x', unverified: '?', skipped: '-', failed: '!', open }[verdictOf(item)];
}

function estimate({ items, createdAt }: LongTask, open: number): number | null {
  const times = items.flatMap(({ status, doneAt }) => (status === 'done' && doneAt ? doneAt : []));
  if (times.length < 2 || open === 0) return null;
  const span = Math.max(1, Math.max(...times) - Math.min(createdAt, ...times));
  return Math.round((span / times.length) * open);
}

export function progressOf(ledger: LongTask): LongProgress {
  const count = (verdict: ItemVerdict) => itemsThatAre(ledger, verdict).length;
  const verified = count('verified');
  const unverified = count('unverified');
  const skipped = count('skipped');
  const failed = count('failed');
  const total = ledger.items.length;
  const current = ledger.items.find(({ status }) => status === 'active')?.text ?? null;
  const counts = joined(
    [
      said('{n} of {total} verified', { n: verified, total }),
      unverified > 0 && said(', {n} not verified', { n: unverified }),
      skipped > 0 && said(', {n} skipped', { n: skipped }),
    ],
    '',
  );
  const item = current && cutText(current, CURRENT_ITEM_CHARS);
  const line = item ? said('{counts} — now: {item}', { counts, item }) : counts;
  const words = total > 0 ? line : said('planning');
  return {
    done: verified + unverified,
    verified,
    skipped,
    failed,
    total,
    fraction: total > 0 ? (verified + skipped + failed) / total : 0,
    current,
    etaMs: estimate(ledger, count('open')),
    line: fillPlaceholders(words),
    words,
  };
}
