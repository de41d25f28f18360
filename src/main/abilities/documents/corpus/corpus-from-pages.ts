// A corpus of documents whose text is at hand, such as the items of a document folder.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { Corpus } from './corpus.ts';

export interface PagedDocument {
  id: string;
  path: string;
  title: string;
  pages: string[];
}

export function corpusFromPages(folder: string, documents: readonly PagedDocument[]): Corpus {
  const sources = documents.map(({ id, path, title, pages }) => ({
    id: id.toUpperCase(),
    path,
    name: title,
    kind: 'md',
    pages,
    chars: sum(pages.map((page) => page.length)),
  }));
  return { folder, sources, skipped: [] };
}
