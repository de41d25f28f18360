// Every button in the chat, by the short key that travels in its data, with what pressing it refers to.
import { randomInt } from 'node:crypto';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { asList, asRecord, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { readBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';

const MAX_ENTRIES = 200;
const LIFE_MS = 7 * DAY_MS;
const STORED_KEY = /^[\w-]{1,40}$/;

export interface ButtonFields {
  runId?: string;
  task?: string;
  confirmId?: string;
  /** What pressing it does is a function in memory. */
  custom?: true;
  /** The message that carries the button. */
  messageId?: number;
  /** What the run was held to. One that continues it is held to the same. */
  bounds?: RunBounds;
  /** Made in incognito, so it is never stored. */
  private?: true;
}

export interface ButtonEntry extends ButtonFields {
  key: string;
  at: number;
}

interface BookOptions {
  max?: number;
  now?: () => number;
}

let counter = 0;

function timedKey(): string {
  const random = randomInt(36 ** 4)
    .toString(36)
    .padStart(4, '0');
  return Date.now().toString(36).slice(-5) + (counter++).toString(36) + random;
}

function readEntry(value: unknown): ButtonEntry[] {
  const { key, at, custom, runId, task, confirmId, messageId, bounds } = asRecord(value);
  if (!STORED_KEY.test(asString(key)) || !isFiniteNumber(at) || custom) return [];
  return [
    {
      key: asString(key),
      at,
      ...(typeof runId === 'string' && { runId }),
      ...(typeof task === 'string' && { task }),
      ...(typeof confirmId === 'string' && { confirmId }),
      ...(isFiniteNumber(messageId) && { messageId }),
      ...(bounds !== undefined && { bounds: readBounds(bounds) }),
    },
  ];
}

export class ButtonBook {
  readonly #entries = new Map<string, ButtonEntry>();
  readonly #options: Required<BookOptions>;

  constructor({ max = MAX_ENTRIES, now = Date.now }: BookOptions = {}) {
    this.#options = { max, now };
  }

  add(fields: ButtonFields): string {
    let key = timedKey();
    while (this.#entries.has(key)) key = timedKey();
    this.#put({ ...fields, key, at: this.#options.now() });
    return key;
  }

  get(key: string): ButtonEntry | null {
    const entry = this.#entries.get(key);
    return entry && this.#isLive(entry) ? { ...entry } : null;
  }

  has(key: string): boolean {
    return this.get(key) !== null;
  }

  /** The key of a card's buttons. */
  forConfirm(confirmId: string): string | null {
    return [...this.#entries.values()].find((entry) => entry.confirmId === confirmId)?.key ?? null;
  }

  setMessage(key: string, messageId: number | null): void {
    const entry = this.#entries.get(key);
    if (entry && messageId !== null) entry.messageId = messageId;
  }

  drop(key: string): void {
    this.#entries.delete(key);
  }

  /** What may be stored. */
  snapshot(): ButtonEntry[] {
    return [...this.#entries.values()]
      .filter((entry) => !entry.custom && !entry.private)
      .map((entry) => ({ ...entry }));
  }

  restore(list: unknown): void {
    for (const entry of asList(list).flatMap(readEntry)) this.#put(entry);
  }

  #isLive({ at }: ButtonEntry): boolean {
    return this.#options.now() - at <= LIFE_MS;
  }

  #put(entry: ButtonEntry): void {
    setKeepingLast(this.#entries, entry.key, entry, this.#options.max);
    for (const [key, held] of this.#entries) if (!this.#isLive(held)) this.#entries.delete(key);
  }
}
