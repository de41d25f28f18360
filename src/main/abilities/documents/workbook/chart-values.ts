// A chart stores what its cells hold, and previews draw it from that. These values follow a change of the cells, as far as the
// stored ones were those of its cells before: a chart that leaves out hidden rows, say, is left to the spreadsheet program.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { listNote } from '../../../../shared/text/strings.ts';
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { partText } from '../formats/document-package.ts';
import { decodeEntities, elementsOf } from '../formats/xml.ts';
import { bookOf } from './formulas/book.ts';
import type { CellValue } from './cells.ts';
import { sheetsTaken } from './formulas/dependence.ts';
import { parseFormula } from './formulas/formula.ts';
import { type WorkbookLayout } from './package.ts';
import { placesIn, sizeOf } from './references.ts';

const CHART = /\/charts\/chart\d*\.xml$/;
const STORED =
  /<((?:\w+:)?)(num|str)Ref>\s*<\1f>([^<]*)<\/\1f>[^]*?(<\1ptCount\s[^<>]*\/>(?:\s*<\1pt\s[^]*?<\/\1pt>)*)[^]*?<\/\1\2Ref>/g;
const MOST_CELLS = 10_000;
const TOLD = 5;

/** Gives the values of a range that names its sheet, and null for any other formula. */
function readerOf(parts: readonly ArchivePart[], layout: WorkbookLayout) {
  const { sheets, valueAt } = bookOf(parts, layout);
  const names = sheets.map(({ name }) => name);
  return (formula: string): CellValue[] | null => {
    const taken = parseFormula(formula);
    if (taken.kind !== 'cells' || !taken.sheet || sizeOf(taken.range) > MOST_CELLS) return null;
    const [sheet] = sheetsTaken(taken, 0, names) ?? [];
    return sheet === undefined
      ? null
      : Array.from(placesIn(taken.range), (place) => valueAt({ ...place, sheet }));
  };
}

function pointsXml(prefix: string, values: readonly CellValue[]): string {
  const points = values.map((value, index) => {
    const text = escapeXml(String(value ?? ''));
    return text && `<${prefix}pt idx="${index}"><${prefix}v>${text}</${prefix}v></${prefix}pt>`;
  });
  return `<${prefix}ptCount val="${values.length}"/>${points.join('')}`;
}

export function withChartValues(
  before: readonly ArchivePart[],
  after: readonly ArchivePart[],
  layout: WorkbookLayout,
): readonly ArchivePart[] {
  const charts = after.filter(({ name }) => CHART.test(name));
  if (charts.length === 0) return after;
  const [old, now] = [readerOf(before, layout), readerOf(after, layout)];
  let parts = after;
  for (const { name, data } of charts) {
    const formulas = Array.from(partText(before, name).matchAll(STORED), ([, , , formula = '']) => formula);
    let place = 0;
    const changed = data
      .toString('utf8')
      .replace(STORED, (written, prefix: string, _: string, formula: string, stored: string) => {
        const was = old(decodeEntities(formulas[place++] ?? ''));
        const is = now(decodeEntities(formula));
        if (!was || !is) return written;
        const compact = stored.replace(/>\s+</g, '><');
        return pointsXml(prefix, was) === compact
          ? written.replace(stored, () => pointsXml(prefix, is))
          : written;
      });
    if (changed !== data.toString('utf8')) parts = putPart(parts, name, Buffer.from(changed));
  }
  return parts;
}

/** How many cells each of a chart's ranges has. */
const sizesIn = (chart: string): number[] =>
  Array.from(elementsOf(chart, 'f'), ({ content }) => {
    const taken = parseFormula(decodeEntities(content));
    return taken.kind === 'cells' ? sizeOf(taken.range) : 0;
  });

function titleOf(chart: string): string {
  // Those of the axes come later.
  const [title] = elementsOf(chart.split(/<(?:\w+:)?plotArea[\s>]/, 1)[0] ?? '', 'title');
  const written = title ? [...elementsOf(title.content, 't'), ...elementsOf(title.content, 'v')] : [];
  return written.map(({ content }) => decodeEntities(content)).join('');
}

/** The charts that show more cells than before, and those that a new sheet has of the one that it is like. No cell shows either. */
export function chartsNote(before: readonly ArchivePart[], after: readonly ArchivePart[]): string[] {
  const charts = after.filter(({ name }) => CHART.test(name));
  const isLonger = ({ name }: ArchivePart) => {
    const sizes = sizesIn(partText(before, name));
    return sizesIn(partText(after, name)).some((size, at) => size > (sizes[at] ?? size));
  };
  const titles = (named: readonly ArchivePart[]) =>
    named.map(({ name }) => `"${titleOf(partText(after, name)) || 'without a title'}"`);
  const copies = charts.filter(({ name }) => !findPart(before, name));
  return [
    ...listNote('Charts that now show the new cells too', titles(charts.filter(isLonger)), TOLD),
    ...listNote('The new sheet also has a copy of these charts, so say it', titles(copies), TOLD),
  ];
}
