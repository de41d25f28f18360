// What the user's rules do to the tasks of a meeting.
import type { MeetingRule } from '../../../../shared/meetings/records.ts';
import type { WrapTask } from '../../../../shared/meetings/wrap.ts';
import { tokenise } from '../../../agent/memory/text/measures.ts';
import { expandSubjects } from './subjects.ts';

/** A rule without a subject is about every task. */
function concerns({ parsed: { match } }: MeetingRule, { title, ownerName }: WrapTask): boolean {
  if (match.length === 0) return true;
  const words = [...match, ...tokenise(match.join(' '))];
  const subjects = new Set(tokenise(expandSubjects(words).join(' ')));
  return tokenise(`${title} ${ownerName}`).some((word) => subjects.has(word));
}

function applyRule(task: WrapTask, { id, parsed }: MeetingRule): WrapTask {
  const { destination = task.destination, owner = task.ownerName, requireReview } = parsed;
  const risk = requireReview ? 'external' : task.risk;
  if (destination === task.destination && owner === task.ownerName && risk === task.risk) return task;
  return {
    ...task,
    destination,
    risk,
    ownerName: owner,
    ownerPersonId: owner === task.ownerName ? task.ownerPersonId : null,
    rulesApplied: [...new Set([...task.rulesApplied, id])],
  };
}

/** Of two rules that disagree, the later one holds. `applied` names those that changed something. */
export function applyRules(
  tasks: readonly WrapTask[],
  rules: readonly MeetingRule[],
): { tasks: WrapTask[]; applied: string[] } {
  const active = rules.filter(({ enabled, scope }) => enabled && scope !== 'format');
  const changed = tasks.map((task) =>
    active.reduce((current, rule) => (concerns(rule, current) ? applyRule(current, rule) : current), task),
  );
  return { tasks: changed, applied: [...new Set(changed.flatMap(({ rulesApplied }) => rulesApplied))] };
}

/** For the model that reads the tasks out of the transcript. */
export function ruleHints(rules: readonly MeetingRule[]): string {
  const texts = rules.filter(({ enabled }) => enabled).map(({ text }) => `\n- ${text}`);
  return texts.length > 0 ? `\nThe user's standing rules, follow them:${texts.join('')}` : '';
}
