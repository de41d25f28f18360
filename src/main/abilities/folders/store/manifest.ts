// A folder's manifest: the record of its items, in `.dorvane/manifest.json`. It may come from another computer, so
// what it says is checked, and an entry that leads out of the folder is ignored.
import { stat } from 'node:fs/promises';
import { isAbsolute, join } from 'node:path';
import { SaidError } from '../../../../shared/basics/failures.ts';
import {
  asCount,
  asNumber,
  asString,
  asStrings,
  isRecord,
  oneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import {
  FOLDER_ORIGINS,
  folderKinds,
  type FolderKind,
  type FolderOrigin,
} from '../../../../shared/folders/folder.ts';
import {
  fillPlaceholders,
  readSaid,
  readSayable,
  said,
  type Said,
  type Sayable,
} from '../../../../shared/language/said.ts';
import { liesWithin, normalisePath } from '../../../core/files/normalise-path.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { realPath } from '../../../core/files/resolve-path.ts';
import { readJsonOrCopy, writeStoredJson } from '../../../core/store/stored-json.ts';
import { OWN_FOLDER, parentOf } from './names.ts';

export const MANIFEST_VERSION = 1;
export const MAX_TITLE_CHARS = 120;
export const MAX_NOTE_CHARS = 600;
export const LEADS_OUT = said('a link in this folder leads out of it, and nothing is saved there');

export interface FolderPart {
  /** Such as "page 3". */
  label: Said;
  /** The line of the item's file on which its marker stands, counted from 1. */
  line: number;
  /** Its words were read off a picture. */
  via?: 'ocr';
}

export interface FolderEntry {
  id: string;
  title: string;
  kind: string;
  origin: FolderOrigin;
  source: string;
  /** Where it lies in the folder. These three have "/" between the names. */
  sub: string;
  /** Its Markdown file. */
  md: string;
  original?: string;
  /** An original that was gone at the last look. A sync program may have taken it away for a while. */
  away?: string;
  /** Of the original, of the text that was given, or of the note as it was found. */
  sha256: string;
  /** Of its Markdown file as last written or read. */
  mdHash: string;
  /** These two are of the original, or of the Markdown file where there is none. */
  size: number;
  mtimeMs: number;
  parts: FolderPart[];
  chars: number;
  /** What its conversion had to say. */
  notes: string[];
  summary: string;
  added: number;
  updated: number;
  /** Why it could not be read. */
  error?: Sayable;
}

export interface FolderManifest {
  id: string;
  name: string;
  kind: FolderKind;
  note: string;
  created: number;
  updated: number;
  /** The next item's number to try. */
  nextId: number;
  entries: FolderEntry[];
}

interface StoredManifest extends UnknownRecord {
  entries: unknown[];
}

export function manifestFile(dir: string): string {
  return join(dir, OWN_FOLDER, 'manifest.json');
}

function isManifest(value: unknown): value is StoredManifest {
  return isRecord(value) && Array.isArray(value.entries);
}

/** Those of sheets and tables, which hold names and several numbers. */
const TABLE_LABELS: readonly [shape: RegExp, text: string][] = [
  [/^sheet (?<name>.+), columns$/, 'sheet {name}, columns'],
  [/^sheet (?<name>.+), rows (?<from>[\d?]+)-(?<to>[\d?]+)$/, 'sheet {name}, rows {from}-{to}'],
  [/^table, rows (?<from>[\d?]+)-(?<to>[\d?]+)$/, 'table, rows {from}-{to}'],
];

/** The label that a file has as text, such as "page 7", for showing it in the person's language. */
export function labelFrom(text: string): Said {
  for (const [shape, label] of TABLE_LABELS) {
    const { groups } = shape.exec(text) ?? {};
    if (groups) return said(label, { ...groups });
  }
  const [n = ''] = /\d+$/.exec(text) ?? [];
  return n ? said(`${text.slice(0, -n.length)}{n}`, { n }) : said(text);
}

function readPart(value: unknown): FolderPart[] {
  if (!isRecord(value)) return [];
  const line = Math.max(1, asCount(value.line));
  // For a while it was stored with its values apart.
  const label = readSaid(value.label) ?? labelFrom(asString(value.label));
  return [{ label, line, ...(value.via === 'ocr' && { via: 'ocr' }) }];
}

function staysInside(path: string): boolean {
  const segments = path.split(/[/\\]/);
  return !isAbsolute(path) && !path.includes(':') && !segments.includes('..') && segments[0] !== OWN_FOLDER;
}

function readEntry(value: unknown): FolderEntry[] {
  if (!isRecord(value)) return [];
  const id = asString(value.id);
  const [sub, md] = [asString(value.sub), asString(value.md)];
  const [original, away] = [asString(value.original), asString(value.away)];
  if (!/^S\d+$/.test(id) || !md || ![sub, md, original, away].every(staysInside)) return [];
  const error = readSayable(value.error);
  return [
    {
      id,
      title: asString(value.title),
      kind: asString(value.kind),
      origin: oneOf(value.origin, FOLDER_ORIGINS, 'file'),
      source: asString(value.source),
      sub,
      md,
      ...(original && { original }),
      ...(away && { away }),
      sha256: asString(value.sha256),
      mdHash: asString(value.mdHash),
      size: asNumber(value.size),
      mtimeMs: asNumber(value.mtimeMs),
      parts: Array.isArray(value.parts) ? value.parts.flatMap(readPart) : [],
      chars: asNumber(value.chars),
      notes: asStrings(value.notes),
      summary: asString(value.summary),
      added: asNumber(value.added),
      updated: asNumber(value.updated),
      ...(error && { error }),
    },
  ];
}

/** Gives what tells whether a path in the directory lies elsewhere, once its links are followed. */
export function leavesDirectory(dir: string): (path: string) => boolean {
  const key = (path: string) => normalisePath(realPath(path)).full;
  const root = key(dir);
  return (path) => !liesWithin(key(join(dir, path)), root);
}

/** The links among a folder's files and directories that lead out of it. */
async function linksOut(dir: string, entries: readonly FolderEntry[]): Promise<Set<string>> {
  const leadsOut = leavesDirectory(dir);
  const found = new Set<string>();
  const parents = new Set(
    entries.flatMap(({ md, away, original = away }) => [md, original ?? md]).map(parentOf),
  );
  for (const parent of parents) {
    if (parent && leadsOut(parent)) found.add(parent);
    for (const item of await readEntries(join(dir, parent)).catch(() => [])) {
      const path = parent ? `${parent}/${item.name}` : item.name;
      if (item.isSymbolicLink() && leadsOut(path)) found.add(path);
    }
  }
  return found;
}

async function insideOnly(dir: string, entries: FolderEntry[]): Promise<FolderEntry[]> {
  const out = await linksOut(dir, entries);
  if (out.size === 0) return entries;
  const isOut = (path: string) => out.has(path) || out.has(parentOf(path));
  return entries.filter(({ md, away, original = away }) => !isOut(md) && !(original && isOut(original)));
}

/** Undefined when there is none, or when it is damaged. Fails when it cannot be read at this moment. */
export function readManifest(dir: string): StoredManifest | undefined {
  const reading = readJsonOrCopy(manifestFile(dir), isManifest);
  if (reading.state === 'unreadable')
    throw new SaidError(
      said('the list of files in this folder cannot be read right now — try again in a moment'),
    );
  return reading.state === 'ok' ? reading.value : undefined;
}

/** A directory without a manifest is a folder without items. */
export async function loadManifest(dir: string, id: string): Promise<FolderManifest> {
  const stored = readManifest(dir);
  if (!stored) {
    const created = await stat(dir).then(
      ({ birthtimeMs }) => Math.round(birthtimeMs),
      () => 0,
    );
    const now = Date.now();
    return {
      id,
      name: id,
      kind: 'other',
      note: '',
      created: created || now,
      updated: now,
      nextId: 1,
      entries: [],
    };
  }
  return {
    id,
    name: cutText(asString(stored.name).trim(), MAX_TITLE_CHARS) || id,
    kind: oneOf(stored.kind, folderKinds, 'other'),
    note: cutText(asString(stored.note), MAX_NOTE_CHARS),
    created: asNumber(stored.created),
    updated: asNumber(stored.updated),
    nextId: Math.max(1, asCount(stored.nextId)),
    entries: await insideOnly(dir, stored.entries.flatMap(readEntry)),
  };
}

/** In plain texts, which other programs and earlier versions read too. */
const storedEntry = ({ parts, error, ...entry }: FolderEntry) => ({
  ...entry,
  parts: parts.map((part) => ({ ...part, label: fillPlaceholders(part.label) })),
  ...(error && { error: fillPlaceholders(error) }),
});

/** A damaged manifest is set aside first, and never lost. */
export function writeManifest(dir: string, folder: FolderManifest): void {
  if (leavesDirectory(dir)(OWN_FOLDER)) throw new SaidError(LEADS_OUT);
  const { id, name, kind, note, created, updated, nextId, entries } = folder;
  const fields = { version: MANIFEST_VERSION, id, name, kind, note, created, updated, nextId };
  const record = { ...fields, entries: entries.map(storedEntry) };
  writeStoredJson(manifestFile(dir), record, { indent: 1 });
}
