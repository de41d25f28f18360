// What a POSIX shell makes of a written word: its variables and patterns put in, as far as they can be told beforehand.
import type {
  DoubleQuotedChild,
  ParameterExpansionPart,
  ParsedScript,
  Word as Written,
  WordPart,
} from 'unbash';
import { sum } from '../../../../../shared/basics/numbers.ts';
import { escapeRegExp } from '../../../../../shared/text/strings.ts';
import { homeFolder } from '../../../../core/files/known-folders.ts';
import { variableWord } from '../environment.ts';
import { climbsFromLink, matchesOf } from '../places.ts';
import { type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

/** What the reader of the line does for a word. */
export interface Runs {
  /** Runs a `$(…)` in a shell of its own, and gives what it prints where that is known. */
  substitute(script: ParsedScript | undefined, place: Place): Word;
  /** Something in the word acts, or its value could. */
  unknown(what: string): void;
}

/** Variables that are made of each other could grow without end. */
const MAX_WORD_CHARS = 10_000;
const MAX_ALTERNATIVES = 100;
const PATTERN = /[*?[]/;

interface Piece extends Word {
  /** Outside quotes, so that a star in it is a pattern. */
  isPattern?: boolean;
  isQuoted?: boolean;
}

/** The words that the program receives for one that is written: several where it stands for the names of files. */
export function expand(written: Written, place: Place, runs: Runs): Word[] {
  if (!written.parts) return finished([{ text: written.value }], written, place);
  const braces = written.parts.findIndex(({ type }) => type === 'BraceExpansion');
  if (braces < 0)
    return finished(
      written.parts.map((part) => pieceOf(part, place, runs)),
      written,
      place,
    );
  const before = written.parts.slice(0, braces).map((part) => pieceOf(part, place, runs));
  const alternatives = alternativesOf(written.parts[braces]?.text ?? '');
  const parts = written.parts.slice(braces + 1);
  if (!alternatives || parts.some(({ type }) => type === 'BraceExpansion')) {
    // Several of them give each with each.
    const all = alternatives && allOf(written.parts, place, runs);
    return all ? all.flatMap((pieces) => finished(pieces, written, place)) : [UNKNOWN_WORD];
  }
  const after = parts.map((part) => pieceOf(part, place, runs));
  return alternatives.flatMap((text) => finished([...before, { text }, ...after], written, place));
}

function allOf(parts: readonly WordPart[], place: Place, runs: Runs): Piece[][] | null {
  let all: Piece[][] = [[]];
  for (const part of parts) {
    const texts = part.type === 'BraceExpansion' ? alternativesOf(part.text) : null;
    if (part.type === 'BraceExpansion' && !texts) return null;
    const pieces = texts?.map((text) => ({ text })) ?? [pieceOf(part, place, runs)];
    all = all.flatMap((before) => pieces.map((piece) => [...before, piece]));
    if (all.length > MAX_ALTERNATIVES) return null;
  }
  return all;
}

/** "{a,b}" and "{1..5}". Null where there is more in it. */
function alternativesOf(braces: string): string[] | null {
  const inner = braces.slice(1, -1);
  const [, from, to] = /^(\d{1,4})\.\.(\d{1,4})$/.exec(inner) ?? [];
  if (from && to) {
    const [first, last] = [Number(from), Number(to)];
    if (Math.abs(last - first) >= MAX_ALTERNATIVES) return null;
    const width = /^0\d/.test(from) || /^0\d/.test(to) ? Math.max(from.length, to.length) : 0;
    const step = last < first ? -1 : 1;
    return Array.from({ length: Math.abs(last - first) + 1 }, (_, at) =>
      String(first + at * step).padStart(width, '0'),
    );
  }
  return /^[^{}\\'"$`*?[\]]*,[^{}\\'"$`*?[\]]*$/.test(inner) ? inner.split(',') : null;
}

function finished(pieces: readonly Piece[], { text: source }: Written, place: Place): Word[] {
  const word = joined(pieces);
  if (word.found) return [word];
  const home = /^~(?=\/|$)/.test(source);
  if (word.unknown || (source.startsWith('~') && !home)) return [{ ...word, unknown: true }];
  const text = home ? homeFolder() + word.text.slice(1) : word.text;
  if (climbsFromLink(text, place)) return [UNKNOWN_WORD];
  if (!pieces.some(({ isPattern }) => isPattern)) return [plainWord(text)];
  // A quoted star is no pattern, and next to a real one they cannot be told apart.
  const isMixed = pieces.some((piece) => !piece.isPattern && PATTERN.test(piece.text));
  const matches = isMixed ? null : matchesOf(text, place);
  if (matches === null) return [UNKNOWN_WORD];
  return matches.length > 0
    ? matches.map((match) => ({ text: match, matched: 'now' }))
    : [{ text, matched: 'not yet' }];
}

function pieceOf(part: WordPart, place: Place, runs: Runs): Piece {
  switch (part.type) {
    case 'Literal':
    case 'SingleQuoted':
      return { text: part.value, isQuoted: part.type === 'SingleQuoted' };
    case 'AnsiCQuoted':
      // A plain shell ends it at another quote.
      if (part.text.includes("\\'")) runs.unknown(part.text);
      return { text: part.value, isQuoted: true };
    case 'Glob':
      return { text: part.text, isPattern: true };
    case 'DoubleQuoted':
      return { ...joined(part.parts.map((child) => valueOf(child, place, runs))), isQuoted: true };
    case 'SimpleExpansion':
    case 'ParameterExpansion':
    case 'CommandExpansion':
    case 'ArithmeticExpansion': {
      const value = valueOf(part, place, runs);
      // Outside quotes, the shell takes the value apart and looks for patterns in it.
      return /\s|[*?[]/.test(value.text) ? UNKNOWN_WORD : value;
    }
    case 'ProcessSubstitution':
      runs.substitute(part.script, place);
      // A pipe, which may be read like a file.
      return { text: '/dev/null' };
    default:
      runs.unknown(part.text);
      return UNKNOWN_WORD;
  }
}

function valueOf(part: DoubleQuotedChild, place: Place, runs: Runs): Word {
  switch (part.type) {
    case 'Literal':
      return plainWord(part.value);
    case 'SimpleExpansion': {
      const name = part.text.slice(1);
      return /^[A-Za-z_]\w*$/.test(name) ? variableWord(name, place) : UNKNOWN_WORD;
    }
    case 'ParameterExpansion':
      return parameter(part, place, runs);
    case 'CommandExpansion':
      return runs.substitute(part.script, place);
    case 'ArithmeticExpansion':
      return calculated(part.text, place, runs);
  }
}

/** A variable in a calculation is calculated itself, and could run something. */
export function calculated(text: string, place: Place, runs: Runs): Word {
  const names = text.match(/[A-Za-z_]\w*/g) ?? [];
  const arePlain = names.every((name) => {
    const value = place.variables?.get(name);
    return value && (value.isNumber || /^-?\d*$/.test(value.unknown ? 'x' : value.text));
  });
  if (!arePlain || !/^[\w\s$(){}+\-*/%<>=!&|?:,]*$/.test(text)) runs.unknown(text);
  const [, first = '', sign = '', second = ''] =
    /^(?:\$\(\()?\s*\$?(\w+)\s*([-+*])\s*\$?(\w+)\s*(?:\)\))?$/.exec(text) ?? [];
  const [one, other] = [first, second].map((part) =>
    Number(/^\d+$/.test(part) ? part : place.variables?.get(part)?.text || NaN),
  );
  const result =
    sign === '+'
      ? Number(one) + Number(other)
      : sign === '-'
        ? Number(one) - Number(other)
        : Number(one) * Number(other);
  return arePlain && Number.isSafeInteger(result)
    ? plainWord(String(result))
    : { ...UNKNOWN_WORD, isNumber: true };
}

function parameter(part: ParameterExpansionPart, place: Place, runs: Runs): Word {
  const { parameter: name, prefix, index, operation } = part;
  if (index?.parts) runs.unknown(part.text);
  // By the name that another variable holds, it could be any.
  if (prefix === '!') return { ...UNKNOWN_WORD, secret: true };
  if (prefix === '#') return { ...UNKNOWN_WORD, isNumber: true };
  const value = /^[A-Za-z_]\w*$/.test(name) && !index ? variableWord(name, place) : UNKNOWN_WORD;
  if (!operation) return value;
  if (operation.type === 'Remove') {
    const cut = onlyText(operation.operand, place, runs);
    if (cut === null || value.unknown) return UNKNOWN_WORD;
    return plainWord(without(value.text, cut, operation.operator));
  }
  if (operation.type === 'Replace') {
    const [from, to] = [operation.pattern, operation.replacement].map((word) => onlyText(word, place, runs));
    const isPlain = typeof from === 'string' && typeof to === 'string' && !PATTERN.test(from);
    if (!isPlain || value.unknown || !/^\/\/?$/.test(operation.operator)) return UNKNOWN_WORD;
    return plainWord(
      operation.operator === '//'
        ? value.text.replaceAll(from, () => to)
        : value.text.replace(from, () => to),
    );
  }
  if (operation.type === 'CaseModification' && !operation.operand && !value.unknown) {
    if (operation.operator === ',,') return plainWord(value.text.toLowerCase());
    if (operation.operator === '^^') return plainWord(value.text.toUpperCase());
  }
  if (operation.type === 'Default') {
    const given = expand(operation.operand, place, runs);
    // It would set the variable, or is only one of the two.
    if (operation.operator.includes('=')) runs.unknown(part.text);
    return given.some(({ secret }) => secret) || value.secret
      ? { ...UNKNOWN_WORD, secret: true }
      : UNKNOWN_WORD;
  }
  if (operation.type === 'Slice') {
    const isPlain = [operation.offset, operation.length].every(
      (word) => !word || /^ ?-?\d+$/.test(word.text),
    );
    if (!isPlain) runs.unknown(part.text);
    return { ...UNKNOWN_WORD, ...(value.secret && { secret: true }) };
  }
  runs.unknown(part.text);
  return UNKNOWN_WORD;
}

/** The text of a word that is one, with its patterns as written. */
function onlyText(written: Written, place: Place, runs: Runs): string | null {
  if (!written.parts) return written.value;
  const pieces = written.parts.map((part) => pieceOf(part, place, runs));
  return pieces.some(({ unknown }) => unknown) ? null : pieces.map(({ text }) => text).join('');
}

/** "%" takes the shortest end away that fits, "%%" the longest, and "#" the same from the start. */
function without(text: string, pattern: string, operator: '#' | '##' | '%' | '%%'): string {
  const source = pattern
    .split(/([*?])/)
    .map((piece) => (piece === '*' ? '[^]*' : piece === '?' ? '[^]' : escapeRegExp(piece)))
    .join('');
  const whole = new RegExp(`^${source}$`);
  const lengths = Array.from({ length: text.length + 1 }, (_, length) => length);
  const inOrder = operator.length === 2 ? lengths.toReversed() : lengths;
  const isEnd = operator.startsWith('%');
  const cut = inOrder.find((length) =>
    whole.test(isEnd ? text.slice(text.length - length) : text.slice(0, length)),
  );
  if (cut === undefined) return text;
  return isEnd ? text.slice(0, text.length - cut) : text.slice(cut);
}

function joined(pieces: readonly Word[]): Word {
  // A name with more text around it is another one.
  if (pieces.some(({ found }) => found)) return (pieces.length === 1 && pieces[0]) || UNKNOWN_WORD;
  const isTooLong = sum(pieces.map(({ text }) => text.length)) > MAX_WORD_CHARS;
  const isUnknown = isTooLong || pieces.some(({ unknown }) => unknown);
  return {
    text: isTooLong ? '' : pieces.map(({ text }) => text).join(''),
    ...(isUnknown && { unknown: true }),
    ...(pieces.some(({ secret }) => secret) && { secret: true }),
  };
}
