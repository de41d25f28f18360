// Whether a request may become a run, and under whose name.
import { runStartedBy, type RunStarter } from '../../../../shared/agent/run-trigger.ts';
import { givesLeave } from '../../../../shared/agent/safety/leave.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { startRefusal } from '../../../core/lifecycle/start-gate.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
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

/** Of whatever the run carries on, where the request itself names none. */
function boundsFor(task: string, request: RunRequest): RunBounds {
  const { job, resume, taskId, follows } = request;
  const direct = !job && !resume && !taskId;
  const asked = request.approval ?? resume?.approval;
  const wordsGrantNothing = request.wordsGrantNothing ?? resume?.wordsGrantNothing;
  const saysSo = direct && givesLeave('all', { text: task, byPerson: !wordsGrantNothing });
  return {
    approval: asked ?? (saysSo ? 'all' : null),
    askFirst: request.askFirst ?? resume?.askFirst,
    mode: request.mode ?? resume?.mode,
    scopes: request.scopes ?? resume?.scopes ?? follows?.scopes ?? null,
    sendsTo: request.sendsTo ?? resume?.sendsTo,
    wordsGrantNothing,
  };
}

/** Null refuses the run, without a card. */
export function admit(task: string, request: RunRequest): Admission | null {
  const refusal = startRefusal();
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
