// A last, quick grammar pass over an English dictation. It never holds the dictation up: when the checker is not
// running, not ready or late, the text goes on unchanged.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { WorkerClient, WorkerError } from '../../../core/workers/client.ts';
import { applyCandidates, correctable, NAME_RULES, type CheckerFix } from './candidates.ts';
import type { GrammarApi } from './grammar.worker.ts';

export interface LocalCorrection {
  text: string;
  fixes: CheckerFix[];
  /** 0 when the pass did not run. */
  ms: number;
}

const BUDGET_MS = 150;
const IDLE_MS = 10 * MINUTE_MS;

const log = logger('grammar');
const checker = new WorkerClient<GrammarApi>('grammar');
let ready = false;
let idleTimer: Timer | undefined;

function restartIdleTimer(): void {
  clearTimeout(idleTimer);
  idleTimer = setTimeout(shutdownLocalCorrect, IDLE_MS).unref();
}

async function startChecker(): Promise<void> {
  ready = false;
  try {
    const ms = await checker.request('load', undefined);
    ready = true;
    log.info(`the local checker is ready (${ms}ms)`);
  } catch (error) {
    if (!(error instanceof WorkerError)) return log.warn('could not start the local checker:', error);
    if (error.reason === 'stopped') return;
    log.warn(`the local checker could not start: ${errorMessage(error)}`);
    shutdownLocalCorrect();
  }
}

/** Called when a recording starts, so that the checker loads while the user speaks. */
export function warmLocalCorrect(): void {
  restartIdleTimer();
  if (!checker.isRunning) void startChecker();
}

export function shutdownLocalCorrect(): void {
  clearTimeout(idleTimer);
  ready = false;
  checker.stop();
}

/** No fix touches one of `guardWords`. Never rejects. `lacksCapitals`: the recogniser wrote none, and names get theirs. */
export async function localCorrect(
  text: string,
  language: string,
  guardWords: Iterable<string>,
  lacksCapitals = false,
): Promise<LocalCorrection> {
  if (!ready || !checker.isRunning || !correctable(text, language)) return { text, fixes: [], ms: 0 };
  restartIdleTimer();
  const started = Date.now();
  const found = await checker.request('lint', text, BUDGET_MS).catch(() => []);
  const candidates = found.filter(({ rule }) => lacksCapitals || !NAME_RULES.includes(rule));
  const guard = new Set(candidates.length > 0 ? Array.from(guardWords, (word) => word.toLowerCase()) : []);
  return { ...applyCandidates(text, candidates, guard), ms: Date.now() - started };
}
