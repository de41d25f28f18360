// What a POSIX shell makes of a written word: its variables and patterns put in, as far as they can be told beforehand.
import type {
  DoubleQuotedChild,
  ParameterOperation,
  ParameterExpansionPart,
  ParsedScript,
  Word as Written,
  WordPart,
} from 'unbash';
import { sum } from '../../../../../shared/basics/numbers.ts';
import { escapeRegExp } from '../../../../../shared/text/strings.ts';
import { homeFolder } from '../../../../core/files/known-folders.ts';
import { isVariable, variableWord } from '../environment.ts';
import { climbsFromLink, matchesOf } from '../may-look.ts';
import { isTold, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

/** What the reader of the line knows, and does for a word. */
export interface Runs {
  /** What the variable of a loop holds. */
  valueOf(name: string): Word | undefined;
  place: Place;
  /** Runs a `$(…)` in a shell of its own, and gives what it prints where that is known. */
  substitute(script: ParsedScript | undefined): Word;
  /** Something in the word acts, or its value could. */
  strange(what: string): void;
}

const MAX_ALTERNATIVES = 100;
/** Variables that are made of each other could grow without end. */
const MAX_WORD_CHARS = 10_000;
const PATTERN = /[*?[]/;

interface Piece extends Word {
  /** Outside quotes, so that a star in it is a pattern. */
  isPattern?: boolean;
}

/** The words that the program receives for one that is written: several where it stands for the names of files. */
export function expand(written: Written, runs: Runs): Word[] {
  let all: Piece[][] = [[]];
  for (const part of written.parts ?? [{ type: 'Literal', value: written.value } as const]) {
    const texts = part.type === 'BraceExpansion' ? alternativesOf(part.text) : null;
    const pieces = texts?.map(plainWord) ?? [pieceOf(part as WordPart, runs)];
    all = all.flatMap((before) => pieces.map((piece) => [...before, piece]));
    if (all.length > MAX_ALTERNATIVES) return [UNKNOWN_WORD];
  }
  return all.flatMap((pieces) => finished(pieces, written.text, runs));
}

/** "{a,b}" and "{1..5}". Null where there is more in it. */
function alternativesOf(braces: string): string[] | null {
  const inner = braces.slice(1, -1);
  const [, from, to] = /^(\d{1,2})\.\.(\d{1,2})$/.exec(inner) ?? [];
  if (from && to && Number(from) <= Number(to))
    return Array.from({ length: Number(to) - Number(from) + 1 }, (_, at) =>
      String(Number(from) + at).padStart(/^0\d/.test(from) ? from.length : 0, '0'),
    );
  return /^[^{}\\'"$`*?[\]]*,[^{}\\'"$`*?[\]]*$/.test(inner) ? inner.split(',') : null;
}

function finished(pieces: readonly Piece[], source: string, { place }: Runs): Word[] {
  const word = joined(pieces);
  if (word.list) return [...word.list];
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

function pieceOf(part: WordPart, runs: Runs): Piece {
  switch (part.type) {
    case 'SingleQuoted':
      return plainWord(part.value);
    case 'Literal':
      return plainWord(part.value);
    case 'Glob':
      return { text: part.text, isPattern: true };
    case 'DoubleQuoted':
      return joined(part.parts.map((child) => valueOf(child, runs)));
    case 'SimpleExpansion':
    case 'ParameterExpansion':
    case 'CommandExpansion':
    case 'ArithmeticExpansion': {
      const value = valueOf(part, runs);
      // Outside quotes, the shell takes the value apart and looks for patterns in it.
      if (/\s|[*?[]/.test(value.text)) return { ...UNKNOWN_WORD, isSplit: true };
      return value.unknown && part.type !== 'ArithmeticExpansion' ? { ...value, isSplit: true } : value;
    }
    case 'ProcessSubstitution':
      runs.substitute(part.script);
      // A pipe, which may be read like a file.
      return plainWord('/dev/null');
    default:
      runs.strange(part.text);
      return UNKNOWN_WORD;
  }
}

function valueOf(part: DoubleQuotedChild, runs: Runs): Word {
  switch (part.type) {
    case 'Literal':
      return plainWord(part.value);
    case 'SimpleExpansion':
      return variable(part.text.slice(1), runs);
    case 'ParameterExpansion':
      return parameter(part, runs);
    case 'CommandExpansion':
      return runs.substitute(part.script);
    case 'ArithmeticExpansion':
      // In a variable there could be a command.
      if (/[^\d\s$()+\-*/%<>=!&|?:,]/.test(part.text)) runs.strange(part.text);
      return UNKNOWN_WORD;
  }
}

const variable = (name: string, runs: Runs) =>
  /^[A-Za-z_]\w*$/.test(name) ? (runs.valueOf(name) ?? variableWord(name, runs.place)) : UNKNOWN_WORD;

function parameter(
  { parameter: name, prefix, index, operation, text }: ParameterExpansionPart,
  runs: Runs,
): Word {
  const value = variable(name, runs);
  if (!prefix && !operation && !index) return value;
  const hidden = { ...UNKNOWN_WORD, ...(value.secret && { secret: true }) };
  const isUnset = /^[A-Za-z_]\w*$/.test(name) && !runs.valueOf(name) && !isVariable(name) && !value.secret;
  if (isUnset && operation?.type === 'Default' && /^:?-$/.test(operation.operator) && !prefix && !index) {
    const [only, ...more] = expand(operation.operand, runs);
    return more.length > 0 ? UNKNOWN_WORD : (only ?? plainWord(''));
  }
  const made = operation && !prefix && !index && isTold(value) ? changed(value.text, operation, runs) : null;
  if (made !== null) return plainWord(made);
  if (operation?.type !== 'Remove' || prefix || index) runs.strange(text);
  return hidden;
}

/** A known value with a part taken out or replaced. Null where that cannot be told. */
function changed(value: string, operation: ParameterOperation, runs: Runs): string | null {
  const plain = (word: Written): string | null => {
    const [only, ...more] = expand(word, runs);
    return more.length === 0 && (!only || isTold(only)) ? (only?.text ?? '') : null;
  };
  switch (operation.type) {
    case 'Remove':
      return plain(operation.operand) === null
        ? null
        : without(value, operation.operand.text, operation.operator);
    case 'Replace': {
      const [from, to] = [plain(operation.pattern), plain(operation.replacement)];
      const isSimple = from && to !== null && !/[*?[\\]/.test(from) && /^\/\/?$/.test(operation.operator);
      if (!isSimple) return null;
      return operation.operator === '//' ? value.replaceAll(from, () => to) : value.replace(from, () => to);
    }
    case 'Default':
      // With a value, only "+" takes another one.
      return value && !operation.operator.endsWith('+') ? value : null;
    default:
      return null;
  }
}

/** "%" takes the shortest end away that fits, "%%" the longest, and "#" the same from the start. */
function without(text: string, pattern: string, operator: '#' | '##' | '%' | '%%'): string {
  const source = pattern
    .replace(/["']/g, '')
    .split(/([*?])/)
    .map((piece) => (piece === '*' ? '[^]*' : piece === '?' ? '[^]' : escapeRegExp(piece)))
    .join('');
  const whole = new RegExp(`^${source}$`);
  const lengths = Array.from({ length: text.length + 1 }, (_, length) => length);
  const isEnd = operator.startsWith('%');
  const cut = (operator.length === 2 ? lengths.toReversed() : lengths).find((length) =>
    whole.test(isEnd ? text.slice(text.length - length) : text.slice(0, length)),
  );
  return isEnd ? text.slice(0, text.length - (cut ?? 0)) : text.slice(cut ?? 0);
}

function joined(pieces: readonly Word[]): Word {
  const [only] = pieces;
  if (only && pieces.length === 1) return only;
  const isTooLong = sum(pieces.map(({ text }) => text.length)) > MAX_WORD_CHARS;
  // A name with more text around it is another one.
  const firstUnknown = pieces.findIndex(({ unknown, found, list }) => unknown || found || list);
  const isUnknown = isTooLong || firstUnknown >= 0;
  // Only how it begins is told then.
  const told = firstUnknown < 0 ? pieces : pieces.slice(0, firstUnknown);
  return {
    text: isTooLong ? '' : told.map(({ text }) => text).join(''),
    ...(isUnknown && { unknown: true }),
    ...(pieces.some(({ secret }) => secret) && { secret: true }),
    ...(pieces.some(({ isSplit }) => isSplit) && { isSplit: true }),
  };
}
