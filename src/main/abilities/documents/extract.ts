// Turns a document into text, without any office program. It does not vet the path: that is its caller's to do.
import { extname } from 'node:path';
import { askDocumentWorker } from './document-worker.ts';
import type { ExtractedText } from './extracted-text.ts';
import { READERS } from './formats/readers.ts';

const kindOf = (path: string) => extname(path).slice(1).toLowerCase();

export function canExtract(path: string): boolean {
  return kindOf(path) === 'pdf' || READERS.has(kindOf(path));
}

/**
 * Null for a format without a reader. Rejects when the file cannot be read. For a listener it is the text itself, without
 * what the model is told about it.
 */
export async function extractText(file: string, isForListener = false): Promise<ExtractedText | null> {
  const kind = kindOf(file);
  if (kind !== 'pdf') return askDocumentWorker('readDocument', { file, kind, isForListener });
  // Two requests, so that the plainer reader still gets its turn when the first took the worker down.
  const laidOut = await askDocumentWorker('fromPdfjs', { file, isForListener }).catch(() => null);
  return laidOut ?? askDocumentWorker('plainPdfText', file);
}
