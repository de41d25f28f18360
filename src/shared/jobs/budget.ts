// What a job may spend, what it has spent, and both in words.
import { roundTo } from '../basics/numbers.ts';
import { HOUR_MS } from '../basics/time.ts';
import { joined, type Said, said } from '../language/said.ts';

export const BUDGET_KINDS = ['hours', 'cost', 'external'] as const;
export type BudgetKind = (typeof BUDGET_KINDS)[number];

export interface JobBudget {
  workingHours: number;
  costUsd: number;
  /** Sends, posts and deletes. */
  externalActions: number;
}

export interface JobSpending {
  workingMs: number;
  costUsd: number;
  externalActions: number;
}

const MINUTES_PER_HOUR = 60;

const dollars = (amount: number) => `$${amount.toFixed(2)}`;

function saidHours(hours: number): Said {
  if (hours < 1) return said('{n} minutes', { n: Math.round(hours * MINUTES_PER_HOUR) });
  return hours === 1 ? said('1 hour') : said('{n} hours', { n: roundTo(hours, 2) });
}

/** Why a job has paused, and what "keep going" would add. */
export function budgetSentence(kind: BudgetKind, budget: JobBudget, added: JobBudget): Said {
  switch (kind) {
    case 'hours':
      return said(
        'Paused: this job has used its {used} of working time. Say "keep going" to give it {more} more.',
        { used: saidHours(budget.workingHours), more: saidHours(added.workingHours) },
      );
    case 'cost':
      return said('Paused: this job has spent its {used}. Say "keep going" to allow another {more}.', {
        used: dollars(budget.costUsd),
        more: dollars(added.costUsd),
      });
    default:
      return said(
        'Paused: this job has used its {used} sends, posts and deletes. Say "keep going" to allow {more} more.',
        { used: budget.externalActions, more: added.externalActions },
      );
  }
}

export function budgetUsedLine({ budget, spent }: { budget: JobBudget; spent: JobSpending }): Said {
  const hours = saidHours(roundTo(spent.workingMs / HOUR_MS, 2));
  const parts = [
    said('{used} of {limit}', { used: hours, limit: saidHours(budget.workingHours) }),
    said('{used} of {limit}', { used: dollars(spent.costUsd), limit: dollars(budget.costUsd) }),
    said('{used} of {limit} sends, posts and deletes', {
      used: spent.externalActions,
      limit: budget.externalActions,
    }),
  ];
  return joined(parts, ' · ');
}
