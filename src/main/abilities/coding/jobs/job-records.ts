// Keeps a job's JOB.md up to date. All writing waits in one queue, so no entry is lost to another.
import fs from 'node:fs';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { logger } from '../../../core/log/logger.ts';
import { readWholeInTime } from '../../../core/store/atomic-file.ts';
import { evidenceEntry, type JobHeader, renderJobFile, withHeader } from '../records/job-file.ts';
import { getProcess, isLive, type TerminalJob } from '../records/processes.ts';

const log = logger('code');
const inTurn = oneAtATime();

function headerOf(job: TerminalJob): JobHeader {
  const { id, runId, status, label, command, cwd, title, via, visible, pid, startedAt, endedAt } = job;
  const time = (at: number) => new Date(at).toISOString();
  return {
    id,
    run: runId,
    status,
    tool: label,
    command,
    folder: cwd,
    terminal: `${title || '(none)'} (${via}, ${visible ? 'visible' : 'hidden'})`,
    pid,
    started: time(startedAt),
    log: job.logPath,
    ...(!isLive(job) && { ended: endedAt && time(endedAt), exit: job.exitCode ?? null }),
  };
}

/** Changes the job's file, if it has one. Never rejects. */
function change(
  id: string,
  failure: string,
  next: (text: string, job: TerminalJob) => string,
): Promise<void> {
  return inTurn(async () => {
    const job = getProcess(id);
    if (!job?.jobFile) return;
    try {
      const text = (await readWholeInTime(job.jobFile))?.toString() ?? '';
      await fs.promises.writeFile(job.jobFile, next(text, job));
    } catch (error) {
      log.warn(`${failure} ${job.jobFile}:`, error);
    }
  });
}

/** With a goal the file is written afresh; without one only its facts are. */
export function writeJobHeader(id: string, goal?: string): Promise<void> {
  return change(id, 'could not write', (text, job) =>
    goal === undefined ? withHeader(text, headerOf(job)) : renderJobFile(headerOf(job), goal),
  );
}

/** Source: "terminal log", "git", "dorvane" or "test". */
export function appendJobEvidence(id: string, title: string, source: string, body: string): Promise<void> {
  const entry = evidenceEntry(title, source, body);
  return change(id, 'could not add to', (text, job) => (text || renderJobFile(headerOf(job), '')) + entry);
}
