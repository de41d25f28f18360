// A step's time-out. It measures the tool and not the person, so it stands still while a card waits.
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { fail } from '../../tools/failure.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { toolTimeout } from '../../tools/registry.ts';
import type { ToolResult } from '../../tools/tool.ts';

export class StepClock {
  readonly #ranOut = Promise.withResolvers<void>();
  #remainingMs: number;
  #runningSince = 0;
  #timer: Timer | undefined;
  #pauses = 0;
  #over = false;

  /** Null never runs out. */
  constructor(limitMs: number | null) {
    this.#remainingMs = limitMs ?? Infinity;
    this.#resume();
  }

  get ranOut(): Promise<void> {
    return this.#ranOut.promise;
  }

  /** The run has stopped waiting for this step. */
  get over(): boolean {
    return this.#over;
  }

  async pausedDuring<T>(wait: () => Promise<T>): Promise<T> {
    if (this.#pauses++ === 0) {
      clearTimeout(this.#timer);
      this.#remainingMs -= Date.now() - this.#runningSince;
    }
    try {
      return await wait();
    } finally {
      if (--this.#pauses === 0) this.#resume();
    }
  }

  stop(): void {
    this.#over = true;
    clearTimeout(this.#timer);
  }

  #resume(): void {
    this.#runningSince = Date.now();
    if (this.#over || this.#remainingMs === Infinity) return;
    this.#timer = setTimeout(this.#ranOut.resolve, Math.max(0, this.#remainingMs));
  }
}

const GOES_ON =
  ' It was not stopped, so what it was to do may be done by now, or soon: look for that before you do it in any way again.';

function timedOut(tool: string, limitMs: number): ToolResult {
  const message = `${tool} did not answer within ${Math.round(limitMs / SECOND_MS)}s.`;
  return {
    ok: false,
    durationMs: limitMs,
    error: fail(
      'TIMEOUT',
      message,
      'Treat this approach as not working and try a different one rather than repeating it.',
    ),
    text: `FAILED [TIMEOUT]: ${message} Do not simply repeat it — try a different way of getting the same thing.${isObservation(tool) ? '' : GOES_ON}`,
  };
}

/** The tool is not stopped when its time runs out; what it answers after that is ignored. */
export async function withToolTimeout(
  tool: string,
  work: (clock: StepClock) => Promise<ToolResult>,
): Promise<ToolResult> {
  const limitMs = toolTimeout(tool);
  const clock = new StepClock(limitMs);
  try {
    return await Promise.race([work(clock), clock.ranOut.then(() => timedOut(tool, limitMs ?? 0))]);
  } finally {
    clock.stop();
  }
}
