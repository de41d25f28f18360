// What can be said of a terminal job from its record and its folder: whether a coding agent does it, whether it still
// runs, and which jobs it continues.
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { exitCodeIn, folderOf, runsScript, scriptPid } from '../jobs/job-folder.ts';
import { appendJobEvidence } from '../jobs/job-records.ts';
import { isCommandJob, listProcesses, type TerminalJob } from '../records/processes.ts';

/** After a restart, an older job is not taken up again. */
const TAKEN_UP_WITHIN_MS = 24 * HOUR_MS;
const NOTED_CHARS = 1500;

/** Those of commands, and of tools that could not take the job, are not watched. */
export function isAgentJob(job: TerminalJob): boolean {
  return !isCommandJob(job) && job.logPath !== '' && job.via !== 'none';
}

/** The highest round of the follow-ups that belong together. */
export function chainRounds(chain: string, records: readonly TerminalJob[] = listProcesses()): number {
  const rounds = records.filter((job) => (job.chain ?? job.id) === chain).map(({ round = 0 }) => round);
  return Math.max(0, ...rounds);
}

/** For a record of an earlier start. One that ended meanwhile counts too, since its end has not been read. */
export function stillRunning(record: TerminalJob): boolean {
  const folder = folderOf(record);
  if (!folder || !isAgentJob(record) || Date.now() - record.startedAt >= TAKEN_UP_WITHIN_MS) return false;
  const pid = record.pid ?? scriptPid(folder);
  return pid !== undefined && (exitCodeIn(folder) !== undefined || runsScript(folder, pid));
}

const REASONS = {
  person: "the person's message",
  answer: "the person's answer to its question",
  agent: "a follow-up from Dorvane's check",
};

/** Notes in the files of both jobs that one goes on with the other's work. */
export async function noteContinuation(
  previous: TerminalJob,
  next: TerminalJob,
  text: string,
  kind: keyof typeof REASONS,
): Promise<void> {
  const chain = next.chain ?? previous.chain ?? previous.id;
  const suffix = `(chain ${chain}, follow-up round ${next.round ?? 0}; ${REASONS[kind]})`;
  const asked = cutWithEllipsis(text, NOTED_CHARS);
  await appendJobEvidence(previous.id, `Continued as job ${next.id} ${suffix}`, 'dorvane', asked);
  await appendJobEvidence(
    next.id,
    `Continues job ${previous.id} ${suffix}`,
    'dorvane',
    `folder: ${next.cwd}`,
  );
}
