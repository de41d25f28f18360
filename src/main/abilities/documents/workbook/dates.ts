// Dates in a workbook. A cell holds the number of days since 1900, and only its style says that this is a date.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { attribute, elementsOf, type XmlElement } from '../formats/xml.ts';

/** The formats for dates and times that a workbook does not write down, East Asian ones included. */
const BUILT_IN = [
  [14, 22],
  [27, 36],
  [45, 45],
  [47, 47],
  [50, 58],
] as const;
/** What is no part of a date's pattern: quoted texts, single escaped characters, and colours. */
const NOT_PATTERN = /"[^"]*"|[\\_*]./g;
const IN_BRACKETS = /\[[^\]]*\]/g;
/** "[h]:mm" is a length of time. */
const LENGTH = /\[[hms]+\]/i;

const FIRST_DAY = Date.UTC(1899, 11, 30);
const FIRST_DAY_OF_1904 = Date.UTC(1904, 0, 1);
/** 31 December 9999. */
const LAST_SERIAL = 2_958_466;

/** Gives the date or the time that a cell shows, or null for any other number. */
export type DateReader = (cell: XmlElement, value: number) => string | null;

function isDatePattern(pattern: string): boolean {
  const bare = pattern.replace(NOT_PATTERN, '');
  return !LENGTH.test(bare) && /[dmyhs]/i.test(bare.replace(IN_BRACKETS, ''));
}

function dateText(serial: number, firstDay: number): string {
  const written = new Date(firstDay + Math.round(serial * 1440) * (DAY_MS / 1440)).toISOString();
  const [day, time] = [written.slice(0, 10), written.slice(11, 16)];
  if (serial < 1) return time;
  return time === '00:00' ? day : `${day} ${time}`;
}

/** From the text of the workbook's parts "styles" and "workbook". */
export function dateReader(styles: string, workbook: string): DateReader {
  const own = new Map(
    Array.from(elementsOf(styles, 'numFmt'), (format) => [
      Number(attribute(format, 'numFmtId')),
      isDatePattern(attribute(format, 'formatCode')),
    ]),
  );
  const isDate = (id: number) => own.get(id) ?? BUILT_IN.some(([from, to]) => id >= from && id <= to);
  const [{ content = '' } = {}] = elementsOf(styles, 'cellXfs');
  const dated = Array.from(elementsOf(content, 'xf'), (style) =>
    isDate(Number(attribute(style, 'numFmtId'))),
  );
  const [properties] = elementsOf(workbook, 'workbookPr');
  const isFrom1904 = properties !== undefined && /^(?:1|true)$/.test(attribute(properties, 'date1904'));
  const firstDay = isFrom1904 ? FIRST_DAY_OF_1904 : FIRST_DAY;
  return (cell, value) => {
    const isDated = dated.includes(true) && dated[Number(attribute(cell, 's'))];
    return isDated && value >= 0 && value < LAST_SERIAL ? dateText(value, firstDay) : null;
  };
}
