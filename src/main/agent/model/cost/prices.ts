// What tokens cost. Nobody tells the program the price of the user's own model, so any that is paid counts alike: a budget
// that never asks would be worth nothing.

/** The beginnings of the ids of models that nobody has at home: a program on this computer may only pass them on. */
const HOSTED_ONLY = ['deepseek-flash', 'deepseek-v4'];
/** Dollars per million tokens. */
const PEAK_PRICES = { cacheHit: 0.006, cacheMiss: 0.3, output: 1.2 };
const OFF_PEAK_FACTOR = 0.5;
const PEAK_HOURS_UTC = new Set([1, 2, 3, 6, 7, 8, 9]);
const WEEKEND = new Set([0, 6]);

export interface PricedTokens {
  /** The one that answered. */
  model: string | null;
  cacheHitTokens: number;
  cacheMissTokens: number;
  completionTokens: number;
  /** It answered from this computer. */
  isOnDevice?: boolean;
}

function isPeakPricingAt(time: number | Date): boolean {
  const date = new Date(time);
  return !WEEKEND.has(date.getUTCDay()) && PEAK_HOURS_UTC.has(date.getUTCHours());
}

export function costOf(tokens: PricedTokens, at: number | Date = Date.now()): number {
  if (tokens.isOnDevice && !HOSTED_ONLY.some((id) => tokens.model?.startsWith(id))) return 0;
  const millions = (count: number) => Math.max(0, count) / 1_000_000;
  const atPeak =
    millions(tokens.cacheHitTokens) * PEAK_PRICES.cacheHit +
    millions(tokens.cacheMissTokens) * PEAK_PRICES.cacheMiss +
    millions(tokens.completionTokens) * PEAK_PRICES.output;
  return isPeakPricingAt(at) ? atPeak : atPeak * OFF_PEAK_FACTOR;
}

export function formatCost(dollars: number): string {
  if (dollars >= 1) return `$${dollars.toFixed(2)}`;
  return `$${dollars.toFixed(dollars >= 0.01 ? 3 : 4)}`;
}
