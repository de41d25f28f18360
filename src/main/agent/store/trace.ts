// The debug trace of each run: a bounded list, in memory, of what it did and decided.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { fnv1aHex } from '../../../shared/text/hash.ts';
import { logger } from '../../core/log/logger.ts';
import { runningOs } from '../../core/machine/os.ts';
import { noteStepEnd, noteStepStart } from './work-tally.ts';

const log = logger('agent');

const MAX_ENTRIES = 400;
const MAX_RUNS = 12;
const MAX_ARGS_CHARS = 2000;
const STACK_LINES = 12;
const STATE_HEAD_CHARS = 120;

export interface TraceEntry {
  at: number;
  sinceStartMs: number;
  kind: 'run' | 'step' | 'loop' | 'model' | 'note';
  message: string;
  detail?: UnknownRecord;
}

interface Trace {
  id: string;
  task: string;
  startedAt: number;
  entries: TraceEntry[];
  endedAt?: number;
}

export interface StepEnd {
  ok: boolean;
  ms: number;
  text?: string;
  code?: string | null;
  /** What the tool threw. */
  error?: unknown;
}

export interface ModelCallInfo {
  ok: boolean;
  promptTokens?: number;
  cachedTokens?: number;
  completionTokens?: number;
  error?: string;
  reply?: string;
  reasoning?: string;
}

const traces = new Map<string, Trace>();

function serialise(value: unknown): string {
  try {
    const json: string | undefined = JSON.stringify(value);
    const text = json ?? String(value);
    return text.length > MAX_ARGS_CHARS ? `${text.slice(0, MAX_ARGS_CHARS)}…truncated` : text;
  } catch {
    return '(unserialisable)';
  }
}

/** The trace of a run that is still going on is never dropped. */
function dropEndedTraces(): void {
  const ended = [...traces.values()].filter((trace) => trace.endedAt !== undefined);
  ended.sort((first, second) => (first.endedAt ?? 0) - (second.endedAt ?? 0));
  for (const { id } of ended.slice(0, Math.max(0, traces.size - MAX_RUNS))) traces.delete(id);
}

function record(runId: string, kind: TraceEntry['kind'], message: string, detail?: UnknownRecord): void {
  const trace = traces.get(runId);
  if (!trace) return;
  const at = Date.now();
  trace.entries.push({ at, sinceStartMs: at - trace.startedAt, kind, message, ...(detail && { detail }) });
  if (trace.entries.length > MAX_ENTRIES) trace.entries.shift();
}

export function startTrace(runId: string, task: string, startedAt = Date.now()): void {
  traces.set(runId, { id: runId, task, startedAt, entries: [] });
  const { node, electron } = process.versions;
  record(runId, 'run', `run started — ${task}`, {
    platform: runningOs(),
    arch: process.arch,
    node,
    electron,
  });
  dropEndedTraces();
}

export function endTrace(runId: string, ok: boolean, result: string): void {
  record(runId, 'run', `run finished — ${ok ? 'ok' : 'FAILED'}`, { result });
  const trace = traces.get(runId);
  if (trace) trace.endedAt = Date.now();
}

export function recordStepStart(runId: string, n: number, tool: string, args: unknown): void {
  noteStepStart(runId, n, tool, args);
  record(runId, 'step', `step ${n}: ${tool}`, { tool, args: serialise(args) });
}

export function recordStepEnd(
  runId: string,
  n: number,
  tool: string,
  { ok, text, code, ms, error }: StepEnd,
): void {
  noteStepEnd(runId, n, tool, ok, text);
  const failure = code ? `FAILED (${code})` : 'FAILED';
  const stack = asString(asRecord(error).stack).split('\n').slice(0, STACK_LINES).join('\n');
  const outcome = `step ${n}: ${tool} -> ${ok ? 'ok' : failure} in ${ms} ms`;
  log.info(outcome);
  record(runId, 'step', outcome, {
    tool,
    ok,
    ms,
    ...(code && { code }),
    ...(text && { observation: text.slice(0, MAX_ARGS_CHARS) }),
    ...(error !== undefined && { exception: errorMessage(error) || serialise(error) }),
    ...(stack && { stack }),
  });
}

export function recordLoop(runId: string, message: string, detail?: UnknownRecord): void {
  record(runId, 'loop', message, detail);
}

export function recordModelCall(runId: string, n: number, info: ModelCallInfo): void {
  record(runId, 'model', `model call ${n}${info.ok ? '' : ' — FAILED'}`, { ...info });
}

/** Where things stood when a step failed. */
export function recordSnapshot(
  runId: string,
  n: number,
  seen: {
    tool: string;
    code?: string | null;
    focus?: string | null;
    surface?: string | null;
    state?: string | null;
  },
): void {
  const { state } = seen;
  record(runId, 'note', `snapshot at failed step ${n}: ${seen.tool}`, {
    code: seen.code,
    focus: seen.focus || 'unknown',
    surface: seen.surface || 'none',
    stateHash: state ? fnv1aHex(state) : null,
    stateHead: state ? state.slice(0, STATE_HEAD_CHARS) : null,
    stateChars: state?.length ?? 0,
  });
}

export function traceEntries(runId: string): TraceEntry[] {
  return (traces.get(runId)?.entries ?? []).map((entry) => ({ ...entry }));
}
