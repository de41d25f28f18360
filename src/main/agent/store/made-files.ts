// Which files each run produced, so that its card can list and open them.
import { existsSync } from 'node:fs';
import { basename } from 'node:path';
import { orElse } from '../../../shared/basics/attempt.ts';
import { asList, asRecord, isFiniteNumber } from '../../../shared/basics/records.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { KeptState } from '../../core/store/kept-state.ts';

const MAX_PER_RUN = 40;
const MAX_RUNS = 300;

interface MadeFile {
  name: string;
  path: string;
  at: number;
}

/** Each run's files are oldest first. */
type MadeFiles = ReadonlyMap<string, readonly MadeFile[]>;

/** Those that met incognito. Their files stay in memory. */
const privateRuns = new Set<string>();

function isMadeFile(value: unknown): value is MadeFile {
  const { name, path, at } = asRecord(value);
  return typeof name === 'string' && typeof path === 'string' && isFiniteNumber(at);
}

const kept = new KeptState<MadeFiles>(
  'madefiles.json',
  (stored) =>
    new Map(
      Object.entries(asRecord(stored)).map(([runId, files]) => [runId, asList(files).filter(isMadeFile)]),
    ),
  { toStored: (runs) => Object.fromEntries([...runs].filter(([runId]) => !privateRuns.has(runId))) },
);

function withMade(runs: MadeFiles, runId: string, file: MadeFile): MadeFiles {
  const others = (runs.get(runId) ?? []).filter(({ name }) => name !== file.name);
  const all = new Map(runs).set(runId, [...others, file].slice(-MAX_PER_RUN));
  const newest = (files: readonly MadeFile[]) => files.at(-1)?.at ?? 0;
  const oldestFirst = [...all].sort(([, first], [, second]) => newest(first) - newest(second));
  return new Map(oldestFirst.slice(-MAX_RUNS));
}

export function noteMade(runId: string, path: string): void {
  if (!runId || !path) return;
  if (isIncognito()) privateRuns.add(runId);
  kept.note((runs) => withMade(runs, runId, { name: basename(path), path, at: Date.now() }));
}

function stillThere(runId: string): MadeFile[] {
  const files = orElse(() => kept.current.get(runId), undefined) ?? [];
  return files.filter(({ path }) => existsSync(path));
}

export function wasMadeBy(runId: string, path: string): boolean {
  return stillThere(runId).some((made) => made.path === path);
}

export function madeNames(runId: string): string[] {
  return stillThere(runId).map(({ name }) => name);
}

export function madePath(runId: string, name: string): string | null {
  return stillThere(runId).find((made) => made.name === name)?.path ?? null;
}
