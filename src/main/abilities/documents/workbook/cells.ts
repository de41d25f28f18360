// What a cell holds, and how it is written in a sheet's XML.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { attribute, decodeEntities, textOfAll, type XmlElement } from '../formats/xml.ts';
import { asInFile, asWritten } from './formulas/file-names.ts';
import { parseFormula } from './formulas/formula.ts';
import { worksThroughLists } from './formulas/row-by-row.ts';

/** A text that begins with "=" is a formula when it is written. */
export type CellValue = null | number | boolean | string;

export interface CellRead {
  ref: string;
  value: CellValue;
  /** Without its "=". */
  formula?: string;
}

const FORMULA = /<(?:\w+:)?f(?:\s[^<>]*)?>([^<]+)</;
const STORED = /<(?:\w+:)?v(?:\s[^<>]*)?>([^<]*)</;

export function isFormula(value: CellValue): value is string {
  return typeof value === 'string' && value.length > 1 && value.startsWith('=');
}

/** What a spreadsheet shows in the place of a result that it cannot give. */
export const ERROR = /^#(?:N\/A|(?:DIV\/0|VALUE|REF|NUM|NULL)!|NAME\?)$/;

function numberOrText(text: string): CellValue {
  return text.trim() && Number.isFinite(Number(text)) ? Number(text) : text;
}

function storedValue(type: string, text: string, sharedStrings: readonly string[]): CellValue {
  // Programs that do not calculate leave the place of a formula's result empty.
  if (type === 'n' && !text.trim()) return null;
  if (type === 's') return sharedStrings[Number(text)] ?? '';
  if (type === 'b') return text === '1';
  return type === 'str' || type === 'e' ? text : numberOrText(text);
}

/** A date is its serial number here (see `dates.ts`). */
export function readCell(cell: XmlElement & { ref: string }, sharedStrings: readonly string[]): CellRead {
  const type = attribute(cell, 't') || 'n';
  const formula = asWritten(decodeEntities(FORMULA.exec(cell.content)?.[1] ?? ''));
  const stored = STORED.exec(cell.content)?.[1];
  let value: CellValue = null;
  if (type === 'inlineStr') value = textOfAll(cell.content, 't');
  else if (stored !== undefined) value = storedValue(type, decodeEntities(stored), sharedStrings);
  return { ref: cell.ref, value, ...(formula && { formula }) };
}

/** The type attribute of a formula's cell. */
export function resultType(result: CellValue): string {
  if (typeof result === 'string') return ERROR.test(result) ? ' t="e"' : ' t="str"';
  return typeof result === 'boolean' ? ' t="b"' : '';
}

/** The type attribute, and what stands inside the cell's element. Throws for a number that is none. */
function cellBody(value: CellValue, result: CellValue): [type: string, body: string] {
  if (value === null || value === '') return ['', ''];
  if (isFormula(value)) {
    const formula = `<f>${escapeXml(asInFile(asWritten(value.slice(1))))}</f>`;
    if (typeof result === 'string') return [resultType(result), `${formula}<v>${escapeXml(result)}</v>`];
    const [type, stored] = cellBody(result, null);
    return [type, formula + stored];
  }
  if (typeof value === 'boolean') return [' t="b"', `<v>${value ? 1 : 0}</v>`];
  if (typeof value === 'number') {
    if (!Number.isFinite(value)) throw new Error(`${value} is not a number a spreadsheet can hold`);
    return ['', `<v>${value}</v>`];
  }
  return [' t="inlineStr"', `<is><t xml:space="preserve">${escapeXml(value)}</t></is>`];
}

/** `style` is the attribute with a space before it, or nothing, and `result` that of a formula. */
export function cellElement(ref: string, style: string, value: CellValue, result: CellValue = null): string {
  const [type, body] = cellBody(value, result);
  const start = `<c r="${ref}"${style}${type}`;
  const isMarked = isFormula(value) && worksThroughLists(parseFormula(value.slice(1)));
  const whole = isMarked ? body.replace('<f>', `<f t="array" ref="${ref}">`) : body;
  return body ? `${start}>${whole}</c>` : `${start}/>`;
}
