// The shelf: every document that was opened for reading, and where reading stopped.
import { createHash } from 'node:crypto';
import fs from 'node:fs/promises';
import path from 'node:path';
import {
  asCount,
  asList,
  asNumber,
  asRecord,
  asString,
  isRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { LibraryBook, ReadingPosition } from '../../../../shared/reader/reader.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';

const FLUSH_AFTER_MS = 5 * SECOND_MS;
const FINGERPRINT_BYTES = 65_536;
const FINGERPRINT_DIGITS = 16;
/** What download sites add behind a title. In "The Complete Works" the word belongs to it. */
const NOISE =
  /(?:(?:^|\s+)[([]?(?:djvu|images?|ebook|epub|pdf|text|complete|unabridged|pg\d+)[)\]]?(?: \d)?)+$/i;

interface Library {
  version: number;
  /** The last opened first. */
  books: LibraryBook[];
}

function readPosition(stored: unknown): ReadingPosition | null {
  return isRecord(stored) ? { page: asCount(stored.page), piece: asCount(stored.piece) } : null;
}

function readBook(stored: unknown): LibraryBook[] {
  const book = asRecord(stored);
  const [id, file] = [asString(book.id), asString(book.path)];
  if (!id || !file) return [];
  return [
    {
      id,
      path: file,
      title: asString(book.title) || titleFrom(file),
      kind: asString(book.kind),
      pages: asCount(book.pages),
      position: readPosition(book.position),
      openedAt: asNumber(book.openedAt),
      bytes: asNumber(book.bytes),
      modifiedAt: asNumber(book.modifiedAt),
    },
  ];
}

const library = new KeptState<Library>(
  'library.json',
  (stored) => {
    const { version, books } = asRecord(stored);
    return { version: asNumber(version, 1), books: asList(books).flatMap(readBook) };
  },
  { indent: 2 },
);

let isChanged = false;
let pending: Timer | undefined;

export function flushLibrary(): void {
  clearTimeout(pending);
  pending = undefined;
  if (!isChanged) return;
  isChanged = false;
  library.note((shelf) => shelf);
}

function changeBooks(change: (books: LibraryBook[]) => LibraryBook[]): void {
  library.current.books = change(library.current.books);
  isChanged = true;
  pending ??= setTimeout(flushLibrary, FLUSH_AFTER_MS).unref();
}

/** In incognito the shelf learns nothing. What the user takes off it or starts again is changed all the same. */
function learn(change: (books: LibraryBook[]) => LibraryBook[]): void {
  if (!isIncognito()) changeBooks(change);
}

const changed = (id: string, change: Partial<LibraryBook>) => (books: LibraryBook[]) =>
  books.map((book) => (book.id === id ? { ...book, ...change } : book));

async function fingerprint(file: string): Promise<string> {
  const handle = await fs.open(file, 'r');
  try {
    const { size } = await handle.stat();
    const hash = createHash('sha1').update(String(size));
    const part = Buffer.alloc(Math.min(size, FINGERPRINT_BYTES));
    for (const start of size > FINGERPRINT_BYTES ? [0, size - part.length] : [0]) {
      const { bytesRead } = await handle.read(part, 0, part.length, start);
      hash.update(part.subarray(0, bytesRead));
    }
    return hash.digest('hex').slice(0, FINGERPRINT_DIGITS);
  } finally {
    await handle.close();
  }
}

export function titleFrom(file: string): string {
  const name = path.basename(file, path.extname(file));
  return collapseSpaces(name.replaceAll(/[_-]+/g, ' ')).replace(NOISE, '') || name;
}

/** Puts a file at the front of the shelf. One that was there keeps its title and its place. */
export async function openBook(file: string, kind: string, pages: number): Promise<LibraryBook> {
  const [id, { size, mtimeMs }] = await Promise.all([fingerprint(file), fs.stat(file)]);
  const known = getBook(id);
  const book = {
    id,
    path: file,
    title: known?.title ?? titleFrom(file),
    kind,
    pages,
    position: known?.position ?? null,
    openedAt: Date.now(),
    bytes: size,
    modifiedAt: Math.floor(mtimeMs),
  };
  learn((books) => [book, ...books.filter((other) => other.id !== id)]);
  return book;
}

export function getBook(id: string): LibraryBook | null {
  return library.current.books.find((book) => book.id === id) ?? null;
}

export function listBooks(): LibraryBook[] {
  return library.current.books.toSorted((one, other) => other.openedAt - one.openedAt);
}

export function lastRead(): LibraryBook | null {
  return listBooks().find(({ position }) => position) ?? null;
}

export function saveProgress(id: string, position: ReadingPosition): void {
  learn(changed(id, { position, openedAt: Date.now() }));
}

export function clearProgress(id: string): void {
  flushLibrary();
  changeBooks(changed(id, { position: null }));
}

/** The file stays. */
export function forgetBook(id: string): void {
  changeBooks((books) => books.filter((book) => book.id !== id));
  flushLibrary();
}

export function renameBook(id: string, title: string): void {
  if (title.trim()) changeBooks(changed(id, { title: title.trim() }));
}
