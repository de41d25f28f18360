// The project behind a window: its files, and which of them has the focus.
import path from 'node:path';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { type QuilletContext, quilletContext } from '../context.ts';
import { modifiedAt } from './known-folders.ts';
import type { NameEntry } from './name-entry.ts';
import { nameIndexFor } from './name-index.ts';
import { rootFor } from './root.ts';

const INDEX_WAIT_MS = 900;
const MAX_NAMESAKES = 8;

export interface Project {
  /** Empty when no folder was found. */
  root: string;
  entries: readonly NameEntry[];
}

export async function entriesFor(context: QuilletContext, waitMs = INDEX_WAIT_MS): Promise<Project> {
  const root = await rootFor(context);
  const index = root ? await nameIndexFor(root, waitMs) : null;
  return { root, entries: index?.entries ?? [] };
}

/** Ordinary dictation in an editor keeps the index fresh, so that a request need not wait for it. */
export function warm(context: QuilletContext): void {
  if (context.mode === 'code' && context.title?.workspace) void entriesFor(context, 0);
}

/** Never waits for an index. */
export async function projectFileNames(focus: FocusContext | null): Promise<string[]> {
  const context = quilletContext(focus);
  return context ? (await entriesFor(context, 0)).entries.map(({ name }) => name) : [];
}

/** The focused file's path from the root. Of several files with its name, the one last saved is the likeliest. */
export async function filePathIn({ title }: QuilletContext, { root, entries }: Project): Promise<string> {
  if (!title?.file) return '';
  const relative = title.fullPath && root && path.relative(root, title.fullPath);
  if (relative && !relative.startsWith('..') && !path.isAbsolute(relative))
    return relative.replaceAll('\\', '/');

  const namesakes = entries.filter(({ name }) => name === title.file).slice(0, MAX_NAMESAKES);
  const dated = await Promise.all(
    namesakes.map(async (entry) => ({ ...entry, at: await modifiedAt(path.join(root, entry.path)) })),
  );
  const [latest] = dated.toSorted(
    (first, second) => second.at - first.at || first.path.length - second.path.length,
  );
  return latest?.path ?? title.file;
}
