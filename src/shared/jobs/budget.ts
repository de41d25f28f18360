// What a job may spend, what it has spent, and both in words.
import { roundTo } from '../basics/numbers.ts';
import { HOUR_MS } from '../basics/time.ts';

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

export function formatHours(hours: number): string {
  if (hours < 1) return `${Math.round(hours * MINUTES_PER_HOUR)} minutes`;
  return hours === 1 ? '1 hour' : `${roundTo(hours, 2)} hours`;
}

/** Why a job has paused, and what "keep going" would add. */
export function budgetSentence(kind: BudgetKind, budget: JobBudget, added: JobBudget): string {
  switch (kind) {
    case 'hours':
      return `Paused: this job has used its ${formatHours(budget.workingHours)} of working time. Say "keep going" to give it ${formatHours(added.workingHours)} more.`;
    case 'cost':
      return `Paused: this job has spent its ${dollars(budget.costUsd)}. Say "keep going" to allow another ${dollars(added.costUsd)}.`;
    default:
      return `Paused: this job has used its ${budget.externalActions} sends, posts and deletes. Say "keep going" to allow ${added.externalActions} more.`;
  }
}

export function budgetUsedLine({ budget, spent }: { budget: JobBudget; spent: JobSpending }): string {
  return [
    `${formatHours(roundTo(spent.workingMs / HOUR_MS, 2))} of ${formatHours(budget.workingHours)}`,
    `${dollars(spent.costUsd)} of ${dollars(budget.costUsd)}`,
    `${spent.externalActions} of ${budget.externalActions} sends, posts and deletes`,
  ].join(' · ');
}
