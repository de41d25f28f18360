// Builds a literal from its spoken words: "user underscore id" gives user_id, and "user id in camel case" userId.
import { UNITS } from '../../../../shared/language/english-numbers.ts';
import { collapseBlanks, trimBothOf, trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { glyphInCode, LONG_NAME_IN_CODE } from '../format/punctuation-names.ts';
import { endsWithExtension, isKnownExtension, lowerCaseExtension } from './extensions.ts';

export type LiteralKind = 'email' | 'url' | 'path' | 'filename' | 'identifier' | 'command' | 'verbatim';
export type Casing =
  | 'constant'
  | 'snake'
  | 'kebab'
  | 'camel'
  | 'pascal'
  | 'title'
  | 'upper'
  | 'lower'
  | 'none';

interface Piece {
  type: 'word' | 'symbol';
  value: string;
}

const TWO_WORD_SYMBOL = new RegExp(String.raw`\b(${LONG_NAME_IN_CODE})\b`, 'i');
const NUMBER_WORDS = new Map([...UNITS, 'twenty'].map((word, value) => [word, String(value)]));
const KINDS_WITH_DOTS: readonly LiteralKind[] = ['filename', 'path', 'url', 'email'];

const TIGHT = `_-./\\@#~^:"' `;
const NO_SPACE_BEFORE = `${TIGHT},;!?)]}`;
const NO_SPACE_AFTER = `${TIGHT}([{`;
const FEWEST_SPELLED_LETTERS = 3;

function casingCue(words: string, lead = 'in|as|using|with'): RegExp {
  return new RegExp(String.raw`\b(?:(?:${lead})\s+)?(?:${words})\b`, 'i');
}

/** The first that occurs anywhere in the text wins. */
const CASING_CUES: readonly (readonly [Casing, RegExp])[] = [
  ['constant', casingCue('(?:screaming[ -]?snake|constant)[ -]?case')],
  ['snake', casingCue('snake[ -]?case')],
  ['kebab', casingCue('(?:kebab|kabab|kebob)[ -]?case')],
  ['camel', casingCue('camel[ -]?case')],
  ['pascal', casingCue('pascal[ -]?case')],
  ['title', casingCue('title[ -]?case')],
  ['upper', casingCue(String.raw`all\s+caps|upper[ -]?case`, 'in|as')],
  ['lower', casingCue(String.raw`all\s+lowercase|lower[ -]?case`, 'in|as')],
];

/** `at` is where the cue stood. */
export function takeCasingCue(text: string): {
  casing: Casing;
  text: string;
  at?: 'start' | 'middle' | 'end';
} {
  for (const [casing, pattern] of CASING_CUES) {
    const cue = pattern.exec(text);
    if (!cue) continue;
    const before = text.slice(0, cue.index);
    const after = text.slice(cue.index + cue[0].length);
    const at = /^\W*$/.test(after) ? 'end' : 'middle';
    return { casing, text: collapseSpaces(`${before} ${after}`), at: before.trim() ? at : 'start' };
  }
  return { casing: 'none', text };
}

/** Takes off the recogniser's punctuation. A word that is already written as a literal keeps its own dots. */
function cleanWord(word: string): string {
  const isWritten = /[_/\\@]|\w\.\w/.test(word);
  if (isWritten) return trimEndOf(word, /[,;:!?"'`]/).replace(/(?<=[\p{L}\p{N}])\.$/u, '');
  return trimBothOf(word, /[,;:!?"'`.]/);
}

function isNumber(word = ''): boolean {
  return /^\d+$/.test(word) || NUMBER_WORDS.has(word.toLowerCase());
}

function tokenizeLiteral(text: string, kind: LiteralKind): Piece[] {
  // "Git add ."
  const clean = (word: string) => (kind === 'command' && /^\.\.?$/.test(word) ? word : cleanWord(word));
  // The odd parts are the two-word symbol names.
  const words = text
    .split(TWO_WORD_SYMBOL)
    .flatMap((part, at) => (at % 2 ? [collapseSpaces(part)] : splitWords(part).map(clean)))
    .filter(Boolean);
  return words.map((word, at) => {
    const name = word.toLowerCase();
    const staysAWord =
      (name === 'point' && !(isNumber(words[at - 1]) && isNumber(words[at + 1]))) ||
      (name === 'dot' && !KINDS_WITH_DOTS.includes(kind));
    const symbol = staysAWord ? undefined : glyphInCode(name);
    return symbol && !symbol.includes('\n')
      ? { type: 'symbol', value: symbol }
      : { type: 'word', value: word };
  });
}

/** "j s o n" is one word; "a b" is two. */
function joinSpelledLetters(pieces: readonly Piece[]): Piece[] {
  const joined: Piece[] = [];
  let letters: Piece[] = [];
  for (const piece of [...pieces, undefined]) {
    if (piece && /^[a-z]$/i.test(piece.value)) {
      letters.push(piece);
      continue;
    }
    if (letters.length < FEWEST_SPELLED_LETTERS) joined.push(...letters);
    else joined.push({ type: 'word', value: letters.map(({ value }) => value).join('') });
    if (piece) joined.push(piece);
    letters = [];
  }
  return joined;
}

function capitalised(word: string): string {
  return upperFirst(word.toLowerCase());
}

const CASINGS: Record<Exclude<Casing, 'none'>, (words: string[]) => string> = {
  snake: (words) => words.join('_').toLowerCase(),
  kebab: (words) => words.join('-').toLowerCase(),
  constant: (words) => words.join('_').toUpperCase(),
  camel: (words) => words.map((word, at) => (at === 0 ? word.toLowerCase() : capitalised(word))).join(''),
  pascal: (words) => words.map(capitalised).join(''),
  upper: (words) => words.join(' ').toUpperCase(),
  lower: (words) => words.join(' ').toLowerCase(),
  title: (words) => words.map(upperFirst).join(' '),
};

/** The casing supplies the separators, so spoken symbols are dropped, all but the dot of an extension. */
function applyCasing(pieces: readonly Piece[], casing: Exclude<Casing, 'none'>): string {
  const [dot, extension] = pieces.slice(-2);
  const suffix =
    dot?.value === '.' && extension && isKnownExtension(extension.value) ? `.${extension.value}` : '';
  const words = (suffix ? pieces.slice(0, -2) : pieces).filter(({ type }) => type === 'word');
  return CASINGS[casing](words.map(({ value }) => value)) + suffix;
}

function isSymbolOf(piece: Piece, symbols: string): boolean {
  return piece.type === 'symbol' && symbols.includes(piece.value);
}

function assemble(spoken: readonly Piece[], casing: Casing): string {
  const pieces = joinSpelledLetters(spoken).map(({ type, value }) => ({
    type,
    value: NUMBER_WORDS.get(value.toLowerCase()) ?? value,
  }));
  if (casing !== 'none') return applyCasing(pieces, casing);
  const written = pieces.map((piece, at) => {
    const previous = pieces[at - 1];
    const spaced = previous && !isSymbolOf(previous, NO_SPACE_AFTER) && !isSymbolOf(piece, NO_SPACE_BEFORE);
    return spaced ? ` ${piece.value}` : piece.value;
  });
  return collapseBlanks(written.join('')).trim();
}

/** The literal that the words spell, in the casing that a cue among them asks for. May be empty. */
export function buildLiteral(spoken: string, kind: LiteralKind): string {
  const { casing, text } = takeCasingCue(spoken);
  return lowerCaseExtension(assemble(tokenizeLiteral(text, kind), casing));
}

export function classifyLiteral(literal: string, fallback: LiteralKind): LiteralKind {
  if (/^[\w.+-]+@[\w-]+\.[a-z]{2,}$/i.test(literal)) return 'email';
  if (/^(?:https?:\/\/|www\.)/i.test(literal)) return 'url';
  if (/^(?:[a-z]:|\.{0,2})\/|\\/i.test(literal)) return 'path';
  return endsWithExtension(literal) ? 'filename' : fallback;
}
