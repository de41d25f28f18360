// One live list of all agent work, whatever started it, with a numbered event for every change that matters.
import {
  isFinalPhase,
  type TaskEventsSince,
  type TaskProgress,
  type TaskSource,
  type TaskState,
  type TaskStateEvent,
} from '../../../../shared/agent/tasks/task-state.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';

const log = logger('taskstate');

export const EXPECT_TTL_MS = 120_000;
const EXPECTED_TASK_CHARS = 400;
const WATCHED_FIELDS = ['phase', 'status', 'result', 'error', 'longId', 'life', 'source'] as const;
const WATCHED_PROGRESS = ['done', 'total', 'line', 'verified'] as const satisfies (keyof TaskProgress)[];

/** An absent field leaves the stored one alone; null overwrites it. */
export type TaskPatch = Partial<TaskState> & { id: string };
export type TaskFilter = Partial<Pick<TaskState, 'source' | 'id' | 'longId'>>;

export interface TaskSnapshot {
  seq: number;
  tasks: TaskState[];
}

interface Expectation {
  source: TaskSource;
  task: string;
  ref?: UnknownRecord;
}

export interface HubOptions {
  /** How many finished records are kept. */
  keep?: number;
  /** How many events are kept. */
  history?: number;
  now?: () => number;
  persist?: (snapshot: TaskSnapshot) => void;
}

const normal = (task = '') => collapseSpaces(task).toLowerCase().slice(0, EXPECTED_TASK_CHARS);
const isStoredTask = (value: unknown): value is TaskState => typeof asRecord(value).id === 'string';

function presentFields<T extends object>(fields: T): Partial<T> {
  const present: Partial<T> = {};
  for (const key in fields) if (fields[key] !== undefined) present[key] = fields[key];
  return present;
}

function matches(state: TaskState, filter: TaskFilter): boolean {
  return (['source', 'id', 'longId'] as const).every(
    (key) => filter[key] === undefined || filter[key] === state[key],
  );
}

function eventKind(before: TaskState | undefined, after: TaskState): TaskStateEvent['kind'] | null {
  if (!before) return 'created';
  const isNewPhase = before.phase !== after.phase;
  if (isFinalPhase(after.phase) && !isFinalPhase(before.phase)) return 'finished';
  if (after.phase === 'confirming' && (isNewPhase || before.confirm?.id !== after.confirm?.id))
    return 'confirming';
  if (after.phase === 'asking' && (isNewPhase || before.question !== after.question)) return 'asking';
  if (WATCHED_PROGRESS.some((key) => before.progress?.[key] !== after.progress?.[key])) return 'progress';
  const filesChanged = (before.files?.length ?? 0) !== (after.files?.length ?? 0);
  return filesChanged || WATCHED_FIELDS.some((key) => before[key] !== after[key]) ? 'updated' : null;
}

function interrupted(state: TaskState): TaskState {
  return {
    ...state,
    phase: 'stopped',
    status: state.status || 'Interrupted',
    error: state.error ?? 'The app closed before this finished.',
    endedAt: state.updatedAt,
  };
}

export class TaskStateHub {
  readonly #options: Required<HubOptions>;
  readonly #records = new Map<string, TaskState>();
  readonly #events: TaskStateEvent[] = [];
  readonly #subscribers = new Set<{ listener: (event: TaskStateEvent) => void; filter: TaskFilter }>();
  #expected: (Expectation & { until: number })[] = [];
  #seq = 0;

  constructor({ keep = 50, history = 500, now = () => Date.now(), persist = () => {} }: HubOptions = {}) {
    this.#options = { keep, history, now, persist };
  }

  /** A finished record is never reopened, and a patch that makes no event is dropped. */
  upsert(patch: TaskPatch): TaskState {
    const now = this.#options.now();
    const before = this.#records.get(patch.id);
    if (before && isFinalPhase(before.phase) && patch.phase && !isFinalPhase(patch.phase)) return before;

    const after: TaskState = {
      ...(before ?? {
        id: patch.id,
        source: 'other',
        task: '',
        phase: 'working',
        status: '',
        startedAt: now,
        seq: 0,
      }),
      ...presentFields(patch),
      ...(!before && this.#takeExpectation(normal(patch.task), now)),
      updatedAt: now,
    };
    if (isFinalPhase(after.phase)) after.endedAt ??= now;

    const kind = eventKind(before, after);
    if (!kind) return Object.assign(before ?? after, { updatedAt: now });
    after.seq = ++this.#seq;
    this.#records.set(after.id, after);
    if (isFinalPhase(after.phase)) this.#prune();
    this.#emit({ seq: after.seq, at: now, kind, id: after.id, state: { ...after } });
    return after;
  }

  /** For work that went on while the program was closed, and was taken for stopped. */
  reopen(id: string): void {
    const state = this.#records.get(id);
    if (!state || !isFinalPhase(state.phase)) return;
    const { endedAt: _ended, error: _error, ...open } = state;
    this.#records.set(id, { ...open, phase: 'working', status: '' });
  }

  /** Announces that a record for this task is about to appear, and where it really comes from. */
  expect({ source, task, ref }: Expectation): void {
    const now = this.#options.now();
    this.#expected = this.#expected.filter(({ until }) => until >= now);
    this.#expected.push({ source, task: normal(task), ref: ref && { ...ref }, until: now + EXPECT_TTL_MS });
  }

  get(id: string): TaskState | null {
    const state = this.#records.get(id);
    return state ? { ...state } : null;
  }

  /** Newest start first. */
  list(filter: TaskFilter & { active?: boolean } = {}): TaskState[] {
    return this.snapshot()
      .tasks.filter((state) => matches(state, filter) && !(filter.active && isFinalPhase(state.phase)))
      .sort((first, second) => second.startedAt - first.startedAt);
  }

  since(seq: number, filter: TaskFilter = {}): TaskEventsSince {
    const oldestHeld = this.#events[0]?.seq ?? this.#seq + 1;
    const events = this.#events.filter((event) => event.seq > seq && matches(event.state, filter));
    return { events, seq: this.#seq, gap: seq < oldestHeld - 1 };
  }

  subscribe(listener: (event: TaskStateEvent) => void, filter: TaskFilter = {}): Unsubscribe {
    const subscriber = { listener, filter };
    this.#subscribers.add(subscriber);
    return () => void this.#subscribers.delete(subscriber);
  }

  snapshot(): TaskSnapshot {
    return { seq: this.#seq, tasks: Array.from(this.#records.values(), (state) => ({ ...state })) };
  }

  /** Work that was unfinished when the snapshot was taken comes back as stopped. */
  restore(snapshot: unknown): void {
    const { seq, tasks } = asRecord(snapshot);
    if (!Array.isArray(tasks)) return;
    this.#seq = Math.max(this.#seq, asNumber(seq));
    for (const state of tasks.filter(isStoredTask)) {
      if (!this.#records.has(state.id))
        this.#records.set(state.id, isFinalPhase(state.phase) ? state : interrupted(state));
    }
    this.#prune();
  }

  #takeExpectation(task: string, now: number): Partial<TaskState> {
    const found = this.#expected.find((expected) => expected.until >= now && expected.task === task);
    this.#expected = this.#expected.filter((expected) => expected !== found);
    return presentFields({ source: found?.source, ref: found?.ref });
  }

  #prune(): void {
    const finished = [...this.#records.values()].filter((state) => isFinalPhase(state.phase));
    finished.sort((first, second) => second.updatedAt - first.updatedAt || second.seq - first.seq);
    for (const { id } of finished.slice(this.#options.keep)) this.#records.delete(id);
  }

  #emit(event: TaskStateEvent): void {
    this.#events.push(event);
    if (this.#events.length > this.#options.history) this.#events.shift();
    for (const { listener, filter } of Array.from(this.#subscribers)) {
      try {
        if (matches(event.state, filter)) listener(event);
      } catch (error) {
        log.warn('a listener threw:', errorMessage(error));
      }
    }
    try {
      this.#options.persist(this.snapshot());
    } catch {
      // The list in memory is what counts; the snapshot only serves the next start.
    }
  }
}

export function createTaskStateHub(options?: HubOptions): TaskStateHub {
  return new TaskStateHub(options);
}
