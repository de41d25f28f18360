// What is in a folder.
import { join } from 'node:path';
import { hourMinute, localDayKey } from '../../../../shared/basics/time.ts';
import { succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { binarySize, measure, onVetted } from '../operation.ts';
import { entryFilter, type FileOpOptions } from '../../../core/files/guard.ts';
import { mediaDate } from './photo-date.ts';
import { readEntries } from '../../../core/files/read-entries.ts';

const LIST_LIMIT = 200;
const MAX_MEASURED = 2000;
/** More photos and clips than that are told by the dates of their files. */
const MAX_DATED = 60;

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
