// What is in a folder. Nothing yet asks how full the drives are.
import { statfs } from 'node:fs/promises';
import { join } from 'node:path';
import { hourMinute, localDayKey } from '../../../../shared/basics/time.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { binarySize, measure, onVetted, turnedOff } from '../operation.ts';
import { entryFilter, type FileOpOptions } from '../../../core/files/guard.ts';
import { mediaDate } from './photo-date.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { readEntries } from '../../../core/files/read-entries.ts';

const LIST_LIMIT = 200;
const MAX_MEASURED = 2000;
/** More photos and clips than that are told by the dates of their files. */
const MAX_DATED = 60;
const DEFAULT_BLOCK_BYTES = 4096;

/** The start of an entry's line, the same width for both kinds. */
export function entryMark(isFolder: boolean): string {
  return isFolder ? '[dir]  ' : ' '.repeat(7);
}

async function describeEntry(
  folder: string,
  name: string,
  isFolder: boolean,
): Promise<{ name: string; line: string; at: number }> {
  const stats = await measure(join(folder, name));
  const named = entryMark(isFolder) + name;
  if (!stats) return { name, line: named, at: 0 };
  const time = `${localDayKey(stats.mtime)} ${hourMinute(stats.mtime)}`;
  const line = `${named}  (${isFolder ? time : `${binarySize(stats.size)}, ${time}`})`;
  return { name, line, at: stats.mtimeMs };
}

export function listFolder(
  written: string,
  limit = LIST_LIMIT,
  options?: FileOpOptions,
): Promise<ToolResult> {
  return onVetted(written, options, async (folder) => {
    const entries = await readEntries(folder);
    const isAllowed = entryFilter(folder, options);
    const pace = pacer();
    const kept = [];
    for (const entry of entries) {
      if (isAllowed(entry)) kept.push(entry);
      await pace();
    }
    const measured = await Promise.all(
      kept.slice(0, MAX_MEASURED).map((entry) => describeEntry(folder, entry.name, entry.isDirectory())),
    );
    const newest = measured.sort((first, second) => second.at - first.at).slice(0, limit);
    const withheld = entries.length - kept.length;
    const told = await Promise.all(
      newest.map(async ({ line, name }, at) => {
        const taken = at < MAX_DATED ? await mediaDate(join(folder, name)) : null;
        return taken ? line.replace(/\)$/, `, taken ${taken})`) : line;
      }),
    );
    const lines = [`${folder} (newest first)`, told.join('\n') || '(empty)'];
    if (kept.length > limit) lines.push(`…and ${kept.length - limit} more`);
    if (withheld > 0)
      lines.push(`(${withheld} withheld: credential or secret ${withheld === 1 ? 'file' : 'files'})`);
    return succeeded(lines.join('\n'));
  });
}

async function describeDrive(root: string): Promise<string[]> {
  const stats = await statfs(root).catch(() => null);
  if (!stats?.blocks) return [];
  const blockBytes = stats.bsize || DEFAULT_BLOCK_BYTES;
  const used = Math.round(((stats.blocks - stats.bavail) / stats.blocks) * 100);
  return [
    `${root}  ${binarySize(stats.bavail * blockBytes)} free of ${binarySize(stats.blocks * blockBytes)}  (${used}% used)`,
  ];
}

/** @public Nothing calls it yet */
export async function listStorage(options?: FileOpOptions): Promise<ToolResult> {
  const off = turnedOff("listing this machine's storage", options);
  if (off) return off;
  const roots = isWindows()
    ? Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ', (letter) => `${letter}:\\`)
    : ['/', homeFolder()];
  const lines = (await Promise.all(roots.map(describeDrive))).flat();
  return lines.length > 0
    ? succeeded(['Storage on this machine:', ...lines].join('\n'))
    : failed('no drives could be read');
}
