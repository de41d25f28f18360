// Brings the stored results of a workbook's formulas up to date after some of its cells have changed. Only formulas that
// take these cells are touched. A result is stored only where the calculation also agreed with the file before the change;
// elsewhere the stored one goes, and the spreadsheet program calculates it when it opens the file.
import { lazy } from '../../../../../shared/basics/lazy.ts';
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import { putPart } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { bookOf, type Book } from './book.ts';
import { calculate, type Results } from './calculate.ts';
import { calculatedOnOpening, isOutOfDate } from './calculation-setting.ts';
import { resultType, type CellValue } from '../cells.ts';
import { cellsOf, spread, type BookPosition, type PlacedFormula } from './dependence.ts';
import { cellsNamed } from './formula.ts';
import { type WorkbookLayout } from '../package.ts';
import { allCells, prefixOf } from '../placed-cells.ts';
import { partText, withPartChanged } from '../../formats/document-package.ts';
import { spliced } from '../../formats/xml.ts';

const TOLERANCE = 1e-9;
/** What comes of these is another each day. */
const VOLATILE = /\b(?:TODAY|NOW|RAND\w*)\(/i;

function isSame(one: CellValue, other: CellValue): boolean {
  if (typeof one !== 'number' || typeof other !== 'number') return one === other;
  return Math.abs(one - other) <= TOLERANCE * Math.max(1, Math.abs(one), Math.abs(other));
}

const namesOf = ({ sheets }: Book) => sheets.map(({ name }) => name);

/** The results of some formulas. Others count as what the file says; without that, or left out by subtotals, they are calculated. */
function resultsOf(book: Book, isWanted: (formula: PlacedFormula) => boolean): Promise<Results> {
  const isTaken = (formula: PlacedFormula) =>
    isWanted(formula) || book.valueAt(formula) === null || /\bSUBTOTAL\(/i.test(formula.text);
  return calculate(book.sheets, book.formulas.filter(isTaken));
}

/** The formulas whose stored results the calculation does not come to. */
async function doubted(
  before: Book,
  isWanted: (formula: PlacedFormula) => boolean,
): Promise<readonly PlacedFormula[]> {
  const results = await resultsOf(before, isWanted);
  const volatile = cellsOf(before.formulas.filter(({ text }) => VOLATILE.test(text)));
  spread(volatile, before.formulas, namesOf(before), cellsNamed);
  return before.formulas.filter((formula) => {
    const held = before.valueAt(formula);
    const isSure = held === null || isSame(held, results[formula.sheet]?.get(formula.ref) ?? null);
    return !isSure && isWanted(formula) && !volatile.has(formula);
  });
}

const STORED = /<(?:\w+:)?v(?:\s[^<>]*)?(?:\/>|>[^<]*<\/(?:\w+:)?v>)/g;

/** Puts results in the place of those that the formulas had. Null takes one away. */
function withResults(xml: string, results: ReadonlyMap<string, CellValue>): string {
  const splices = allCells(xml).flatMap(({ ref, tag, content, start, end }) => {
    const value = results.get(ref);
    if (value === undefined) return [];
    const prefix = prefixOf(tag);
    const result = escapeXml(String(typeof value === 'boolean' ? Number(value) : value));
    const stored = value === null ? '' : `<${prefix}v>${result}</${prefix}v>`;
    const attributes = ` ${tag.attributes}`.replace(/\st\s*=\s*(?:"[^"]*"|'[^']*')/, '') + resultType(value);
    const text = `<${prefix}c${attributes}>${content.replace(STORED, '')}${stored}</${prefix}c>`;
    return [{ start, end, text }];
  });
  return spliced(xml, splices);
}

const FORMULA = /<(?:\w+:)?f[\s/>]/;

/** What a file held before its change, and where each of its cells lies since then. */
export interface Origin {
  parts: readonly ArchivePart[];
  follow?: (place: BookPosition) => BookPosition | null;
  /** Those that lie nowhere any more. */
  gone?: readonly BookPosition[];
}

/** `places` are the cells that have changed. */
export async function recalculated(
  { parts: before, follow = (place) => place, gone = [] }: Origin,
  after: readonly ArchivePart[],
  layout: WorkbookLayout,
  places: readonly BookPosition[],
): Promise<readonly ArchivePart[]> {
  if (!layout.sheets.some(({ path }) => FORMULA.test(partText(after, path)))) return after;
  const workbook = partText(after, layout.workbook);
  const book = bookOf(after, layout);
  const old = lazy(() => bookOf(before, layout));
  const tookGone = gone.length > 0 && spread(cellsOf(gone), old().formulas, namesOf(old()));
  const bereft = tookGone ? old().formulas.filter((formula) => tookGone.has(formula)) : [];
  // An earlier change may have left results that are none.
  const isStale = isOutOfDate(workbook);
  const open = [
    ...places,
    ...bereft.flatMap((each) => follow(each) ?? []),
    ...(isStale ? book.formulas : []),
  ];
  const reached = spread(cellsOf(open), book.formulas, namesOf(book));
  const formulas = book.formulas.filter((formula) => reached.has(formula));
  if (formulas.length === 0) return after;

  const changed = cellsOf(places);
  const isOther = (formula: PlacedFormula) => {
    const at = follow(formula);
    return at !== null && reached.has(at) && !changed.has(at);
  };
  const unsure = cellsOf(
    isStale ? [] : (await doubted(old(), isOther)).flatMap((formula) => follow(formula) ?? []),
  );
  spread(unsure, formulas, namesOf(book), cellsNamed);
  const results = await resultsOf(book, (formula) => reached.has(formula));
  let parts = putPart(after, layout.workbook, Buffer.from(calculatedOnOpening(workbook)));
  for (const [sheet, { path }] of layout.sheets.entries()) {
    const news = new Map<string, CellValue>();
    for (const formula of formulas.filter((each) => each.sheet === sheet)) {
      const { ref } = formula;
      const value = unsure.has(formula) ? null : (results[sheet]?.get(ref) ?? null);
      if (!isSame(value, book.valueAt(formula))) news.set(ref, value);
    }
    if (news.size > 0) parts = withPartChanged(parts, path, (xml) => withResults(xml, news));
  }
  return parts;
}
