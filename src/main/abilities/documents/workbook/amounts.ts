// How people write amounts in a table, and the rows that sum up its others.
import { wholeText } from '../../../../shared/text/phrases.ts';
import type { CellValue } from './cells.ts';

/** "1,75" and "1.234,56". */
const DECIMAL_COMMA = /^([^\d]*[\d.]+),(\d{1,2}|\d{4,})(?![\d,])/;

/** The amount with a decimal point, and without the marks that group its digits. */
export function withDecimalPoint(amount: string): string {
  return amount
    .replace(DECIMAL_COMMA, (_, whole: string, part: string) => `${whole.replaceAll('.', '')}.${part}`)
    .replaceAll(',', '');
}

const TOTAL = wholeText(
  'totals?|grand totals?|sub-?totals?|sum|average|mean',
  '(?:gesamt|zwischen)?summe|gesamt(?:betrag)?|insgesamt|durchschnitt',
  '(?:ال)?[إا]جمال[يى]|المجموع|المتوسط',
);

/** Whether its other cells already say what the rows above it come to. */
export function isTotalRow(row: readonly (CellValue | undefined)[]): boolean {
  const label = row.map((cell) => String(cell ?? '').trim()).find(Boolean) ?? '';
  return TOTAL.test(label.replace(/\s*:$/, ''));
}
