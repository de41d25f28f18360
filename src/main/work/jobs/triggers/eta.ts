// How long waits of one kind usually take, learned from those that have ended.
import type { HandoffWait } from '../../../../shared/agent/run.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList, asRecord, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { findMilestone, type JobRecord } from '../record/model.ts';

export type WaitEstimate = NonNullable<HandoffWait['eta']>;

/** A JSON file. `load` gives whatever it holds, and throws while it cannot be read; `save` sees to it that it is written. */
export interface BookFile {
  load(): unknown;
  save(data: object): void;
}

/** How the log's entry for the start of a wait begins. */
export const WAITING_EVENT = 'waiting on ';

const KEEP = 12;
const SHORTEST_MS = 5000;
const SAMPLES_FOR_PERCENTILES = 4;

const SMALL_WORDS = /\b(?:the|a|an|my|this|that|to|for|of)\b/g;
const WAIT_EVENTS = [WAITING_EVENT, 'woke', 'answered'];

const durationsIn = (list: unknown) =>
  asList(list)
    .filter(isFiniteNumber)
    .filter((ms) => ms > 0);

/** Names a kind of wait. Empty for a text that says nothing. */
export function etaKeyFor(text: string): string {
  const telling = collapseSpaces(plainWords(text).replace(SMALL_WORDS, ' '));
  return telling && shortHash(telling);
}

/** With enough samples the extremes are left out, so that one odd wait does not widen the range. */
export function estimate(samples: readonly number[]): WaitEstimate | null {
  const sorted = durationsIn(samples).sort((first, second) => first - second);
  const count = sorted.length;
  if (count === 0) return null;
  const percentile = (rank: number) => sorted[clamp(Math.ceil((rank * count) / 100) - 1, 0, count - 1)] ?? 0;
  const margin = count >= SAMPLES_FOR_PERCENTILES ? 20 : 0;
  return { lowMs: percentile(margin), highMs: percentile(100 - margin), samples: count };
}

/** When the milestone's current wait began. */
export function waitingSince({ log: entries }: JobRecord, milestoneId: string): number | null {
  const latest = entries
    .filter((entry) => entry.kind === 'event')
    .findLast(
      (entry) =>
        entry.milestoneId === milestoneId && WAIT_EVENTS.some((opening) => entry.text.startsWith(opening)),
    );
  return latest?.text.startsWith(WAITING_EVENT) ? latest.at : null;
}

export function waitKey({ job }: JobRecord, milestoneId: string): string {
  const milestone = findMilestone(job, milestoneId);
  if (!milestone) return '';
  return job.etaKey ?? etaKeyFor(`${milestone.waitFor?.kind ?? ''} ${milestone.title}`);
}

export class EtaBook {
  readonly #file: BookFile;
  readonly #durations = new Map<string, number[]>();

  constructor(file: BookFile) {
    this.#file = file;
    for (const [key, list] of Object.entries(asRecord(file.load())))
      if (Array.isArray(list)) this.#durations.set(key, durationsIn(list).slice(-KEEP));
  }

  record(key: string, ms: number): void {
    if (!key || !Number.isFinite(ms) || ms < SHORTEST_MS) return;
    this.#durations.set(key, [...(this.#durations.get(key) ?? []), Math.round(ms)].slice(-KEEP));
    this.#file.save(Object.fromEntries(this.#durations));
  }

  estimate(key: string): WaitEstimate | null {
    return key ? estimate(this.#durations.get(key) ?? []) : null;
  }
}
