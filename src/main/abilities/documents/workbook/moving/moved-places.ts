// What names cells outside of formulas when rows or columns come or go: joined cells, formats, filters, comments, drawings.
// What stood only in lines that are gone goes with them.
import { parted, withColumnSpans } from './column-widths.ts';
import { lastOf, movedLine, movedRange, movedSpan, type LineChange } from './moved-references.ts';
import { parseRange } from '../references.ts';

const TAG_WITH_PLACE =
  /<((?:\w+:)?\w+)(?=\s)[^<>]*\s(?:ref|sqref|activeCell|topLeftCell)="[^<>]*>|(?<=<xm:sqref>)[^<]*/g;
const PLACE = /\s(ref|sqref|activeCell|topLeftCell)="([^"]*)"/g;
/** What stays as large as it is when lines are put in right behind. */
const NEVER_GROWS = /(?:mergeCell|hyperlink|selection|omment|pane|f)$/;
/** They have a heading for each column, and so take only those that are put in between theirs. */
const NAMES_COLUMNS = /(?:table|autoFilter|sort\w+)$/;
/** They say where the person was, and do without a place. */
const VIEW = /(?:selection|pane|sheetView)$/;
/** Only an element that has lost its cells has an empty place. */
const WITHOUT_PLACE = /<((?:\w+:)?\w+)(?=\s)[^<>]*\s(?:ref|sqref)=""[^<>]*(?:(?<=\/)>|>.*?<\/\1>)/gs;
const EXTENSION_WITHOUT_PLACE =
  /<(x14:(?:conditionalFormatting|dataValidation|sparkline))(?=[\s>])(?:(?!<\/\1>).)*<xm:sqref><\/xm:sqref>(?:(?!<\/\1>).)*<\/\1>/gs;
const LIST =
  /<((?:\w+:)?(?:mergeCell|dataValidation|hyperlink|protectedRange|ignoredError|conditionalFormatting|sparkline))s(\s[^<>]*)?>(.*?)<\/\1s>/gs;
const EMPTY_SPARKLINES =
  /<x14:sparklineGroup[\s>](?:(?!<x14:sparkline[\s>]|<\/x14:sparklineGroup>).)*<\/x14:sparklineGroup>/gs;

/** A list that has become empty may not stay, and one that says how many it has says it anew. */
function withListsCounted(xml: string): string {
  const counted = xml.replace(LIST, (_, item: string, attributes = '', content: string) => {
    const left = Array.from(content.matchAll(new RegExp(`<${item}[\\s>]`, 'g'))).length;
    if (left === 0) return '';
    return `<${item}s${attributes.replace(/(\scount=")\d+/, `$1${left}`)}>${content}</${item}s>`;
  });
  return counted
    .replace(EMPTY_SPARKLINES, '')
    .replace(/<x14:sparklineGroups(?:\s[^<>]*)?><\/x14:sparklineGroups>/g, '');
}

const isOneCell = (cells: string) => new Set(cells.split(':')).size === 1;

/** A filter counts its columns from its own first one. */
function withFilterColumns(xml: string, change: LineChange): string {
  if (change.axis === 'row') return xml;
  return xml.replace(
    /<((?:\w+:)?autoFilter)\s[^<>]*ref="([^"]*)"[^<>]*(?<!\/)>.*?<\/\1>/gs,
    (written, _: string, ref: string) => {
      const start = parseRange(ref)?.from.column ?? 1;
      const begins = movedLine(start, change) ?? change.first;
      return written.replace(
        /<((?:\w+:)?filterColumn)(\s[^<>]*\bcolId=")(\d+)("[^<>]*(?:(?<=\/)>|>.*?<\/\1>))/gs,
        (__, name: string, before: string, id: string, after: string) => {
          const moved = movedLine(start + Number(id), change);
          return moved === null ? '' : `<${name}${before}${moved - begins}${after}`;
        },
      );
    },
  );
}

export function withPlaces(xml: string, change: LineChange): string {
  const moved = (cells: string, tag: string) => {
    const isList = change.axis === 'column' && NAMES_COLUMNS.test(tag);
    const places = cells.split(' ').flatMap((each) => {
      const place = movedRange(each, change, !(NEVER_GROWS.test(tag) || isList));
      return place === null || (tag.endsWith('mergeCell') && isOneCell(place)) ? [] : [place];
    });
    return places.join(' ');
  };
  const placed = withFilterColumns(xml, change).replace(TAG_WITH_PLACE, (written, tag?: string) => {
    if (!tag) return moved(written, 'sqref');
    return written.replace(PLACE, (_, name: string, cells: string) => {
      const place = moved(cells, tag);
      if (!place && VIEW.test(tag)) return '';
      return ` ${name}="${place || (tag.endsWith('dimension') ? 'A1' : '')}"`;
    });
  });
  if (!change.isRemoval) return placed;
  return withListsCounted(placed.replace(WITHOUT_PLACE, '').replace(EXTENSION_WITHOUT_PLACE, ''));
}

/** Where a page ends: each says after which row or column. */
export function withPageBreaks(xml: string, change: LineChange): string {
  const list = new RegExp(`<((?:\\w+:)?${change.axis === 'row' ? 'row' : 'col'}Breaks)[\\s>].*?</\\1>`, 's');
  return xml.replace(list, (breaks) =>
    breaks.replace(/(<(?:\w+:)?brk\s[^<>]*\bid=")(\d+)/g, (_, before: string, id: string) => {
      return before + (movedLine(Number(id), change) ?? Math.max(1, change.first - 1));
    }),
  );
}

/** How wide each column is, and how its empty cells look. New ones are like the column `like`. */
export function withWidths(xml: string, change: LineChange, like: number): string {
  if (change.axis === 'row') return xml;
  return withColumnSpans(xml, (columns) => {
    const { first, count, isRemoval } = change;
    const own = columns.find(({ from, to }) => from <= like && like <= to);
    const pieces = isRemoval ? columns : parted(columns, first);
    const moved = pieces.flatMap(({ from, to, attributes }) => {
      const span = movedSpan(from, to, change);
      return span ? { from: span[0], to: Math.min(span[1], lastOf(change)), attributes } : [];
    });
    if (own && !isRemoval)
      moved.push({
        from: first,
        to: first + count - 1,
        attributes: own.attributes.replace(/\shidden="[^"]*"/, ''),
      });
    return moved.filter(({ from, to }) => from <= to);
  });
}

/** A drawing counts from 0. One whose place is gone stands at the next. */
export function withAnchors(xml: string, change: LineChange): string {
  const { axis, first } = change;
  const moved = (line: string) => String((movedLine(Number(line) + 1, change) ?? first) - 1);
  const isGone = (line: string | undefined) =>
    line !== undefined && movedLine(Number(line) + 1, change) === null;
  const tag = axis === 'row' ? '[Rr]ow' : '[Cc]ol(?:umn)?';
  // The box of a comment goes with its cell.
  const own = axis === 'row' ? /<x:Row>(\d+)</ : /<x:Column>(\d+)</;
  return xml
    .replace(/<v:shape\s(?:(?!<\/v:shape>).)*<\/v:shape>/gs, (shape) =>
      isGone(own.exec(shape)?.[1]) ? '' : shape,
    )
    .replace(
      new RegExp(String.raw`(<((?:\w+:)?${tag})>)(\d+)(?=<\/\2>)`, 'g'),
      (_, opening: string, __, line: string) => opening + moved(line),
    )
    .replace(/(?<=<x:Anchor>)[^<]*/g, (anchor) =>
      anchor
        .split(',')
        .map((part, at) => (at % 4 === (axis === 'row' ? 2 : 0) ? ` ${moved(part.trim())}` : part))
        .join(','),
    );
}
