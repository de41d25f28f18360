// How long the user waits for the clean-up, and what is delivered when it is late.
import { eitherSignal } from '../../../shared/basics/signals.ts';
import {
  cleanupBudgetMs,
  raceWithGrace,
  releaseBudgetMs,
  streamGraceMs,
  type StreamProgress,
} from '../../speech/cleanup/budgets.ts';
import { logger } from '../../core/log/logger.ts';
import type { RouteSettings } from '../../core/routes/correction-routes.ts';

const log = logger('correction');

const POLISH_BUDGET_BASE_MS = 2500;
const POLISH_BUDGET_PER_CHAR_MS = 6;
const POLISH_BUDGET_MAX_MS = 12_000;
const RELEASE_BUDGET_MAX_MS = 1500;

export function correctionBudgetMs(settings: RouteSettings, text: string, polish = false): number {
  if (polish)
    return Math.min(POLISH_BUDGET_BASE_MS + POLISH_BUDGET_PER_CHAR_MS * text.length, POLISH_BUDGET_MAX_MS);
  return releaseBudgetMs(text, cleanupBudgetMs(settings, text.length), RELEASE_BUDGET_MAX_MS);
}

/**
 * What `run` answers in time, else `fallback`. With `stream`, an answer that is nearly written is waited for a little
 * longer. Rejects only when `signal` is aborted.
 */
export async function raceDeadline(
  budgetMs: number,
  fallback: string,
  signal: AbortSignal,
  run: (signal: AbortSignal, endsAt: number) => Promise<string>,
  stream?: { progress: StreamProgress; text: string },
): Promise<string> {
  const deadline = new AbortController();
  // Making the request takes time too, most of all the first time.
  const endsAt = Date.now() + budgetMs;
  const answer = run(eitherSignal(deadline.signal, signal), endsAt).catch((error: unknown) => {
    signal.throwIfAborted();
    if (!deadline.signal.aborted) log.warn('failed — delivering voice-command text instead:', error);
    return fallback;
  });
  const outcome = await raceWithGrace(
    endsAt - Date.now(),
    answer,
    stream && (() => streamGraceMs(stream.progress, stream.text)),
  );
  const { graceMs } = outcome;
  if (outcome.timedOut) {
    const grace = graceMs > 0 ? ` (+${graceMs}ms for an answer still being written)` : '';
    log.warn(`exceeded ${budgetMs}ms${grace} — delivering the transcript as spoken`);
    deadline.abort();
    return fallback;
  }
  if (graceMs > 0) {
    log.info(
      `the answer was still being written at ${budgetMs}ms — waited up to ${graceMs}ms more and it finished`,
    );
  }
  return outcome.value.trim() ? outcome.value : fallback;
}
