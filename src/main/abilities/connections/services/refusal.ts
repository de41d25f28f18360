// What a reader of arguments answers instead of a value that it cannot use.
import { isRecord } from '../../../../shared/basics/records.ts';

/** The reason names the argument, and is written to follow "FAILED: ". */
export interface Refusal {
  refused: string;
}

export function refusal(refused: string): Refusal {
  return { refused };
}

export function isRefusal(value: unknown): value is Refusal {
  return isRecord(value) && 'refused' in value;
}
