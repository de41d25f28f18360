// What the caller that is about to start a run knows about it. A note is taken once, and goes stale in a minute.
import type { RunTrigger } from '../../../../shared/agent/run-trigger.ts';
import type { ApprovalLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

const NOTE_TTL_MS = MINUTE_MS;

class SideNote<Value> {
  readonly #ttlMs: number;
  #noted: { value: Value | null; at: number } | null = null;

  constructor(ttlMs = NOTE_TTL_MS) {
    this.#ttlMs = ttlMs;
  }

  leave(value: Value | null): void {
    this.#noted = { value, at: Date.now() };
  }

  peek(): Value | null {
    return this.#noted && Date.now() - this.#noted.at <= this.#ttlMs ? this.#noted.value : null;
  }

  /** Gives a way to put the note back as it is now. */
  snapshot(): () => void {
    const noted = this.#noted;
    return () => void (this.#noted = noted);
  }

  take(): Value | null {
    const value = this.peek();
    this.#noted = null;
    return value;
  }
}

export const sideNotes = {
  trigger: new SideNote<{ trigger: RunTrigger; demo: boolean }>(),
  approval: new SideNote<ApprovalLevel>(),
  origin: new SideNote<string>(),
  language: new SideNote<string>(Infinity),
};

/** For a request that must wait before it starts, while another may leave notes of its own. Gives the way back. */
export function snapshotSideNotes(): () => void {
  const restores = Object.values(sideNotes).map((note) => note.snapshot());
  return () => {
    for (const restore of restores) restore();
  };
}

/** Whoever starts a run for the person says first what they did. Without that, the run is refused. */
export function noteRunTrigger(trigger: RunTrigger, { demo = false } = {}): void {
  sideNotes.trigger.leave({ trigger, demo });
}

export function noteRunApproval(approval: ApprovalLevel | null): void {
  sideNotes.approval.leave(approval);
}

/**
 * Where the request came from, such as "telegram", for the history.
 * @public Telegram
 */
export function noteRunOrigin(origin: string): void {
  sideNotes.origin.leave(origin || null);
}

export function noteSpokenLanguage(code: string): void {
  sideNotes.language.leave(code.trim() || null);
}
