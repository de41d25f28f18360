// Keeps the record of jobs on disk, so that a job which outlives the program is found again, and clears out old ones.
import fs from 'node:fs';
import { join } from 'node:path';
import {
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isRecord,
  oneOf,
} from '../../../../shared/basics/records.ts';
import { readBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { DAY_MS, type Timer } from '../../../../shared/basics/time.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { untilWritten } from '../../../core/store/until-written.ts';
import { dateIsSure } from '../../../core/store/sure-date.ts';
import { folderOf, JOB_FOLDER_NAME, scriptPid, terminalHome, withdrawJob } from '../jobs/job-folder.ts';
import { LAUNCHERS } from '../launch/launch-plan.ts';
import { stillRunning } from '../watch/job-facts.ts';
import { isLive, JOB_STATUSES, listProcesses, setProcessPersistence, type TerminalJob } from './processes.ts';

const SAVE_AFTER_MS = 400;
const KEEP_JOBS_MS = 30 * DAY_MS;

let saving: Timer | undefined;
/** What was last saved of which jobs there are, and in which state. */
let savedStates = '';

const recordFile = () => join(terminalHome(), 'processes.json');

const statesNow = () =>
  listProcesses()
    .map(({ id, status, pid }) => [id, status, pid].join())
    .join(' ');

function save(): void {
  clearTimeout(saving);
  saving = undefined;
  savedStates = statesNow();
  const file = recordFile();
  untilWritten(file, () => writeStoredJson(file, listProcesses().toReversed(), { indent: 1 }));
}

/** A job that has just begun is saved at once: after a kill, one that is not on record would be lost. */
function saveSoon(): void {
  if (statesNow() !== savedStates) return save();
  clearTimeout(saving);
  saving = setTimeout(save, SAVE_AFTER_MS);
}

/** At the end of the program. */
export function flushProcesses(): void {
  if (saving) save();
}

function readJob(value: unknown): TerminalJob[] {
  const stored = asRecord(value);
  if (typeof stored.id !== 'string') return [];
  const text = (key: string) => (typeof stored[key] === 'string' ? { [key]: stored[key] } : {});
  const number = (key: string) => (isFiniteNumber(stored[key]) ? { [key]: stored[key] } : {});
  const flag = (key: string) => (stored[key] === true ? { [key]: true } : {});
  return [
    {
      id: stored.id,
      label: asString(stored.label),
      command: asString(stored.command),
      cwd: asString(stored.cwd),
      via: oneOf(stored.via, LAUNCHERS, 'none'),
      visible: stored.visible === true,
      title: asString(stored.title),
      logPath: asString(stored.logPath),
      status: oneOf(stored.status, JOB_STATUSES, 'closed'),
      startedAt: isFiniteNumber(stored.startedAt) ? stored.startedAt : 0,
      ...text('runId'),
      ...text('jobFile'),
      ...text('goal'),
      ...text('chain'),
      ...number('round'),
      ...(stored.origin === 'telegram' && { origin: 'telegram' }),
      ...number('pid'),
      ...(stored.exitCode === null ? { exitCode: null } : number('exitCode')),
      ...number('endedAt'),
      ...(Array.isArray(stored.changed) && { changed: asStrings(stored.changed) }),
      ...flag('reattached'),
      ...flag('incognito'),
      ...(stored.bounds !== undefined && { bounds: readBounds(stored.bounds) }),
    },
  ];
}

/** A job that was saved before its script had started gets its process id, or never starts. */
function settled(job: TerminalJob): TerminalJob {
  const folder = folderOf(job);
  if (!isLive(job) || job.pid || !folder) return job;
  withdrawJob(folder);
  return { ...job, pid: scriptPid(folder) };
}

function remove(folder: string): Promise<void> {
  return fs.promises.rm(folder, { recursive: true, force: true }).catch(() => {});
}

/** Takes in the saved jobs, and saves every later change. Those begun in incognito go once they have ended. */
export function loadProcesses(): void {
  const stored = readStoredJson(recordFile(), Array.isArray) ?? [];
  const jobs = stored.filter(isRecord).flatMap(readJob).map(settled);
  const isOver = (job: TerminalJob) => job.incognito === true && !(isLive(job) && stillRunning(job));
  setProcessPersistence(
    saveSoon,
    jobs.filter((job) => !isOver(job)),
    stillRunning,
  );
  const over = jobs.filter(isOver);
  if (over.length === 0) return;
  save();
  for (const folder of over.flatMap((job) => folderOf(job) ?? [])) void remove(folder);
}

/** Removes the folders of jobs that began a month ago or earlier. */
export async function pruneJobFolders(home = terminalHome(), now = Date.now()): Promise<void> {
  if (!dateIsSure()) return;
  for (const name of await fs.promises.readdir(home).catch(() => [])) {
    const [, year, month, day] = JOB_FOLDER_NAME.exec(name) ?? [];
    if (year && now - Date.UTC(Number(year), Number(month) - 1, Number(day)) >= KEEP_JOBS_MS)
      await remove(join(home, name));
  }
}
