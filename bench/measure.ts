// What a benchmark file exports, and the ways to time things.
import { monitorEventLoopDelay } from 'node:perf_hooks';

export interface Figure {
  name: string;
  value: number;
  unit: string;
  /** The goal is "at most" this. Absent for a figure that is only reported. */
  goal?: number;
}

/** The default export of every `bench/*.bench.ts`. */
export type Benchmark = () => Promise<Figure[]>;

/** The milliseconds that each of `runs` calls took, after a few calls to warm up. */
export async function timeRuns(runs: number, work: () => unknown): Promise<number[]> {
  for (let warmUp = 0; warmUp < Math.min(runs, 3); warmUp++) await work();
  const times: number[] = [];
  for (let run = 0; run < runs; run++) {
    const start = performance.now();
    const result = work();
    if (result instanceof Promise) await result;
    times.push(performance.now() - start);
  }
  return times;
}

export function percentile(values: readonly number[], rank: number): number {
  const sorted = values.toSorted((first, second) => first - second);
  return sorted[Math.min(sorted.length - 1, Math.floor((sorted.length * rank) / 100))] ?? NaN;
}

export function median(values: readonly number[]): number {
  return percentile(values, 50);
}

/** The longest time, in milliseconds, that the event loop was held while `work` ran. */
export async function longestHold(work: () => Promise<unknown>): Promise<number> {
  const delays = monitorEventLoopDelay({ resolution: 1 });
  const nextSample = () => new Promise((resolve) => setTimeout(resolve, 5));
  delays.enable();
  await nextSample();
  await work();
  await nextSample();
  delays.disable();
  return delays.max / 1e6;
}
