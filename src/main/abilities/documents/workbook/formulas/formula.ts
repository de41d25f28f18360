// Reads a formula into a tree, as far as it is needed to tell which cells it takes and what kind of result it gives.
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

export type Formula =
  | CellsTaken
  | { kind: 'number'; value: number }
  | { kind: 'text' | 'boolean' }
  /** Upper-cased, without the prefix that newer functions have in a file. */
  | { kind: 'call'; name: string; taken: Formula[] }
  | { kind: Operation; left: Formula; right: Formula }
  /** A name, a table's column, another file, or whatever else cannot be told from the formula alone. */
  | { kind: 'unknown' };

const SHEET = String.raw`(?:'(?<quoted>(?:[^']|'')+)'|(?<bare>[\p{L}_][\p{L}\p{N}_.]*(?::[\p{L}_][\p{L}\p{N}_.]*)?))!`;
const CELL = String.raw`\$?[A-Z]{1,3}\$?\d+`;
const CELLS = String.raw`${CELL}(?::${CELL})?|\$?[A-Z]{1,3}:\$?[A-Z]{1,3}|\$?\d+:\$?\d+`;
const TOKEN = new RegExp(
  [
    String.raw`\s*(?:(?<text>"(?:[^"]|"")*"|#(?:N\/A|(?:DIV\/0|VALUE|REF|NUM|NULL)!|NAME\?))`,
    String.raw`(?:${SHEET})?(?<cells>${CELLS})(?![\p{L}\p{N}_.(!\[#:])`,
    String.raw`(?<number>\d+(?:\.\d*)?(?:E[+-]?\d+)?|\.\d+)(?![\p{L}_])`,
    String.raw`(?<name>[\p{L}_\\][\p{L}\p{N}_.]*)(?<opens>\()?(?![\[!])`,
    String.raw`(?<mark><=|>=|<>|[-+*/^&=<>%(),]))\s*`,
  ].join('|'),
  'iuy',
);
type TokenGroups = Record<string, string | undefined>;
const LAST_COLUMN = columnLetters(MAX_COLUMN);

interface Token {
  mark: string;
  leaf?: Formula;
  /** Of a function. */
  name?: string;
}

/** "B:C" and "3:4" with their ends. */
function rangeOf(cells: string): CellRange | null {
  const plain = cells.replaceAll('$', '');
  const [first = '', last = first] = plain.split(':');
  if (/^[A-Z]+$/i.test(first)) return parseRange(`${first}1:${last}${MAX_ROW}`);
  if (/^\d+$/.test(first)) return parseRange(`A${first}:${LAST_COLUMN}${last}`);
  return parseRange(plain);
}

export function cellsTaken(cells: string, sheets: string): Formula {
  const range = rangeOf(cells);
  const [sheet = '', lastSheet = ''] = sheets.replaceAll("''", "'").split(':');
  // "[1]Sheet" lies in another file.
  return range && !sheet.startsWith('[') ? { kind: 'cells', sheet, lastSheet, range } : { kind: 'unknown' };
}

/** What a formula is written with, in its order. Null where something in it is not understood. */
export function* piecesOf(formula: string): Generator<{ written: string; groups: TokenGroups } | null> {
  for (let at = 0; at < formula.length;) {
    TOKEN.lastIndex = at;
    const found = TOKEN.exec(formula);
    if (!found?.groups) return yield null;
    at = TOKEN.lastIndex;
    yield { written: found[0], groups: found.groups };
  }
}

function tokensOf(formula: string): Token[] | null {
  const tokens: Token[] = [];
  for (const piece of piecesOf(formula)) {
    if (!piece) return null;
    const { text, cells, number, name, opens, mark = '', quoted, bare } = piece.groups;
    if (text) tokens.push({ mark: '', leaf: { kind: 'text' } });
    else if (cells) tokens.push({ mark: '', leaf: cellsTaken(cells, quoted ?? bare ?? '') });
    else if (number) tokens.push({ mark: '', leaf: { kind: 'number', value: Number(number) } });
    else if (name && opens) tokens.push({ mark: '(', name: functionName(name) });
    else if (name)
      tokens.push({ mark: '', leaf: { kind: /^(?:true|false)$/i.test(name) ? 'boolean' : 'unknown' } });
    else tokens.push({ mark });
  }
  return tokens;
}

/** Without the prefix that newer functions have in a file. */
export const functionName = (name: string) => name.toUpperCase().replace(/^(?:_XL\w+\.)+/, '');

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
const PERCENT: Formula = { kind: 'number', value: 0.01 };
const MAX_DEPTH = 100;

/** Without its "=". Whatever it does not understand is "unknown". */
export function parseFormula(formula: string): Formula {
  const tokens = tokensOf(formula);
  const unknown: Formula = { kind: 'unknown' };
  if (!tokens) return unknown;
  let at = 0;
  let depth = 0;

  function value(): Formula | null {
    const token = tokens?.[at++];
    if (!token) return null;
    let read: Formula | null = token.leaf ?? null;
    if (token.mark === '-' || token.mark === '+') return value();
    if (token.mark === '(') {
      const taken = list();
      if (!taken) return null;
      if (token.name) read = { kind: 'call', name: token.name, taken };
      else if (taken.length === 1) [read = null] = taken;
    }
    while (read && tokens?.[at]?.mark === '%') {
      at++;
      read = { kind: 'product', left: read, right: PERCENT };
    }
    return read;
  }

  /** What stands between brackets. An argument may be left out. */
  function list(): Formula[] | null {
    const taken: Formula[] = [];
    for (;;) {
      const mark = tokens?.[at]?.mark;
      const isMissing = mark === ',' || mark === ')';
      const next = isMissing && !tokens?.[at]?.leaf ? unknownNumber : joined(0);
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
      left = right && { kind: JOINS[mark][1], left, right };
    }
    depth--;
    return left;
  }

  const whole = joined(0);
  return whole && at === tokens.length ? whole : unknown;
}

const unknownNumber: Formula = { kind: 'number', value: 0 };

/** All cells that it takes, or null when others may be among them. */
export function cellsIn(formula: Formula): CellsTaken[] | null {
  switch (formula.kind) {
    case 'cells':
      return [formula];
    case 'number':
    case 'text':
    case 'boolean':
      return [];
    case 'unknown':
      return null;
    case 'call': {
      // These take cells that they are only told of.
      if (/^(?:INDIRECT|OFFSET)$/.test(formula.name)) return null;
      return allOf(formula.taken);
    }
    default:
      return allOf([formula.left, formula.right]);
  }
}

function allOf(formulas: readonly Formula[]): CellsTaken[] | null {
  const taken = formulas.map(cellsIn);
  return taken.includes(null) ? null : taken.flatMap((cells) => cells ?? []);
}

/** The cells that a formula counts with, and does not only look up. */
export function countedIn(formula: Formula, isCounting = false): CellsTaken[] {
  switch (formula.kind) {
    case 'cells':
      return isCounting ? [formula] : [];
    case 'call':
      return formula.taken.flatMap((taken) =>
        countedIn(taken, /^(?:SUM|SUMPRODUCT|AVERAGE|PRODUCT|ROUND)$/.test(formula.name)),
      );
    case 'number':
    case 'text':
    case 'boolean':
    case 'unknown':
      return [];
    case 'compared':
    case 'joined':
      return [...countedIn(formula.left), ...countedIn(formula.right)];
    // "How long since 1984" makes the year no amount.
    case 'difference':
      return [...countedIn(formula.left, isCounting), ...countedIn(formula.right, isCounting)];
    default:
      return [...countedIn(formula.left, true), ...countedIn(formula.right, true)];
  }
}
