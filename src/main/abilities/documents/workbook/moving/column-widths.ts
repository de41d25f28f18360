// How wide a sheet's columns are, and how their empty cells look. Neighbours that are alike share one entry.
import { attribute, elementsOf } from '../../formats/xml.ts';

const COLUMNS = /(<((?:\w+:)?cols)(?:\s[^<>]*)?>)(.*?)<\/\2>/s;
const PLACE = /\s(?:min|max)\s*=\s*(?:"[^"]*"|'[^']*')/g;

interface ColumnSpan {
  from: number;
  to: number;
  /** Its other attributes, as they are written. */
  attributes: string;
}

export const spansIn = (xml: string): ColumnSpan[] =>
  Array.from(elementsOf(xml, 'col'), (column) => ({
    from: Number(attribute(column, 'min')),
    to: Number(attribute(column, 'max')),
    attributes: ` ${column.attributes}`.replace(PLACE, ''),
  }));

/** The same spans, of which none runs on into a column from the one before it. */
export const parted = (spans: readonly ColumnSpan[], column: number): ColumnSpan[] =>
  spans.flatMap((span) =>
    span.from < column && span.to >= column
      ? [
          { ...span, to: column - 1 },
          { ...span, from: column },
        ]
      : span,
  );

/** The sheet with the spans that `change` makes of its own. */
export function withColumnSpans(
  xml: string,
  change: (spans: readonly ColumnSpan[]) => readonly ColumnSpan[],
): string {
  const given = COLUMNS.test(xml)
    ? xml
    : xml.replace(/<((?:\w+:)?)sheetData(?=[\s/>])/, '<$1cols></$1cols>$&');
  return given.replace(COLUMNS, (_, opening: string, name: string, content: string) => {
    const written = change(spansIn(content))
      .toSorted((one, other) => one.from - other.from)
      .map(({ from, to, attributes }) => `<${name.slice(0, -1)} min="${from}" max="${to}"${attributes}/>`);
    return written.length > 0 ? `${opening}${written.join('')}</${name}>` : '';
  });
}
