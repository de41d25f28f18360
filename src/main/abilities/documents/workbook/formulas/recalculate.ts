// Brings the stored results of a workbook's formulas up to date after some of its cells have changed. Only formulas that
// take these cells are touched. A result is stored only where the calculation also agreed with the file before the change;
// elsewhere the stored one goes, and the spreadsheet program calculates it when it opens the file.
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import { putPart } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { bookOf, type Book } from './book.ts';
import { calculate, type Results } from './calculate.ts';
import { calculatedOnOpening, isOutOfDate } from './calculation-setting.ts';
import { resultType, type CellRead, type CellValue } from '../cells.ts';
import { CellSet, spread, type BookPosition, type PlacedFormula } from './dependence.ts';
import { type WorkbookLayout } from '../package.ts';
import { allCells, prefixOf } from '../placed-cells.ts';
import { partText, withPartChanged } from '../../formats/document-package.ts';
import { spliced } from '../../formats/xml.ts';

const TOLERANCE = 1e-9;

function isSame(one: CellValue, other: CellValue): boolean {
  if (typeof one !== 'number' || typeof other !== 'number') return one === other;
  return Math.abs(one - other) <= TOLERANCE * Math.max(1, Math.abs(one), Math.abs(other));
}

const valuesBySheet = ({ sheets }: Book) =>
  sheets.map(({ cells }) => new Map(cells.map((cell): [string, CellRead] => [cell.ref, cell])));

/** The results of some formulas. Others count as what the file says, or are calculated too where it says nothing. */
function resultsOf(book: Book, isWanted: (formula: PlacedFormula) => boolean): Promise<Results> {
  const stored = valuesBySheet(book);
  const isOpen = ({ sheet, ref }: PlacedFormula) => (stored[sheet]?.get(ref)?.value ?? null) === null;
  return calculate(
    book.sheets,
    book.formulas.filter((formula) => isWanted(formula) || isOpen(formula)),
  );
}

/** The formulas whose stored results the calculation does not come to. */
async function doubted(before: Book, isWanted: (formula: PlacedFormula) => boolean): Promise<CellSet> {
  const results = await resultsOf(before, isWanted);
  const stored = valuesBySheet(before);
  const differing = new CellSet();
  for (const formula of before.formulas.filter(isWanted)) {
    const held = stored[formula.sheet]?.get(formula.ref)?.value ?? null;
    if (held !== null && !isSame(held, results[formula.sheet]?.get(formula.ref) ?? null))
      differing.add(formula);
  }
  return differing;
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

export async function recalculated(
  before: readonly ArchivePart[],
  after: readonly ArchivePart[],
  layout: WorkbookLayout,
  places: readonly BookPosition[],
): Promise<readonly ArchivePart[]> {
  if (!layout.sheets.some(({ path }) => FORMULA.test(partText(after, path)))) return after;
  const changed = new CellSet();
  for (const place of places) changed.add(place);
  const reached = new CellSet();
  for (const place of places) reached.add(place);
  const book = bookOf(after, layout);
  const names = book.sheets.map(({ name }) => name);
  const workbook = partText(after, layout.workbook);
  // An earlier change may have left results that are none.
  const isStale = isOutOfDate(workbook);
  if (isStale) for (const formula of book.formulas) reached.add(formula);
  spread(reached, book.formulas, names);
  const formulas = book.formulas.filter((formula) => reached.has(formula));
  if (formulas.length === 0) return after;

  const unsure = isStale
    ? new CellSet()
    : await doubted(bookOf(before, layout), (formula) => reached.has(formula) && !changed.has(formula));
  spread(unsure, formulas, names);
  const results = await resultsOf(book, (formula) => reached.has(formula));
  const held = valuesBySheet(book);
  let parts = putPart(after, layout.workbook, Buffer.from(calculatedOnOpening(workbook)));
  for (const [sheet, { path }] of layout.sheets.entries()) {
    const news = new Map<string, CellValue>();
    for (const formula of formulas.filter((each) => each.sheet === sheet)) {
      const { ref } = formula;
      const value = unsure.has(formula) ? null : (results[sheet]?.get(ref) ?? null);
      if (!isSame(value, held[sheet]?.get(ref)?.value ?? null)) news.set(ref, value);
    }
    if (news.size > 0) parts = withPartChanged(parts, path, (xml) => withResults(xml, news));
  }
  return parts;
}
