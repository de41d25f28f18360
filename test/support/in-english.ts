// What the program answers, with each of its sentences as the English text that a person would read.
import { isRecord } from '../../src/shared/basics/records.ts';
import { fillPlaceholders, readSaid } from '../../src/shared/language/said.ts';

const KEYS = ['text', 'values'];

export function inEnglish<Value>(value: Value): Value;
export function inEnglish(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(inEnglish);
  if (!isRecord(value)) return value;
  const said = Object.keys(value).every((key) => KEYS.includes(key)) ? readSaid(value) : undefined;
  if (said) return fillPlaceholders(said);
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, inEnglish(each)]));
}
