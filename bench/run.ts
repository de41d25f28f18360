// `npm run bench -- [--write] [name...]` runs the named benchmarks (all, without a name) and prints their tables.
// With `--write`, the tables also replace theirs in docs/benchmarks.md.
// Each runs in a process of its own, so that none inherits another's heap or module state.
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { parseArgs } from 'node:util';
import { ALLOCATOR } from '../scripts/allocator.ts';
import type { Benchmark, Figure } from './measure.ts';
import { busyCores, describeConditions } from './report/conditions.ts';
import { hasFailed, type Result, sectionOf, withResults } from './report/tables.ts';

const ENDING = '.bench.ts';
const DOCUMENT = join(import.meta.dirname, '../docs/benchmarks.md');
/** Only catches a hang. */
const LIMIT_MS = 30 * 60_000;

const FILES = new Map(
  globSync(`**/*${ENDING}`, { cwd: import.meta.dirname }).map((file) => [basename(file, ENDING), file]),
);
const BENCHMARKS = [...FILES.keys()].toSorted();

/** A whole name chooses that benchmark alone, and a part of a name all that contain it. */
function chosenBy(name: string): string[] {
  const chosen = BENCHMARKS.includes(name) ? [name] : BENCHMARKS.filter((each) => each.includes(name));
  if (chosen.length === 0) throw new Error(`No benchmark "${name}". There are: ${BENCHMARKS.join(', ')}.`);
  return chosen;
}

async function measureHere(name: string): Promise<void> {
  const benchmark: { default: Benchmark } = await import(`./${FILES.get(name)}`);
  process.send?.(await benchmark.default(), () => process.exit(0));
}

async function measureApart(benchmark: string): Promise<Result> {
  const busyBefore = await busyCores();
  const start = performance.now();
  const child = fork(import.meta.filename, [benchmark], {
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    // JSON would turn NaN into null.
    serialization: 'advanced',
    // As the program is started.
    env: { ...ALLOCATOR, ...process.env },
    timeout: LIMIT_MS,
  });
  let figures: Figure[] | undefined;
  child.on('message', (message: Figure[]) => (figures = message));
  await once(child, 'close');
  const seconds = (performance.now() - start) / 1000;
  return { benchmark, figures, conditions: describeConditions(seconds, busyBefore, await busyCores()) };
}

async function writeDown(result: Result): Promise<void> {
  const { format } = await import('oxfmt');
  const { code } = await format(DOCUMENT, withResults(readFileSync(DOCUMENT, 'utf8'), [result], BENCHMARKS));
  writeFileSync(DOCUMENT, code);
}

async function measureAll(names: string[], write: boolean): Promise<void> {
  const chosen = names.length > 0 ? new Set(names.flatMap(chosenBy)) : BENCHMARKS;
  // Imported here, so that the bundler is not in the heap of a benchmark's process.
  const { buildProgram } = await import('../scripts/build/build-program.ts');
  await buildProgram(['chromium']);
  for (const benchmark of chosen) {
    const result = await measureApart(benchmark);
    console.log(`${sectionOf(result)}\n`);
    if (hasFailed(result)) process.exitCode = 1;
    if (write) await writeDown(result);
  }
}

const { values, positionals } = parseArgs({
  options: { write: { type: 'boolean', default: false } },
  allowPositionals: true,
});
await (process.send && positionals[0] ? measureHere(positionals[0]) : measureAll(positionals, values.write));
