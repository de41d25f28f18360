// Holds every job, and is the one way in to them. Each operation returns at once, and answers false for a job,
// milestone or question that is not there. See docs/work/jobs.md.
import { randomUUID } from 'node:crypto';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { Trigger } from '../../../../shared/jobs/trigger.ts';
import { hasEnded } from '../../../../shared/jobs/views.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { nextTurn, pacer } from '../../../core/process/pacer.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import type { JobPlan } from '../planning/plan.ts';
import { type JobHead, type JobRecord, parseOwnerKey } from '../record/model.ts';
import { plannedHead } from './create.ts';
import { LiveJob } from './live-job.ts';
import type { EnginePorts } from './ports.ts';
import { schedule } from './schedule.ts';
import * as steer from './steering.ts';

const log = logger('jobs');

export class JobEngine {
  readonly #ports: EnginePorts;
  readonly #jobs = new Map<string, LiveJob>();
  readonly #inflight = new Set<Promise<void>>();
  /** Some jobs on disk could not be read. */
  hasUnread = false;

  constructor(ports: EnginePorts) {
    this.#ports = ports;
  }

  #keep(record: JobRecord): LiveJob {
    const job = new LiveJob(record, this.#ports, this.#inflight);
    this.#jobs.set(record.job.id, job);
    return job;
  }

  #with(jobId: string, change: (job: LiveJob) => boolean): boolean {
    const job = this.#jobs.get(jobId);
    return job !== undefined && job.inScope(() => change(job));
  }

  /** A job with a file that cannot be read now is left for later: without its log it would do things twice. */
  #load(name: string): JobRecord | null {
    try {
      return this.#ports.store.load(name);
    } catch (error) {
      this.hasUnread = true;
      log.warn(`a job waits until it can be read: ${errorMessage(error)}`);
      return null;
    }
  }

  /**
   * At the start, and again for as long as some are unread. Gives those that it found. They are read a few at a time:
   * the jobs of years take half a second, and the hotkeys are not to wait for them.
   */
  async restore(): Promise<JobRecord[]> {
    this.hasUnread = false;
    const found: JobRecord[] = [];
    await nextTurn();
    const pace = pacer();
    for (const name of this.#ports.store.list().filter((each) => !this.#jobs.has(each))) {
      const record = this.#load(name);
      // A copy of a job's folder under another name would do that job a second time.
      if (record?.job.id === name) found.push(record);
      await pace();
    }
    const loaded = found.map((record) => this.#keep(record));
    for (const job of loaded) steer.pickUp(job);
    for (const job of loaded) schedule(job);
    return loaded.map(({ record }) => record);
  }

  /** Starts nothing: call `schedule` next. `bounds` are those of the run, or the request, that makes the job. */
  create(
    sentence: string,
    plan: JobPlan,
    { bounds, etaKey }: { bounds: RunBounds; etaKey?: string },
  ): JobRecord {
    const id = this.#ports.newId?.() ?? randomUUID();
    const head: JobHead = {
      ...plannedHead(id, sentence, plan, this.#ports),
      bounds,
      ...(etaKey && { etaKey }),
      ...(isIncognito() && { isPrivate: true }),
    };
    const job = this.#keep({ job: head, log: [], facts: [], questions: [] });
    job.event(`planned: ${counted(head.milestones.length, 'milestone')}`);
    job.save();
    this.#ports.emit?.('job.planned', {
      jobId: id,
      sentence: head.sentence,
      criteria: head.criteria.map(({ text }) => text),
      milestones: head.milestones.map(({ title }) => title),
      budget: { ...head.budget },
    });
    return job.record;
  }

  schedule(jobId: string): void {
    const job = this.#jobs.get(jobId);
    job?.inScope(() => schedule(job));
  }

  /** Newest first. */
  list(): JobRecord[] {
    const records = [...this.#jobs.values()].map(({ record }) => record);
    return records.sort((first, second) => second.job.createdAt - first.job.createdAt);
  }

  get(jobId: string): JobRecord | null {
    return this.#jobs.get(jobId)?.record ?? null;
  }

  folder(jobId: string): string {
    return this.#ports.store.folder(jobId);
  }

  /** "Keep going": extends the budget that paused the job, and lets it run again. */
  resume(jobId: string): boolean {
    return this.#with(jobId, steer.resume);
  }

  answer(jobId: string, questionId: string, text: string): boolean {
    return this.#with(jobId, (job) => steer.answer(job, questionId, text));
  }

  answerApproval(jobId: string, milestoneId: string, approved: boolean): boolean {
    return this.#with(jobId, (job) => steer.answerApproval(job, milestoneId, approved));
  }

  withdrawApproval(jobId: string, milestoneId: string): boolean {
    return this.#with(jobId, (job) => steer.withdrawApproval(job, milestoneId));
  }

  /** `detail` is what the trigger saw. */
  wake(owner: string, detail: string): boolean {
    const key = parseOwnerKey(owner);
    return key !== null && this.#with(key.jobId, (job) => steer.wake(job, key.milestoneId, detail));
  }

  waitFor(jobId: string, milestoneId: string, trigger: Trigger): boolean {
    return this.#with(jobId, (job) => steer.waitFor(job, milestoneId, trigger));
  }

  /** Adds a fact for later milestones. */
  note(jobId: string, text: string, milestoneId: string | null = null): boolean {
    return this.#with(jobId, (job) => steer.note(job, text, milestoneId));
  }

  stop(jobId: string): boolean {
    return this.#with(jobId, steer.stop);
  }

  remove(jobId: string): boolean {
    return this.#with(jobId, (job) => {
      if (!hasEnded(job.head)) steer.stop(job);
      job.removed = true;
      this.#jobs.delete(jobId);
      try {
        this.#ports.store.remove(jobId);
      } catch (error) {
        log.warn("could not delete the job's files:", error);
      }
      return true;
    });
  }

  /** Resolves when no milestone of any job is running. */
  async idle(): Promise<void> {
    while (this.#inflight.size > 0) await Promise.allSettled(this.#inflight);
  }
}
