// Opens a file, a text or the last book for reading.
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { SaidError, sentenceOf } from '../../../../shared/basics/failures.ts';
import { asSaid, said } from '../../../../shared/language/said.ts';
import { type ReaderState, SELECTION_ID } from '../../../../shared/reader/reader.ts';
import { canExtract, extractText } from '../../../abilities/documents/extract.ts';
import {
  CUSTOM_ENCODING,
  type ExtractedText,
  NO_TEXT_LAYER,
} from '../../../abilities/documents/extracted-text.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import { lastRead, openBook } from '../library/library.ts';
import { buildPages, linesAsParagraphs, plainPages, totalPieces } from '../pages/reading-pages.ts';
import { openByOcr } from '../pages/scanned-pages.ts';
import { endOfPages, openSession, placePages, readerIsOpen, readerState, startIfAsked } from './session.ts';

const PLAIN = new Set(['.txt', '.md', '.markdown', '.text', '.log', '.csv']);
/** Why a PDF may have no words of its own. */
const SCANNED = [NO_TEXT_LAYER.text, CUSTOM_ENCODING.text];

export function canRead(file: string): boolean {
  return PLAIN.has(path.extname(file).toLowerCase()) || canExtract(file);
}

/** Later pages wait until the first ones are `open`. */
async function readScan(file: string, open: Promise<void>): Promise<string[] | null> {
  let delivered = open;
  return openByOcr(file, {
    onPages(firstPage, texts) {
      delivered = delivered.then(async () => placePages(file, await buildPages(texts, firstPage)));
    },
    onEnd: () => void delivered.then(() => endOfPages(file)),
  }).catch(() => null);
}

async function extract(file: string, name: string): Promise<ExtractedText> {
  let extracted: ExtractedText | null;
  try {
    extracted = await extractText(file, true);
  } catch (error) {
    const reason = asSaid(sentenceOf(error));
    throw new SaidError(said('{name} could not be read — {reason}', { name, reason }));
  }
  if (!extracted) throw new SaidError(said('{name} is not a kind of file this can read aloud.', { name }));
  return extracted;
}

async function textsOf(
  file: string,
  name: string,
  open: Promise<void>,
): Promise<{ kind: string; texts: readonly string[] }> {
  if (PLAIN.has(path.extname(file).toLowerCase())) {
    const bytes = await readFile(file).catch(() => {
      throw new SaidError(said('{name} could not be opened.', { name }));
    });
    return { kind: 'text', texts: plainPages(decodeText(bytes)) };
  }
  const { kind, empty, pages, text } = await extract(file, name);
  const scanned = empty && SCANNED.includes(empty.text) ? await readScan(file, open) : null;
  if (scanned) return { kind, texts: scanned };
  if (empty) {
    throw new SaidError(
      said(
        '{name} cannot be read aloud: {reason}. Try searching for the title above — a copy with real text in it will read, and will remember your place.',
        { name, reason: empty },
      ),
    );
  }
  const paragraphs = kind === 'pdf' ? (words: string) => words : linesAsParagraphs;
  return { kind, texts: pages && pages.length > 0 ? pages.map(paragraphs) : plainPages(paragraphs(text)) };
}

/** Rejects with a `SaidError`. In incognito, the shelf does not learn of the file. */
export async function openForReading(given: string): Promise<ReaderState> {
  const file = path.resolve(given);
  const name = path.basename(file);
  const open = Promise.withResolvers<void>();
  try {
    const { kind, texts } = await textsOf(file, name, open.promise);
    const pages = await buildPages(texts);
    const noText = () => new SaidError(said('There is no readable text in {name}.', { name }));
    if (totalPieces(pages) === 0) throw noText();
    const book = await openBook(file, kind, pages.length);
    const state = openSession(book, pages, { at: book.position, isEphemeral: false });
    if (!state) throw noText();
    return state;
  } finally {
    open.resolve();
  }
}

/** A text that is read once, and kept nowhere. Rejects with a `SaidError`. */
export async function openSelectionForReading(text: string, title = 'Selected text'): Promise<ReaderState> {
  const pages = await buildPages(plainPages(text));
  const book = {
    id: SELECTION_ID,
    path: '',
    title,
    kind: SELECTION_ID,
    pages: pages.length,
    position: null,
    openedAt: Date.now(),
    bytes: 0,
    modifiedAt: 0,
  };
  const state = openSession(book, pages, { at: null, isEphemeral: true });
  if (!state) throw new SaidError(said('There is nothing in that selection to read.'));
  return state;
}

/** The open document, else the last one that was read. */
export async function resumeLast(askedBy?: string): Promise<ReaderState | null> {
  if (!readerIsOpen()) {
    const book = lastRead();
    if (!book) throw new SaidError(said('There is nothing on the shelf to carry on with.'));
    await openForReading(book.path);
  }
  await startIfAsked(askedBy);
  return readerState();
}
