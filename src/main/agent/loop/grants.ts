// What the person has allowed a run, so that nobody need be asked about it: in their own words, by a yes on a card, or with
// the task. Whether the run may use their screen is kept by its desk, since that also depends on whether they are typing.
import { statSync } from 'node:fs';
import type { ToolCall } from '../../../shared/agent/action.ts';
import { givesLeave } from '../../../shared/agent/safety/leave.ts';
import { factsOf, type FileChange } from '../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { MAX_KEPT_BYTES } from '../../core/files/backup-folder.ts';
import { isPrivate } from '../../core/files/guard.ts';
import { sizeOf } from '../../core/store/file-facts.ts';
import { isObservation } from '../reasoning/goal/coverage.ts';
import { isExecutable } from '../safety/executables.ts';
import { namesFileToChange } from '../safety/named-files.ts';
import { actOfStep } from '../safety/pressed-step.ts';
import { doesAsAsked } from '../safety/shell/asked-tasks.ts';
import { readCall } from '../safety/shell/command.ts';
import { isAsLeftBy } from './finish/left-behind.ts';
import type { RunSession } from './session.ts';
import {
  asksForWindow,
  hasSeenOthersWords,
  saidByPerson,
  wantsChange,
  wroteBy,
  wroteKey,
} from './standing.ts';

/** What can be allowed. */
interface Things {
  /** A step as it stands, and so once. */
  step: ToolCall;
  /** Working in a window, as long as nothing there sends, spends or deletes. */
  window: UnknownRecord;
  command: UnknownRecord;
  /** What becomes of a file. */
  change: FileChange;
  /** A kind of act, whatever it is done to. */
  act: 'delete';
}

type Covers = { [Thing in keyof Things]?: (thing: Things[Thing]) => boolean };

/** It lasts as long as the run, or until the run has read what others wrote, who may want more than the person does. */
export interface Grant extends Covers {
  from: 'request' | 'card' | 'task';
  until?: 'others';
  /** What the card showed of the step, which by its turn may press something else or want more. */
  shown?: { press: UnknownRecord; changes: readonly FileChange[]; question: string };
}

export function covers<Thing extends keyof Things>(
  run: RunSession,
  kind: Thing,
  thing: Things[Thing],
): boolean {
  return run.grants.some((grant) => {
    const isMeant: Covers[Thing] = grant[kind];
    const isOver = isMeant && grant.until === 'others' && hasSeenOthersWords(run);
    return !isOver && isMeant?.(thing);
  });
}

/** Not a file that was there before and was written anew. */
function madeIt(run: RunSession, path: string): boolean {
  return wroteBy(run)(path) && orElse(() => statSync(path).birthtimeMs, 0) >= run.startedAt;
}

/** A program is changed only while nobody else has had a say. */
const writing =
  (run: RunSession, isMeant: (path: string) => boolean): Covers['change'] =>
  ({ action, path }) =>
    action === 'write' && isMeant(path) && (!isExecutable(path) || !hasSeenOthersWords(run));

/**
 * What the person has named is copied aside before it is changed, unless it is too large. "Change my password" also names
 * "password.txt", which the page that it is about may be after.
 */
function namesFile(run: RunSession, path: string): boolean {
  return (
    wantsChange(run) &&
    sizeOf(path) <= MAX_KEPT_BYTES &&
    namesFileToChange(saidByPerson(run), path) &&
    !(hasSeenOthersWords(run) && isPrivate(path))
  );
}

/** What the person's words and the task allow. What the run has made is its own, and so is what the one before it left. */
export function grantsAtStart(run: RunSession): Grant[] {
  const { task, words } = run;
  const asked = { said: saidByPerson(run), orders: wantsChange(run) };
  const isAllowed = (path: string) =>
    task.mayWrite?.some((file) => wroteKey(file) === wroteKey(path)) === true;
  return [
    { from: 'task', step: (call) => task.allows?.(call) === true },
    { from: 'task', change: writing(run, wroteBy(run)) },
    { from: 'task', change: writing(run, (path) => isAsLeftBy(task.follows?.from, wroteKey(path))) },
    { from: 'task', change: writing(run, isAllowed) },
    {
      from: 'task',
      change: ({ action, path, permanent }) => action === 'delete' && !permanent && madeIt(run, path),
    },
    { from: 'request', change: writing(run, (path) => namesFile(run, path)) },
    { from: 'request', act: () => words.some((each) => givesLeave('deletes', each)) },
    { from: 'request', window: (press) => asksForWindow(run, press) },
    {
      from: 'request',
      until: 'others',
      command: (args) => doesAsAsked(readCall(args), asked, mayWriteIn(run)),
    },
  ];
}

export function shownOnCard(run: RunSession, call: ToolCall): Grant['shown'] {
  return run.grants.findLast(({ from, step }) => from === 'card' && step?.(call))?.shown;
}

/** What a card asked before the press that the run has just made on a site, if one did. */
export function justAllowed(run: RunSession, site: string): string {
  const last = run.history.findLast(({ action }) => !isObservation(action));
  const shown = last?.ok && shownOnCard(run, { tool: last.action, args: last.args });
  return shown && shown.press.site === site && actOfStep(last.action, shown.press) ? shown.question : '';
}

/** Whether nobody need be asked about writing a file that is there. */
export const mayWriteIn = (run: RunSession) => (path: string) =>
  covers(run, 'change', { action: 'write', path });

/** Only the tool that runs commands starts programs by one. */
export const startsProgram = ({ tool, args }: ToolCall) =>
  factsOf(tool)?.launches === true && args.command !== undefined;

/** Any other tool could have been given "leave" by the model. */
function worksInWindow({ tool, args }: ToolCall): boolean {
  const { pressed, sends } = factsOf(tool) ?? {};
  if (!pressed || !args.leave) return false;
  return sends === 'types' || (toText(args.what).trim() !== '' && actOfStep(tool, args) === null);
}

/** Whether a step only puts files into the Recycle Bin that may go there. */
export function onlyBins(run: RunSession, { tool, args }: ToolCall): boolean {
  const changes = factsOf(tool)?.changes?.(args) ?? [];
  return (
    changes.length > 0 &&
    changes.every((change) => change.action === 'delete' && covers(run, 'change', change))
  );
}

export const mayDelete = (run: RunSession, call: ToolCall) =>
  covers(run, 'act', 'delete') || onlyBins(run, call);

/** Whether nobody need be asked about a step that has to be asked about otherwise. */
export function isGranted(run: RunSession, call: ToolCall): boolean {
  return (
    covers(run, 'step', call) ||
    (worksInWindow(call) && covers(run, 'window', call.args)) ||
    (startsProgram(call) && covers(run, 'command', call.args)) ||
    onlyBins(run, call)
  );
}
