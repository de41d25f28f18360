// Turns what the watcher sees into what follows from it: notices, automatic answers, and the next round of the work.
import type { JobWatchEvent, JobWatchView } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { said } from '../../../../../shared/language/said.ts';
import { broadcastAll } from '../../../../core/bridge/push.ts';
import { deskEntry, isLiveEntry } from '../../../../agent/runs/desk/desk.ts';
import { logger } from '../../../../core/log/logger.ts';
import { getSettings } from '../../../../core/store/settings.ts';
import { noteUse } from '../../../../core/telemetry/usage.ts';
import { sessionDir } from '../../handoff/claude-files.ts';
import { newestJsonl } from '../../handoff/sessions.ts';
import { isLive, listProcesses, type TerminalJob, touchProcess } from '../../records/processes.ts';
import { answerLevel, autoAnswer } from '../answers/auto-answer.ts';
import { JobWatcher } from '../job-watcher.ts';
import { jobPhone } from '../slots.ts';
import type { FollowUp, JobVerdict } from '../verdict/judge.ts';
import { answerQuestion, sendMessage } from './answer.ts';
import { continueJob } from './continue-job.ts';
import { followUp } from './follow-up.ts';
import { forgetPhoneQuestions } from './phone.ts';
import { listAgain, feedHub } from './task-list.ts';
import { forgetTold, tell } from './tell.ts';
import { lineFor } from './watch-line.ts';
import { setWatcher, watcher } from './watcher.ts';

const log = logger('jobwatch');

/** Answers what needs no person, and tells the person of the rest. */
async function onQuestion(view: JobWatchView, { bounds = {} }: TerminalJob): Promise<void> {
  const question = watcher()?.question(view.id);
  if (!question) return;
  const answer = autoAnswer(question, answerLevel(getSettings(), bounds));
  const isAnswered = answer !== null && (await answerQuestion(view.id, answer, 'auto', question.number)).ok;
  if (!isAnswered && watcher()?.question(view.id)?.number === question.number) tell('needs-input', view);
}

function onEvent(event: JobWatchEvent, view: JobWatchView, job: TerminalJob): void {
  broadcastAll('codewatch:event', event);
  touchProcess(job.id);
  feedHub(view, job);
  const { phase, tool } = event;
  if (phase !== 'needs-input' && phase !== 'stuck' && phase !== 'needs-you') return;
  noteUse('coding_job', `${phase}:${tool}`);
  if (phase !== 'needs-input') return tell(phase, view);
  onQuestion(view, job).catch((error: unknown) => log.warn('a question:', errorMessage(error)));
}

/** What the person has said to a job meanwhile goes on with its work, in place of a follow-up. */
async function passMessagesOn(view: JobWatchView, job: TerminalJob, messages: string[]): Promise<void> {
  const { id, reasons } = view;
  watcher()?.setPhase(id, 'continuing');
  const next = await continueJob(job, messages.join('\n\n'), 'person');
  const wentIn = next ? [said('your message went in as job {id}', { id: next.id })] : [];
  watcher()?.setPhase(id, 'finished', [...reasons, ...wentIn]);
  if (!next) tell('finished', view);
}

async function onJudged(
  view: JobWatchView,
  verdict: JobVerdict,
  next: FollowUp,
  job: TerminalJob,
): Promise<void> {
  noteUse('coding_job', `finished:${verdict.verdict}`);
  if (verdict.stopped) return;
  const messages = watcher()?.takeQueued(job.id) ?? [];
  if (messages.length > 0) return passMessagesOn(view, job, messages);
  // The run that started the job reports on it itself.
  if (next === 'ask-person' || runLive(job.runId)) return;
  if (next === 'none') return tell('finished', view);
  watcher()?.setPhase(job.id, 'continuing');
  tell('finished', view, { continuing: true });
  await followUp(job, view, verdict);
}

function runLive(runId: string | undefined): boolean {
  return runId !== undefined && isLiveEntry(deskEntry(runId));
}

/** Claude Code prints nothing while it works, but writes to its session. */
async function activityOf({ cwd }: TerminalJob, tool: string): Promise<number> {
  return tool === 'claude' ? newestJsonl(sessionDir(cwd)) : 0;
}

/** Call it once the jobs of the last run of the program are on record. */
export function startJobWatch(): void {
  if (watcher()) return;
  const next = new JobWatcher({
    onEvent,
    onJudged,
    setting: () => (getSettings().codingJobFinish === 'tell' ? 'tell' : 'continue'),
    isRunLive: runLive,
    activityOf,
  });
  setWatcher(next);
  for (const job of listProcesses()) if (isLive(job)) listAgain(job);
  next.start();
}

export function stopJobWatch(): void {
  watcher()?.stop();
  setWatcher(undefined);
  forgetTold();
  forgetPhoneQuestions();
}

/** For the slot through which the coding tools reach the watch. */
export const watchForTools = {
  stateOf(id: string) {
    const view = watcher()?.get(id);
    return view ? { phase: view.phase, verdict: view.verdict } : null;
  },
  watchLine(id: string) {
    const view = watcher()?.get(id);
    return view ? lineFor(view) : null;
  },
  answerJob: (id: string, text: string) => answerQuestion(id, text),
  sendToJob: sendMessage,
  isFromTelegram: (runId: string) => jobPhone.current?.isTelegramRun(runId) === true,
};
