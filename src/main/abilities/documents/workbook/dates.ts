// Dates in a workbook. A cell holds the number of days since 1900, and only its style says that this is a date.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { attribute, elementsOf, type XmlElement } from '../formats/xml.ts';
import type { CellValue } from './cells.ts';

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

/** A sheet counts its days from here. */
export const FIRST_DAY = Date.UTC(1899, 11, 30);
const FIRST_DAY_OF_1904 = Date.UTC(1904, 0, 1);
/** 31 December 9999. */
const LAST_SERIAL = 2_958_466;
/** A day, a time, or both. */
const AS_SHOWN = /^(?=\d)(\d{4}-\d\d-\d\d)?(?:(?:^| )(\d\d:\d\d))?$/;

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

type Cell = Pick<XmlElement, 'attributes'>;

/** Tells dates from other numbers by the cells' styles. */
export class DateCells {
  /** By the number of a style. */
  readonly #isDated: readonly boolean[];
  readonly #firstDay: number;

  /** From the text of the workbook's parts "styles" and "workbook". */
  constructor(styles: string, workbook: string) {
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
    this.#isDated = dated.includes(true) ? dated : [];
    const [properties] = elementsOf(workbook, 'workbookPr');
    const isFrom1904 = properties !== undefined && /^(?:1|true)$/.test(attribute(properties, 'date1904'));
    this.#firstDay = isFrom1904 ? FIRST_DAY_OF_1904 : FIRST_DAY;
  }

  #holds(cell: Cell): boolean {
    return this.#isDated.length > 0 && this.#isDated[Number(attribute(cell, 's'))] === true;
  }

  /** The date or the time in place of its number. */
  shown(cell: Cell, value: CellValue): CellValue {
    const isDate = typeof value === 'number' && value >= 0 && value < LAST_SERIAL && this.#holds(cell);
    return isDate ? dateText(value, this.#firstDay) : value;
  }

  /** The number in place of a date or a time that is written as `shown` gives it. */
  stored(cell: Cell, value: CellValue): CellValue {
    const [written, day, time = '00:00'] = (typeof value === 'string' && AS_SHOWN.exec(value)) || [];
    if (!written) return value;
    const ms = day ? Date.parse(`${day}T${time}Z`) - this.#firstDay : Date.parse(`1970-01-01T${time}Z`);
    const serial = ms / DAY_MS;
    // Only what reads the same afterwards: other cells hold no dates, and February has no 31st.
    return this.shown(cell, serial) === value ? serial : value;
  }
}
