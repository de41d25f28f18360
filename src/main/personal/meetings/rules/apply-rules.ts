// What the user's rules do to the tasks of a meeting. The model that finds a task says which of them are about it.
import { asList } from '../../../../shared/basics/records.ts';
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

/** What it asks for stands here, as only this program knows that there are rules. */
const NAMES_RULES = `Give every task one more field, \`rules\`: the numbers of the rules that are about it, such as [1, 3], or []. \
Go by what is to be done and who does it, and not by the words: "Engineering tasks go to Linear" is about "Make the login page load faster", \
and not about "Send Omar the discount code". A rule for all tasks is about each of them.`;

/** For the model that reads the tasks out of the transcript. */
export function ruleHints(rules: readonly MeetingRule[]): string {
  const texts = rules.map(({ text }, at) => `\n${at + 1}. ${text}`);
  return texts.length > 0
    ? `\n\nThe user's standing rules, follow them:${texts.join('')}\n${NAMES_RULES}`
    : '';
}

/** Those that a task is held to, by the model's answer. Whoever wants to be asked is asked about each. */
export function rulesFor(named: unknown, rules: readonly MeetingRule[]): MeetingRule[] {
  const numbers = asList(named).map(Number);
  return rules.filter(({ parsed }, at) => parsed.requireReview || numbers.includes(at + 1));
}
