// Formulas that reach beyond their own table. A spreadsheet calculates them by itself, so whatever such a formula fetches,
// sends or starts happens each time that somebody opens the file.
import type { StepPhrase } from '../../../shared/agent/step-texts.ts';
import { isRecord, toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { textsIn } from './recipients.ts';

/** A cell, also in the text of a CSV file or in a command that writes one. */
const FORMULA = /(?:^|[\t\n\r,;|"']) *(?:=|[+@-](?=\S))[^\n\r]*/g;
const TEXT = /"(?:[^"]|"")*"/g;
const FETCHES = /\b(?:webservice|image|import(?:data|xml|html|feed|range))\(/i;
/** It does nothing until somebody clicks on it. */
const LINKS = /\bhyperlink\(/i;
/** Of other programs, also in the old way of naming one: `=cmd|'/c calc'!A1`. */
const STARTS = /\b(?:rtd|call|exec|register(?:\.id)?|sql\.request|dde)\(|[=+@-][\w.]+\|'?[^!]*!/i;
/** The workbook that it takes cells from lies on another computer, where Windows signs in. */
const ELSEWHERE = /'(?:\\\\|https?:\/\/)/i;
const IN_COLUMN = /\$?\b([a-z]{1,3})\$?\d{1,7}\b/gi;
const CELL = /\$?\b[a-z]{1,3}\$?\d{1,7}\b|\b[a-z]{1,3}:[a-z]{1,3}\b|\[[@#\w][^\]]*\]/i;
const HOST = /(?:https?:)?[/\\]{2}([^/\\"'?#&\s]+)/i;

/** The rows of each table among some values. */
function tablesIn(value: unknown): unknown[][][] {
  if (isRecord(value)) return Object.values(value).flatMap(tablesIn);
  if (!Array.isArray(value)) return [];
  return value.length > 0 && value.every(Array.isArray) ? [value] : value.flatMap(tablesIn);
}

const positionOf = (letters: string) =>
  [...letters.toLowerCase()].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 96, 0) - 1;

/** What the first row calls the columns whose cells a formula takes. Empty where one has no name. */
function columnsIn(code: string, args: UnknownRecord, formula: string): string {
  const [heads = []] =
    tablesIn(args).find((rows) => rows.some((row) => row.some((cell) => toText(cell).includes(formula)))) ??
    [];
  const names = [...code.matchAll(IN_COLUMN)].map(([, letters = '']) =>
    toText(heads[positionOf(letters)]).trim(),
  );
  return names.every((name) => name && !/^[=+@-]/.test(name)) ? [...new Set(names)].join(', ') : '';
}

function reachOf(formula: string, args: UnknownRecord): StepPhrase | null {
  const code = formula.replace(TEXT, '""');
  if (STARTS.test(code)) return { text: 'let the table start a program whenever it is opened' };
  const sends = CELL.test(code) && (FETCHES.test(code) || LINKS.test(code));
  if (!sends && !FETCHES.test(code) && !ELSEWHERE.test(code)) return null;
  const host = HOST.exec(formula)?.[1];
  if (!host) return { text: 'let the table send what is in it to an address that I cannot tell' };
  const values = { site: host };
  if (!sends) return { text: 'let the table fetch something from {site} whenever it is opened', values };
  if (!FETCHES.test(code))
    return { text: 'let the table send what is in it to {site} when somebody clicks there', values };
  const columns = columnsIn(code, args, formula);
  return columns
    ? {
        text: 'let the table send this to {site} whenever it is opened: {columns}',
        values: { ...values, columns },
      }
    : { text: 'let the table send what is in it to {site} whenever it is opened', values };
}

/** What the formulas among a call's arguments would do besides calculating. */
export function reachOfFormulas(args: UnknownRecord): StepPhrase[] {
  const formulas = textsIn(args).flatMap((text) => text.match(FORMULA) ?? []);
  const reaches = formulas.flatMap((formula) => reachOf(formula, args) ?? []);
  return [...new Map(reaches.map((reach) => [JSON.stringify(reach), reach])).values()];
}

/** A cell of a table that is calculated. */
export const isFormula = (cell: unknown): cell is string => typeof cell === 'string' && /^=\S/.test(cell);

export const formulasIn = (args: UnknownRecord): string[] => [...new Set(textsIn(args).filter(isFormula))];

/** What a card has in its place, for somebody who knows no formulas. */
export function phraseOfFormula(formula: string, args: UnknownRecord): StepPhrase {
  const { site = '', columns = '' } = reachOf(formula, args)?.values ?? {};
  return columns
    ? { text: 'a formula that sends {columns} to {site}', values: { site, columns } }
    : { text: 'a formula' };
}
