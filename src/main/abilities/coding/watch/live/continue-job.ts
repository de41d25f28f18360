// Takes the person's words into the next job of a chain: into the agent's last session where it can go on with that.
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { logger } from '../../../../core/log/logger.ts';
import { privately } from '../../../../core/store/incognito.ts';
import { toolIdOf } from '../../agents/agent-names.ts';
import { resumeMode } from '../../agents/agent-state.ts';
import { startCodingJob } from '../../jobs/coding-jobs.ts';
import type { TerminalJob } from '../../records/processes.ts';
import { chainRounds, noteContinuation } from '../job-facts.ts';

const log = logger('jobwatch');

/** What follows from a job that began in incognito stays private. */
export function inScopeOf<Result>({ incognito }: TerminalJob, work: () => Result): Result {
  return incognito ? privately(work) : work();
}

/** Null when it did not start. The person's words use up no follow-up round. */
export async function continueJob(
  job: TerminalJob,
  text: string,
  kind: 'answer' | 'person',
): Promise<TerminalJob | null> {
  const tool = toolIdOf(job.label);
  if (tool === 'other' || tool === 'command') return null;
  const { id, cwd, runId, chain = id, origin = 'desktop', bounds = {} } = job;
  try {
    const next = { kind: tool, prompt: text, mode: resumeMode(tool), cwd, runId, chain, origin, bounds };
    const { entry } = await inScopeOf(job, () => startCodingJob({ ...next, round: chainRounds(chain) }));
    if (entry.status === 'failed') return null;
    await noteContinuation(job, entry, text, kind);
    return entry;
  } catch (error) {
    log.warn('could not continue a job:', errorMessage(error));
    return null;
  }
}
