// Keeps Quillet off the clean-up route while that is near its limits, because dictation depends on the same route.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';

const RESERVED_REQUESTS = 5;
const RESERVED_TOKENS = 3000;
const DEFAULT_COOLDOWN_MS = 20_000;
const MAX_COOLDOWN_MS = 5 * MINUTE_MS;

const UNIT_MS = new Map(Object.entries({ ms: 1, s: SECOND_MS, m: MINUTE_MS, h: HOUR_MS }));
const BUDGETS = [
  {
    what: 'requests',
    reserved: RESERVED_REQUESTS,
    left: 'x-ratelimit-remaining-requests',
    reset: 'x-ratelimit-reset-requests',
  },
  {
    what: 'tokens',
    reserved: RESERVED_TOKENS,
    left: 'x-ratelimit-remaining-tokens',
    reset: 'x-ratelimit-reset-tokens',
  },
];
const COOLDOWN_HEADERS = ['retry-after', 'x-ratelimit-reset-tokens', 'x-ratelimit-reset-requests'];

/** Reads "2" as seconds, and "1m30s" or "250ms" by their units. */
function parseResetMs(value: string | null): number | null {
  const text = value?.trim() ?? '';
  if (/^\d+(?:\.\d+)?$/.test(text)) return Math.round(Number(text) * SECOND_MS);
  const parts = [...text.matchAll(/(\d+(?:\.\d+)?)(ms|h|m|s)/g)];
  if (parts.length === 0) return null;
  return Math.round(sum(parts.map(([, amount, unit = '']) => Number(amount) * (UNIT_MS.get(unit) ?? 0))));
}

export class RateGate {
  readonly #now: () => number;
  #until = 0;
  #reason = '';

  constructor(now: () => number = () => Date.now()) {
    this.#now = now;
  }

  open(): boolean {
    return this.#now() >= this.#until;
  }

  why(): string {
    return this.open() ? '' : `${this.#reason} (${Math.ceil((this.#until - this.#now()) / SECOND_MS)}s left)`;
  }

  /** Never shortens an earlier closing. */
  close(ms: number, reason: string): void {
    const until = this.#now() + clamp(ms, SECOND_MS, MAX_COOLDOWN_MS);
    if (until <= this.#until) return;
    this.#until = until;
    this.#reason = reason;
  }

  /** After a 429. */
  limited(headers: Headers): void {
    const asked = COOLDOWN_HEADERS.map((name) => parseResetMs(headers.get(name))).find((ms) => ms !== null);
    this.close(asked ?? DEFAULT_COOLDOWN_MS, 'it said 429');
  }

  /** After every answer of the route. */
  observe(headers: Headers): void {
    for (const budget of BUDGETS) {
      const left = Number.parseFloat(headers.get(budget.left) ?? '');
      if (left < budget.reserved) {
        this.close(
          parseResetMs(headers.get(budget.reset)) ?? DEFAULT_COOLDOWN_MS,
          `it has ${left} ${budget.what} left`,
        );
      }
    }
  }
}
