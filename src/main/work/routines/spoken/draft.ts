// A routine that waits for the person's yes: how it is described and confirmed.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import { type ApprovalScope, makeApproval } from '../../../../shared/agent/safety/routine-approval.ts';
import { saidSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { speaksOfSending } from '../../../agent/safety/action-class.ts';
import { recipientsOf } from '../../../agent/safety/recipients.ts';
import { withNextRun } from '../routine-list.ts';
import { splitSteps } from './phrases.ts';

const CHANGES_THINGS = wholeWords(
  'save|write|create|add|update|edit|rename|move|delete|download|note|record|export|file',
);

export interface RoutineDraft {
  /** Switched off, and without a next run. */
  task: Routine;
  /** The question for the person. */
  summary: Said;
  spoken: string;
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

export function draftFrom(routine: Routine, spoken = routine.origin?.said ?? ''): RoutineDraft {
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
  return { task, summary, spoken };
}

export function confirmDraft({ task }: RoutineDraft): Routine {
  const { approval } = task;
  return withNextRun({
    ...task,
    enabled: true,
    ...(approval && { approval: makeApproval(approval.scope, approval.recipients) }),
  });
}
