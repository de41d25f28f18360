// Reads what the model asks of Word into a request.
import { asList, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { flag, num, str } from '../../../agent/tools/arguments.ts';
import type { CellsToSwap } from '../../documents/formats/word-cells.ts';
import type { TextFormat } from '../../documents/formats/word-letters.ts';
import type { TableCell } from '../../documents/formats/word-places.ts';
import type { PartToRemove } from '../../documents/formats/word-remove.ts';
import type { SuggestionsToSettle } from '../../documents/formats/word-suggestions.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { saveTarget } from '../outcomes.ts';
import { firstCell } from '../script/ranges.ts';
import { withBreaks } from './word-text.ts';
import type { PlaceToFormat, WordParagraph, WordRequest } from './word-actions.ts';

const QUOTED_CHARS = 60;

function paragraphOf(given: unknown): WordParagraph {
  if (!isRecord(given)) return { text: str(given) };
  const style = str(given.style);
  const like = str(given.like);
  const bold = flag(given.bold);
  return {
    text: str(given.text),
    ...(style && { style }),
    ...(like && { like }),
    ...(bold !== undefined && { bold }),
  };
}

export function paragraphsIn({ paragraphs, text }: UnknownRecord): WordParagraph[] {
  const given = Array.isArray(paragraphs) ? paragraphs : str(text).split(/(?:\r?\n){2,}/);
  return given.map(paragraphOf).filter((paragraph) => paragraph.text.trim());
}

export const rowsIn = ({ rows }: UnknownRecord): string[][] =>
  asList(rows)
    .filter((row) => Array.isArray(row))
    .map((row) => row.map((cell) => withBreaks(str(cell))));

/** Words of the row that new ones stand below, or above. */
export function rowPlaceIn({ after, before }: UnknownRecord): { after: string; before: string } {
  const place = { after: str(after), before: str(before) };
  if (place.after && place.before) throw new Error('give either "after" or "before", words of one row');
  return place;
}

/** What is replaced, and by what. */
export const textsIn = (args: UnknownRecord): { find: string; replace: string } => ({
  find: withBreaks(str(args.find)).replaceAll('\v', '\n'),
  replace: withBreaks(str(args.replace)),
});

export const casesIn = ({ matchCase }: UnknownRecord): boolean | undefined =>
  typeof matchCase === 'boolean' ? matchCase : undefined;

function tableCell(written: string, table: unknown): TableCell {
  const place = firstCell(written);
  if (!place) throw new Error(`"${written}" is no cell like C4`);
  return { table: Math.max(1, Math.round(num(table, 1))), ...place };
}

/** Two cells of one table. */
export function cellsToSwap({ cell, with: other, table }: UnknownRecord): CellsToSwap {
  return { cell: tableCell(str(cell), table), other: tableCell(str(other), table) };
}

/** The one cell of a table that is meant: "C4", of the first table unless another is named. */
export function cellIn({ cell, table, after }: UnknownRecord): TableCell | undefined {
  if (str(after))
    throw new Error(
      '"after" is for "append" and "table"; to change one cell of a table alone, give "cell", such as "C4"',
    );
  return str(cell) ? tableCell(str(cell), table) : undefined;
}

/** All but a picture by its words. */
export function partToRemove(args: UnknownRecord): PartToRemove {
  const part = {
    row: str(args.row),
    paragraph: str(args.paragraph),
    comment: str(args.comment),
    picture: Math.max(0, Math.round(num(args.picture, 0))),
  };
  if (Object.values(part).filter(Boolean).length !== 1)
    throw new Error(
      'give one of "paragraph", "row" and "comment", each by words of it, or "picture", its number in "read"',
    );
  return part;
}

export function nameOfPart({ row, paragraph, comment, picture }: PartToRemove): string {
  if (picture) return `picture ${picture}`;
  const kind = (row && 'row') || (paragraph && 'paragraph') || 'comment';
  return `the ${kind} "${cutText(row || paragraph || comment, QUOTED_CHARS)}"`;
}

/** Whose tracked changes are accepted or rejected, and which. */
export const suggestionsIn = (action: string, { author, find }: UnknownRecord): SuggestionsToSettle => ({
  accept: action === 'accept',
  author: str(author),
  find: str(find),
});

/** The words to format, or all of the document. */
export const placeToFormat = ({ find, all }: UnknownRecord): PlaceToFormat => ({
  find: str(find),
  all: all === true,
});

export function formatIn(args: UnknownRecord): TextFormat {
  return {
    bold: flag(args.bold),
    italic: flag(args.italic),
    size: args.size == null ? undefined : num(args.size, NaN),
    font: str(args.font),
    color: str(args.color),
    highlight: args.highlight === true,
  };
}

/** Throws for an action that is none, and for a target that may not be written. */
export function wordRequest(action: string, path: string, args: UnknownRecord): WordRequest {
  switch (action) {
    case 'read':
      return { action, path, from: num(args.from, 1) };
    case 'append':
      return { action, path, paragraphs: paragraphsIn(args), after: str(args.after) };
    case 'create':
      return { action, path, paragraphs: paragraphsIn(args) };
    case 'replace':
      return {
        action,
        path,
        ...textsIn(args),
        matchCase: casesIn(args),
        cell: cellIn(args),
      };
    case 'table':
      return {
        action,
        path,
        rows: rowsIn(args),
        ...rowPlaceIn(args),
        style: str(args.style),
        headerBold: args.headerBold !== false,
      };
    case 'swap':
      return { action, path, ...cellsToSwap(args) };
    case 'remove':
      return { action, path, ...partToRemove(args) };
    case 'accept':
    case 'reject':
      return { action, path, ...suggestionsIn(action, args) };
    case 'format':
      return { action, path, ...placeToFormat(args), ...formatIn(args) };
    case 'save':
      return { action, path, as: saveTarget(args) };
    default:
      throw new Error(
        '"action" is read, append, replace, swap, table, remove, format, accept, reject, create or save.',
      );
  }
}
