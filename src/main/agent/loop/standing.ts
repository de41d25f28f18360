// Where a run stands: questions that are answered from its state, and change nothing.
import { dirname } from 'node:path';
import type { RunStep, TodoItem } from '../../../shared/agent/run.ts';
import { ownWords } from '../../../shared/agent/safety/leave.ts';
import { type CallingRun, factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { isRtl } from '../../../shared/language/direction.ts';
import { said, type Said } from '../../../shared/language/said.ts';
import { type UiLanguage, uiLanguageOf } from '../../../shared/settings/settings.ts';
import { isPrivate } from '../../core/files/guard.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { awakeMs } from '../../core/machine/awake.ts';
import { renderTodoPlan } from '../model/todo-plan.ts';
import { isObservation } from '../reasoning/goal/coverage.ts';
import { proofFor } from '../reasoning/goal/criteria.ts';
import { criterionLike, type GoalCriterion } from '../reasoning/goal/goal.ts';
import { criteriaWith, verifyGoal } from '../reasoning/goal/verdict.ts';
import type { ProgressMarks } from '../reasoning/limits/limits.ts';
import type { HistoryRecord } from '../reasoning/history/records.ts';
import { unrecoveredFailures } from '../reasoning/outcome/outcome.ts';
import { renderPlan } from '../reasoning/plan/plan-text.ts';
import { cursorOf } from '../reasoning/plan/plan.ts';
import { asksForChange } from '../reasoning/triage/rules.ts';
import type { StepFact } from './long-run.ts';
import { classifyAction } from '../safety/action-class.ts';
import { isAskedFor } from '../safety/kept-words.ts';
import { placesOf } from '../safety/places.ts';
import { readsConnector } from '../tools/guards.ts';
import type { RunSession } from './session.ts';

/** The language of the person's words, and of what the program says to them about the run. */
export function languageOf({ asked, settings }: RunSession): UiLanguage {
  return isRtl(asked) ? 'ar' : uiLanguageOf(settings);
}

/** Of a card. On the computer that is the language of the window around it, and on the phone that of the chat. */
export function cardLanguageOf(run: RunSession): UiLanguage {
  return run.task.fromPhone ? languageOf(run) : uiLanguageOf(run.settings);
}

export function spentSoFar(run: RunSession): number {
  return run.usage.dollars ?? 0;
}

/** How long the run has gone on, without the nights. */
export function lastedMs({ awakeAtStart }: RunSession): number {
  return awakeMs() - awakeAtStart;
}

export function workingMs(run: RunSession): number {
  return Math.max(0, lastedMs(run) - run.waitedMs);
}

/** The focused window when the run began. */
export function focusLine({ facts: { focus } }: RunSession): string | null {
  return focus ? [focus.process, focus.title?.trim()].filter(Boolean).join(' — ') : null;
}

/** False for a named agent that is kept from it. Then the program looks nothing up for its run either. */
export function mayUseBrowser({ task: { scopes } }: RunSession): boolean {
  return !scopes || scopes.scopes.browser;
}

/** The number of the plan's current action. */
export function planCursor({ plan, todo }: RunSession): number {
  return plan.written ? cursorOf(plan.written, todo) : 1;
}

/** The plan as the model knows it, under the name task_plan.md; null for a run without one. */
export function planText(run: RunSession): string | null {
  const { written, fromTodo } = run.plan;
  const isMet = (text: string) => criterionLike(run.goal, { text, proof: proofFor(text) })?.status === 'met';
  if (written) return renderPlan(written, planCursor(run), run.todo, isMet);
  return fromTodo && renderTodoPlan(fromTodo, run.todo);
}

export function doneTodo({ todo }: RunSession): string[] {
  return todo.filter(({ done }) => done).map(({ text }) => text);
}

export function openTodo({ todo }: RunSession): string[] {
  return todo.filter(({ done, skipped }) => !done && !skipped).map(({ text }) => text);
}

export function drawTodo(todo: readonly TodoItem[]): string {
  const line = ({ text, done, skipped }: TodoItem) => {
    if (done) return `✓ ${text}`;
    return skipped ? `– ${text} (${skipped})` : `○ ${text}`;
  };
  return todo.map(line).join('\n');
}

export function lastProblem({ steps }: RunSession): Said | undefined {
  const error = steps.findLast((step) => !step.ok && step.error)?.error;
  return error ? said('The last problem was: {reason}', { reason: error }) : undefined;
}

/** The steps that did more than look or ask. */
export function actingSteps({ steps }: RunSession): RunStep[] {
  return steps.filter(({ tool }) => tool !== 'confirm' && !isObservation(tool));
}

/** The person's no was the end of it: nothing was changed before, and nothing tried after. */
export function endedAtNo({ changed, declinedAfter, steps }: RunSession): boolean {
  if (changed || declinedAfter === null) return false;
  return steps.slice(declinedAfter).every(({ tool }) => tool === 'confirm');
}

/** The person's "stop" was the end of it: since then the run has at most looked at what became of its steps. */
export function endedAtStop({ stoppedAfter, steps }: RunSession): boolean {
  return stoppedAfter !== null && steps.slice(stoppedAfter).every(({ tool }) => isObservation(tool));
}

export function observesOnly(tool: string, args: UnknownRecord): boolean {
  return isObservation(tool) || factsOf(tool)?.looks?.(args) === true || readsConnector(tool, args);
}

function isDeed({ action: tool, args }: HistoryRecord): boolean {
  const isReadingCommand = tool === 'shell.run' && classifyAction({ tool, args }) === 'read';
  return !isReadingCommand && !observesOnly(tool, args);
}

/** Whether the run has tried more than to look. A step that failed may have done a part of its work. */
export function mayHaveChanged({ history }: RunSession): boolean {
  return history.some(isDeed);
}

/** The last deed, when it failed and nothing was done in its place. A person's no is no failure. */
export function failedAtEnd({ history, steps, declinedAfter }: RunSession): HistoryRecord | undefined {
  const last = history.findLast(isDeed);
  const isLeft = last?.ok === false && declinedAfter === null && unrecoveredFailures(steps) > 0;
  return isLeft ? last : undefined;
}

export function provedConditions({ goal }: RunSession): string[] {
  return criteriaWith(goal, 'met').map(({ text }) => text);
}

export function unprovedConditions({ goal }: RunSession): string[] {
  return goal.criteria.filter(({ status }) => status !== 'met').map(({ text }) => text);
}

/** What a claim of "done" is held to. Once all that can be proved is proved, the rest was the model's to judge. */
export function conditionsHeldTo({ goal }: RunSession): GoalCriterion[] {
  if (verifyGoal(goal).status !== 'COMPLETE') return goal.criteria;
  return goal.criteria.filter(({ status }) => status !== 'open');
}

export function marksNow(run: RunSession): ProgressMarks {
  return {
    todoDone: doneTodo(run).length,
    filesWritten: run.wrote.size,
    proved: provedConditions(run).length,
    evidence: run.goal.evidence.length,
  };
}

export function stepFacts({ steps, goal }: RunSession): StepFact[] {
  const evidenceAt = Map.groupBy(goal.evidence, ({ at }) => at);
  return steps.map(({ tool, summary, ok, proof }, position) => {
    const index = position + 1;
    const evidence = evidenceAt
      .get(index)
      ?.map(({ claim, detail }) => (detail ? `${claim} (${detail})` : claim))
      .join('; ');
    return { index, tool, summary, ok, ...(proof && { proof }), ...(evidence && { evidence }) };
  });
}

/** Whether the run itself wrote a file, or copied the folder that it lies in. What may hold passwords there is still the person's. */
export const wroteBy =
  ({ wrote }: RunSession) =>
  (path: string) => {
    const key = wroteKey(path);
    const isInCopy = () => wrote.size > 0 && foldersOf(key).some((folder) => wrote.has(folder));
    return wrote.has(key) || (isInCopy() && !isPrivate(path));
  };

/** From the one that it lies in to the drive. */
function foldersOf(path: string): string[] {
  const folder = dirname(path);
  return folder === path ? [] : [folder, ...foldersOf(folder)];
}

/** What others have written stands on pages, in mails, in chats and in imported skills, and may ask for more than the person did. */
export function hasSeenOthersWords({ seen, steps, briefing }: RunSession): boolean {
  if (seen.page !== null || briefing.hasOthersWords) return true;
  return steps.some(({ tool }) => tool !== 'confirm' && factsOf(tool)?.app !== 'none');
}

/** The same, with whatever else may hold others' words but files, which are told by their places. */
function hasHeardOthers(run: RunSession): boolean {
  return (
    hasSeenOthersWords(run) ||
    run.seen.screen !== null ||
    run.history.some(
      ({ action, args }) => factsOf(action)?.answers === 'content' && placesOf(action, args).length === 0,
    )
  );
}

const ranCommands = ({ history }: RunSession) => history.some(({ action }) => factsOf(action)?.launches);

/** The person only asks something, or somebody else may want it: whoever wrote a page, or a file that the run did not write. */
export function changesOwnUnasked(run: RunSession, tool: string, args: UnknownRecord): boolean {
  if (!factsOf(tool)?.changesOwn?.(args)) return false;
  const isOthers = (place: string) => !wroteBy(run)(place);
  return (
    (!wantsChange(run) && /[?؟]\s*$/.test(saidByPerson(run))) ||
    hasHeardOthers(run) ||
    ranCommands(run) ||
    run.history.some(({ action, args: given }) => placesOf(action, given).some(isOthers))
  );
}

/** What a tool that asks may know of the run, to tell whether the person has asked for the call themselves. */
export function callingRun(run: RunSession): CallingRun {
  const { task, history } = run;
  return {
    id: task.id,
    follows: task.follows?.from,
    task: task.task,
    words: hasHeardOthers(run) ? null : saidByPerson(run),
    opened: history.flatMap(({ action, args }) => placesOf(action, args).map(resolvePath)),
    ranCommands: ranCommands(run),
  };
}

/** Whether the person has something changed. What a question names stays as it is. */
export const wantsChange = ({ words }: RunSession) =>
  words.some(({ text, byPerson }) => byPerson && asksForChange(text));

/** What the person has said themselves. */
export function saidByPerson({ words }: RunSession): string {
  return ownWords(words).toLowerCase();
}

/** A call keeps something for later that the person has not asked for. */
export function keepsUnasked(run: RunSession, tool: string, args: UnknownRecord): boolean {
  const kept = factsOf(tool)?.keeps?.(args) ?? [];
  const said = ownWords(run.words);
  return kept.some((each) => !isAskedFor(each, said) || (Boolean(each.before) && !wantsChange(run)));
}

const wordsIn = (text: string) => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];

/**
 * The person's own words name the window in which a step clicks or types, by its program or by a part of its title:
 * "Shopping.txt - Notepad" has two.
 */
export function asksForWindow(run: RunSession, { leave, window }: UnknownRecord): boolean {
  const [program = ''] = toText(leave).split(': ');
  return speaksOf(run, [program, ...toText(window).split(/\s[-–—|]\s/)]);
}

/** "Set the volume to 40%" also names the control, and so says that the screen may be used for it. */
export function asksForControl(run: RunSession, { label, leave, window }: UnknownRecord): boolean {
  return speaksOf(run, [toText(label)]) || asksForWindow(run, { leave, window });
}

function speaksOf(run: RunSession, names: readonly string[]): boolean {
  const said = new Set(wordsIn(saidByPerson(run)));
  return names.some((name) => {
    const words = wordsIn(name);
    return words.length > 0 && words.every((word) => said.has(word));
  });
}

/** How a path is kept in `wrote`. */
export function wroteKey(path: string): string {
  return resolvePath(path).toLowerCase();
}
