// The calls of outside assistants, on their way to the program that answers them.
import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '../../src/shared/basics/records.ts';
import { SECOND_MS } from '../../src/shared/basics/time.ts';
import type { ClaudeJobKind, JobAnswer } from '../../src/shared/team/claude-tools.ts';

const COLLECT_WITHIN_MS = 30 * SECOND_MS;
const NOT_COLLECTED: JobAnswer = {
  ok: false,
  text: 'Dorvane did not take this up in time, so it was not done. It must be open, signed in, and set to answer assistants.',
};

export interface ClaudeJob {
  id: string;
  kind: ClaudeJobKind;
  args: UnknownRecord;
}

interface OpenJob {
  job: ClaudeJob;
  finish(answer: JobAnswer): void;
  report(text: string): void;
}

export class JobDesk {
  readonly #onArrival: () => void;
  readonly #waiting = new Map<string, OpenJob>();
  readonly #handedOut = new Map<string, OpenJob>();

  constructor(onArrival: () => void) {
    this.#onArrival = onArrival;
  }

  get pending(): number {
    return this.#waiting.size;
  }

  /** `report` hears what the job waits for; the empty text when it goes on. */
  ask(kind: ClaudeJobKind, args: UnknownRecord, report: (text: string) => void): Promise<JobAnswer> {
    const job = { id: randomUUID(), kind, args };
    return new Promise((resolve) => {
      const tooLate = setTimeout(() => {
        // Taken off first: what was given up must never run.
        if (this.#waiting.delete(job.id)) resolve(NOT_COLLECTED);
      }, COLLECT_WITHIN_MS).unref();
      const finish = (answer: JobAnswer) => {
        clearTimeout(tooLate);
        resolve(answer);
      };
      this.#waiting.set(job.id, { job, finish, report });
      this.#onArrival();
    });
  }

  /** Each job is handed out once. */
  take(): ClaudeJob[] {
    const taken = [...this.#waiting];
    this.#waiting.clear();
    for (const [id, open] of taken) this.#handedOut.set(id, open);
    return taken.map(([, { job }]) => job);
  }

  /** False for a job that nobody waits for. */
  answer(id: string, answer: JobAnswer): boolean {
    const open = this.#handedOut.get(id);
    this.#handedOut.delete(id);
    open?.finish(answer);
    return open !== undefined;
  }

  report(id: string, text: string): boolean {
    const open = this.#handedOut.get(id);
    open?.report(text);
    return open !== undefined;
  }
}
