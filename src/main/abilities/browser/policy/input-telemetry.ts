// A local record of what the agent did with the real pointer and keyboard, one JSON line each. Nothing is uploaded.
import { randomInt } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';

const log = logger('telemetry');

const FOLDER = 'dorvane-telemetry';
const FLUSH_EVERY_MS = 5000;
const FLUSH_AT_LINES = 50;

interface Latency {
  uiRenderMs: number;
  acquisitionMs: number;
  responseMs: number;
  reasoningMs: number;
}

export interface ActionContext {
  taskId: string;
  action: string;
  target: string;
  domain: string;
  /** The mode of the page's policy. */
  sitePolicy: string;
  pageState?: string;
  latency?: Partial<Latency>;
  metadata?: UnknownRecord;
}

interface Outcome {
  success: boolean;
  error?: string;
  recoveryCount?: number;
}

type InputLine = ReturnType<typeof lineOf>;

let session: { id: string; file: string } | undefined;
let flushTimer: Timer | undefined;
let waiting: string[] = [];
const openActions = new Map<string, { context: ActionContext; startedAt: number }>();

function randomLetters(count: number): string {
  return Array.from({ length: count }, () => randomInt(36).toString(36)).join('');
}

function lineOf(context: ActionContext, outcome: Outcome, startedAt: number, endedAt: number) {
  return {
    task_id: context.taskId,
    action: context.action,
    target: context.target,
    start_time: startedAt,
    end_time: endedAt,
    success: outcome.success,
    recovery_count: outcome.recoveryCount ?? 0,
    page_state: context.pageState || undefined,
    latency: { uiRenderMs: 0, acquisitionMs: 0, responseMs: 0, reasoningMs: 0, ...context.latency },
    site_policy: context.sitePolicy,
    domain: context.domain,
    error: outcome.success ? undefined : outcome.error,
    metadata: context.metadata,
  };
}

/** Lines wait until there is a session to write them to. */
function takeWaiting(): { file: string; text: string } | null {
  if (!session || waiting.length === 0) return null;
  const text = `${waiting.join('\n')}\n`;
  waiting = [];
  return { file: session.file, text };
}

function flush(): void {
  const batch = takeWaiting();
  if (batch) fs.appendFile(batch.file, batch.text, (error) => error && log.error('failed to write:', error));
}

function flushNow(): void {
  const batch = takeWaiting();
  try {
    if (batch) fs.appendFileSync(batch.file, batch.text);
  } catch (error) {
    log.error('failed to sync write:', error);
  }
}

export function startTelemetry(): void {
  if (flushTimer) return;
  const id = `dorvane_${Date.now()}_${randomLetters(6)}`;
  session = { id, file: dataPath(FOLDER, `${id}.jsonl`) };
  try {
    fs.mkdirSync(dataPath(FOLDER), { recursive: true });
  } catch (error) {
    log.error('failed to write:', error);
  }
  flushTimer = setInterval(flush, FLUSH_EVERY_MS).unref();
  // A signal goes through the program's quit, which saves the user's data first and then arrives here.
  process.off('exit', flushNow).on('exit', flushNow);
}

export function stopTelemetry(): void {
  clearInterval(flushTimer);
  flushTimer = undefined;
  flushNow();
}

/** A line names a site, so incognito keeps none. */
function record(line: Omit<InputLine, 'end_time'> & { end_time?: number }): void {
  if (isIncognito()) return;
  waiting.push(JSON.stringify({ ...line, end_time: line.end_time ?? Date.now() }));
  if (waiting.length >= FLUSH_AT_LINES) flush();
}

/** Gives the token for `endAction`. */
export function startAction(context: ActionContext): string {
  const startedAt = Date.now();
  const token = `${context.taskId}_${context.action}_${startedAt}_${randomLetters(4)}`;
  openActions.set(token, { context, startedAt });
  return token;
}

export function endAction(token: string, success: boolean, error?: string, recoveryCount = 0): void {
  const action = openActions.get(token);
  openActions.delete(token);
  if (action) record(lineOf(action.context, { success, error, recoveryCount }, action.startedAt, Date.now()));
}

/**
 * For an action that was timed elsewhere.
 * @public Nothing calls it yet
 */
export function recordAction(
  entry: ActionContext & Outcome & { durationMs: number; endTime?: number },
): void {
  const endedAt = entry.endTime ?? Date.now();
  record(lineOf(entry, entry, endedAt - entry.durationMs, endedAt));
}

/** @public Nothing calls it yet */
export function getLogFile(): string | undefined {
  return session?.file;
}

/** @public Nothing calls it yet */
export function getSessionId(): string | undefined {
  return session?.id;
}

/** @public Nothing calls it yet */
export function readRecent(count = 100): unknown[] {
  if (!session || !fs.existsSync(session.file)) return [];
  const lines = fs.readFileSync(session.file, 'utf8').split('\n').filter(Boolean);
  return lines.slice(-count).map((line): unknown => JSON.parse(line));
}

/**
 * Newest first.
 * @public Nothing calls it yet
 */
export function getTelemetryFiles(): string[] {
  const folder = session && path.dirname(session.file);
  if (!folder || !fs.existsSync(folder)) return [];
  const names = fs.readdirSync(folder).filter((name) => name.endsWith('.jsonl'));
  return names
    .toSorted()
    .toReversed()
    .map((name) => path.join(folder, name));
}
