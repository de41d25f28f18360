// Long work that is not a run of the agent, such as an import or an export, shown on the desk as if it were one.
import { type AgentRun, calledBy, type RunStep } from '../../../shared/agent/run.ts';
import { closedWith, failedWith } from '../../../shared/agent/tasks/run-answer.ts';
import { asSaid, type Said, said, type Sayable } from '../../../shared/language/said.ts';
import { logger } from '../../core/log/logger.ts';
import {
  type DeskEntry,
  deskEntry,
  isLiveEntry,
  openCard,
  retire,
  SOMETHING_BROKE,
  updateCard,
} from './desk/desk.ts';

const log = logger('agent');

export interface WorkflowContext {
  id: string;
  /** Fires when the person cancels the card. */
  signal: AbortSignal;
  /** Begins a step, and gives the way to end it. */
  step(words: Said): (ok: boolean, error?: string) => void;
  status(text: Sayable): void;
}

export interface WorkflowResult<Value> {
  ok: boolean;
  result: Sayable;
  value: Value;
  /** The person ended it by another way than the card's own. That is no failure. */
  wasStopped?: boolean;
}

function contextFor(entry: DeskEntry): WorkflowContext {
  return {
    id: entry.view.id,
    signal: entry.controller.signal,
    step(words) {
      const startedAt = Date.now();
      let ended = false;
      if (isLiveEntry(entry)) updateCard(entry, { phase: 'acting', status: words });
      return (ok, error) => {
        if (ended) return;
        ended = true;
        const ms = Date.now() - startedAt;
        const problem = !ok && error ? { error } : {};
        const step: RunStep = { tool: 'workflow', ...calledBy(words), ok, ms, ...problem };
        updateCard(entry, { steps: [...entry.view.steps, step] });
      };
    },
    status(text) {
      if (isLiveEntry(entry) && text !== entry.view.status) updateCard(entry, { status: text });
    },
  };
}

function endingOf(
  { ok, result, wasStopped }: WorkflowResult<unknown>,
  cancelled: boolean,
): Partial<AgentRun> {
  const closing = asSaid(result);
  if (cancelled || wasStopped) return { phase: 'done', status: said('Stopped'), ...closedWith(closing) };
  return ok
    ? { phase: 'done', status: said('Done'), ...closedWith(closing) }
    : { phase: 'error', status: said('Did not finish'), ...failedWith(closing) };
}

/** Resolves to the work's value, or to null when it threw. `runId` names the run that asked for it. */
export async function startWorkflow<Value>(
  label: string,
  work: (context: WorkflowContext) => Promise<WorkflowResult<Value>>,
  runId = '',
): Promise<Value | null> {
  const entry = openCard({ phase: 'acting', status: said('Starting'), task: label }, {}, deskEntry(runId));
  try {
    const finished = await work(contextFor(entry));
    updateCard(entry, endingOf(finished, entry.controller.signal.aborted));
    return finished.value;
  } catch (error) {
    log.error(`workflow "${label}" threw:`, error);
    updateCard(entry, { phase: 'error', status: said('Something broke'), ...failedWith(SOMETHING_BROKE) });
    return null;
  } finally {
    retire(entry);
  }
}
