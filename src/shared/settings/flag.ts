// The rule by which an environment variable switches a behaviour off.
import { asRecord, asString } from '../basics/records.ts';

const OFF = /^(?:0|false|off)$/i;

/** Unset or empty gives `fallback`, as it always does in a page, which has no environment. */
export function flag(variable: string, fallback = true): boolean {
  const environment = asRecord(asRecord(Reflect.get(globalThis, 'process')).env);
  const value = asString(environment[variable]);
  return value === '' ? fallback : !OFF.test(value);
}
