// One folder for each job: four Markdown files, and an index of their sections.
import fs from 'node:fs';
import path from 'node:path';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { JobRecord } from '../record/model.ts';
import { parseFactsMd, renderFactsMd } from './facts-md.ts';
import { parseJobMd, renderJobMd } from './job-md.ts';
import { hasUnreadLines, parseLogMd, renderLogMd } from './log-md.ts';
import { parseOpenMd, renderOpenMd } from './open-md.ts';
import type { JobFiles } from './sealed-files.ts';
import { sectionHashes } from './sections.ts';

export interface JobStore {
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
      const names = fs.readdirSync(root);
      return names.filter((name) => fs.existsSync(path.join(root, name, FILES.job))).sort();
    } catch {
      return [];
    }
  }

  function load(id: string): JobRecord | null {
    const read = (name: keyof typeof FILES) => files.read(fileOf(id, name));
    const job = parseJobMd(read('job'));
    if (!job) return null;
    const logText = read('log');
    const log = parseLogMd(logText);
    if (hasUnreadLines(logText, log)) files.markDamaged(fileOf(id, 'log'));
    return { job, log, facts: parseFactsMd(read('facts')), questions: parseOpenMd(read('open')) };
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
