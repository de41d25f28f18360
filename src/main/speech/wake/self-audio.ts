// Until when the program's own voice may still be heard, so that it cannot wake itself.

/** The room goes on sounding for a moment. */
export const SELF_TAIL_MS = 1200;
/** No single report can deafen the wake word for longer. */
const REPORT_CEILING_MS = 30_000;

export class SelfAudio {
  readonly #endsAt = new Map<unknown, number>();
  #quietAt = 0;

  /** `ms` is how much this reporter has left to play. */
  report(reporter: unknown, ms: number, now = Date.now()): void {
    if (!Number.isFinite(ms) || ms <= 0) return this.forget(reporter, now);
    this.#endsAt.set(reporter, now + Math.min(ms, REPORT_CEILING_MS));
    this.#recompute(now);
  }

  forget(reporter: unknown, now = Date.now()): void {
    if (this.#endsAt.delete(reporter)) this.#recompute(now);
  }

  audible(now = Date.now()): boolean {
    return now < this.#quietAt;
  }

  clear(): void {
    this.#endsAt.clear();
    this.#quietAt = 0;
  }

  #recompute(now: number): void {
    for (const [reporter, end] of this.#endsAt) if (end <= now) this.#endsAt.delete(reporter);
    this.#quietAt = Math.max(now, ...this.#endsAt.values()) + SELF_TAIL_MS;
  }
}
