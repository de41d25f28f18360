// The stored day card, and whether it is time for a new one or for another attempt at the model.
import { asNumber, asRecord, asString, isRecord } from '../../basics/records.ts';
import { MINUTE_MS } from '../../basics/time.ts';
import type { UiLanguage } from '../../settings/settings.ts';
import type { DayCard } from './card.ts';

const RETRY_AFTER_MS = 30 * MINUTE_MS;
const MAX_ATTEMPTS_A_DAY = 4;

export interface DayCache {
  card: DayCard | null;
  /** Model attempts since the card was built, and when the last one began. */
  attempts: number;
  triedAt: number;
  /** The day on which a page last fetched the card. */
  shownDay: string | null;
}

const isCard = (value: unknown): value is DayCard => isRecord(value) && typeof value.quote === 'string';

export function cleanCache(value: unknown): DayCache {
  const { card, attempts, triedAt, shownDay } = asRecord(value);
  return {
    card: isCard(card) ? card : null,
    attempts: asNumber(attempts),
    triedAt: asNumber(triedAt),
    shownDay: asString(shownDay) || null,
  };
}

export function cacheDecision(cache: DayCache, today: string, lang: UiLanguage, now: number) {
  const { card, attempts, triedAt } = cache;
  if (card?.madeFor !== today || card.lang !== lang) return 'build';
  if (card.source === 'model' || card.quiet) return 'use';
  return attempts < MAX_ATTEMPTS_A_DAY && now - triedAt >= RETRY_AFTER_MS ? 'retry' : 'wait';
}
