// Runs every benchmark whose name contains one of the arguments (all, without any) and prints one table.
// Each runs in a process of its own, so that none inherits another's heap or module state.
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import type { Benchmark, Figure } from './measure.ts';

const ENDING = '.bench.ts';

async function measureHere(file: string): Promise<void> {
  const benchmark: { default: Benchmark } = await import(`./${file}`);
  process.send?.(await benchmark.default(), () => process.exit(0));
}

async function measureApart(file: string): Promise<Figure[] | undefined> {
  const child = fork(import.meta.filename, [file], { stdio: ['ignore', 'ignore', 'inherit', 'ipc'] });
  let figures: Figure[] | undefined;
  child.on('message', (message: Figure[]) => (figures = message));
  await once(child, 'close');
  return figures;
}

function row(area: string, { name, value, unit, goal }: Figure): string {
  const target = goal === undefined ? '' : `${goal} ${unit}`;
  const verdict = goal === undefined ? '' : value <= goal ? 'met' : '**missed**';
  return `| ${area} | ${name} | ${Number(value.toPrecision(3))} ${unit} | ${target} | ${verdict} |`;
}

async function printTable(filters: string[]): Promise<void> {
  const files = readdirSync(import.meta.dirname)
    .filter((file) => file.endsWith(ENDING))
    .filter((file) => filters.length === 0 || filters.some((filter) => file.includes(filter)));
  console.log('| Area | Measure | Result | Goal | |\n|---|---|---|---|---|');
  for (const file of files) {
    const area = file.slice(0, -ENDING.length);
    const figures = await measureApart(file);
    if (!figures) process.exitCode = 1;
    console.log(
      figures?.map((figure) => row(area, figure)).join('\n') ?? `| ${area} | failed to run | | | |`,
    );
  }
}

const args = process.argv.slice(2);
await (process.send && args[0] ? measureHere(args[0]) : printTable(args));
