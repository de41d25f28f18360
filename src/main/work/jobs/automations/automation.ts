// A standing rule, "every time this happens, do that", and what the program observes in order to propose one.
import {
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isOneOf,
} from '../../../../shared/basics/records.ts';
import { readBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { saidEvent, readTrigger, type Trigger } from '../../../../shared/jobs/trigger.ts';
import {
  AUTOMATION_STATUSES,
  type AutomationStatus,
  type AutomationView,
} from '../../../../shared/jobs/views.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';

export interface Automation {
  id: string;
  when: Trigger;
  /** The task, as the person would ask the agent. */
  then: string;
  /** How many repetitions led to a proposal. */
  seen: number;
  status: AutomationStatus;
  createdAt: number;
  /** The latest requests that led to a proposal. */
  examples: string[];
  by?: 'agent';
  updatedAt?: number;
  /** Of one that waits for a file to appear: the identity of the file that it last ran for. */
  handledFile?: string;
  /** What its runs are held to: the limits of the run that last wrote it. */
  bounds?: RunBounds;
  /** The files that its runs may write without asking: the person saw each of them when it was set up. */
  writes?: string[];
}

export type AutomationChange = Partial<Pick<Automation, 'when' | 'then' | 'bounds' | 'writes'>>;

export type Observation =
  | { kind: 'toast'; at: number; app: string; title: string }
  | { kind: 'run'; at: number; task: string };

export const isListed = ({ status }: Automation) => status !== 'dismissed';
export const isLive = ({ status }: Automation) => status === 'accepted' || status === 'paused';

export function automationView({ id, when, then, seen, status, by }: Automation): AutomationView {
  return { id, when: saidEvent(when), then, seen, status, ...(by && { by }) };
}

/** Why an automation that has fired is not run this time. */
export function automationRefusal(task: string, agentRunning: boolean): string | null {
  if (isDemoTask(task)) return 'it is an onboarding demo, which only runs from its own button';
  return agentRunning ? 'something else is running' : null;
}

export function readAutomation(value: unknown): Automation | null {
  const stored = asRecord(value);
  const { id, then, status, updatedAt, handledFile } = stored;
  const when = readTrigger(stored.when);
  if (typeof id !== 'string' || typeof then !== 'string' || !when || !isOneOf(status, AUTOMATION_STATUSES))
    return null;
  return {
    id,
    when,
    then,
    seen: asNumber(stored.seen),
    status,
    createdAt: asNumber(stored.createdAt),
    examples: asStrings(stored.examples),
    ...(stored.by === 'agent' && { by: 'agent' }),
    ...(isFiniteNumber(updatedAt) && { updatedAt }),
    ...(typeof handledFile === 'string' && { handledFile }),
    ...(stored.bounds !== undefined && { bounds: readBounds(stored.bounds) }),
    ...(Array.isArray(stored.writes) && { writes: asStrings(stored.writes) }),
  };
}

export function readObservation(value: unknown): Observation | null {
  const { kind, at, app, title, task } = asRecord(value);
  if (!isFiniteNumber(at)) return null;
  if (kind === 'toast') return { kind, at, app: asString(app), title: asString(title) };
  return kind === 'run' ? { kind, at, task: asString(task) } : null;
}
