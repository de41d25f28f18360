// A routine that waits for the person's yes: how it is described and confirmed.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import { saidSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { withNextRun } from '../routine-list.ts';
import { splitSteps } from './steps.ts';

export interface RoutineDraft {
  /** Switched off, and without a next run. */
  task: Routine;
  /** The question for the person. */
  summary: Said;
  spoken: string;
}

export function draftFrom(routine: Routine): RoutineDraft {
  const { instruction, schedule } = routine;
  const task = withNextRun({
    ...routine,
    enabled: false,
    steps: splitSteps(instruction),
  });
  const summary = said('{when}: “{task}” — shall I save that?', {
    when: saidSchedule(schedule),
    task: instruction.replace(/\.$/, ''),
  });
  return { task, summary, spoken: routine.origin?.said ?? '' };
}

export const confirmDraft = ({ task }: RoutineDraft): Routine => withNextRun({ ...task, enabled: true });
