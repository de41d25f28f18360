// agent.json: the routines, the agent's facts, the rows of finished runs and the time they saved.
// It is read once; from then on the memory is the truth and the file its copy.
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
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../../core/store/stored-json.ts';

const log = logger('agent');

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

let cache: { file: string; content: AgentFile } | undefined;

const agentFilePath = () => dataPath('agent.json');

/** The row that is stored for a run: without what it did and what it cost. */
export function sessionRow(run: FinishedRun): RunRow {
  const { id, taskId, task, startedAt, ms, ok, result, outcome, outcomeLabel, startedBy, conversation } = run;
  return {
    id,
    taskId,
    task,
    startedAt,
    ms,
    ok,
    result,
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
  return {
    id: asString(row.id),
    taskId: optional('taskId') ?? null,
    task: asString(row.task),
    startedAt: asString(row.startedAt),
    ms: asNumber(row.ms),
    ok: row.ok === true,
    result: asString(row.result),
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

export function readAgentFile(): AgentFile {
  const file = agentFilePath();
  if (cache?.file === file) return cache.content;
  const stored = readStoredJson(file, isRecord) ?? {};
  const storedRuns = asList(stored.runs).filter(isRecord).map(readRun);
  const runs = storedRuns.map(sessionRow);
  const content: AgentFile = {
    tasks: asList(stored.tasks).filter(isRoutine),
    memory: asList(stored.memory).filter(isRecord).map(readFact),
    runs,
    recipes: [],
    saved: Array.isArray(stored.saved) ? stored.saved.filter(isSavedEntry) : ledgerFromRuns(runs, Date.now()),
  };
  cache = { file, content };
  if (storedRuns.some(hasDetail) || asList(stored.recipes).length > 0) writeAgentFile(content);
  return content;
}

/** Changes nothing while incognito is on. After a failed write the program goes on with the change in memory. */
function writeAgentFile(content: AgentFile): void {
  if (isIncognito()) return;
  cache = { file: agentFilePath(), content };
  try {
    writeStoredJson(cache.file, content, { indent: 2 });
  } catch (error) {
    log.error('could not save agent.json:', error);
  }
}

/** Replaces some of the lists, and gives the file as it then stands. */
export function changeAgentFile(lists: Partial<AgentFile>): AgentFile {
  writeAgentFile({ ...readAgentFile(), ...lists });
  return readAgentFile();
}
