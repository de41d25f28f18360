// One folder for each job: four Markdown files, and an index of their sections.
import fs from 'node:fs';
import path from 'node:path';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { hasEnded } from '../../../../shared/jobs/views.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { JobRecord, LogEntry } from '../record/model.ts';
import { parseFactsMd, renderFactsMd } from './facts-md.ts';
import { parseJobMd, renderJobMd } from './job-md.ts';
import { hasUnreadLines, parseLogMd, renderLogMd } from './log-md.ts';
import { parseOpenMd, renderOpenMd } from './open-md.ts';
import type { JobFiles } from './sealed-files.ts';
import { sectionHashes } from './sections.ts';

export interface JobStore {
  /** The names of all folders. One whose job was never saved whole loads as null. */
  list(): string[];
  load(id: string): JobRecord | null;
  save(record: JobRecord): void;
  folder(id: string): string;
  remove(id: string): void;
}

const FILES = { job: 'JOB.md', log: 'LOG.md', facts: 'FACTS.md', open: 'OPEN.md', index: 'index.json' };

const folderName = (id: string) => id.replace(/[^\w-]/g, '');

export function renderAll({ job, log, facts, questions }: JobRecord) {
  return {
    job: renderJobMd(job),
    log: renderLogMd(log),
    facts: renderFactsMd(facts),
    open: renderOpenMd(questions, fillPlaceholders(job.statusLine)),
  };
}

export function createJobStore(root: string, files: JobFiles): JobStore {
  const folder = (id: string) => path.join(root, folderName(id));
  const fileOf = (id: string, name: keyof typeof FILES) => path.join(folder(id), FILES[name]);

  function list(): string[] {
    try {
      const entries = fs.readdirSync(root, { withFileTypes: true });
      return entries.flatMap((entry) => (entry.isDirectory() ? entry.name : [])).sort();
    } catch {
      return [];
    }
  }

  function readLog(id: string): LogEntry[] {
    const file = fileOf(id, 'log');
    const text = files.read(file);
    const log = parseLogMd(text);
    if (hasUnreadLines(text, log)) files.markDamaged(file);
    return log;
  }

  /** The log and the facts of a job that is over wait until somebody takes it up again: a start finds years of them. */
  function load(id: string): JobRecord | null {
    const read = (name: keyof typeof FILES) => files.read(fileOf(id, name));
    const job = parseJobMd(read('job'));
    if (!job) return null;
    const questions = parseOpenMd(read('open'));
    const log = lazy(() => readLog(id));
    const facts = lazy(() => parseFactsMd(read('facts')));
    const isOver = hasEnded(job) && questions.every(({ answer }) => answer !== null);
    if (!isOver) [log, facts].forEach((readNow) => readNow());
    else for (const name of ['log', 'facts'] as const) files.sealIfPlain(fileOf(id, name));
    return {
      job,
      questions,
      get log() {
        return log();
      },
      get facts() {
        return facts();
      },
    };
  }

  function save(record: JobRecord): void {
    const { id } = record.job;
    const texts = renderAll(record);
    fs.mkdirSync(folder(id), { recursive: true });
    // JOB.md comes last, so that a first save which breaks off leaves no job behind.
    for (const name of ['log', 'facts', 'open', 'job'] as const) files.write(fileOf(id, name), texts[name]);
    const index = (['job', 'facts', 'open'] as const).map((name) => [
      FILES[name],
      sectionHashes(texts[name]),
    ]);
    files.write(fileOf(id, 'index'), JSON.stringify(Object.fromEntries(index), null, 2));
  }

  function remove(id: string): void {
    if (folderName(id)) fs.rmSync(folder(id), { recursive: true, force: true });
  }

  return { list, load, save, folder, remove };
}
