// The run that finished last, remembered for a while so that "send that to Sara too" has something to refer to.
import type { ThreadExchange } from '../../../../shared/agent/run.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { FollowUpContext } from '../../loop/task.ts';

const THREAD_MAX_TURNS = 8;
const FOLLOW_UP_WINDOW_MS = 10 * MINUTE_MS;

export type FollowUpTarget = Pick<
  FollowUpContext,
  | 'task'
  | 'from'
  | 'result'
  | 'closing'
  | 'earlier'
  | 'failed'
  | 'asked'
  | 'options'
  | 'scopes'
  | 'wordsGrantNothing'
> & {
  id: string;
  /** It was a routine's run. */
  scheduled?: boolean;
};

/** Of what is stored. It did not do all that it was to do. */
const FAILED = /^(?:stopped|unfinished|limit)$/;

let remembered: { target: FollowUpTarget; at: number } | null = null;

/** Also makes a run from the stored history the one that is followed up. A run without a task is ignored. */
export function rememberFinished(finished: FollowUpTarget & { outcome?: string }, now = Date.now()): void {
  const {
    id,
    task,
    from = id,
    result,
    closing,
    earlier = [],
    failed,
    asked,
    options,
    outcome = '',
    scopes,
    wordsGrantNothing,
    scheduled,
  } = finished;
  if (!task.trim()) return;
  const target = {
    id,
    task: task.trim(),
    from,
    result: result.trim(),
    ...(closing && { closing }),
    ...(earlier.length > 0 && { earlier: earlier.slice(-THREAD_MAX_TURNS) }),
    ...((failed || FAILED.test(outcome)) && { failed: true }),
    ...((asked || outcome === 'asked') && { asked: true, options }),
    ...(scopes && { scopes }),
    ...(wordsGrantNothing && { wordsGrantNothing }),
    ...(scheduled && { scheduled }),
  };
  remembered = { target, at: now };
}

export function followUpTarget(now = Date.now()): FollowUpTarget | null {
  return remembered && now - remembered.at < FOLLOW_UP_WINDOW_MS ? remembered.target : null;
}

export function contextFor(runId: string, now = Date.now()): FollowUpContext | null {
  const target = followUpTarget(now);
  if (target?.id !== runId) return null;
  const { id: _id, scheduled: _scheduled, ...context } = target;
  return context;
}

/** @public Tests begin anew with it */
export function forgetFollowUp(): void {
  remembered = null;
}

/** The exchanges of a conversation up to and including this one. */
export function threadOf({ task, result, closing, earlier = [], failed }: FollowUpContext): ThreadExchange[] {
  const thread = earlier.filter(({ said, answer }) => said || answer);
  if (task.trim())
    thread.push({
      said: task.trim(),
      answer: result.trim(),
      ...(closing && { closing }),
      ...(failed && { failed }),
    });
  return thread.slice(-THREAD_MAX_TURNS);
}

/** What the answer to a run's question continues. */
export function questionContext(asking: {
  id: string;
  task: string;
  question: string;
  options?: readonly string[] | null;
  thread?: ThreadExchange[];
}): FollowUpContext {
  const { id, task, question, options, thread } = asking;
  return {
    task,
    result: question,
    asked: true,
    options,
    from: id,
    ...(thread?.length && { earlier: thread }),
  };
}
