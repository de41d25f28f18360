import { isFiniteNumber } from '../../../../shared/basics/records.ts';

/** A number, or a text that reads as one. */
export function numberArgument(value: unknown): number | undefined {
  const number = typeof value === 'string' ? Number(value) : value;
  return isFiniteNumber(number) ? number : undefined;
}
