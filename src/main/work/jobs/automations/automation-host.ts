// Keeps a watch armed for every accepted automation, and starts a job when one fires.
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import {
  describeTrigger,
  saidTrigger,
  type Trigger,
  withoutBaseline,
} from '../../../../shared/jobs/trigger.ts';
import { type AutomationView, hasEnded } from '../../../../shared/jobs/views.ts';
import type { Said, Sayable } from '../../../../shared/language/said.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import type { JobEngine } from '../engine/engine.ts';
import { singleMilestonePlan } from '../planning/plan.ts';
import { fileIdentity, type TriggerEnvironment } from '../triggers/environment.ts';
import type { TriggerHub } from '../triggers/hub.ts';
import {
  type Automation,
  type AutomationChange,
  automationRefusal,
  automationView,
  isListed,
  type Observation,
} from './automation.ts';
import type { AutomationBook, NewAutomation } from './book.ts';

const log = logger('jobs');

const ownerOf = (automationId: string) => `auto:${automationId}`;

interface Collaborators {
  book: AutomationBook;
  hub: TriggerHub;
  engine: JobEngine;
  env: TriggerEnvironment;
  isAgentRunning(): boolean;
  blocker(trigger: Trigger): Sayable | null;
  /** The list of automations is no longer what the page shows. */
  automationsChanged(): void;
}

export class AutomationHost {
  readonly #with: Collaborators;
  /** By job, the automation that started it. After a restart these are ordinary jobs. */
  readonly automationJobs = new Map<string, { id: string; when: Said; writes: readonly string[] }>();

  constructor(collaborators: Collaborators) {
    this.#with = collaborators;
  }

  /** At start. The stored baselines hold, so a file written while the program was closed counts. */
  armAll(): void {
    for (const { id, when, handledFile } of this.#with.book.accepted())
      this.#with.hub.add(ownerOf(id), when, handledFile);
  }

  /** Makes the watch follow the automation's status. It waits for what happens from now on. */
  #rearm(automation: Automation): void {
    const { hub, book } = this.#with;
    hub.remove(ownerOf(automation.id));
    if (automation.status !== 'accepted') return;
    automation.when = withoutBaseline(automation.when);
    hub.add(ownerOf(automation.id), automation.when, automation.handledFile);
    // With the old baseline on disk, the next start would run it again for the same write.
    if (automation.when.kind === 'file') book.save();
  }

  #changed(automation: Automation | null): Automation | null {
    if (!automation) return null;
    this.#rearm(automation);
    this.#with.automationsChanged();
    return automation;
  }

  all(): Automation[] {
    return this.#with.book.all();
  }

  views(): AutomationView[] {
    return this.all().filter(isListed).map(automationView);
  }

  blocker(trigger: Trigger): Sayable | null {
    return this.#with.blocker(trigger);
  }

  observe(observation: Observation): void {
    if (this.#with.book.observe(observation).length > 0) this.#with.automationsChanged();
  }

  create(wanted: NewAutomation): Automation | null {
    const made = this.#with.book.create(wanted);
    if (made)
      log.info(`automation ${shortId(made.id)} made by the agent: ${inQuotes(describeTrigger(made.when))}`);
    return this.#changed(made);
  }

  accept(id: string): AutomationView | null {
    const accepted = this.#changed(this.#with.book.accept(id));
    return accepted && automationView(accepted);
  }

  update(id: string, change: AutomationChange): Automation | null {
    return this.#changed(this.#with.book.update(id, change));
  }

  setStatus(id: string, status: 'accepted' | 'paused', bounds?: RunBounds): Automation | null {
    return this.#changed(this.#with.book.setStatus(id, status, bounds));
  }

  dismiss(id: string): void {
    this.#changed(this.#with.book.dismiss(id));
  }

  /** From the card of a run that it started: its jobs stop with it. */
  turnOff(id: string): void {
    const { engine } = this.#with;
    this.dismiss(id);
    for (const { job } of engine.list())
      if (this.automationJobs.get(job.id)?.id === id && !hasEnded(job)) engine.stop(job.id);
    log.info(`automation ${shortId(id)} turned off from its run's card`);
  }

  remove(id: string): Automation | null {
    this.#with.hub.remove(ownerOf(id));
    const removed = this.#with.book.remove(id);
    this.#with.automationsChanged();
    return removed;
  }

  /** Puts it back as it was. */
  restore(automation: Automation): void {
    this.#with.book.put(automation);
    this.#changed(automation);
  }

  /** Does nothing for an owner that is no accepted automation. */
  fired(owner: string, detail: string): void {
    const automation = this.#with.book.accepted().find(({ id }) => ownerOf(id) === owner);
    if (!automation) return;
    const { when } = automation;
    if (when.kind === 'file' && !when.change)
      automation.handledFile = fileIdentity(this.#with.env, when.path);
    this.#rearm(automation);
    this.#runAutomation(automation, detail);
  }

  #runAutomation({ id, when, then, bounds = {}, writes = [] }: Automation, detail: string): void {
    const { engine } = this.#with;
    const refusal = automationRefusal(then, this.#with.isAgentRunning());
    if (refusal)
      return log.info(`automation not started (${refusal}) — it was set off by ${inQuotes(detail)}`);
    const jobId = engine.create(then, singleMilestonePlan(then), { bounds }).job.id;
    this.automationJobs.set(jobId, { id, when: saidTrigger(when), writes });
    engine.note(jobId, `Started automatically, because of ${detail}`);
    engine.schedule(jobId);
  }
}
