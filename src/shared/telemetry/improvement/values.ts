// Makes numbers too coarse, and library texts too opaque, to tell one user from another.
import { asNumber, atLeastZero } from '../../basics/records.ts';
import { HOUR_MS } from '../../basics/time.ts';
import { fnv1aHex } from '../../text/hash.ts';
import { collapseSpaces } from '../../text/strings.ts';
import type { ValueOf } from './schema.ts';

const FNV_STARTS = [2_166_136_261, 84_696_351];
const ID_DIGITS = 12;

const COST_BOUNDS = [
  [0.001, 'lt_0_001'],
  [0.01, 'lt_0_01'],
  [0.05, 'lt_0_05'],
  [0.1, 'lt_0_1'],
  [0.5, 'lt_0_5'],
] as const;

export function hourOf(ms: number): number {
  return Math.floor(ms / HOUR_MS);
}

function coarseStep(whole: number): number {
  if (whole < 10) return 1;
  if (whole < 100) return 5;
  if (whole < 1000) return 50;
  return 10 ** (Math.floor(Math.log10(whole)) - 1);
}

export function coarse(value: unknown): number {
  const whole = Math.round(atLeastZero(value));
  const step = coarseStep(whole);
  return Math.round(whole / step) * step;
}

export function costBucket(dollars: unknown): ValueOf<'cost'> {
  const cost = asNumber(dollars);
  return cost <= 0 ? '0' : (COST_BOUNDS.find(([bound]) => cost < bound)?.[1] ?? 'ge_0_5');
}

function normalisePublic(text = ''): string {
  return collapseSpaces(text.normalize('NFC'))
    .toLowerCase()
    .replace(/[.,!?]+$/, '')
    .trimEnd();
}

/** Only for texts of the public libraries: a hash this short would not hide a text of the user's. */
export function publicId(kind: 'rule' | 'term', text: string): string {
  const normalised = normalisePublic(text);
  const digits = FNV_STARTS.map((start) => fnv1aHex(normalised, start)).join('');
  return (kind === 'rule' ? 'r' : 't') + digits.slice(0, ID_DIGITS);
}
