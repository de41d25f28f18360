// A short-lived cache in front of a call that pages repeat whenever they are shown.
import { isFiniteNumber } from './records.ts';
import { HOUR_MS } from './time.ts';

const FOCUS_REFRESH_AFTER_MS = HOUR_MS;

export interface CachedCallOptions<T> {
  now?: () => number;
  /** Whether an answer may be kept. */
  keep?: (answer: T) => boolean;
  /** Whose data is being fetched: one user's answer is never served to another. */
  scope?: () => string;
}

export interface CachedCall<T> {
  /** `force` passes over the cache, but still joins a request that is under way. */
  get(force?: boolean): Promise<T>;
  /** Also keeps the answer of a request that is under way from being cached. */
  invalidate(): void;
  /** 0 when nothing is cached. */
  fetchedAt(): number;
}

export function cachedCall<T>(
  call: () => Promise<T>,
  ttlMs: number,
  options: CachedCallOptions<T> = {},
): CachedCall<T> {
  const { now = () => Date.now(), keep = () => true, scope: currentScope = () => '' } = options;
  let cached: { answer: T; at: number; scope: string } | undefined;
  let inFlight: { promise: Promise<T>; scope: string } | undefined;
  let invalidations = 0;

  async function request(scope: string): Promise<T> {
    const invalidationsBefore = invalidations;
    const answer = await call();
    const stillWanted = invalidations === invalidationsBefore && currentScope() === scope;
    if (stillWanted && keep(answer)) cached = { answer, at: now(), scope };
    return answer;
  }

  return {
    get(force = false) {
      const scope = currentScope();
      if (!force && cached?.scope === scope && now() - cached.at < ttlMs)
        return Promise.resolve(cached.answer);
      if (inFlight?.scope === scope) return inFlight.promise;
      const promise = request(scope).finally(() => {
        // A request in another scope may have taken this one's place.
        if (inFlight?.promise === promise) inFlight = undefined;
      });
      inFlight = { promise, scope };
      return promise;
    },
    invalidate() {
      invalidations++;
      cached = undefined;
    },
    fetchedAt: () => cached?.at ?? 0,
  };
}

/** Whether a page that regains the focus should fetch again: never fetched, too old, or from another day. */
export function focusRefreshDue(
  fetchedAt: number | undefined,
  now: number,
  dayKey: (time: number) => string,
): boolean {
  if (!isFiniteNumber(fetchedAt) || fetchedAt === 0) return true;
  return now - fetchedAt >= FOCUS_REFRESH_AFTER_MS || dayKey(fetchedAt) !== dayKey(now);
}
