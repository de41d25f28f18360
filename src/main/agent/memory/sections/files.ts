// The memory folder on disk: one Markdown file for each category, which the user may edit, and the index beside them.
import fs from 'node:fs';
import path from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MEMORY_CATEGORIES, type MemoryCategory } from '../../../../shared/memory/categories.ts';
import { logger } from '../../../core/log/logger.ts';
import { removePatiently } from '../../../core/store/atomic-file.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readKept, writeKept } from '../../../core/store/kept-file.ts';
import { sameStamp, stampOf, type FileStamp } from '../../../core/store/file-stamp.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { refuseInIncognito } from '../read-only.ts';
import type { Tokeniser } from '../text/measures.ts';
import { emptyIndex, indexDoc, isIndex, reindexFile, type MemoryIndex } from './index-entries.ts';
import { parseDoc, renderDoc, type ParsedDoc } from './markdown.ts';
import { fileNameFor } from './records.ts';

const log = logger('memory');

export const INDEX_FILE = 'index.json';

/** A category's file as it was read, for changing and writing back. */
export interface StoredDoc extends ParsedDoc {
  /** Why the file could not be read. It is then never written, since nobody has seen what it holds. */
  problem?: string;
}

const pathOf = (dir: string, category: MemoryCategory) => path.join(dir, fileNameFor(category));
const indexPath = (dir: string) => path.join(dir, INDEX_FILE);

/** Editors also save UTF-16. What is in another encoding is refused rather than garbled. */
function decode(bytes: Buffer): string {
  const encodings = new Map([
    ['fffe', 'utf-16le'],
    ['feff', 'utf-16be'],
  ]);
  const encoding = encodings.get(bytes.toString('hex', 0, 2)) ?? 'utf-8';
  const text = new TextDecoder(encoding, { fatal: true }).decode(bytes);
  if (text.includes('\0')) throw new Error('it is not plain text');
  return text;
}

/** A power cut leaves zeros, which no editor writes. Any other fault is the user's to see, and stays as it is. */
function textOf(bytes: Buffer): string | undefined {
  return bytes.length > 0 && bytes.at(0) === 0 && bytes.at(-1) === 0 ? undefined : decode(bytes);
}

function statOf(file: string): fs.Stats | undefined {
  return fs.statSync(file, { throwIfNoEntry: false });
}

function readDocForWrite(dir: string, category: MemoryCategory): StoredDoc {
  const file = pathOf(dir, category);
  try {
    return parseDoc(category, readKept(file, textOf) ?? '');
  } catch (error) {
    const problem = `${fileNameFor(category)} in the memory folder could not be read, so it stays as it is: ${errorMessage(error)}`;
    log.warn(problem);
    return { category, sections: [], loses: false, problem };
  }
}

/** All seven, in the order of the categories. */
export function allDocs(dir: string): StoredDoc[] {
  return MEMORY_CATEGORIES.map((category) => readDocForWrite(dir, category));
}

export function docOf(docs: readonly StoredDoc[], category: MemoryCategory): StoredDoc {
  const doc = docs.find((candidate) => candidate.category === category);
  if (!doc) throw new Error(`${category} is no memory file`);
  return doc;
}

const changed = new Emitter();

/** After anything in the memory was added, corrected or forgotten, by whomever. */
export const onMemoryChanged = changed.on;

/** The latest index, for as long as its file is the same. */
let latest: { file: string; stamp: FileStamp | undefined; index: MemoryIndex } | undefined;

/** A copy that may be changed. */
function storedIndex(dir: string): MemoryIndex {
  const file = indexPath(dir);
  const stamp = stampOf(file);
  if (latest?.file !== file || !sameStamp(latest.stamp, stamp)) {
    const stored = readStoredJson(file, isIndex);
    latest = { file, stamp, index: stored ? { ...stored, files: stored.files ?? {} } : emptyIndex() };
  }
  const { index } = latest;
  return { ...index, files: { ...index.files }, entries: { ...index.entries } };
}

function saveIndex(dir: string, index: MemoryIndex): void {
  refuseInIncognito();
  const file = indexPath(dir);
  writeStoredJson(file, index, { indent: 2, endLine: true });
  latest = { file, stamp: stampOf(file), index };
  changed.emit();
}

/** A moment as a file name that sorts by time. */
export function timeStamp(time: Date): string {
  return time.toISOString().replaceAll(/[:.]/g, '-');
}

/** Beside the file and not among the backups, where an undo would take it for one. */
function keepCopy(file: string): void {
  const { dir, name, ext } = path.parse(file);
  const copy = `${name}.kept-${timeStamp(new Date())}${ext}`;
  fs.copyFileSync(file, path.join(dir, copy));
  log.info(`${name}${ext} held text that has no place in its form; a copy is kept as ${copy}`);
}

/** Changes the index in memory only. */
function writeDoc(dir: string, doc: StoredDoc, index: MemoryIndex, words?: Tokeniser): void {
  refuseInIncognito();
  if (doc.problem) throw new Error(doc.problem);
  const file = pathOf(dir, doc.category);
  if (doc.loses) keepCopy(file);
  doc.loses = false;
  if (doc.sections.length === 0) {
    removePatiently(file);
    return reindexFile(index, path.basename(file), [], 0);
  }
  const { text, ranges } = renderDoc(doc);
  writeKept(file, text);
  reindexFile(index, path.basename(file), indexDoc(doc, ranges, words), Buffer.byteLength(text));
}

/** The categories whose files are not as the index knows them: edited by hand, or written just before a crash. */
function changedFiles(dir: string, index: MemoryIndex): MemoryCategory[] {
  const indexedAt = statOf(indexPath(dir))?.mtimeMs ?? -Infinity;
  return MEMORY_CATEGORIES.filter((category) => {
    const onDisk = statOf(pathOf(dir, category));
    const known = index.files[fileNameFor(category)];
    return onDisk?.size !== known?.size || (onDisk && onDisk.mtimeMs > indexedAt);
  });
}

/**
 * Rewrites what was edited by hand in the canonical form. A file that cannot be read is left as it is. False when the
 * index stays the same.
 */
function adoptChanges(dir: string, index: MemoryIndex, categories: readonly MemoryCategory[]): boolean {
  let isNew = false;
  for (const category of categories) {
    const doc = readDocForWrite(dir, category);
    isNew ||= !doc.problem || index.files[fileNameFor(category)] !== undefined;
    if (doc.problem) reindexFile(index, fileNameFor(category), [], 0);
    else writeDoc(dir, doc, index);
  }
  return isNew;
}

/** The index, brought up to date with the files and saved. In incognito it is as it was left. */
export function ensureIndex(dir: string): MemoryIndex {
  const index = storedIndex(dir);
  if (isIncognito()) return index;
  const isNew = adoptChanges(dir, index, changedFiles(dir, index));
  if (isNew || !statOf(indexPath(dir))) saveIndex(dir, index);
  return index;
}

/** For looking things up: also what was edited by hand a moment ago is found. Makes no files where there are none. */
export function loadIndex(dir: string): MemoryIndex {
  const index = storedIndex(dir);
  return changedFiles(dir, index).length > 0 ? orElse(() => ensureIndex(dir), index) : index;
}

/** Writes the documents that a change touched, and the index once. None is written when one of them cannot be. */
export function writeDocs(dir: string, docs: Iterable<StoredDoc>, words?: Tokeniser): void {
  refuseInIncognito();
  const touched = [...docs];
  const unread = touched.find(({ problem }) => problem);
  if (unread) throw new Error(unread.problem);
  const index = storedIndex(dir);
  const written = new Set(touched.map(({ category }) => category));
  const others = changedFiles(dir, index).filter((category) => !written.has(category));
  adoptChanges(dir, index, others);
  for (const doc of touched) writeDoc(dir, doc, index, words);
  saveIndex(dir, index);
}
