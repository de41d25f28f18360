// contexts.json: what the user and the agent have taught about which life is which.
import path from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asRecord, asString, isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { refuseInIncognito } from '../read-only.ts';

const PIN_MINUTES = { min: 5, normal: 120, max: 1440 };

export interface ContextFile {
  version: 1;
  /** By section id, the life that it was filed under. */
  assignments: Partial<Record<string, string>>;
  pinned: { id: string; until: number } | null;
}

const contextsPath = (dir: string) => path.join(dir, 'contexts.json');

export function emptyContextFile(): ContextFile {
  return { version: 1, assignments: {}, pinned: null };
}

export function readContextFile(dir: string): ContextFile {
  const stored = readStoredJson(contextsPath(dir), isRecord);
  const assignments = Object.entries(asRecord(stored?.assignments)).filter(([, life]) => asString(life));
  const { id, until } = asRecord(stored?.pinned);
  return {
    version: 1,
    assignments: Object.fromEntries(assignments.map(([section, life]) => [section, asString(life)])),
    pinned: typeof id === 'string' && isFiniteNumber(until) ? { id, until } : null,
  };
}

export function writeContextFile(dir: string, file: ContextFile): void {
  refuseInIncognito();
  writeStoredJson(contextsPath(dir), file, { indent: 2 });
}

/** Keeps a life chosen for the next tasks. */
export function pinContext(
  file: ContextFile,
  id: string,
  now: number,
  minutes = PIN_MINUTES.normal,
): ContextFile {
  const length = clamp(minutes, PIN_MINUTES.min, PIN_MINUTES.max);
  return { ...file, pinned: { id, until: now + length * MINUTE_MS } };
}

/** Without a life the section goes back to whom it belongs to by what it holds. */
export function assignSection(file: ContextFile, section: string, life: string | null): ContextFile {
  const { [section]: _, ...others } = file.assignments;
  return { ...file, assignments: life === null ? others : { ...others, [section]: life } };
}
