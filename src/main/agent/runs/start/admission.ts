// Whether a request may become a run, and under whose name.
import { runStartedBy, type RunStarter } from '../../../../shared/agent/run-trigger.ts';
import type { ApprovalLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { approvalFromWords } from '../../../../shared/agent/safety/request-words.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { gateOpen } from '../../../core/account/api-call.ts';
import { logger } from '../../../core/log/logger.ts';
import { appLocked } from '../../../shell/updates/lock/app-lock.ts';
import type { RunRequest } from '../request.ts';
import { sideNotes } from './side-notes.ts';

const log = logger('agent');

const QUOTED_TASK_CHARS = 80;
const ANSWERS_A_QUESTION = '\n\nYou asked: ';

const gateClosed = new Emitter();

/** A run was refused because the person must sign in or update first. */
export const onAgentGateClosed = gateClosed.on;

export interface Admission {
  startedBy: RunStarter;
  origin: string | null;
  spokenLanguage: string | null;
  approval: ApprovalLevel | null;
}

/** Why no run can start at the moment; null when one can. */
export function agentGateRefusal(): string | null {
  if (!gateOpen()) return 'this machine is not signed in and agreed';
  return appLocked() ? 'Dorvane must be updated first' : null;
}

function approvalFor(task: string, { job, resume, taskId, approval }: RunRequest): ApprovalLevel | null {
  if (job || resume || taskId) return approval ?? resume?.approval ?? null;
  const noted = sideNotes.approval.take();
  return approval ?? noted ?? approvalFromWords(task);
}

/** Takes the side notes that were left for this run. Null refuses it, without a card. */
export function admit(task: string, request: RunRequest): Admission | null {
  const refusal = agentGateRefusal();
  if (refusal) {
    log.info(`not starting "${task}": ${refusal}`);
    gateClosed.emit();
    return null;
  }

  const { job, follows, resume, taskId } = request;
  const noted = job ? null : sideNotes.trigger.take();
  const origin = job ? null : sideNotes.origin.take();
  const spokenLanguage = job ? null : sideNotes.language.take();
  const approval = approvalFor(task, request);
  const startedBy = runStartedBy({
    job: Boolean(job),
    followUp: Boolean(follows) && !taskId,
    resume: Boolean(resume),
    answer: task.includes(ANSWERS_A_QUESTION),
    scheduled: Boolean(taskId),
    noted: noted?.trigger,
    demo: noted?.demo,
  });
  if (startedBy) return { startedBy, origin, spokenLanguage, approval };
  log.warn(
    `refused to start a run nobody started: "${cutText(task, QUOTED_TASK_CHARS)}" had no key, voice, click, schedule or job behind it`,
  );
  return null;
}
