// What the user's rules do to the tasks of a meeting. The model that finds a task says which of them are about it.
import type { MeetingRule } from '../../../../shared/meetings/records.ts';
import type { WrapTask } from '../../../../shared/meetings/wrap.ts';

function applyRule(task: WrapTask, { id, scope, parsed }: MeetingRule): WrapTask {
  if (scope === 'format') return task;
  const { destination = task.destination, owner = task.ownerName, requireReview } = parsed;
  const risk = requireReview ? 'external' : task.risk;
  if (destination === task.destination && owner === task.ownerName && risk === task.risk) return task;
  return {
    ...task,
    destination,
    risk,
    ownerName: owner,
    ownerPersonId: owner === task.ownerName ? task.ownerPersonId : null,
    rulesApplied: [...task.rulesApplied, id],
  };
}

/** Of two rules that disagree, the later one holds. */
export const applyRules = (task: WrapTask, rules: readonly MeetingRule[]): WrapTask =>
  rules.reduce(applyRule, task);

/** For the model that reads the tasks out of the transcript. */
export function ruleHints(rules: readonly MeetingRule[]): string {
  const texts = rules.map(({ text }, at) => `\n${at + 1}. ${text}`);
  return texts.length > 0 ? `\nThe user's standing rules, follow them:${texts.join('')}` : '';
}
