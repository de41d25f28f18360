// The library that the product API serves for one language.
import { asList, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';

/** Its items are unchecked: they are refused one by one when it is applied. */
export interface ServedLibrary {
  version: number;
  add: unknown[];
  retire: unknown[];
  mishearings: UnknownRecord;
}

/** English 3 and Arabic 2 make 30002, so a change in either is a change of the whole. */
const VERSION_BASE = 10_000;

/** Undefined when it is malformed as a whole. */
export function readServedLibrary(value: unknown): ServedLibrary | undefined {
  if (!isRecord(value)) return undefined;
  const version = typeof value.version === 'string' ? Number(value.version) : value.version;
  const mishearings = value.mishearings ?? {};
  if (typeof version !== 'number' || !Number.isInteger(version) || version < 1 || !isRecord(mishearings))
    return undefined;
  return { version, add: asList(value.add), retire: asList(value.retire), mishearings };
}

export function mergeServedLibraries(list: readonly unknown[]): ServedLibrary | undefined {
  const libraries = list.map(readServedLibrary).filter((library) => library !== undefined);
  if (libraries.length === 0) return undefined;
  return libraries.reduce((merged, next) => ({
    version: merged.version * VERSION_BASE + next.version,
    add: [...merged.add, ...next.add],
    retire: [...merged.retire, ...next.retire],
    mishearings: { ...merged.mishearings, ...next.mishearings },
  }));
}
