// Counts the model calls of a video project, and refuses those beyond its budget. Without a record nothing is
// counted or refused.
import { join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import type { CheckNumber } from '../storyboard/issue.ts';
import type { AskReply } from './ask.ts';
import { BUDGET } from './budget.ts';

const log = logger('video');

const CALL_KINDS = ['director', 'digest', 'patch', 'microfix', 'reask', 'footage'] as const;
export type CallKind = (typeof CALL_KINDS)[number];

type Tokens = NonNullable<AskReply['usage']>;

interface CallEntry extends Tokens {
  kind: CallKind;
  ms: number;
  firstTokenMs?: number;
  ok: boolean;
}

/** What `telemetry.json` holds. */
export interface VideoTelemetry {
  projectId: string;
  calls: CallEntry[];
  /** Null until the director's first answer has been judged. */
  firstTryValid: boolean | null;
  /** How many issues each check found, by its number. */
  validators: Record<string, number>;
  microFixes: number;
  targetSec: number;
  restyles: number;
  edits: number;
  /** How many parts the director plans. */
  parts: number;
  counts: Record<CallKind, number>;
  totals: Tokens & { calls: number };
  /** Since the current edit began. */
  editCalls: number;
  footageCalls: number;
  /** Until the first scene was streamed. */
  firstPreviewMs?: number;
  /** Parts of the source that were left out of the digest. */
  droppedChunks?: number;
  /** The length of the fitted timeline. */
  finalSec?: number;
  exportMs?: number;
  outcome?: 'exported';
  msPerFrame?: number;
}

/** Callers may plan without a record. */
export type Telemetry = VideoTelemetry | null | undefined;

export class BudgetError extends Error {
  constructor(message: string) {
    super(message);
    this.name = 'BudgetError';
  }
}

export function createTelemetry(projectId: string, targetSec = 0): VideoTelemetry {
  return {
    projectId,
    calls: [],
    firstTryValid: null,
    validators: {},
    microFixes: 0,
    targetSec,
    restyles: 0,
    edits: 0,
    parts: 1,
    counts: { director: 0, digest: 0, patch: 0, microfix: 0, reask: 0, footage: 0 },
    totals: { calls: 0, promptTokens: 0, cacheHitTokens: 0, completionTokens: 0 },
    editCalls: 0,
    footageCalls: 0,
  };
}

/** Throws a `BudgetError` when the record has no room for another call of that kind. */
function guard(telemetry: Telemetry, kind: CallKind): void {
  if (!telemetry) return;
  const refuse = (reason: string, logged: string) => {
    log.info(`budget: refused a ${kind} call${logged}`);
    throw new BudgetError(reason);
  };
  const { counts, parts, editCalls, footageCalls } = telemetry;
  if (kind === 'digest') {
    if (counts.digest >= BUDGET.digestChunks + BUDGET.digestRetries)
      refuse('the digest budget is spent', ` (${counts.digest} already)`);
  } else if (kind === 'footage') {
    if (footageCalls >= BUDGET.footageCallsPerEdit)
      refuse('this footage request already used its model calls', '');
  } else if (kind === 'patch') {
    if (editCalls >= BUDGET.patchCallsPerEdit) refuse('this edit already used its model calls', '');
  } else {
    const planned = counts.director + counts.reask + counts.microfix;
    if (planned >= BUDGET.planCallsPerPart * Math.max(1, parts))
      refuse(`the plan already used ${planned} model calls`, ` (${planned} plan calls already)`);
  }
}

function record(telemetry: Telemetry, kind: CallKind, reply: AskReply): void {
  if (!telemetry) return;
  const { ok, ms, firstTokenMs } = reply;
  const { promptTokens, cacheHitTokens, completionTokens } = reply.usage ?? {
    promptTokens: 0,
    cacheHitTokens: 0,
    completionTokens: 0,
  };
  const tokens = { promptTokens, cacheHitTokens, completionTokens };
  const timed = firstTokenMs === undefined ? {} : { firstTokenMs };
  telemetry.calls.push({ kind, ...tokens, ms, ...timed, ok });
  telemetry.counts[kind]++;
  if (kind === 'patch') telemetry.editCalls++;
  if (kind === 'footage') telemetry.footageCalls++;
  if (kind === 'microfix') telemetry.microFixes++;
  telemetry.totals.calls++;
  telemetry.totals.promptTokens += promptTokens;
  telemetry.totals.cacheHitTokens += cacheHitTokens;
  telemetry.totals.completionTokens += completionTokens;
  const first = firstTokenMs === undefined ? '' : ` first=${firstTokenMs}`;
  const outcome = ok ? 'ok' : 'failed';
  log.info(
    `${kind} ${outcome} in=${promptTokens} cached=${cacheHitTokens} out=${completionTokens} ms=${ms}${first}`,
  );
}

/** Makes the call within the budget, and counts it once it has answered. */
export async function meter(
  telemetry: Telemetry,
  kind: CallKind,
  call: () => Promise<AskReply>,
): Promise<AskReply> {
  guard(telemetry, kind);
  const reply = await call();
  record(telemetry, kind, reply);
  return reply;
}

export function noteValidator(telemetry: Telemetry, check: CheckNumber): void {
  if (telemetry) telemetry.validators[check] = (telemetry.validators[check] ?? 0) + 1;
}

export function startEdit(telemetry: Telemetry): void {
  if (!telemetry) return;
  telemetry.editCalls = 0;
  telemetry.footageCalls = 0;
  telemetry.edits++;
}

const fileIn = (folder: string) => join(folder, 'telemetry.json');

/** Adds `extra` to the record and saves it. A video does not fail for want of its figures. */
export function noteVideo<Kept extends Telemetry>(
  folder: string,
  telemetry: Kept,
  extra: Partial<VideoTelemetry> = {},
): Kept {
  if (!telemetry) return telemetry;
  Object.assign(telemetry, extra);
  try {
    writeStoredJson(fileIn(folder), telemetry, { indent: 2, hasNoCopy: true });
  } catch (error) {
    log.warn(`telemetry not written: ${errorMessage(error)}`);
  }
  return telemetry;
}

const areNumbers = (value: unknown, names: readonly string[]) =>
  isRecord(value) && names.every((name) => isFiniteNumber(value[name]));

function isTelemetry(value: unknown): value is VideoTelemetry {
  return (
    areNumbers(value, ['microFixes', 'restyles', 'edits', 'parts', 'editCalls', 'footageCalls']) &&
    isRecord(value) &&
    Array.isArray(value.calls) &&
    isRecord(value.validators) &&
    areNumbers(value.counts, CALL_KINDS) &&
    areNumbers(value.totals, ['calls', 'promptTokens', 'cacheHitTokens', 'completionTokens'])
  );
}

/** Null when there is none, or none that can be used. */
export function readTelemetry(folder: string): VideoTelemetry | null {
  return readStoredJson(fileIn(folder), isTelemetry) ?? null;
}
