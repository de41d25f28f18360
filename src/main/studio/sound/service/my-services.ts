// The outside sound libraries that the user has.
import path from 'node:path';
import { asStrings } from '../../../../shared/basics/records.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { soundFolder } from '../library/library.ts';
import { SOURCES } from '../sources.ts';

const fileOf = () => path.join(soundFolder(), 'services.json');

const known = (ids: readonly string[]) => ids.filter((id) => SOURCES.some((source) => source.id === id));

export function myServices(): string[] {
  return known(asStrings(readStoredJson(fileOf(), (value) => Array.isArray(value))));
}

export function setMyServices(ids: readonly string[]): string[] {
  const kept = known([...new Set(ids)]);
  writeStoredJson(fileOf(), kept);
  return kept;
}
