// Builds the engine, the trigger hub and the two books, and ties them to each other and to the rest of the program.
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { randomUUID } from 'node:crypto';
import path from 'node:path';
import type { HandoffWait } from '../../../../shared/agent/run.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { Trigger } from '../../../../shared/jobs/trigger.ts';
import { hasEnded, type JobView } from '../../../../shared/jobs/views.ts';
import { fillPlaceholders, joined, type Sayable } from '../../../../shared/language/said.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { emit } from '../../../core/telemetry/events.ts';
import { toMainWindow } from '../../../core/windows/main-window.ts';
import {
  startNotificationWatch,
  stopNotificationWatch,
} from '../../../abilities/desktop/system/notification-watch.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { criteriaFor, proofFor } from '../../../agent/reasoning/goal/criteria.ts';
import { cancelRun } from '../../../agent/runs/desk/confirmations.ts';
import { isAgentRunning } from '../../../agent/runs/desk/desk.ts';
import { withReferences } from '../../../agent/runs/start/start-run.ts';
import { AutomationHost } from '../automations/automation-host.ts';
import type { Observation } from '../automations/automation.ts';
import { AutomationBook, isAutomationFile } from '../automations/book.ts';
import { AutomationActions } from '../automations/tool-actions.ts';
import { JobEngine } from '../engine/engine.ts';
import type { MilestoneRequest, MilestoneResult } from '../engine/ports.ts';
import { planJob, replan } from '../planning/planner.ts';
import { type JobRecord, waitsOf } from '../record/model.ts';
import { jobView } from '../record/view.ts';
import { realEnvironment } from '../triggers/environment.ts';
import { EtaBook, waitingSince, waitKey } from '../triggers/eta.ts';
import { TriggerHub } from '../triggers/hub.ts';
import type { Toast } from '../triggers/matching.ts';
import { type AskingRun, askingRunsOf, closeAnsweredRuns } from './asking-runs.ts';
import { runMilestone } from './milestone-run.ts';
import { notify } from './notices.ts';
import { bookFile, jobFolders } from './stores.ts';

const log = logger('jobs');

const UNREAD_AGAIN_MS = 2 * SECOND_MS;

export class JobHost {
  readonly root: string;
  readonly engine: JobEngine;
  readonly hub: TriggerHub;
  readonly etas: EtaBook;
  readonly automations: AutomationHost;
  readonly automationActions: AutomationActions;
  /** The ids of the milestone runs in progress. */
  readonly milestoneRuns = new Set<string>();
  /** Settled once the jobs of earlier days are among the views. */
  jobsRead: Promise<unknown> = Promise.resolve();
  readonly #askingRuns = new Set<AskingRun>();

  constructor(root: string) {
    const env = realEnvironment;
    const now = () => env.now();
    this.root = root;
    this.hub = new TriggerHub(env, (owner, _trigger, detail) => this.#onFire(owner, detail));
    this.etas = new EtaBook(bookFile(path.join(root, 'durations.json')));
    this.engine = new JobEngine({
      store: jobFolders(root),
      runMilestone: (request) => this.#runMilestone(request),
      watch: (owner, trigger) => this.hub.add(owner, trigger),
      unwatch: (owner) => this.hub.remove(owner),
      learnWait: (key, ms) => this.etas.record(key, ms),
      changed: () => this.publish(),
      now,
      replan,
      notify,
      emit,
      cancelRun,
      criteriaFor,
      proofFor,
    });
    this.automations = new AutomationHost({
      book: new AutomationBook(
        bookFile(path.join(root, 'automations.json'), { accepts: isAutomationFile, indent: 2 }),
        now,
        randomUUID,
      ),
      hub: this.hub,
      engine: this.engine,
      env,
      isAgentRunning,
      blocker: (trigger) => this.blocker(trigger),
      automationsChanged: () => {
        this.syncWatcher();
        toMainWindow('jobs:automations', this.automations.views());
      },
    });
    this.automationActions = new AutomationActions(this.automations, this.engine);
  }

  /** Takes up what the last process left. Milestone runs may start here already. */
  async restore(): Promise<void> {
    const restoring = this.#restoreJobs();
    this.jobsRead = restoring;
    const restored = await restoring;
    this.automations.armAll();
    log.info(`${counted(restored, 'job')} on disk; triggers armed: ${this.hub.list().length}`);
  }

  async #restoreJobs(): Promise<number> {
    const restored = await this.engine.restore();
    for (const record of restored) {
      const { job } = record;
      for (const run of askingRunsOf(record)) this.#askingRuns.add(run);
      if (hasEnded(job) || !isDemoTask(job.sentence)) continue;
      this.engine.stop(job.id);
      log.info(`stopped job ${shortId(job.id)}: it is an onboarding demo, which never runs by itself`);
    }
    if (this.engine.hasUnread) setTimeout(() => void this.#restoreJobs(), UNREAD_AGAIN_MS).unref();
    return restored.length;
  }

  /** Null for a blank sentence. */
  async createJob(words: string, bounds: RunBounds = {}): Promise<JobView | null> {
    const sentence = withReferences(words.trim());
    if (!sentence) return null;
    const record = this.engine.create(sentence, await planJob(sentence), { bounds });
    this.engine.schedule(record.job.id);
    return this.#view(record);
  }

  answer(jobId: string, questionId: string, text: string): boolean {
    const taken = this.engine.answer(jobId, questionId, text);
    if (taken) this.hub.answer(jobId, questionId, text);
    return taken;
  }

  remove(jobId: string): boolean {
    const removed = this.engine.remove(jobId);
    this.publish();
    return removed;
  }

  views(): JobView[] {
    return this.engine.list().map((record) => this.#view(record));
  }

  /** What the user asked for, and what came of it. */
  async forExport() {
    await this.jobsRead;
    const kept = this.engine.list().filter(({ job }) => !job.isPrivate);
    return {
      jobs: kept.map(({ job }) => ({
        at: new Date(job.createdAt).toISOString(),
        request: job.sentence,
        status: job.status,
        outcome: fillPlaceholders(job.statusLine),
        milestones: job.milestones.map(({ title, status }) => ({ title, status })),
      })),
      automations: this.automations
        .views()
        .map(({ when, then, status }) => ({ when: fillPlaceholders(when), then, status })),
    };
  }

  publish(): void {
    closeAnsweredRuns(this.engine, this.#askingRuns);
    toMainWindow('jobs:changed', this.views());
  }

  blocker(trigger: Trigger): Sayable | null {
    return this.hub.blocker(trigger, getSettings().watchNotifications);
  }

  observe(observation: Observation): void {
    if (!isIncognito()) this.automations.observe(observation);
  }

  syncWatcher(): void {
    if (getSettings().watchNotifications) startNotificationWatch((toast) => this.onToast(toast));
    else stopNotificationWatch();
  }

  onToast(toast: Toast): void {
    this.hub.notification(toast);
    this.observe({ kind: 'toast', at: Date.now(), app: toast.app, title: toast.title });
  }

  onBrowserEvent(name: string, data: unknown): void {
    const { url, title, kind } = asRecord(data);
    if (name !== 'page-changed' || typeof url !== 'string') return;
    this.hub.pageEvent({ url, title: asString(title), kind: kind === 'title' ? kind : 'load' });
  }

  #onFire(owner: string, detail: string): void {
    if (!this.engine.wake(owner, detail)) this.automations.fired(owner, detail);
  }

  async #runMilestone(request: MilestoneRequest): Promise<MilestoneResult> {
    const { jobId, runId } = request;
    this.milestoneRuns.add(runId);
    try {
      const result = await runMilestone(request, {
        engine: this.engine,
        automation: this.automations.automationJobs.get(jobId),
        answer: (questionId, text) => this.answer(jobId, questionId, text),
      });
      if (result.outcome === 'asked') this.#askingRuns.add(request);
      return result;
    } finally {
      this.milestoneRuns.delete(runId);
    }
  }

  #waitOf(record: JobRecord, milestoneId: string): HandoffWait | null {
    const since = waitingSince(record, milestoneId);
    const eta = this.etas.estimate(waitKey(record, milestoneId));
    return since === null ? null : { since, ...(eta && { eta }) };
  }

  /** A waiting job also says how long such waits take, and what keeps it from waking. */
  #view(record: JobRecord): JobView {
    const view = jobView(record, this.engine.folder(record.job.id));
    const waits = view.status === 'waiting' ? waitsOf(record.job) : [];
    if (!waits[0]) return view;
    const blocker = waits.map(({ trigger }) => this.blocker(trigger)).find(Boolean);
    const statusLine = blocker ? joined([view.statusLine, blocker], '. ') : view.statusLine;
    return { ...view, statusLine, wait: this.#waitOf(record, waits[0].milestoneId) };
  }
}
