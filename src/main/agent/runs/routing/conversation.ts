// Words that continue a run which has ended: the answer to its question, or a follow-up.
import { answeredTask } from '../../../../shared/agent/answered-task.ts';
import { conversationOf, type RunRow } from '../../../../shared/agent/run-row.ts';
import { boundsToPassOn } from '../../../../shared/agent/safety/run-bounds.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import type { FollowUpContext } from '../../loop/task.ts';
import { boundsOfAnotherTry, boundsOfFollowUp } from '../bounds-of-run.ts';
import { deskEntry, dismissAgent, exchangeOf, isLiveEntry } from '../desk/desk.ts';
import { contextFor, questionContext, rememberFinished, threadOf } from '../desk/follow-up.ts';
import { listRuns } from '../../store/runs.ts';
import type { RunAuthority, RunRequest } from '../request.ts';
import { routinesLink } from '../slots.ts';
import { startRun } from '../start/start-run.ts';
import { handleSpoken, intercepted } from './handle-spoken.ts';
import { answersBrokenRun, asksOnlyAgain } from './resume.ts';

const log = logger('agent');

const QUOTED_TASK_CHARS = 60;

const taken = new Emitter<[runId: string]>();

/** A run's question has been answered at the computer, or its conversation has gone on there. */
export const onConversationTaken = taken.on;

/** From its card while that lingers, else from the follow-up memory. */
export function finishedRunContext(runId: string): FollowUpContext | null {
  const entry = deskEntry(runId);
  const context = entry && !isLiveEntry(entry) ? exchangeOf(entry) : contextFor(runId);
  return context?.task ? context : null;
}

/** Makes a run from the stored history the one that is followed up, with what was said before it. */
export function recallStored(runId: string): RunRow | undefined {
  const runs = listRuns();
  const at = runs.findIndex(({ id }) => id === runId);
  const stored = runs[at];
  if (!stored) return undefined;
  const earlier = runs
    .slice(at + 1)
    .filter((run) => conversationOf(run) === conversationOf(stored))
    .map(({ task, result, closing }) => ({ said: task, answer: result, ...(closing && { closing }) }))
    .reverse();
  rememberFinished({ ...stored, earlier });
  return stored;
}

/** Also for a run that is only in the stored history. */
export function recalledContext(runId: string): FollowUpContext | null {
  const known = finishedRunContext(runId);
  if (!known) recallStored(runId);
  return known ?? finishedRunContext(runId);
}

interface Continuation extends RunAuthority, Pick<RunRequest, 'screen'> {
  /** The words were not said to any card in particular. */
  unaimed?: boolean;
}

/** False when there is nothing to continue. */
export async function continueConversation(
  runId: string,
  words: string,
  { unaimed = false, ...said }: Continuation = {},
): Promise<boolean> {
  const text = words.trim();
  const follows = text ? finishedRunContext(runId) : null;
  if (!follows) return false;
  if (answersBrokenRun(runId, text, said)) return true;
  if (routinesLink.current?.takeAnswer?.(text, runId)) return true;
  const request = { ...said, trigger: said.trigger ?? 'follow_up' };
  if (unaimed && (await intercepted('jobs', text, request, 'continuing the conversation'))) return true;
  log.info(
    `continuing the conversation about ${inQuotes(cutText(follows.task, QUOTED_TASK_CHARS))} — exchange ${threadOf(follows).length + 1}, same card`,
  );
  taken.emit(runId);
  const from = follows.from ?? runId;
  // The first request leads: "Try again" and "Use your best judgement" say nothing in a list, or to a judge of the result.
  const sameTask =
    (follows.failed && asksOnlyAgain(text) && follows.task) ||
    (follows.asked && answeredTask(follows.task, follows.result, text));
  if (sameTask) {
    const userWords = wordsWithAnswer(runId, text);
    await startRun(sameTask, boundsOfAnotherTry(from), { ...request, userWords, follows });
  } else {
    await startRun(text, boundsOfFollowUp(from), { ...request, userWords: text, follows });
  }
  return true;
}

/** What the person has said of the run's task by the time they answer its question. */
export function wordsWithAnswer(runId: string, answer: string): string {
  return [deskEntry(runId)?.request.userWords, answer].filter(Boolean).join('\n');
}

/** A question whose card has gone, or that no run waits behind, is answered in its conversation. */
async function answeredInConversation(runId: string, words: string, said: RunAuthority): Promise<boolean> {
  const hasAsked = listRuns().some(({ id, outcome }) => id === runId && outcome === 'asked');
  return hasAsked && recalledContext(runId) !== null && continueConversation(runId, words, said);
}

/** Said to a run that has asked nothing, the words are a new request. */
export async function answerQuestion(runId: string, words: string, said: RunAuthority = {}): Promise<void> {
  const text = words.trim();
  if (!text) return;
  const request = { ...said, trigger: said.trigger ?? 'answer' };
  const entry = deskEntry(runId);
  const { phase, question, options, task = '', taskId, thread } = entry?.view ?? {};
  if (!entry || phase !== 'ask' || !question || routinesLink.current?.asksToSave?.(runId)) {
    if (!(await answeredInConversation(runId, text, request))) await handleSpoken(text, request);
    return;
  }

  const userWords = wordsWithAnswer(runId, text);
  dismissAgent(runId);
  taken.emit(runId);
  const { job, approval } = entry.request;
  if (job?.onQuestionAnswered) return job.onQuestionAnswered(text);
  await startRun(answeredTask(task, question, text), boundsToPassOn(entry.request), {
    ...request,
    userWords,
    // Also "Approve all", as it is the same task that goes on.
    approval: said.approval ?? approval,
    taskId,
    follows: questionContext({ id: runId, task, question, options, thread }),
  });
}
