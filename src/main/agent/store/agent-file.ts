// agent.json: the routines, the agent's facts, the rows of finished runs and the time they saved.
import { boundsToPassOn, readBounds } from '../../../shared/agent/safety/run-bounds.ts';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { FinishedRun, RunRow } from '../../../shared/agent/run-row.ts';
import { emptyAgentView } from '../../../shared/agent/run.ts';
import { ledgerFromRuns, runSavedMs, type SavedEntry } from '../../../shared/agent/time-saved/saved.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isRecord,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import { readSaid } from '../../../shared/language/said.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { KeptState } from '../../core/store/kept-state.ts';

export interface AgentFact {
  id: string;
  text: string;
  tags: string[];
  createdAt: string;
  updatedAt: string;
  hits: number;
  forgotten?: true;
  source?: string;
}

export interface AgentFile {
  tasks: Routine[];
  memory: AgentFact[];
  /** Newest first, like `saved`. */
  runs: RunRow[];
  /** Recipes were once stored. They now live in memory only. */
  recipes: [];
  saved: SavedEntry[];
}

/** The row that is stored for a run: without what it did and what it cost. */
export function sessionRow(run: FinishedRun): RunRow {
  const {
    id,
    taskId,
    onlySaved,
    task,
    startedAt,
    ms,
    ok,
    result,
    closing,
    options,
    outcome,
    outcomeLabel,
    startedBy,
    conversation,
  } = run;
  return {
    id,
    taskId,
    ...(onlySaved && { onlySaved }),
    task,
    startedAt,
    ms,
    ok,
    result,
    ...(closing && { closing }),
    ...(options && { options }),
    steps: [],
    usage: emptyAgentView().usage,
    ...(outcome && { outcome }),
    ...(outcomeLabel && { outcomeLabel }),
    ...(startedBy && { startedBy }),
    ...(conversation && { conversation }),
    ...boundsToPassOn(run),
    savedMs: run.savedMs ?? runSavedMs(run),
  };
}

function readRun(row: UnknownRecord): FinishedRun {
  const optional = (key: string) => asString(row[key]) || undefined;
  const options = asStrings(row.options);
  return {
    id: asString(row.id),
    taskId: optional('taskId') ?? null,
    ...(row.onlySaved === true && { onlySaved: true }),
    task: asString(row.task),
    startedAt: asString(row.startedAt),
    ms: asNumber(row.ms),
    ok: row.ok === true,
    result: asString(row.result),
    closing: readSaid(row.closing),
    ...(options.length > 0 && { options }),
    steps: asList(row.steps)
      .map(asRecord)
      .map((step) => ({
        tool: asString(step.tool),
        summary: asString(step.summary),
        ok: step.ok === true,
        ms: 0,
      })),
    usage: { ...emptyAgentView().usage, calls: asNumber(asRecord(row.usage).calls) },
    outcome: optional('outcome'),
    outcomeLabel: optional('outcomeLabel'),
    startedBy: optional('startedBy'),
    conversation: optional('conversation'),
    ...readBounds(row),
    savedMs: isFiniteNumber(row.savedMs) ? row.savedMs : undefined,
  };
}

const hasDetail = (run: FinishedRun) =>
  run.steps.length > 0 || run.usage.calls > 0 || run.savedMs === undefined;
// Routines and facts are kept as they were stored, with any field that their owners have added.
const isRoutine = (value: unknown): value is Routine => isRecord(value);
const readFact = (row: UnknownRecord): AgentFact => ({
  ...row,
  id: asString(row.id),
  text: asString(row.text),
  tags: asStrings(row.tags),
  createdAt: asString(row.createdAt),
  updatedAt: asString(row.updatedAt),
  hits: asNumber(row.hits),
});
const isSavedEntry = (value: unknown): value is SavedEntry =>
  isRecord(value) && isFiniteNumber(value.at) && isFiniteNumber(value.ms);

/** The file was read, and held more than is kept of a run. */
let holdsDetail = false;

const kept = new KeptState<AgentFile>(
  'agent.json',
  (file) => {
    const stored = asRecord(file);
    const storedRuns = asList(stored.runs).filter(isRecord).map(readRun);
    const runs = storedRuns.map(sessionRow);
    holdsDetail = storedRuns.some(hasDetail) || asList(stored.recipes).length > 0;
    return {
      tasks: asList(stored.tasks).filter(isRoutine),
      memory: asList(stored.memory).filter(isRecord).map(readFact),
      runs,
      recipes: [],
      saved: Array.isArray(stored.saved)
        ? stored.saved.filter(isSavedEntry)
        : ledgerFromRuns(runs, Date.now()),
    };
  },
  { indent: 2 },
);

export function readAgentFile(): AgentFile {
  const content = kept.current;
  if (holdsDetail && !isIncognito()) {
    holdsDetail = false;
    kept.note((file) => file);
  }
  return content;
}

/** Said to whoever asks for a change of it in incognito. */
export const TASKS_READ_ONLY = 'Tasks are read-only in Incognito.';

type Lists = Partial<AgentFile>;

/**
 * Replaces some of the lists, and gives the file as it then stands. Throws when they could not be saved: nothing has
 * changed then, and nothing may be done that rests on it. Changes nothing while incognito is on.
 */
export function changeAgentFile(lists: Lists): AgentFile {
  return isIncognito() ? readAgentFile() : kept.change((file) => ({ ...file, ...lists }));
}

/** For what has happened, whether it can be saved now or not. `isRemoval` also holds while incognito is on. */
export function noteInAgentFile(change: (file: AgentFile) => Lists, isRemoval = false): void {
  if (isRemoval || !isIncognito()) kept.note((file) => ({ ...file, ...change(file) }));
}
