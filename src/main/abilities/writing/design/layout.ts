// How a document is laid out: its direction, its first pages, its date and its anchors.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import type { DocumentKind } from './kinds.ts';

const NUMERIC = /^\s*[-+]?[$€£]? ?\d[\d,]*(?:\.\d+)? ?(?:%|[kmb]|[KMB]|USD|EGP|EUR)?\s*$/;

function numericCell(text: string): boolean {
  return NUMERIC.test(text.replaceAll('**', ''));
}

/** By column. Blank cells do not speak against a column, but cannot make it numeric. */
export function numericColumns(rows: readonly (readonly string[])[], columns: number): boolean[] {
  return Array.from({ length: columns }, (_, column) => {
    const filled = rows.map((row) => row[column] ?? '').filter((cell) => cell.trim());
    return filled.length > 0 && filled.every(numericCell);
  });
}

export interface DocLayout {
  cover: boolean;
  contents: boolean;
}

export interface Section {
  level: number;
  /** Without marks. */
  text: string;
}

const LONG = { words: 1200, wordsWithSections: 700, sections: 6 };
const SECTIONS_FOR_CONTENTS = 4;

export function layoutFor(
  kind: DocumentKind,
  { words, sections }: { words: number; sections: readonly Section[] },
): DocLayout {
  const chapters = sections.filter(({ level }) => level === 2).length;
  const isLong = words >= LONG.words || (words >= LONG.wordsWithSections && chapters >= LONG.sections);
  const cover = isLong && (kind === 'report' || kind === 'plan');
  return { cover, contents: cover && chapters >= SECTIONS_FOR_CONTENTS };
}

export function dateLine(date: Date, arabic: boolean): string {
  const locale = arabic ? 'ar-EG' : 'en-GB';
  const written = new Intl.DateTimeFormat(locale, { day: 'numeric', month: 'long', year: 'numeric' });
  return orElse(
    () => written.format(date),
    orElse(() => utcDayKey(date.getTime()), ''),
  );
}

const MAX_SLUG = 40;

/** `index` makes it unique. */
export function anchorId(text: string, index: number): string {
  const slug = text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '-')
    .replace(/^-|-$/g, '')
    .slice(0, MAX_SLUG);
  return `s${index}-${slug || 'section'}`;
}
