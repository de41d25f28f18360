// Whether a request may become a run, and under whose name.
import { runStartedBy, type RunStarter } from '../../../../shared/agent/run-trigger.ts';
import { personsWords } from '../../../../shared/agent/answered-task.ts';
import { approvalFromWords } from '../../../../shared/agent/safety/request-words.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { gateOpen } from '../../../core/account/api-call.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { appLocked } from '../../../core/lifecycle/app-lock.ts';
import type { RunRequest } from '../request.ts';

const log = logger('agent');

const QUOTED_TASK_CHARS = 80;

const gateClosed = new Emitter();

/** A run was refused because the person must sign in or update first. */
export const onAgentGateClosed = gateClosed.on;

export interface Admission {
  startedBy: RunStarter;
  bounds: RunBounds;
}

/** Why no run can start at the moment; null when one can. */
export function agentGateRefusal(): string | null {
  if (!gateOpen()) return 'this machine is not signed in and agreed';
  return appLocked() ? 'Dorvane must be updated first' : null;
}

/** Of whatever the run carries on, where the request itself names none. */
function boundsFor(task: string, request: RunRequest): RunBounds {
  const { job, resume, taskId, follows } = request;
  const direct = !job && !resume && !taskId;
  const asked = request.approval ?? resume?.approval;
  const wordsGrantNothing = request.wordsGrantNothing ?? resume?.wordsGrantNothing;
  return {
    approval: asked ?? (direct && !wordsGrantNothing ? approvalFromWords(personsWords(task)) : null),
    askFirst: request.askFirst ?? resume?.askFirst,
    mode: request.mode ?? resume?.mode,
    scopes: request.scopes ?? resume?.scopes ?? follows?.scopes ?? null,
    sendsTo: request.sendsTo ?? resume?.sendsTo,
    wordsGrantNothing,
  };
}

/** Null refuses the run, without a card. */
export function admit(task: string, request: RunRequest): Admission | null {
  const refusal = agentGateRefusal();
  if (refusal) {
    log.info(`not starting ${inQuotes(task)}: ${refusal}`);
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
  if (startedBy) return { startedBy, bounds: boundsFor(task, request) };
  log.warn(
    `refused to start a run nobody started: ${inQuotes(cutText(task, QUOTED_TASK_CHARS))} had no key, voice, click, schedule or job behind it`,
  );
  return null;
}
