// Reads a formula into a tree. It tells which cells the formula takes and what kind of result it gives, and can be written down again.
import { MAX_NAME } from '../package.ts';
import { columnLetters, MAX_COLUMN, MAX_ROW, parseRange, type CellRange } from '../references.ts';

/** Cells of a sheet. Without a sheet they are of the formula's own. */
export interface CellsTaken {
  kind: 'cells';
  sheet: string;
  /** "Jan:Mar!B2" takes the same cells of all sheets up to this one. */
  lastSheet: string;
  range: CellRange;
}

type Operation = 'sum' | 'difference' | 'product' | 'quotient' | 'power' | 'joined' | 'compared';

/** Whatever cannot be told from the formula alone, such as a name, is "unknown". */
export type Formula =
  | CellsTaken
  | { kind: 'number'; value: number; written: string }
  | { kind: 'text' | 'boolean' | 'unknown'; written: string }
  /** Upper-cased, without the prefix that newer functions have in a file. */
  | { kind: 'call'; name: string; taken: Formula[] }
  | { kind: Operation; sign: string; left: Formula; right: Formula };

const SHEET = String.raw`(?:'(?<quoted>(?:[^']|'')+)'|(?<bare>(?:\[\d+\])?[\p{L}_][\p{L}\p{N}_.]*(?::[\p{L}_][\p{L}\p{N}_.]*)?))!`;
const CELL = String.raw`\$?[A-Z]{1,3}\$?\d+`;
const CELLS = String.raw`${CELL}(?::${CELL})?|\$?[A-Z]{1,3}:\$?[A-Z]{1,3}|\$?\d+:\$?\d+`;
const TOKEN = new RegExp(
  [
    String.raw`\s*(?:(?<text>"(?:[^"]|"")*"|#(?:N\/A|(?:DIV\/0|VALUE|REF|NUM|NULL)!|NAME\?)|\{(?:"[^"]*"|[^{}"])*\})`,
    String.raw`(?:${SHEET})?(?<cells>${CELLS})(?![\p{L}\p{N}_.(!\[#:])`,
    // A name that another file gives.
    String.raw`(?<far>(?:'\[\d+\](?:[^']|'')*'|\[\d+\][\p{L}\p{N}_.]*)![\p{L}\p{N}_.]+)`,
    String.raw`(?<number>\d+(?:\.\d*)?(?:E[+-]?\d+)?|\.\d+)(?![\p{L}_])`,
    String.raw`(?<name>[\p{L}_\\][\p{L}\p{N}_.]*)(?<opens>\()?(?![\[!])`,
    String.raw`(?<mark><=|>=|<>|[-+*/^&=<>%(),]))\s*`,
  ].join('|'),
  'iuy',
);
const LAST_COLUMN = columnLetters(MAX_COLUMN);

interface Token {
  mark: string;
  leaf?: Formula;
  /** Of a function. */
  name?: string;
}

/** "B:C" and "3:4" with their ends. */
export function rangeOf(cells: string): CellRange | null {
  const plain = cells.replaceAll('$', '');
  const [first = '', last = first] = plain.split(':');
  if (/^[A-Z]+$/i.test(first)) return parseRange(`${first}1:${last}${MAX_ROW}`);
  if (/^\d+$/.test(first)) return parseRange(`A${first}:${LAST_COLUMN}${last}`);
  return parseRange(plain);
}

/** How a sheet of another workbook is called here: "[1]Prices" lies in the first of the linked files. */
export const linkedName = (sheet: string) => sheet.replace(/^\[(\d+)\]/, '($1) ').slice(0, MAX_NAME);

function cellsTaken(cells: string, sheets: string): Formula {
  const range = rangeOf(cells);
  const [sheet = '', lastSheet = ''] = sheets.replaceAll("''", "'").split(':');
  return range
    ? { kind: 'cells', sheet: linkedName(sheet), lastSheet, range }
    : { kind: 'unknown', written: cells };
}

/** Null where something is not understood. */
function tokensOf(formula: string): Token[] | null {
  const tokens: Token[] = [];
  for (let at = 0; at < formula.length; at = TOKEN.lastIndex) {
    TOKEN.lastIndex = at;
    const groups: Record<string, string | undefined> | undefined = TOKEN.exec(formula)?.groups;
    if (!groups) return null;
    const { text, cells, far, number, name, opens, mark = '', quoted, bare } = groups;
    const written = text ?? far ?? number ?? name ?? '';
    const leafOf = (kind: 'text' | 'boolean' | 'unknown') => ({ mark: '', leaf: { kind, written } });
    if (cells) tokens.push({ mark: '', leaf: cellsTaken(cells, quoted ?? bare ?? '') });
    else if (number) tokens.push({ mark: '', leaf: { kind: 'number', value: Number(number), written } });
    else if (name && opens) tokens.push({ mark: '(', name: functionName(name) });
    else if (name) tokens.push(leafOf(/^(?:true|false)$/i.test(name) ? 'boolean' : 'unknown'));
    else tokens.push(written ? leafOf('text') : { mark });
  }
  return tokens;
}

/** Without the prefix that newer functions have in a file. */
const functionName = (name: string) => name.toUpperCase().replace(/^(?:_XL\w+\.)+/, '');

const JOINS = {
  '=': [1, 'compared'],
  '<': [1, 'compared'],
  '>': [1, 'compared'],
  '<=': [1, 'compared'],
  '>=': [1, 'compared'],
  '<>': [1, 'compared'],
  '&': [2, 'joined'],
  '+': [3, 'sum'],
  '-': [3, 'difference'],
  '*': [4, 'product'],
  '/': [4, 'quotient'],
  '^': [5, 'power'],
} as const satisfies Record<string, readonly [strength: number, operation: Operation]>;
const isJoin = (mark: string): mark is keyof typeof JOINS => Object.hasOwn(JOINS, mark);
const numberOf = (value: number, written = String(value)): Formula => ({ kind: 'number', value, written });
const MAX_DEPTH = 100;

/** Without its "=". Whatever it does not understand is "unknown". */
export function parseFormula(formula: string): Formula {
  const tokens = tokensOf(formula);
  const unknown: Formula = { kind: 'unknown', written: formula };
  if (!tokens) return unknown;
  let at = 0;
  let depth = 0;

  function value(): Formula | null {
    const token = tokens?.[at++];
    if (!token) return null;
    let read: Formula | null = token.leaf ?? null;
    if (token.mark === '-' || token.mark === '+') {
      const right = value();
      return token.mark === '+'
        ? right
        : right && { kind: 'difference', sign: '-', left: numberOf(0), right };
    }
    if (token.mark === '(') {
      const taken = list();
      if (!taken) return null;
      if (token.name) read = { kind: 'call', name: token.name, taken };
      else if (taken.length === 1) [read = null] = taken;
    }
    while (read && tokens?.[at]?.mark === '%') {
      at++;
      read = { kind: 'product', sign: '*', left: read, right: numberOf(0.01) };
    }
    return read;
  }

  /** What stands between brackets. An argument may be left out. */
  function list(): Formula[] | null {
    const taken: Formula[] = [];
    for (;;) {
      const mark = tokens?.[at]?.mark;
      const isMissing = mark === ',' || mark === ')';
      const next = isMissing && !tokens?.[at]?.leaf ? numberOf(0, '') : joined(0);
      if (!next) return null;
      taken.push(next);
      const closing = tokens?.[at++]?.mark;
      if (closing === ')') return taken;
      if (closing !== ',') return null;
    }
  }

  function joined(above: number): Formula | null {
    if (++depth > MAX_DEPTH) return null;
    let left = value();
    for (;;) {
      const { mark = '', leaf } = tokens?.[at] ?? {};
      if (!left || leaf || !isJoin(mark) || JOINS[mark][0] <= above) break;
      at++;
      const right = joined(JOINS[mark][0]);
      left = right && { kind: JOINS[mark][1], sign: mark, left, right };
    }
    depth--;
    return left;
  }

  const whole = joined(0);
  return whole && at === tokens.length ? whole : unknown;
}

/** What a formula is made of, in its order. */
export const partsOf = (formula: Formula): readonly Formula[] =>
  'left' in formula ? [formula.left, formula.right] : formula.kind === 'call' ? formula.taken : [];

/** All cells that it names, or null when it is not understood. */
export function cellsNamed(formula: Formula, mayBeTold = true): CellsTaken[] | null {
  if (formula.kind === 'cells') return [formula];
  // These take cells that they are only told of.
  const isTold = formula.kind === 'call' && /^(?:INDIRECT|OFFSET)$/.test(formula.name);
  if (formula.kind === 'unknown' || (isTold && !mayBeTold)) return null;
  const taken = partsOf(formula).map((part) => cellsNamed(part, mayBeTold));
  return taken.includes(null) ? null : taken.flatMap((cells) => cells ?? []);
}

/** All cells that it takes, or null when others may be among them. */
export const cellsIn = (formula: Formula) => cellsNamed(formula, false);

/** The cells that a formula counts with, and does not only look up. */
export function countedIn(formula: Formula, isCounting = false): CellsTaken[] {
  if (formula.kind === 'cells') return isCounting ? [formula] : [];
  const counts = {
    call: formula.kind === 'call' && /^(?:SUM|SUMPRODUCT|AVERAGE|PRODUCT|ROUND)$/.test(formula.name),
    // "How long since 1984" makes the year no amount.
    difference: isCounting,
    compared: false,
    joined: false,
  };
  const { kind } = formula;
  const isCounted = kind in counts ? counts[kind as keyof typeof counts] : true;
  return partsOf(formula).flatMap((part) => countedIn(part, isCounted));
}
