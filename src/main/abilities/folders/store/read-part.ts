// Reading one part of an item, by its number.
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asSaid, said, type Said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { WHOLE_FILE } from '../convert/text-parts.ts';
import { getFolder } from './folders.ts';
import { labelText, markedLabel, partsOf } from './item-file.ts';
import type { FolderEntry, FolderPart } from './manifest.ts';
import { findEntry } from './new-item.ts';

const READ_CHARS = 6000;

export interface PartText {
  entry: FolderEntry;
  /** Counted from 1. */
  index: number;
  /** How many parts the item has. */
  parts: number;
  label: Said;
  text: string;
  cut: boolean;
}

export function entryPath(dir: string, { md }: Pick<FolderEntry, 'md'>): string {
  return join(dir, md);
}

/** The number of the last part that begins at or before a line. */
export function partAtLine(parts: readonly FolderPart[], line: number): number {
  return Math.max(1, parts.findLastIndex((part) => part.line <= line) + 1);
}

/** The stored parts, unless the file was written anew since, by hand or in a moment that a crash cut short. */
function partsIn(text: string, lines: readonly string[], { parts }: FolderEntry): FolderPart[] {
  const isInPlace = ({ label, line }: FolderPart) =>
    line === 1 || markedLabel(lines[line - 1] ?? '') === labelText(label);
  return parts.length > 0 && parts.every(isInPlace) ? parts : partsOf(text);
}

/** The parts as they lie in the file now. Of one that nobody has edited, only the time is read. */
export async function currentParts(dir: string, entry: FolderEntry): Promise<readonly FolderPart[]> {
  const path = entryPath(dir, entry);
  if ((await stat(path)).mtimeMs <= entry.updated) return entry.parts;
  const text = await readFile(path, 'utf8');
  return partsIn(text, text.split('\n'), entry);
}

/** The texts of an item's parts, without their marker lines. */
export async function readParts(dir: string, entry: FolderEntry): Promise<(FolderPart & { text: string })[]> {
  const text = await readFile(entryPath(dir, entry), 'utf8');
  const lines = text.split('\n');
  const parts = partsIn(text, lines, entry);
  return parts.map((part, index) => {
    const hasMarker = markedLabel(lines[part.line - 1] ?? '') !== undefined;
    const own = lines.slice(part.line - (hasMarker ? 0 : 1), (parts[index + 1]?.line ?? Infinity) - 1);
    return { ...part, text: own.join('\n').trim() };
  });
}

export async function readPart(
  name: string,
  id: string,
  part: unknown = 1,
  max = READ_CHARS,
): Promise<PartText> {
  const folder = await getFolder(name);
  const entry = findEntry(folder, id);
  if (!entry)
    throw new SaidError(said('there is no {id} in this folder — read its INDEX.md for the ids', { id }));
  if (entry.error)
    throw new SaidError(
      said('{name} could not be read: {why}', {
        name: `${entry.id} (${entry.title})`,
        why: asSaid(entry.error),
      }),
    );
  const parts = await readParts(folder.path, entry);
  const index = clamp(Math.trunc(Number(part)) || 1, 1, parts.length);
  const { label = WHOLE_FILE, text = '' } = parts[index - 1] ?? {};
  return { entry, index, parts: parts.length, label, text: cutText(text, max), cut: text.length > max };
}
