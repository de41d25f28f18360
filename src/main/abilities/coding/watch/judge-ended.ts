// What is done once when a job has ended: its record is completed where nobody else does that, its work is judged, and
// the verdict is noted in its file.
import { reasonsText } from '../../../../shared/agent/tasks/coding-watch.ts';
import { SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { textOf } from '../../../core/store/file-facts.ts';
import { endingOf, UNTOLD } from '../handoff/ending.ts';
import { endOfJob } from '../jobs/coding-jobs.ts';
import { changesDuring } from '../jobs/git-changes.ts';
import { folderOf } from '../jobs/job-folder.ts';
import { appendJobEvidence, writeJobHeader } from '../jobs/job-records.ts';
import { parseJobFile } from '../records/job-file.ts';
import { logTail, readLogEnd } from '../records/log-text.ts';
import { getProcess, isLive, type TerminalJob, updateProcess } from '../records/processes.ts';
import { judgeJob, type JobVerdict } from './verdict/judge.ts';

/** For the launcher of a job that is not known here to record the end. */
const GRACE_MS = 1.5 * SECOND_MS;
const JUDGED_CHARS = 200_000;
const EVIDENCE_LINES = 40;

interface Ending {
  /** The program has followed the job since its start, and records its end. */
  managed: boolean;
  /** Null when the job vanished. */
  exit: number | null;
}

async function completeRecord(id: string, exit: number | null): Promise<void> {
  const job = getProcess(id);
  const folder = job && folderOf(job);
  if (!job || !folder) return;
  const changed = await changesDuring(folder, job.cwd);
  const status = exit === null ? 'closed' : exit === 0 ? 'done' : 'failed';
  updateProcess(id, {
    ...(isLive(job) && { status, exitCode: exit, endedAt: Date.now() }),
    ...(changed && { changed }),
  });
  await writeJobHeader(id);
  const how = `exit ${job.exitCode ?? 'none'}, ${job.status}; read by the watcher after a restart`;
  const tail = await logTail(job.logPath, EVIDENCE_LINES);
  await appendJobEvidence(id, `Terminal output, last lines (${how})`, 'terminal log', tail);
  if (!changed) return;
  const paths = changed.join('\n') || '(none)';
  await appendJobEvidence(id, `Files changed while it ran (${changed.length})`, 'git', paths);
}

function verdictLines({ verdict, reasons, tests, question }: JobVerdict): string {
  return [
    `verdict: ${verdict}`,
    ...reasons.map((reason) => `- ${fillPlaceholders(reason)}`),
    ...(tests.lines.length > 0 ? ['checks seen in the log:', ...tests.lines.map((line) => `  ${line}`)] : []),
    ...(question ? [`it ended on a question: ${question}`] : []),
  ].join('\n');
}

/** From what is on record of the job. */
async function weighEnded({ status, exitCode, logPath, jobFile, goal, changed }: TerminalJob) {
  const file = jobFile ? parseJobFile(textOf(jobFile)) : null;
  const { text: log = '' } = (await readLogEnd(logPath, JUDGED_CHARS)) ?? {};
  return judgeJob({
    status,
    exitCode: exitCode ?? null,
    log,
    changed: changed ?? null,
    evidence: file?.evidence ?? [],
    ending: exitCode === undefined || exitCode === null ? UNTOLD : await endingOf(log, file?.goal ?? goal),
  });
}

/** What the program makes of an ended job, for the model, which would take its exit for the end of the work. */
export async function endingLine(job: TerminalJob): Promise<string> {
  const { verdict, reasons } = await weighEnded(job);
  const unfinished = `Do not call it done. Have it finish with code.start {"continue":"${job.id}","brief":"…"}, or tell the user what is missing.`;
  const next = {
    done: 'Look at what it changed before you say more than that.',
    'not-verified': 'Look yourself whether the work is there, and call nothing done that you have not seen.',
    partly: unfinished,
    failed: unfinished,
  }[verdict];
  return `DORVANE'S CHECK OF THE WORK: ${verdict} — ${reasonsText(reasons)}. ${next}`;
}

/** Null when the job is no longer on record. */
export async function judgeEnded(id: string, { managed, exit }: Ending): Promise<JobVerdict | null> {
  if (managed) await (endOfJob(id)?.catch(() => {}) ?? sleep(GRACE_MS));
  const known = getProcess(id);
  if (!known) return null;
  if (!managed || isLive(known)) await completeRecord(id, exit);

  const verdict = await weighEnded(known);
  await appendJobEvidence(id, `Dorvane's check: ${verdict.verdict}`, 'dorvane', verdictLines(verdict));
  return verdict;
}
