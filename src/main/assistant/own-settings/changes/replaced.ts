// What a change of the settings took the place of, so that it can be put back exactly. Within a block only the fields
// that changed are kept: the user may have changed its other fields since.
import { isDeepStrictEqual } from 'node:util';
import { isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Settings, SettingsPatch } from '../../../../shared/settings/settings.ts';

/** What was stored. A key that was missing holds undefined, which the store drops again. */
type Old = { value: unknown } | { fields: UnknownRecord };

type Replaced = ReadonlyMap<string, Old>;

function changedKeys(before: UnknownRecord, after: UnknownRecord): string[] {
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].filter(
    (key) => !isDeepStrictEqual(before[key], after[key]),
  );
}

function replacedValue(old: unknown, current: unknown): Old {
  if (!isRecord(old) || !isRecord(current)) return { value: old };
  return { fields: Object.fromEntries(changedKeys(old, current).map((field) => [field, old[field]])) };
}

export function replacedBetween(before: Settings, after: Settings): Replaced {
  const was: UnknownRecord = { ...before };
  const is: UnknownRecord = { ...after };
  return new Map(changedKeys(was, is).map((key) => [key, replacedValue(was[key], is[key])]));
}

export function patchToPutBack(replaced: Replaced, settings: Settings): SettingsPatch {
  const stored: UnknownRecord = { ...settings };
  const patch: SettingsPatch = {};
  for (const [key, old] of replaced) {
    const block = stored[key];
    const value = 'value' in old ? old.value : { ...(isRecord(block) && block), ...old.fields };
    Object.assign(patch, { [key]: value });
  }
  return patch;
}
