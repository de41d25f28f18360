// The machine that a benchmark ran on and how busy it was, without which its figures mean little.
import os from 'node:os';
import { sum } from '../../src/shared/basics/numbers.ts';
import { sleep } from '../../src/shared/basics/time.ts';

const LOOK_MS = 400;
/** Large enough to come straight from the system. */
const PROBE_MB = 32;

function idleMs(): number {
  return sum(os.cpus().map(({ times }) => times.idle));
}

/** Looked at directly: the load average still counts the benchmark before, and Windows has none. */
export async function busyCores(): Promise<number> {
  const [idleBefore, start] = [idleMs(), performance.now()];
  await sleep(LOOK_MS);
  return Math.max(0, os.cpus().length - (idleMs() - idleBefore) / (performance.now() - start));
}

/** A virtual machine may take fifty times longer over this than a real one, with no core busy. */
function freshMemoryMsPerMb(): number {
  const start = performance.now();
  Buffer.alloc(PROBE_MB * 2 ** 20, 1);
  return (performance.now() - start) / PROBE_MB;
}

export function describeConditions(seconds: number, busyBefore: number, busyAfter: number): string {
  const cores = os.cpus();
  const machine = [
    `${cores.length} cores of ${cores[0]?.model.trim()}`,
    `${Math.round(os.totalmem() / 2 ** 30)} GB`,
    os.type(),
    `Node ${process.versions.node}`,
  ];
  const day = new Date().toISOString().slice(0, 10);
  const load = `${busyBefore.toFixed(1)} cores before, ${busyAfter.toFixed(1)} after`;
  return `${day}, in ${Math.ceil(seconds)} s, on ${machine.join(', ')}. Other load: ${load}. Fresh memory: ${freshMemoryMsPerMb().toFixed(1)} ms a MB.`;
}
