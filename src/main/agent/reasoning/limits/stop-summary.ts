// The closing answer of a run that a limit stopped: what it did, what it did not, and what went wrong last.
import type { RunStep, TodoItem } from '../../../../shared/agent/run.ts';
import { fillPlaceholders, joined, said, type Said, type Sayable } from '../../../../shared/language/said.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const MAX_LISTED = 5;

export interface StopFacts {
  todo: readonly TodoItem[];
  steps: readonly RunStep[];
  /** The conditions that were met, and those that were not. */
  proved?: readonly string[];
  unproved?: readonly string[];
}

/** The first few, without repeats. Undefined where there are none. */
export function listed(items: readonly Sayable[]): Said | undefined {
  const distinct = new Map(
    items
      .map((item) => (typeof item === 'string' ? inLine(item) : item))
      .map((item) => [inEnglish(item), item]),
  );
  distinct.delete('');
  if (distinct.size === 0) return undefined;
  const more = distinct.size - MAX_LISTED;
  const shown = [...distinct.values()].slice(0, MAX_LISTED);
  if (more > 0) shown.push(said('and {n} more', { n: more }));
  return joined(
    shown.flatMap((item, index) => (index > 0 ? [said('; '), item] : [item])),
    '',
  );
}

/** The sentence around it ends in a full stop of its own. */
const inLine = (text: string) => collapseSpaces(text).replace(/\.$/, '');
const inEnglish = (item: Sayable) => fillPlaceholders(item);

function doneItems({ todo, steps, proved = [] }: StopFacts): readonly Sayable[] {
  if (todo.length > 0) return todo.filter(({ done }) => done).map(({ text }) => text);
  if (proved.length > 0) return proved;
  return steps
    .filter(({ ok }) => ok)
    .slice(-MAX_LISTED)
    .map(({ summary, words }) => words ?? summary);
}

function openItems({ todo, unproved = [] }: StopFacts): Sayable[] {
  const open = todo.filter(({ done }) => !done);
  const named = new Set(open.map(({ text }) => text.toLowerCase()));
  const unnamed = unproved.filter((condition) => !named.has(condition.toLowerCase()));
  return [
    ...open.map(({ text, skipped }) =>
      skipped ? said('{item} (skipped: {reason})', { item: text, reason: skipped }) : text,
    ),
    ...unnamed.map((condition) => said('confirm that {condition}', { condition: inLine(condition) })),
  ];
}

export function stopSummary(lead: Said, facts: StopFacts): Said {
  const done = listed(doneItems(facts));
  const open = listed(openItems(facts));
  const reason = facts.steps.findLast(({ ok, error }) => !ok && error)?.error;
  return joined([
    lead,
    done ? said('What I did: {items}.', { items: done }) : said('I had not finished any part of it yet.'),
    open && said("What I couldn't do: {items}.", { items: open }),
    reason && said('The last thing that went wrong: {reason}', { reason }),
  ]);
}
