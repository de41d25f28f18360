// A run's model calls, added up.
import { sum } from '../../../../shared/basics/numbers.ts';
import { costOf, type PricedTokens } from './prices.ts';

/** One model call. The optional timings are filled in after the steps that followed it. */
export interface CallMetrics extends PricedTokens {
  ms: number;
  promptTokens: number;
  /** The reply could be read as an action. */
  parsed: boolean;
  thought: boolean;
  firstTokenMs?: number;
  /** The whole turn. */
  turnMs?: number;
  toolMs?: number;
  screenshotMs?: number;
  screenshots?: number;
  waitMs?: number;
  /** The pictures that the steps returned. */
  imageBytes?: number;
  /** All pictures in the conversation, which are sent again with every call. */
  sentImageBytes?: number;
}

export interface RunMetrics {
  calls: number;
  secondsPerTurn: number;
  outputTokensPerTurn: number;
  hitRate: number;
  malformedRate: number;
  thinkingCalls: number;
  totalMs: number;
  dollars: number;
  models: string[];
  /** In milliseconds, but for the count `firstTokenTurns`. */
  phases: {
    model: number;
    firstToken: number;
    firstTokenTurns: number;
    tools: number;
    screenshots: number;
    waiting: number;
    measuredTurns: number;
    unaccounted: number;
  };
  screenshots: number;
  imageBytes: number;
  sentImageBytes: number;
}

type Quantity = Exclude<keyof CallMetrics, 'parsed' | 'thought' | 'model' | 'isOnDevice'>;

const ratio = (part: number, whole: number) => (whole > 0 ? part / whole : 0);

function total(entries: readonly CallMetrics[], key: Quantity): number {
  return entries.reduce((soFar, entry) => soFar + (entry[key] ?? 0), 0);
}

function dollarsOf(entries: readonly CallMetrics[], at: number | Date): number {
  return sum(entries.map((entry) => costOf(entry, at)));
}

export function summarise(entries: readonly CallMetrics[], at: number | Date = Date.now()): RunMetrics {
  const count = (holds: (entry: CallMetrics) => boolean) => entries.filter(holds).length;
  const calls = entries.length;
  const totalMs = total(entries, 'ms');
  const cached = total(entries, 'cacheHitTokens');
  const timed = entries.filter((entry) => entry.turnMs !== undefined);
  return {
    calls,
    secondsPerTurn: ratio(totalMs, calls) / 1000,
    outputTokensPerTurn: ratio(total(entries, 'completionTokens'), calls),
    hitRate: ratio(cached, cached + total(entries, 'cacheMissTokens')),
    malformedRate: ratio(
      count((entry) => !entry.parsed),
      calls,
    ),
    thinkingCalls: count((entry) => entry.thought),
    totalMs,
    dollars: dollarsOf(entries, at),
    models: [...new Set(entries.flatMap((entry) => entry.model || []))].sort(),
    phases: {
      model: totalMs,
      firstToken: total(entries, 'firstTokenMs'),
      firstTokenTurns: count((entry) => entry.firstTokenMs !== undefined),
      tools: total(entries, 'toolMs'),
      screenshots: total(entries, 'screenshotMs'),
      waiting: total(entries, 'waitMs'),
      measuredTurns: total(entries, 'turnMs'),
      unaccounted: Math.max(0, total(entries, 'turnMs') - total(timed, 'ms') - total(timed, 'toolMs')),
    },
    screenshots: total(entries, 'screenshots'),
    imageBytes: total(entries, 'imageBytes'),
    sentImageBytes: total(entries, 'sentImageBytes'),
  };
}
