// How this build and the server differ: the oldest version it accepts, and the features it lacks.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { VERSION_SHAPE } from '../../../shared/updates/version-shape.ts';

export const SERVER_BEHIND_STATUS = 'Some new features need the latest server.';
/** Stands among the missing keys when the server cannot even list its prompts. */
export const NO_PROMPT_LIST = 'api/prompts';

let minimum: string | null = null;
const minimumChanged = new Emitter<[minimum: string]>();
export const onMinimumAppVersion = minimumChanged.on;

export function readMinimumAppVersion(answer: unknown): string | null {
  const version = asString(asRecord(answer).minAppVersion).trim();
  return VERSION_SHAPE.test(version) ? version : null;
}

export function noteMinimumAppVersion(version: string | null): void {
  if (!version || version === minimum) return;
  minimum = version;
  minimumChanged.emit(version);
}

const lacking = new Set<string>();
const fellBehind = new Emitter<[newKeys: string[], allKeys: string[]]>();
export const onServerBehind = fellBehind.on;

/** Gives the keys that were new. */
export function noteServerBehind(keys: readonly string[]): string[] {
  const newKeys = [...new Set(keys.map((key) => key.trim()))].filter((key) => key && !lacking.has(key));
  for (const key of newKeys) lacking.add(key);
  if (newKeys.length > 0) fellBehind.emit(newKeys, serverStatus().keys);
  return newKeys;
}

export function noteServerHas(keys: readonly string[]): void {
  for (const key of keys) lacking.delete(key.trim());
}

export function serverStatus(): { behind: boolean; keys: string[]; status: string | null } {
  const behind = lacking.size > 0;
  return { behind, keys: [...lacking].sort(), status: behind ? SERVER_BEHIND_STATUS : null };
}
