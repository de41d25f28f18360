// What a person sees of cells beside their values: colours, notes, and which are hidden. A request may speak of "the red ones", or
// of those that are shown.
import { cutText } from '../../../../shared/text/cut.ts';
import { firstOf } from '../../../../shared/text/strings.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { partText } from '../formats/document-package.ts';
import { attribute, elementsOf, textOfAll, type XmlElement } from '../formats/xml.ts';
import { linkedParts, type SheetEntry, type WorkbookLayout } from './package.ts';
import { spansIn } from './moving/column-widths.ts';
import { isHidden, placedCells, placedRows } from './placed-cells.ts';
import { contains, parseRange, rangesOf, type CellPosition } from './references.ts';

const NOTES_SHOWN = 30;
const NOTE_CHARS = 200;
/** Of each colour. */
const PLACES_SHOWN = 24;

/** The colours that older files give by their number, from 8 on. Those before are black, or the first ones once more. */
const PALETTE = [
  '000000 FFFFFF FF0000 00FF00 0000FF FFFF00 FF00FF 00FFFF 800000 008000 000080 808000 800080 008080',
  'C0C0C0 808080 9999FF 993366 FFFFCC CCFFFF 660066 FF8080 0066CC CCCCFF 000080 FF00FF FFFF00 00FFFF',
  '800080 800000 008080 0000FF 00CCFF CCFFFF CCFFCC FFFF99 99CCFF FF99CC CC99FF FFCC99 3366FF 33CCCC',
  '99CC00 FFCC00 FF9900 FF6600 666699 969696 003366 339966 003300 333300 993300 993366 333399 333333',
].flatMap((row) => row.split(' '));
const FIRST_OF_PALETTE = 8;
/** A theme lists its four plain colours in another order than cells number them. */
const PLAIN_COLOURS = [1, 0, 3, 2];

/** Such as "#FFC7CE". Empty for black and white, which nobody speaks of. */
function shownColour(hex: string, tint = 0): string {
  const parts = [0, 2, 4].map((at) => Number.parseInt(hex.slice(at, at + 2), 16));
  const tinted = parts.map((part) => Math.round(tint < 0 ? part * (1 + tint) : part + (255 - part) * tint));
  const written = tinted.map((part) => part.toString(16).padStart(2, '0')).join('');
  return /^(?:000000|ffffff)$/.test(written) ? '' : `#${written.toUpperCase()}`;
}

/** Reads the elements that give a colour: by itself, by its place in the theme or by its number. */
function colourReader(theme: string): (element: XmlElement | undefined) => string {
  const [scheme] = elementsOf(theme, 'clrScheme');
  const themed = Array.from(
    (scheme?.content ?? '').matchAll(/<a:(?:srgbClr\s+val|sysClr\s[^<>]*lastClr)="([\dA-F]{6})"/gi),
    ([, hex = '']) => hex,
  );
  return (element) => {
    if (!element) return '';
    const [own = '', place = '', number = ''] = ['rgb', 'theme', 'indexed'].map((name) =>
      attribute(element, name),
    );
    const known = place
      ? themed[PLAIN_COLOURS[Number(place)] ?? Number(place)]
      : number && PALETTE[Math.max(0, Number(number) - FIRST_OF_PALETTE)];
    const hex = own.slice(-6) || known;
    return hex ? shownColour(hex, Number(attribute(element, 'tint'))) : '';
  };
}

/** For each style of a cell, the colours that it shows, such as "#FFC7CE" and "#FF0000 text". */
function coloursOfStyles(styles: string, theme: string): string[][] {
  const nameOf = colourReader(theme);
  const listOf = (list: string, item: string) => {
    const [{ content = '' } = {}] = elementsOf(styles, list);
    return [...elementsOf(content, item)];
  };
  const grounds = listOf('fills', 'fill').map(({ content }) => {
    const [pattern] = elementsOf(content, 'patternFill');
    const isSolid = pattern && attribute(pattern, 'patternType') === 'solid';
    return isSolid ? nameOf([...elementsOf(content, 'fgColor')][0]) : '';
  });
  const letters = listOf('fonts', 'font').map(({ content }) => nameOf([...elementsOf(content, 'color')][0]));
  return listOf('cellXfs', 'xf').map((style) => {
    const text = letters[Number(attribute(style, 'fontId'))];
    return [grounds[Number(attribute(style, 'fillId'))], text && `${text} text`].filter(
      (name) => !!name,
    ) as string[];
  });
}

const placesOf = (ranges: readonly string[]) => firstOf(ranges, PLACES_SHOWN);

/** Such as "rows 2, 5:7 and columns C". Empty ones are not missed. */
function hiddenIn(xml: string, isAsked: (place: CellPosition) => boolean): string {
  const columns = spansIn(xml).filter(isHidden);
  const rowsFound = new Set<number>();
  const columnsFound = new Set<number>();
  for (const { tag, cells } of placedRows(xml)) {
    const isWhole = isHidden(tag);
    for (const cell of cells) {
      if (!cell.content || !isAsked(cell)) continue;
      if (isWhole) rowsFound.add(cell.row);
      if (columns.some(({ from, to }) => from <= cell.column && cell.column <= to))
        columnsFound.add(cell.column);
    }
  }
  const rows = rangesOf(Array.from(rowsFound, (row) => ({ column: 1, row })));
  const across = rangesOf(
    [...columnsFound].sort((one, other) => one - other).map((column) => ({ column, row: 1 })),
  );
  return [
    rows.length > 0 && `rows ${placesOf(rows.map((range) => range.replace(/[A-Z]/g, '')))}`,
    across.length > 0 && `columns ${placesOf(across.map((range) => range.replace(/\d/g, '')))}`,
  ]
    .filter(Boolean)
    .join(' and ');
}

function coloursIn(
  parts: readonly ArchivePart[],
  { styles }: WorkbookLayout,
  { path }: SheetEntry,
  isAsked: (place: CellPosition) => boolean,
): string {
  const theme = parts.find(({ name }) => /theme\/theme\d*\.xml$/.test(name))?.data.toString('utf8') ?? '';
  const colours = coloursOfStyles(partText(parts, styles), theme);
  const found = new Map<string, CellPosition[]>();
  for (const cell of placedCells(partText(parts, path))) {
    const own = isAsked(cell) ? colours[Number(attribute(cell.tag, 's'))] : undefined;
    for (const colour of own ?? []) {
      // The colour of letters is not seen in an empty cell.
      if (colour.endsWith(' text') && !cell.content) continue;
      found.set(colour, [...(found.get(colour) ?? []), { column: cell.column, row: cell.row }]);
    }
  }
  const named = Array.from(found, ([colour, cells]) => `${colour} ${placesOf(rangesOf(cells))}`);
  return [...named, ...rulesIn(partText(parts, path), isAsked)].join('; ');
}

/** Colours that follow the values, such as those above 8. */
function rulesIn(xml: string, isAsked: (place: CellPosition) => boolean): string[] {
  return Array.from(elementsOf(xml, 'conditionalFormatting')).flatMap((format) => {
    const places = attribute(format, 'sqref');
    const first = parseRange(places.split(' ')[0] ?? '');
    if (!first || !(isAsked(first.from) || isAsked(first.to))) return [];
    const rules = Array.from(elementsOf(format.content, 'cfRule'), (rule) =>
      [attribute(rule, 'operator') || attribute(rule, 'type'), textOfAll(rule.content, 'formula')]
        .filter(Boolean)
        .join(' '),
    );
    return `by a rule ${places} (${cutText(rules.join(', '), NOTE_CHARS)})`;
  });
}

function notesIn(
  parts: readonly ArchivePart[],
  { path }: SheetEntry,
  isAsked: (place: CellPosition) => boolean,
): string {
  const notes = new Map<string, string[]>();
  const linked = linkedParts(parts, path).filter((part) => /comment/i.test(part) && part.endsWith('.xml'));
  // A thread of comments is also written down as a single one, for older programs.
  const answers = linked.flatMap((part) => [...elementsOf(partText(parts, part), 'threadedComment')]);
  const single = linked.flatMap((part) => [...elementsOf(partText(parts, part), 'comment')]);
  const threads = new Set(answers.map((each) => attribute(each, 'ref')));
  for (const comment of [...answers, ...single.filter((each) => !threads.has(attribute(each, 'ref')))]) {
    const ref = attribute(comment, 'ref');
    const place = parseRange(ref)?.from;
    // An answer has its words in its "text", and a single comment in pieces inside that.
    const text = textOfAll(comment.content, 't') || textOfAll(comment.content, 'text');
    if (place && isAsked(place) && text.trim())
      notes.set(ref, [...(notes.get(ref) ?? []), text.replace(/\s+/g, ' ').trim()]);
  }
  const written = Array.from(notes, ([ref, texts]) => `${ref} "${cutText(texts.join(' / '), NOTE_CHARS)}"`);
  return firstOf(written, NOTES_SHOWN, '; ');
}

/** Of a range such as "A1:H40", or of the whole sheet when it is none. */
export function marksIn(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  range: string,
): { colours: string; notes: string; hidden: string } {
  const area = parseRange(range);
  const isAsked = (place: CellPosition) => !area || contains(area, place);
  return {
    colours: coloursIn(parts, layout, sheet, isAsked),
    notes: notesIn(parts, sheet, isAsked),
    hidden: hiddenIn(partText(parts, sheet.path), isAsked),
  };
}
