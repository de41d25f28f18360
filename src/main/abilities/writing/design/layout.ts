// How a document is laid out: its first pages, its date and its anchors.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import type { DocumentKind } from './kinds.ts';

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

export function dateLine(date: Date, locale: string): string {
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
