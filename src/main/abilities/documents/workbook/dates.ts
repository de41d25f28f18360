// Dates in a workbook. A cell holds the number of days since 1900, and only its style says that this is a date.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { attribute, elementsOf, type XmlElement } from '../formats/xml.ts';
import { CellStyles, GENERAL } from './cell-styles.ts';
import type { CellValue } from './cells.ts';

/** What is no part of a date's pattern: quoted texts, single escaped characters, and colours. */
const NOT_PATTERN = /"[^"]*"|[\\_*]./g;
const IN_BRACKETS = /\[[^\]]*\]/g;
/** "[h]:mm" is a length of time. */
const LENGTH = /\[[hms]+\]/i;

/** A sheet counts its days from here. */
export const FIRST_DAY = Date.UTC(1899, 11, 30);
/** 1 March 1900. Excel has no days before 1900, and counts one in that February that never was. */
export const FIRST_SURE = 61;
const FIRST_DAY_OF_1904 = Date.UTC(1904, 0, 1);
/** 31 December 9999. */
const LAST_SERIAL = 2_958_466;
/** "1:02.4", "1:02:18.05" and "9.8 s". */
const EXACT_SHOWN = /^(-?)(?:(\d+):)??(?:(\d+):)?(\d+\.\d+)(?: s)?$/;
/** A day, a time, or both. A length of time may have more than 24 hours. */
const AS_SHOWN = /^(?=[-\d])(\d{4}-\d\d-\d\d)?(?:(?:^| )(-?)(\d+):(\d\d)(?::(\d\d))?)?$/;
const DAY_SECONDS = 86_400;

export type TimeKind = 'date' | 'length' | '';

/** What a number format makes of a number of days. */
export function timeKindOf(pattern: string): TimeKind {
  const bare = pattern.replace(NOT_PATTERN, '');
  if (LENGTH.test(bare)) return 'length';
  return pattern !== GENERAL && /[dmyhs]/i.test(bare.replace(IN_BRACKETS, '')) ? 'date' : '';
}

function dateText(serial: number, firstDay: number, hasSeconds: boolean): string {
  const parts = hasSeconds ? DAY_SECONDS : DAY_SECONDS / 60;
  const written = new Date(firstDay + Math.round(serial * parts) * (DAY_MS / parts)).toISOString();
  const [day, time] = [
    written.slice(0, 10),
    written.slice(11, hasSeconds ? 19 : 16).replace(/(:\d\d):00$/, '$1'),
  ];
  if (serial < 1) return time;
  return time === '00:00' ? day : `${day} ${time}`;
}

export interface Exactness {
  /** Of a second. */
  decimals: number;
  /** The largest unit that it counts. */
  from: 'h' | 'm' | 's';
}

/** How exactly a number format shows times. Null where it has whole seconds, or a day. */
export function exactnessOf(pattern: string): Exactness | null {
  const bare = pattern.replace(NOT_PATTERN, '').toLowerCase();
  const decimals = /s\]?\.(0+)/.exec(bare)?.[1]?.length ?? 0;
  if (decimals === 0 || /[dy]/.test(bare)) return null;
  return { decimals, from: bare.includes('h') ? 'h' : bare.includes('m') ? 'm' : 's' };
}

/** "1:02.4", or "9.8 s" where a format counts seconds alone. */
function exactText(days: number, { decimals, from }: Exactness): string {
  const parts = 10 ** decimals;
  const all = Math.round(Math.abs(days) * DAY_SECONDS * parts);
  const minus = days < 0 && all > 0 ? '-' : '';
  const [whole, rest] = [Math.floor(all / parts), String(all % parts).padStart(decimals, '0')];
  if (from === 's') return `${minus}${whole}.${rest} s`;
  const minutes = Math.floor(whole / 60);
  const hours = from === 'h' ? `${Math.floor(minutes / 60)}:` : '';
  return `${minus}${hours}${hours ? twoDigits(minutes % 60) : minutes}:${twoDigits(whole % 60)}.${rest}`;
}

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** "33:15", and "0:03:25" where seconds count. */
function lengthText(days: number): string {
  const all = Math.round(Math.abs(days) * DAY_SECONDS);
  const [hours, minutes, seconds] = [Math.floor(all / 3600), Math.floor(all / 60) % 60, all % 60];
  const text = [hours, twoDigits(minutes), ...(seconds ? [twoDigits(seconds)] : [])].join(':');
  return days < 0 && all > 0 ? `-${text}` : text;
}

type Cell = Pick<XmlElement, 'attributes'>;

/** Tells dates from other numbers by the cells' styles. */
export class DateCells {
  /** By the number of a style. */
  readonly #kinds: readonly TimeKind[];
  readonly #hasSeconds: readonly boolean[];
  readonly #exact: readonly (Exactness | null)[];
  readonly #firstDay: number;

  /** From the text of the workbook's parts "styles" and "workbook". */
  constructor(styles: string, workbook: string) {
    const { formats } = new CellStyles(styles);
    const kinds = formats.map(timeKindOf);
    this.#hasSeconds = formats.map((format) =>
      /s/i.test(format.replace(NOT_PATTERN, '').replace(IN_BRACKETS, '')),
    );
    this.#exact = formats.map(exactnessOf);
    this.#kinds = kinds.some(Boolean) ? kinds : [];
    const [properties] = elementsOf(workbook, 'workbookPr');
    const isFrom1904 = properties !== undefined && /^(?:1|true)$/.test(attribute(properties, 'date1904'));
    this.#firstDay = isFrom1904 ? FIRST_DAY_OF_1904 : FIRST_DAY;
  }

  #kindOf(cell: Cell): TimeKind {
    return this.#kinds.length > 0 ? (this.#kinds[Number(attribute(cell, 's'))] ?? '') : '';
  }

  /** The date, the time or the length of time in place of its number. */
  shown(cell: Cell, value: CellValue): CellValue {
    if (typeof value !== 'number' || Math.abs(value) >= LAST_SERIAL) return value;
    const kind = this.#kindOf(cell);
    const exact = kind && this.#exact[Number(attribute(cell, 's'))];
    if (exact) return exactText(value, exact);
    if (kind === 'length') return lengthText(value);
    return kind === 'date' && value >= 0
      ? dateText(value, this.#firstDay, this.#hasSeconds[Number(attribute(cell, 's'))] === true)
      : value;
  }

  /** The workbook's own number for a day that is counted from 1900. */
  serialOf(days: number): number {
    return days - (this.#firstDay - FIRST_DAY) / DAY_MS;
  }

  /** The number in place of a date or a time that is written as `shown` gives it. */
  stored(cell: Cell, value: CellValue): CellValue {
    const [exact, isNegative, ...parts] = (typeof value === 'string' && EXACT_SHOWN.exec(value)) || [];
    if (exact) {
      const seconds = parts.reduce((all, part) => all * 60 + Number(part ?? 0), 0);
      const days = (isNegative ? -seconds : seconds) / DAY_SECONDS;
      return this.shown(cell, days) === value ? days : value;
    }
    const [written, day, minus, hours = '0', minutes = '0', seconds = '0'] =
      (typeof value === 'string' && AS_SHOWN.exec(value)) || [];
    if (!written) return value;
    const time = (Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) / DAY_SECONDS;
    const serial = day ? (Date.parse(day) - this.#firstDay) / DAY_MS + time : minus ? -time : time;
    if (day && this.#firstDay === FIRST_DAY && serial < FIRST_SURE) return value;
    // Only what reads the same afterwards: other cells hold no dates, and February has no 31st.
    return this.shown(cell, serial) === value ? serial : value;
  }
}
