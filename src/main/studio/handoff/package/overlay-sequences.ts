// Finds graphics that were drawn as numbered pictures, each in a folder that is named for it.
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { OverlaySequence } from '../timeline/neutral-timeline.ts';

const NUMBERED = /^(.*\D|)(\d+)\.png$/i;

function unbroken(numbers: readonly number[]): { first: number; count: number } {
  const sorted = numbers.toSorted((one, other) => one - other);
  const first = sorted[0] ?? 0;
  const gap = sorted.findIndex((number, at) => number !== first + at);
  return { first, count: gap === -1 ? sorted.length : gap };
}

async function sequenceIn(folder: string, id: string): Promise<OverlaySequence[]> {
  const dir = join(folder, id);
  const groups = new Map<string, number[]>();
  for (const name of await readdir(dir).catch(() => [])) {
    const [, prefix, digits] = NUMBERED.exec(name) ?? [];
    if (prefix === undefined || !digits) continue;
    const pattern = `${prefix}%0${digits.length}d.png`;
    const group = groups.get(pattern) ?? [];
    group.push(Number(digits));
    groups.set(pattern, group);
  }
  const runs = Array.from(groups, ([pattern, numbers]) => ({ id, dir, pattern, ...unbroken(numbers) }));
  return runs.toSorted((one, other) => other.count - one.count).slice(0, 1);
}

export async function findOverlaySequences(folder: string): Promise<OverlaySequence[]> {
  const names = await readdir(folder).catch(() => []);
  return (await Promise.all(names.map((name) => sequenceIn(folder, name)))).flat();
}
