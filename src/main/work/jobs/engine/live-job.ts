// One job in memory: its record, what lasts only while the program runs, and the small steps that change both.
import { SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import type { Said, Sayable } from '../../../../shared/language/said.ts';
import type { Trigger } from '../../../../shared/jobs/trigger.ts';
import { hasEnded, type JobStatus } from '../../../../shared/jobs/views.ts';
import { privately } from '../../../core/store/incognito.ts';
import { untilWritten } from '../../../core/store/until-written.ts';
import {
  type JobHead,
  type JobQuestion,
  type JobRecord,
  type LogNote,
  ownerKey,
  waitsOf,
} from '../record/model.ts';
import type { EnginePorts } from './ports.ts';
import { liveStatus } from './status.ts';

const SAVE_AGAIN_MS = 2 * SECOND_MS;

/** "withdrawn" is no answer at all: the job or its run was stopped while the question was open. */
export type Decision = 'yes' | 'no' | 'withdrawn';

type NewQuestion = Pick<JobQuestion, 'milestoneId' | 'kind' | 'text'> & { detail?: string; key?: string };

export class LiveJob {
  readonly record: JobRecord;
  readonly head: JobHead;
  readonly ports: EnginePorts;
  /** The run completions of every job that have not settled. */
  readonly inflight: Set<Promise<void>>;

  /** By milestone. A parked run waits for an approval, and leaves room for another. */
  readonly active = new Map<string, { runId: string; parked: boolean }>();
  /** By question, the gate that waits for its answer. */
  readonly approvals = new Map<string, (decision: Decision) => void>();
  /** By milestone, what woke it, for its next briefing. */
  readonly woke = new Map<string, string>();
  /** By milestone, the approved actions whose outcome is not known yet. One step can raise several cards. */
  readonly unsettled = new Map<string, { key: string; title: string }[]>();
  /** By milestone, how often in a row its run has ended because the language model was away. */
  readonly outages = new Map<string, number>();
  /** Its sends ran out during a run, so it pauses when that run is over. */
  pausing = false;
  /** Deleted. Whatever is still under way for it must not bring its folder back. */
  removed = false;

  constructor(record: JobRecord, ports: EnginePorts, inflight: Set<Promise<void>>) {
    this.record = record;
    this.head = record.job;
    this.ports = ports;
    this.inflight = inflight;
  }

  /** What a private job does later, set off by a clock or a page, is private too. */
  inScope<Result>(work: () => Result): Result {
    return this.head.isPrivate ? privately(work) : work();
  }

  log(milestoneId: string | null, note: LogNote): void {
    this.record.log.push(Object.assign({ kind: note.kind, at: this.ports.now(), milestoneId }, note));
  }

  event(text: string, milestoneId: string | null = null): void {
    this.log(milestoneId, { kind: 'event', text });
  }

  ask({ milestoneId, kind, text, detail = '', key = '' }: NewQuestion): JobQuestion {
    const { questions } = this.record;
    const question: JobQuestion = {
      id: `q${questions.length + 1}`,
      milestoneId,
      kind,
      text,
      detail,
      askedAt: this.ports.now(),
      answer: null,
      answeredAt: null,
      key,
    };
    questions.push(question);
    this.ports.emit?.('job.question', { jobId: this.head.id, milestone: milestoneId, kind });
    if (kind === 'question') this.notify(text);
    return question;
  }

  /** Records the answer, and hands `decision` to the gate that waits on the question, if one does. */
  close(question: JobQuestion, answer: string, decision: Decision = 'withdrawn'): void {
    question.answer = answer;
    question.answeredAt = this.ports.now();
    this.approvals.get(question.id)?.(decision);
    this.approvals.delete(question.id);
  }

  park(milestoneId: string, parked: boolean): void {
    const run = this.active.get(milestoneId);
    if (run) run.parked = parked;
  }

  watch(milestoneId: string, trigger: Trigger): void {
    this.ports.watch?.(ownerKey(this.head.id, milestoneId), trigger);
  }

  unwatch(milestoneId: string): void {
    this.ports.unwatch?.(ownerKey(this.head.id, milestoneId));
  }

  watchAllWaits(): void {
    for (const { milestoneId, trigger } of waitsOf(this.head)) this.watch(milestoneId, trigger);
  }

  /** A plain text is the model's words. */
  notify(text: Sayable, about?: 'approval'): void {
    this.ports.notify?.(this.record, text, about);
  }

  setStatus(status: JobStatus, statusLine: Said): void {
    Object.assign(this.head, { status, statusLine });
  }

  refresh(): void {
    this.head.updatedAt = this.ports.now();
    const status = liveStatus(this.record, (id) => this.active.get(id)?.parked === true);
    if (status) this.setStatus(...status);
  }

  /** False when it could not be written. It is then tried again, for as long as that takes. */
  save(): boolean {
    const { store, changed } = this.ports;
    const isSaved = untilWritten(store.folder(this.head.id), () =>
      this.inScope(() => this.removed || store.save(this.record)),
    );
    if (!this.removed) changed?.(this.record);
    return isSaved;
  }

  refreshAndSave(): boolean {
    this.refresh();
    return this.save();
  }

  /**
   * `work`, once the record is on disk: what the next start would not know of could happen a second time. Undefined when
   * the job ended while it waited for that.
   */
  async onceSaved<Result>(work: () => Result | Promise<Result>): Promise<Result | undefined> {
    let isSaved = this.refreshAndSave();
    while (!isSaved && !this.removed && !hasEnded(this.head)) {
      await sleep(SAVE_AGAIN_MS);
      isSaved = this.save();
    }
    return isSaved && !this.removed ? work() : undefined;
  }

  finished(outcome: 'proved' | 'unproved' | 'stopped'): void {
    const { id, criteria, milestones, resumes, spent } = this.head;
    this.ports.emit?.('job.finished', {
      jobId: id,
      outcome,
      proof: criteria.map(({ text, status }) => ({ text, status })),
      milestonesProved: milestones.filter(({ status }) => status === 'proved').length,
      milestonesTotal: milestones.length,
      questions: this.record.questions.length,
      resumes,
      externalActions: spent.externalActions,
      ms: spent.workingMs,
      costUsd: spent.costUsd,
    });
  }
}
