// A routine that waits for the person's yes: how it is described, changed and confirmed.
import type { Routine, RoutineStep, Schedule } from '../../../../shared/agent/routines/routine.ts';
import {
  type ApprovalScope,
  describeApproval,
  makeApproval,
  readApproval,
} from '../../../../shared/agent/safety/routine-approval.ts';
import { describeSchedule, saidSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { speaksOfSending } from '../../../agent/safety/action-class.ts';
import { recipientsOf } from '../../../agent/safety/recipients.ts';
import { withNextRun } from '../routine-list.ts';
import { readSchedule } from '../schedule/read-schedule.ts';
import { splitSteps } from './phrases.ts';

const CHANGES_THINGS = wholeWords(
  'save|write|create|add|update|edit|rename|move|delete|download|note|record|export|file',
);

export interface RoutineDraft {
  /** Switched off, and without a next run. */
  task: Routine;
  /** What was understood, in a few lines. */
  parse: string;
  /** The question for the person. */
  summary: Said;
  spoken: string;
  /** Who read the schedule: the fixed phrase rules, or the model. */
  source: 'heard' | 'model';
}

export interface DraftEdits
  extends
    Partial<Schedule>,
    Partial<Pick<Routine, 'steps' | 'instruction' | 'name' | 'unattended' | 'enabled'>> {
  approval?: { scope: string; recipients?: readonly string[] };
}

export function suggestApproval(instruction: string): { scope: ApprovalScope; recipients: string[] } {
  const step = { tool: 'text.type', args: { text: instruction } };
  const recipients = recipientsOf(step);
  if (recipients.length > 0) return { scope: 'external', recipients };
  return {
    scope: speaksOfSending(step) || CHANGES_THINGS.test(instruction) ? 'own-tools' : 'read',
    recipients,
  };
}

function stepLine({ text, lane }: RoutineStep, index: number): string {
  return `${index + 1}. ${text}${lane === 'foreground' ? ' (needs the screen)' : ''}`;
}

function describeParse({ name, schedule, steps = [], instruction, approval }: Routine): string {
  return [
    `${name} — ${describeSchedule(schedule)}`,
    ...(steps.length > 1 ? steps.map(stepLine) : [instruction]),
    ...(approval ? [describeApproval(approval)] : []),
  ].join('\n');
}

export function draftFrom(routine: Routine, spoken: string, source: RoutineDraft['source']): RoutineDraft {
  const { instruction, schedule } = routine;
  const { scope, recipients } = suggestApproval(instruction);
  const task = withNextRun({
    ...routine,
    enabled: false,
    steps: splitSteps(instruction),
    approval: makeApproval(scope, recipients),
  });
  const summary = said('{when}: {task} — shall I save that?', {
    when: saidSchedule(schedule),
    task: instruction.replace(/\.$/, ''),
  });
  return { task, parse: describeParse(task), summary, spoken, source };
}

function editedSchedule(schedule: Schedule, edits: DraftEdits): Schedule {
  const { kind = schedule.kind, time = schedule.time, date = schedule.date } = edits;
  const { days = schedule.days, everyMinutes = schedule.everyMinutes } = edits;
  return readSchedule({ kind, time, date, days, everyMinutes });
}

/** Throws when the edits ask for an approval that cannot be given. */
export function applyEdits(draft: RoutineDraft, edits: DraftEdits): RoutineDraft {
  const { task: before } = draft;
  const { instruction, steps, approval } = edits;
  const fromSteps = steps?.flatMap(({ enabled, text }) => (enabled ? text : [])).join('. ');
  const task: Routine = {
    ...before,
    name: edits.name?.trim() || before.name,
    instruction: instruction ?? fromSteps ?? before.instruction,
    schedule: editedSchedule(before.schedule, edits),
    unattended: edits.unattended ?? before.unattended,
    steps: steps ?? (instruction === undefined ? (before.steps ?? []) : splitSteps(instruction)),
    ...(approval && {
      approval: makeApproval(approval.scope, approval.recipients ?? before.approval?.recipients),
    }),
  };
  return { ...draft, task, parse: describeParse(task) };
}

export function confirmDraft(draft: RoutineDraft, edits?: DraftEdits): Routine {
  const { task } = edits ? applyEdits(draft, edits) : draft;
  return withNextRun({
    ...task,
    enabled: edits?.enabled ?? true,
    ...(task.approval && { approval: makeApproval(task.approval.scope, task.approval.recipients) }),
  });
}

/**
 * A stored routine with an approval that holds, and with steps.
 * @public Nothing calls it yet
 */
export function readRoutine({ approval: stored, steps, ...routine }: Routine): Routine {
  const approval = readApproval(stored);
  return {
    ...routine,
    ...(approval && { approval }),
    steps: Array.isArray(steps) ? steps.filter(({ text }) => text) : splitSteps(routine.instruction),
  };
}

let pending: RoutineDraft | null = null;

export function rememberDraft(draft: RoutineDraft): void {
  pending = draft;
}

export function pendingDraft(): RoutineDraft | null {
  return pending;
}

export function discardDraft(): void {
  pending = null;
}

/** @public Nothing calls it yet */
export function confirmPendingDraft(edits?: DraftEdits): Routine | null {
  const draft = pending;
  discardDraft();
  return draft && confirmDraft(draft, edits);
}
