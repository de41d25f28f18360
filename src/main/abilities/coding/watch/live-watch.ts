// How the coding tools reach the watch over running jobs, which is built on them.
import type { AnswerRoute } from '../../../../shared/agent/tasks/coding-watch.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { Slot } from '../../../../shared/basics/slot.ts';

export interface JobAnswer {
  ok: boolean;
  how: AnswerRoute;
  /** For the model. */
  text: string;
}

/** Without it no job is watched. */
export const liveWatch = new Slot<{
  /** For the run's card; null when the job is not watched. */
  stateOf(id: string): { phase: string; verdict?: string | null } | null;
  /** One line for the model; null when the job is not watched. */
  watchLine(id: string): string | null;
  answerJob(id: string, text: string): Promise<JobAnswer>;
  sendToJob(id: string, text: string): Promise<JobAnswer>;
  /** The run's request came through Telegram. */
  isFromTelegram(runId: string): boolean;
}>('liveWatch');

const NOT_WATCHING: JobAnswer = {
  ok: false,
  how: 'none',
  text: 'Dorvane is not watching coding jobs in this session',
};

export async function answerJob(id: string, text: string): Promise<JobAnswer> {
  return liveWatch.current?.answerJob(id, text) ?? NOT_WATCHING;
}

export async function sendToJob(id: string, text: string): Promise<JobAnswer> {
  return liveWatch.current?.sendToJob(id, text) ?? NOT_WATCHING;
}

export function watchLine(id: string): string | null {
  return orElse(() => liveWatch.current?.watchLine(id), null) ?? null;
}

export function jobOrigin(runId: string | undefined): 'telegram' | 'desktop' {
  const remote = runId && orElse(() => liveWatch.current?.isFromTelegram(runId), false);
  return remote ? 'telegram' : 'desktop';
}
