// Keeps downloaded sounds within a cap. Those that were used last stay.
import { lstat, readdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { sum } from '../../../../shared/basics/numbers.ts';

const CREDIT_ENDING = '.credit.json';

export const creditFileOf = (file: string): string => `${file}${CREDIT_ENDING}`;
export const isCreditFile = (file: string): boolean => file.endsWith(CREDIT_ENDING);

interface CachedFile {
  file: string;
  /** The sound that it is, or that it belongs to. */
  sound: string;
  bytes: number;
  usedAt: number;
}

async function cachedFiles(folder: string): Promise<CachedFile[]> {
  const items = await readdir(folder, { withFileTypes: true }).catch(() => []);
  const found = items
    .filter((item) => item.isFile())
    .map(async ({ name }): Promise<CachedFile | null> => {
      const file = path.join(folder, name);
      const facts = await lstat(file).catch(() => null);
      const sound = isCreditFile(file) ? file.slice(0, -CREDIT_ENDING.length) : file;
      return facts && { file, sound, bytes: facts.size, usedAt: Math.max(facts.atimeMs, facts.mtimeMs) };
    });
  return (await Promise.all(found)).filter((file) => file !== null);
}

/** Gives the sounds that were deleted. `spared` are never touched, whatever they take. */
export async function enforceCacheCap(
  folder: string,
  capBytes: number,
  spared: ReadonlySet<string>,
): Promise<string[]> {
  const files = await cachedFiles(folder);
  const sizeOf = (group: readonly CachedFile[]) => sum(group.map(({ bytes }) => bytes));
  const lastUse = (group: readonly CachedFile[]) => Math.max(...group.map(({ usedAt }) => usedAt));
  const groups = [...Map.groupBy(files, ({ sound }) => sound)]
    .filter(([sound]) => !spared.has(sound))
    .toSorted(([, first], [, second]) => lastUse(first) - lastUse(second));
  let total = sizeOf(files);
  const removed: string[] = [];
  for (const [sound, group] of groups) {
    if (total <= capBytes) break;
    for (const { file } of group) await rm(file, { force: true }).catch(() => {});
    total -= sizeOf(group);
    removed.push(sound);
  }
  return removed;
}
