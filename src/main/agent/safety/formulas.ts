// Formulas that reach beyond their own table. A spreadsheet calculates them by itself, so whatever such a formula fetches,
// sends or starts happens each time that somebody opens the file.
import type { StepPhrase } from '../../../shared/agent/step-texts.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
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
const CELL = /\$?\b[a-z]{1,3}\$?\d{1,7}\b|\b[a-z]{1,3}:[a-z]{1,3}\b|\[[@#\w][^\]]*\]/i;
const HOST = /(?:https?:)?[/\\]{2}([^/\\"'?#&\s]+)/i;

function reachOf(formula: string): StepPhrase | null {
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
  return { text: 'let the table send what is in it to {site} whenever it is opened', values };
}

/** What the formulas among a call's arguments would do besides calculating. */
export function reachOfFormulas(args: UnknownRecord): StepPhrase[] {
  const formulas = textsIn(args).flatMap((text) => text.match(FORMULA) ?? []);
  const reaches = formulas.flatMap((formula) => reachOf(formula) ?? []);
  return [...new Map(reaches.map((reach) => [JSON.stringify(reach), reach])).values()];
}

/** A cell of a table that is calculated. */
export const isFormula = (cell: unknown): cell is string => typeof cell === 'string' && /^=\S/.test(cell);

export const formulasIn = (args: UnknownRecord): string[] => [...new Set(textsIn(args).filter(isFormula))];
