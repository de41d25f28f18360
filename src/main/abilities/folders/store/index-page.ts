// INDEX.md: what is in a folder, for people and for the agent, which reads it first.
import { rename } from 'node:fs/promises';
import { join } from 'node:path';
import type { FolderKind } from '../../../../shared/folders/folder.ts';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { collapseSpaces, counted } from '../../../../shared/text/strings.ts';
import { readWholeInTime } from '../../../core/store/atomic-file.ts';
import { escapeCell } from '../../documents/extracted-text.ts';
import { uniquePath } from '../../files/free-name.ts';
import { existsSync } from 'node:fs';
import type { FolderEntry, FolderManifest } from './manifest.ts';
import { INDEX_FILE, inSub, isWithinSub } from './names.ts';
import { replaceFile } from './replace-file.ts';

const KIND_LABELS: Record<FolderKind, string> = {
  client: 'Client folder',
  project: 'Project folder',
  other: 'Folder',
};
const HOW_TO_USE =
  "Read this first, then search the folder for what you need. Every file below is Markdown with its source and hash at the top; the original is in the originals folder beside it. Cite as [S3 p7]: the file's id and the part number.";
const TABLE_HEAD = [
  '| id | file | kind | size | what it is | from | added |',
  '| --- | --- | --- | --- | --- | --- | --- |',
];
const OWN_TITLE = /^# .* — index\r?\n/;

function sizeText({ kind, parts, error }: FolderEntry): string {
  return error ? 'not read' : counted(parts.length, kind === 'pdf' ? 'page' : 'part');
}

function fromText({ origin, source }: FolderEntry): string {
  if (origin === 'link') return source;
  if (origin === 'agent') return 'written by Dorvane';
  if (origin === 'paste') return 'pasted';
  return source.split(/[/\\]/).at(-1) ?? '';
}

function rowOf(entry: FolderEntry, sub: string): string {
  const { id, kind, md, error, summary, added } = entry;
  const title = escapeCell(entry.title);
  const link = encodeURI(md.slice(sub ? sub.length + 1 : 0).toWellFormed());
  const cells = [
    id,
    error ? title : `[${title}](${link})`,
    escapeCell(kind),
    sizeText(entry),
    escapeCell(error ? `could not be read: ${fillPlaceholders(error)}` : summary),
    escapeCell(fromText(entry)),
    utcDayKey(added),
  ];
  return `| ${cells.join(' | ')} |`;
}

function groupLines(group: string, entries: readonly FolderEntry[], sub: string): string[] {
  const rows = entries
    .toSorted((first, second) => first.title.localeCompare(second.title))
    .map((entry) => rowOf(entry, sub));
  return [group === sub ? '## Files' : `## ${group}/`, '', ...TABLE_HEAD, ...rows, ''];
}

/** For the folder itself, or for one of its sub-folders. */
function renderIndex({ name, kind, note, updated, entries }: FolderManifest, sub = ''): string {
  const shown = entries.filter((entry) => isWithinSub(entry.sub, sub));
  const groups = [...Map.groupBy(shown, (entry) => entry.sub)].sort(
    ([first], [second]) => Number(second === sub) - Number(first === sub) || first.localeCompare(second),
  );
  const about = `${KIND_LABELS[kind]}.${note ? ` ${collapseSpaces(note)}` : ''}`;
  return [
    `# ${collapseSpaces(name)}${sub && ` / ${sub}`} — index`,
    '',
    ...(sub ? [] : [about, '']),
    `${counted(shown.length, 'file')}, updated ${utcDayKey(updated)}. ${HOW_TO_USE}`,
    '',
    ...groups.flatMap(([group, members]) => groupLines(group, members, sub)),
    ...(shown.length === 0 ? ['Nothing here yet.', ''] : []),
  ].join('\n');
}

/** The folder, and each sub-folder that holds items, directly or further down. */
function indexedSubs(entries: readonly FolderEntry[]): Set<string> {
  const subs = new Set(['']);
  for (const { sub } of entries) {
    const names = sub.split('/');
    for (let depth = 1; sub && depth <= names.length; depth++) subs.add(names.slice(0, depth).join('/'));
  }
  return subs;
}

/** A file of that name that someone else wrote is kept under a free name, where the next refresh finds it. */
async function keepForeignIndex(path: string): Promise<void> {
  const text = (await readWholeInTime(path))?.toString() ?? '';
  if (text && !OWN_TITLE.test(text)) await rename(path, uniquePath(path, existsSync));
}

export async function writeIndexes(dir: string, folder: FolderManifest): Promise<void> {
  const taken = new Set(folder.entries.map(({ md }) => md.toLowerCase()));
  for (const sub of indexedSubs(folder.entries)) {
    const file = inSub(sub, INDEX_FILE);
    if (taken.has(file.toLowerCase())) continue;
    const path = join(dir, file);
    await keepForeignIndex(path);
    await replaceFile(path, [renderIndex(folder, sub)]);
  }
}
