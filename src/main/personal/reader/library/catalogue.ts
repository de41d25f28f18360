// Finds public-domain books, and downloads one.
import fs from 'node:fs/promises';
import path from 'node:path';
import { SaidError, sentenceOf } from '../../../../shared/basics/failures.ts';
import { asList, asNumber, asRecord, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import type { FoundBook } from '../../../../shared/reader/reader.ts';
import { nameFrom } from '../../../abilities/files/free-name.ts';
import { refuseWebPage } from '../../../core/net/sign-in-page.ts';
import { outsideAddress, outsideUrl } from '../../../core/net/addresses.ts';
import { renameInTime } from '../../../core/store/atomic-file.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { holdUnfinished } from '../../../core/store/unfinished-files.ts';

const SEARCH_TIMEOUT_MS = 12 * SECOND_MS;
const FETCH_TIMEOUT_MS = 3 * MINUTE_MS;
const MAX_BYTES = 220 * 1024 ** 2;
const MAX_RESULTS = 8;
const MAX_NAME_CHARS = 120;

const EXTENSIONS = ['.epub', '.txt'];
const LIFE_YEARS = /,?\s*\d{4}\s*-\s*(?:\d{1,4})?\s*$/;

function explained(error: unknown, timedOut: Said, otherwise: (reason: Sayable) => Said): SaidError {
  if (error instanceof SaidError) return error;
  const isTimeout = error instanceof Error && error.name === 'TimeoutError';
  return new SaidError(isTimeout ? timedOut : otherwise(sentenceOf(error)));
}

function chooseFormat(formats: unknown): Pick<FoundBook, 'url' | 'extension'> | undefined {
  const offered = Object.entries(asRecord(formats)).map(([type, url]) => ({ type, url: asString(url) }));
  const epubs = offered.filter(({ type }) => type.startsWith('application/epub+zip'));
  const epub = epubs.find(({ url }) => !url.includes('.images')) ?? epubs[0];
  if (epub) return { url: epub.url, extension: '.epub' };
  const text = offered.find(({ type }) => /^text\/plain.*utf-?8/i.test(type));
  return text && { url: text.url, extension: '.txt' };
}

/** "Austen, Jane, 1775-1817" as "Jane Austen". */
function authorInOrder(name: string): string {
  const comma = name.indexOf(',');
  if (comma < 0) return name.trim();
  const given = name
    .slice(comma + 1)
    .replace(LIFE_YEARS, '')
    .trim();
  return `${given} ${name.slice(0, comma).trim()}`.trim();
}

function readResult(result: unknown): FoundBook[] {
  const { id, title, authors, formats, download_count: downloads } = asRecord(result);
  const format = chooseFormat(formats);
  if (!isFiniteNumber(id) || !asString(title) || !format) return [];
  const author = authorInOrder(asString(asRecord(asList(authors)[0]).name));
  return [{ id, title: asString(title), author, ...format, downloads: asNumber(downloads) }];
}

/** Rejects with a `SaidError`. */
export async function searchBooks(query: string): Promise<FoundBook[]> {
  if (!query.trim()) return [];
  const search = encodeURIComponent(query.trim());
  const url = `${outsideAddress('bookCatalogue')}/books?search=${search}&languages=en&mime_type=application%2Fepub%2Bzip`;
  try {
    const response = await fetch(url, {
      headers: { accept: 'application/json' },
      signal: AbortSignal.timeout(SEARCH_TIMEOUT_MS),
    });
    if (!response.ok) {
      await response.body?.cancel();
      throw new SaidError(said('the book catalogue answered {status}', { status: response.status }));
    }
    return asList(asRecord(await response.json()).results)
      .flatMap(readResult)
      .slice(0, MAX_RESULTS);
  } catch (error) {
    throw explained(error, said('the book catalogue did not answer in time'), (reason) =>
      said('could not reach the book catalogue — {reason}', { reason }),
    );
  }
}

/** The page sends the extension, which must not lead out of the folder. */
export function safeFileName(title: string, author: string, extension: string): string {
  if (!EXTENSIONS.includes(extension)) throw new SaidError(said('that is not a kind of book this can fetch'));
  return (nameFrom([title, author].filter(Boolean).join(' — '), MAX_NAME_CHARS) || 'book') + extension;
}

export function defaultLibraryFolder(base: string): string {
  return path.join(base, 'Dorvane Books');
}

async function download(url: string, partFile: string): Promise<void> {
  if (!/^https?:\/\//i.test(url)) throw new SaidError(said('that address is not one to download from'));
  const response = await fetch(outsideUrl(url), { signal: AbortSignal.timeout(FETCH_TIMEOUT_MS) });
  const tooLarge = () => new SaidError(said('that file is far larger than a book should be'));
  if (!response.ok || Number(response.headers.get('content-length')) > MAX_BYTES) {
    await response.body?.cancel();
    throw response.ok
      ? tooLarge()
      : new SaidError(said('the download answered {status}', { status: response.status }));
  }
  await refuseWebPage(response);
  let bytes = 0;
  const part = await saving(partFile, () => fs.open(partFile, 'w'));
  try {
    for await (const chunk of response.body ?? []) {
      bytes += chunk.length;
      if (bytes > MAX_BYTES) throw tooLarge();
      await saving(partFile, () => part.appendFile(chunk));
    }
  } finally {
    await part.close();
  }
  if (bytes === 0) throw new SaidError(said('the download was empty'));
}

async function saving<T>(file: string, write: () => Promise<T>): Promise<T> {
  try {
    return await write();
  } catch (error) {
    const folder = path.dirname(file);
    throw new SaidError(
      said('could not save that to {folder} — {reason}', { folder, reason: sentenceOf(error) }),
    );
  }
}

/** The file that was saved, or that is there already. Rejects with a `SaidError`. */
export async function fetchBook(
  { title, author, url, extension }: Pick<FoundBook, 'title' | 'author' | 'url' | 'extension'>,
  folder: string,
): Promise<string> {
  const file = path.join(folder, safeFileName(title, author, extension));
  await saving(file, () => fs.mkdir(folder, { recursive: true }));
  if (sizeOf(file) > 0) return file;
  const partFile = `${file}.part`;
  const release = holdUnfinished(partFile);
  try {
    await download(url, partFile);
    await saving(file, () => renameInTime(partFile, file));
    return file;
  } catch (error) {
    await fs.rm(partFile, { force: true }).catch(() => {});
    throw explained(error, said('the download timed out'), (reason) =>
      said('could not download that — {reason}', { reason }),
    );
  } finally {
    release();
  }
}
