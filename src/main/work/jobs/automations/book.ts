// The automations and the latest observations, kept in one file that is written after every change.
import { asList, asRecord, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';
import { logger } from '../../../core/log/logger.ts';
import type { BookFile } from '../triggers/eta.ts';
import {
  type Automation,
  type AutomationChange,
  isListed,
  isLive,
  type Observation,
  readAutomation,
  readObservation,
} from './automation.ts';
import { findRepetition } from './repetition.ts';

const log = logger('automations');

const OBSERVATIONS_KEPT = 300;

export type NewAutomation = Required<Pick<Automation, 'when' | 'then' | 'bounds' | 'writes'>>;

/** A file of another shape is set aside, not written over. */
export function isAutomationFile(value: unknown): value is UnknownRecord {
  return isRecord(value) && Array.isArray(value.automations ?? []);
}

/** Each change gives the automation that it changed, or null when there is none that it applies to. */
export class AutomationBook {
  readonly #file: BookFile;
  readonly #now: () => number;
  readonly #newId: () => string;
  /** Entries that this version cannot read. They are written back as they were. */
  readonly #unread: unknown[];
  #observations: Observation[];
  #automations: Automation[];

  constructor(file: BookFile, now: () => number, newId: () => string) {
    this.#file = file;
    this.#now = now;
    this.#newId = newId;
    const stored = asRecord(file.load());
    this.#observations = asList(stored.observations).flatMap((entry) => readObservation(entry) ?? []);
    this.#automations = asList(stored.automations).flatMap((entry) => readAutomation(entry) ?? []);
    this.#unread = asList(stored.automations).filter((entry) => !readAutomation(entry));
    this.#retireDemos();
  }

  #retireDemos(): void {
    const demos = this.#automations.filter(
      (automation) => isListed(automation) && isDemoTask(automation.then),
    );
    if (demos.length === 0) return;
    for (const demo of demos) demo.status = 'dismissed';
    log.warn(`retired ${demos.length} automation(s) that ran an onboarding demo`);
    this.save();
  }

  #change(
    id: string,
    applies: (found: Automation) => boolean,
    patch: Partial<Automation>,
  ): Automation | null {
    const automation = this.get(id);
    if (!automation || !applies(automation)) return null;
    Object.assign(automation, patch);
    this.save();
    return automation;
  }

  save(): void {
    this.#file.save({
      observations: this.#observations,
      automations: [...this.#automations, ...this.#unread],
    });
  }

  get(id: string): Automation | null {
    return this.#automations.find((automation) => automation.id === id) ?? null;
  }

  all(): Automation[] {
    return [...this.#automations];
  }

  accepted(): Automation[] {
    return this.#automations.filter(({ status }) => status === 'accepted');
  }

  /** Gives the proposals that it led to. */
  observe(observation: Observation): Automation[] {
    const isRequest = observation.kind === 'run';
    if (isRequest && isDemoTask(observation.task)) return [];
    this.#observations = [...this.#observations, observation].slice(-OBSERVATIONS_KEPT);
    const proposals = isRequest
      ? findRepetition(this.#observations, this.#automations, this.#now(), this.#newId)
      : [];
    this.#automations.push(...proposals);
    this.save();
    return proposals;
  }

  create({ when, then, writes, bounds }: NewAutomation): Automation | null {
    if (isDemoTask(then)) return null;
    const now = this.#now();
    const automation: Automation = {
      id: this.#newId(),
      when,
      then,
      seen: 0,
      status: 'accepted',
      createdAt: now,
      examples: [],
      by: 'agent',
      updatedAt: now,
      bounds,
      ...(writes.length > 0 && { writes }),
    };
    this.put(automation);
    return automation;
  }

  accept(id: string): Automation | null {
    return this.#change(id, ({ status, then }) => status !== 'accepted' && !isDemoTask(then), {
      status: 'accepted',
    });
  }

  update(id: string, { when, then, bounds, writes }: AutomationChange): Automation | null {
    if (then && isDemoTask(then)) return null;
    return this.#change(id, isListed, {
      ...(when && { when }),
      ...(then && { then }),
      ...(bounds && { bounds }),
      ...(writes && { writes }),
      updatedAt: this.#now(),
    });
  }

  setStatus(id: string, status: 'accepted' | 'paused', bounds?: RunBounds): Automation | null {
    return this.#change(id, isLive, { status, updatedAt: this.#now(), ...(bounds && { bounds }) });
  }

  dismiss(id: string): Automation | null {
    return this.#change(id, () => true, { status: 'dismissed' });
  }

  remove(id: string): Automation | null {
    const automation = this.get(id);
    if (!automation) return null;
    this.#automations = this.#automations.filter((other) => other !== automation);
    this.save();
    return automation;
  }

  /** Replaces the one with its id, or adds it. */
  put(automation: Automation): void {
    const index = this.#automations.findIndex(({ id }) => id === automation.id);
    if (index < 0) this.#automations.push(automation);
    else this.#automations[index] = automation;
    this.save();
  }
}
