// Which files each run produced, so that its card can list and open them.
import { existsSync } from 'node:fs';
import { basename } from 'node:path';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asList, asRecord, isFiniteNumber, isRecord } from '../../../shared/basics/records.ts';
import type { Timer } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../../core/store/stored-json.ts';

const log = logger('agent');

const MAX_PER_RUN = 40;
const MAX_RUNS = 300;
const SAVE_DELAY_MS = 1500;

interface MadeFile {
  name: string;
  path: string;
  at: number;
}

/** Each run's files are oldest first. Those of a run that met incognito stay in memory. */
let store: { file: string; runs: Map<string, MadeFile[]>; privateRuns: Set<string> } | undefined;
let saving: Timer | undefined;

function isMadeFile(value: unknown): value is MadeFile {
  const { name, path, at } = asRecord(value);
  return typeof name === 'string' && typeof path === 'string' && isFiniteNumber(at);
}

function loaded() {
  const file = dataPath('madefiles.json');
  if (store?.file === file) return store;
  const stored = Object.entries(readStoredJson(file, isRecord) ?? {});
  const runs = new Map(stored.map(([runId, files]) => [runId, asList(files).filter(isMadeFile)]));
  return (store = { file, runs, privateRuns: new Set<string>() });
}

/** Writes a change that is still waiting for its timer. */
export function flushMadeFiles(): void {
  if (!saving || !store) return;
  clearTimeout(saving);
  saving = undefined;
  const { file, runs, privateRuns } = store;
  try {
    writeStoredJson(file, Object.fromEntries([...runs].filter(([runId]) => !privateRuns.has(runId))));
  } catch (error) {
    log.warn('could not keep the made-files list:', errorMessage(error));
  }
}

export function noteMade(runId: string, path: string): void {
  if (!runId || !path) return;
  const { runs, privateRuns } = loaded();
  const name = basename(path);
  const others = (runs.get(runId) ?? []).filter((made) => made.name !== name);
  runs.set(runId, [...others, { name, path, at: Date.now() }].slice(-MAX_PER_RUN));

  const newest = (files: MadeFile[]) => files.at(-1)?.at ?? 0;
  const oldestFirst = [...runs].sort(([, first], [, second]) => newest(first) - newest(second));
  for (const [dropped] of oldestFirst.slice(0, -MAX_RUNS)) runs.delete(dropped);

  if (isIncognito()) privateRuns.add(runId);
  else saving ??= setTimeout(flushMadeFiles, SAVE_DELAY_MS).unref();
}

function stillThere(runId: string): MadeFile[] {
  return (loaded().runs.get(runId) ?? []).filter(({ path }) => existsSync(path));
}

export function madeNames(runId: string): string[] {
  return stillThere(runId).map(({ name }) => name);
}

export function madePath(runId: string, name: string): string | null {
  return stillThere(runId).find((made) => made.name === name)?.path ?? null;
}
