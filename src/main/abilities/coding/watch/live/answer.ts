// Passes the person's answers and messages on to a job: typed into its terminal, or into its session once it has ended.
import type { AnswerRoute, JobQuestion } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { said } from '../../../../../shared/language/said.ts';
import { cutText } from '../../../../../shared/text/cut.ts';
import { logger } from '../../../../core/log/logger.ts';
import { noteUse } from '../../../../core/telemetry/usage.ts';
import { appendJobEvidence } from '../../jobs/job-records.ts';
import { getProcess, isCommandJob, isLive, type TerminalJob } from '../../records/processes.ts';
import { keysFor } from '../answers/keys.ts';
import { typeKeys } from '../answers/type-keys.ts';
import type { JobAnswer } from '../live-watch.ts';
import { continueJob } from './continue-job.ts';
import { watcher } from './watcher.ts';

const log = logger('jobwatch');

const NOTED_CHARS = 1500;

export type Answerer = 'person' | 'auto';

const passedOn = (how: AnswerRoute, text: string): JobAnswer => ({ ok: true, how, text });
const notPassedOn = (how: 'none' | 'terminal', text: string): JobAnswer => ({ ok: false, how, text });

/** The jobs that an answer is on its way to. A second one would reach whatever they ask next. */
const beingAnswered = new Set<string>();

async function typeAnswer(
  { id, label, title }: TerminalJob,
  question: JobQuestion,
  text: string,
  who: Answerer,
): Promise<JobAnswer> {
  const keys = keysFor(question, text);
  if (keys === null) {
    const { kind, options } = question;
    const choice =
      kind === 'choice' ? `pick 1 to ${options.length}` : kind === 'yes-no' ? 'yes or no' : 'an answer';
    return notPassedOn('none', `that does not answer the question (${choice})`);
  }
  const job = getProcess(id);
  if (!job || !(await typeKeys(job, keys)))
    return notPassedOn('terminal', `could not type into "${title}": answer it there (Show terminal)`);
  watcher()?.answered(id);
  log.info(`${id}: typed the ${who === 'auto' ? 'automatic' : "person's"} answer into its terminal`);
  noteUse('coding_job', `answer:typed:${who}`);
  return passedOn('typed', `typed the answer into ${label}'s terminal; Dorvane keeps watching it`);
}

async function resumeWith(job: TerminalJob, text: string, who: Answerer): Promise<JobAnswer> {
  const { id, label } = job;
  const answer = text.trim();
  if (!answer) return notPassedOn('none', 'an empty answer');
  const next = await continueJob(job, answer, 'answer');
  if (!next)
    return notPassedOn('terminal', `${label} cannot be answered from Dorvane: answer it in its terminal`);
  watcher()?.setPhase(id, 'finished', [said('answered — continuing as job {id}', { id: next.id })]);
  const whose = who === 'auto' ? 'automatic' : "person's";
  log.info(`${id}: the ${whose} answer went into ${label}'s session as ${next.id}`);
  noteUse('coding_job', `answer:resumed:${who}`);
  return passedOn(
    'resumed',
    `sent the answer into ${label}'s session; it continues as job ${next.id}, which Dorvane watches`,
  );
}

/** With the number of a question, the answer goes to that one only, and not to a later one. */
export async function answerQuestion(
  id: string,
  text: string,
  who: Answerer = 'person',
  number?: number,
): Promise<JobAnswer> {
  const job = getProcess(id);
  if (!job || !watcher()) return notPassedOn('none', `there is no job ${id} in Dorvane's record`);
  const { label } = job;
  const question = watcher()?.question(id);
  const isAnother = number !== undefined && question?.number !== number;
  if (!question || isAnother || beingAnswered.has(id))
    return notPassedOn('none', `${label} (${id}) is not waiting on a question`);
  if (question.kind === 'secret')
    return notPassedOn('terminal', 'it wants a password or code: the person types it in its terminal');
  if (question.answerBy === 'terminal')
    return notPassedOn(
      'terminal',
      `Dorvane cannot reach ${label}'s prompt: answer it in its terminal (Show terminal)`,
    );

  beingAnswered.add(id);
  try {
    return await (question.answerBy === 'resume'
      ? resumeWith(job, text, who)
      : typeAnswer(job, question, text, who));
  } finally {
    beingAnswered.delete(id);
  }
}

/** A running job takes no more input, so a message to it waits until it has ended. */
async function keepForLater({ id, label }: TerminalJob, message: string): Promise<JobAnswer> {
  const waiting = watcher()?.queue(id, message) ?? 0;
  const title = `Message from the person, waiting for this round to end (${waiting} waiting)`;
  await appendJobEvidence(id, title, 'dorvane', cutText(message, NOTED_CHARS));
  noteUse('coding_job', 'message:queued');
  return passedOn(
    'queued',
    `${label} (${id}) is still running and cannot read more input until it ends; the message is kept and sent into its session as the next round the moment it finishes (Dorvane watches it)`,
  );
}

export async function sendMessage(id: string, text: string): Promise<JobAnswer> {
  const job = getProcess(id);
  if (!job || isCommandJob(job))
    return notPassedOn('none', `there is no coding job ${id} in Dorvane's record`);
  const message = text.trim();
  if (!message) return notPassedOn('none', 'an empty message');
  if (watcher()?.question(id)) return answerQuestion(id, message);
  // Until its work has been judged, what it has been sent is still taken along.
  const isBeingJudged = watcher()?.get(id)?.phase === 'checking';
  if (isLive(job) || isBeingJudged) return keepForLater(job, message);

  const next = await continueJob(job, message, 'person');
  if (!next) return notPassedOn('terminal', `${job.label} could not be continued from Dorvane`);
  noteUse('coding_job', 'message:resumed');
  return passedOn(
    'resumed',
    `sent into ${job.label}'s session in ${job.cwd}: it continues as job ${next.id}, which Dorvane watches`,
  );
}
