// Dates in a workbook. A cell holds the number of days since 1900, and only its style says that this is a date.
import { format as formatted } from 'numfmt';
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

export type TimeKind = 'date' | 'length' | '';

/** What a number format makes of a number of days. */
export function timeKindOf(pattern: string): TimeKind {
  const bare = pattern.replace(NOT_PATTERN, '');
  if (LENGTH.test(bare)) return 'length';
  return pattern !== GENERAL && /[dmyhs]/i.test(bare.replace(IN_BRACKETS, '')) ? 'date' : '';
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

/** Of times with parts of a second. */
export function exactLength({ decimals, from }: Exactness): string {
  const parts = `.${'0'.repeat(decimals)}`;
  return { h: `[h]:mm:ss${parts}`, m: `[m]:ss${parts}`, s: `[s]${parts}" s"` }[from];
}

/** "33:15", and "0:03:25" where seconds count; "1:02.4", or "9.8 s" where a format counts seconds alone. */
function lengthText(days: number, exact: Exactness | null): string {
  const look = exact ? exactLength(exact) : '[h]:mm:ss';
  const text = formatted(look, Math.abs(days)).replace(/(?<=:\d\d):00$/, '');
  return days < 0 && /[1-9]/.test(text) ? `-${text}` : text;
}

/** A time of day alone, and a day without its midnight. */
function dateText(days: number, format: string): string {
  const hasSeconds = /s/i.test(format.replace(NOT_PATTERN, '').replace(IN_BRACKETS, ''));
  const shown = formatted(`yyyy-mm-dd hh:mm${hasSeconds ? ':ss' : ''}`, days);
  const [day = '', time = ''] = shown.replace(/(?<=:\d\d):00$/, '').split(' ');
  if (days < 1) return time;
  return time === '00:00' ? day : `${day} ${time}`;
}

/** Tells dates from other numbers by the cells' styles. */
export class DateCells {
  /** By the number of a style. */
  readonly #looks: readonly { format: string; kind: TimeKind; exact: Exactness | null }[];
  readonly #firstDay: number;

  /** From the text of the workbook's parts "styles" and "workbook". */
  constructor(styles: string, workbook: string) {
    const looks = new CellStyles(styles).formats.map((format) => ({
      format,
      kind: timeKindOf(format),
      exact: exactnessOf(format),
    }));
    this.#looks = looks.some(({ kind }) => kind) ? looks : [];
    const [properties] = elementsOf(workbook, 'workbookPr');
    const isFrom1904 = properties !== undefined && /^(?:1|true)$/.test(attribute(properties, 'date1904'));
    this.#firstDay = isFrom1904 ? FIRST_DAY_OF_1904 : FIRST_DAY;
  }

  /** The date, the time or the length of time in place of its number. */
  shown(cell: Pick<XmlElement, 'attributes'>, value: CellValue): CellValue {
    if (typeof value !== 'number' || Math.abs(value) >= LAST_SERIAL || this.#looks.length === 0) return value;
    const { kind, exact = null, format = '' } = this.#looks[Number(attribute(cell, 's'))] ?? {};
    if (kind && (exact || kind === 'length')) return lengthText(value, exact);
    const days = value < 1 ? value : value + (this.#firstDay - FIRST_DAY) / DAY_MS;
    return kind === 'date' && value >= 0 ? dateText(days, format) : value;
  }

  /** The workbook's own number for a day that is counted from 1900. */
  serialOf(days: number): number {
    return days - (this.#firstDay - FIRST_DAY) / DAY_MS;
  }
}
