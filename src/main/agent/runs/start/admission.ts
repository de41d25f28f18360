// Whether a request may become a run, and under whose name.
import { runStartedBy, type RunStarter } from '../../../../shared/agent/run-trigger.ts';
import type { ApprovalLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { approvalFromWords } from '../../../../shared/agent/safety/request-words.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { gateOpen } from '../../../core/account/api-call.ts';
import { logger } from '../../../core/log/logger.ts';
import { appLocked } from '../../../core/lifecycle/app-lock.ts';
import type { RunRequest } from '../request.ts';

const log = logger('agent');

const QUOTED_TASK_CHARS = 80;

const gateClosed = new Emitter();

/** A run was refused because the person must sign in or update first. */
export const onAgentGateClosed = gateClosed.on;

export interface Admission {
  startedBy: RunStarter;
  approval: ApprovalLevel | null;
}

/** Why no run can start at the moment; null when one can. */
export function agentGateRefusal(): string | null {
  if (!gateOpen()) return 'this machine is not signed in and agreed';
  return appLocked() ? 'Dorvane must be updated first' : null;
}

function approvalFor(task: string, { job, resume, taskId, approval }: RunRequest): ApprovalLevel | null {
  const direct = !job && !resume && !taskId;
  return approval ?? resume?.approval ?? (direct ? approvalFromWords(task) : null);
}

/** Null refuses the run, without a card. */
export function admit(task: string, request: RunRequest): Admission | null {
  const refusal = agentGateRefusal();
  if (refusal) {
    log.info(`not starting "${task}": ${refusal}`);
    gateClosed.emit();
    return null;
  }

  const { job, follows, resume, taskId, trigger } = request;
  const startedBy = runStartedBy({
    job: Boolean(job),
    followUp: Boolean(follows) && !taskId,
    resume: Boolean(resume),
    scheduled: Boolean(taskId),
    trigger,
  });
  if (startedBy) return { startedBy, approval: approvalFor(task, request) };
  log.warn(
    `refused to start a run nobody started: "${cutText(task, QUOTED_TASK_CHARS)}" had no key, voice, click, schedule or job behind it`,
  );
  return null;
}
