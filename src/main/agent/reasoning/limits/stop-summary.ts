// The closing answer of a run that a limit stopped: what it did, what it did not, and what went wrong last.
import type { RunStep, TodoItem } from '../../../../shared/agent/run.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const MAX_LISTED = 5;

export interface StopFacts {
  todo: readonly TodoItem[];
  steps: readonly RunStep[];
  /** The conditions that were met, and those that were not. */
  proved?: readonly string[];
  unproved?: readonly string[];
}

/** The first few, without repeats. */
export function listed(items: readonly string[]): string {
  const distinct = [...new Set(items.map(collapseSpaces).filter(Boolean))];
  const more = distinct.length - MAX_LISTED;
  return distinct.slice(0, MAX_LISTED).join('; ') + (more > 0 ? `; and ${more} more` : '');
}

function doneItems({ todo, steps, proved = [] }: StopFacts): readonly string[] {
  if (todo.length > 0) return todo.filter(({ done }) => done).map(({ text }) => text);
  if (proved.length > 0) return proved;
  return steps
    .filter(({ ok }) => ok)
    .slice(-MAX_LISTED)
    .map(({ summary }) => summary);
}

function openItems({ todo, unproved = [] }: StopFacts): string[] {
  const open = todo
    .filter(({ done }) => !done)
    .map(({ text, skipped }) => (skipped ? `${text} (skipped: ${skipped})` : text));
  const named = new Set(open.map((item) => item.toLowerCase()));
  const unnamed = unproved.filter((condition) => !named.has(condition.toLowerCase()));
  return [...open, ...unnamed.map((condition) => `confirm that ${condition}`)];
}

export function stopSummary(lead: string, facts: StopFacts): string {
  const done = listed(doneItems(facts));
  const open = listed(openItems(facts));
  const lastError = facts.steps.findLast(({ ok, error }) => !ok && error)?.error;
  const parts = [
    lead.trim(),
    done ? `What I did: ${done}.` : 'I had not finished any part of it yet.',
    open && `What I couldn't do: ${open}.`,
    lastError && `The last thing that went wrong: ${lastError}`,
  ];
  return parts.filter(Boolean).join(' ').replaceAll('..', '.');
}
