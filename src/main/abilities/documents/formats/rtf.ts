// The text of a Rich Text file.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { codePageOf } from '../../../core/files/text-encoding.ts';
import { tidy, type ExtractedText } from '../extracted-text.ts';

const CONTROL_WORD = String.raw`\\(?<word>[a-zA-Z]+)(?<number>-?\d+)? ?`;
const HEX_ESCAPE = String.raw`\\'(?<hex>[^]{0,2})`;
const CONTROL_SYMBOL = String.raw`\\(?<symbol>[\\{}*~_-]?)`;
const TOKEN = new RegExp(
  String.raw`${CONTROL_WORD}|${HEX_ESCAPE}|${CONTROL_SYMBOL}|(?<brace>[{}])|(?<plain>[^\\{}\r\n]+)`,
  'g',
);

const CELL_END = ' | ';
/** A space and a hyphen that no line ends at, and a place to break a word. */
const SYMBOLS = new Map([
  ['~', ' '],
  ['_', '-'],
  ['-', ''],
]);

const NOT_TEXT = wordSet('fonttbl colortbl stylesheet info pict header footer');
/** The control words that stand for a character. */
const CHARACTERS = new Map([
  ['par', '\n'],
  ['line', '\n'],
  ['tab', '\t'],
  ['cell', CELL_END],
  ['row', '\n'],
  ['lquote', '‘'],
  ['rquote', '’'],
  ['ldblquote', '“'],
  ['rdblquote', '”'],
  ['endash', '–'],
  ['emdash', '—'],
  ['bullet', '•'],
]);

interface Group {
  skipped: boolean;
  /** How many characters follow a Unicode character, for readers that do not know it. */
  substitutes: number;
}

function controlText(word: string, number: string | undefined, group: Group): string {
  if (NOT_TEXT.has(word)) group.skipped = true;
  if (word === 'uc') group.substitutes = Math.max(0, Number(number ?? 1));
  return word === 'u' && number ? String.fromCharCode(Number(number)) : (CHARACTERS.get(word) ?? '');
}

interface Piece {
  text: string;
  /** Each of its characters is a byte in the code page of whoever wrote the file. */
  isBytes: boolean;
}

function joinedPieces(pieces: readonly Piece[]): string {
  const written = pieces.map(({ text, isBytes }) => (isBytes ? text : ' ')).join('');
  const codePage = new TextDecoder(codePageOf(Buffer.from(written, 'latin1')));
  return pieces
    .map(({ text, isBytes }) => (isBytes ? codePage.decode(Buffer.from(text, 'latin1')) : text))
    .join('');
}

export function fromRtf(bytes: Buffer): ExtractedText {
  const outer: Group[] = [];
  let group: Group = { skipped: false, substitutes: 1 };
  let toDrop = 0;
  const pieces: Piece[] = [];
  for (const { groups = {} } of bytes.toString('latin1').matchAll(TOKEN)) {
    const { word, number, hex, symbol, brace, plain } = groups;
    const isBytes = plain !== undefined || hex !== undefined;
    let text = '';
    if (isBytes) {
      const characters = plain ?? Buffer.from(hex ?? '', 'hex').toString('latin1');
      text = characters.slice(toDrop);
      toDrop = Math.max(0, toDrop - characters.length);
    } else toDrop = word === 'u' ? group.substitutes : 0;

    if (word) text = controlText(word, number, group);
    else if (symbol === '*') group.skipped = true;
    else if (symbol) text = SYMBOLS.get(symbol) ?? symbol;
    else if (brace === '{') outer.push({ ...group });
    else if (brace === '}') group = outer.pop() ?? group;
    if (text && !group.skipped) pieces.push({ text, isBytes });
  }
  return { text: tidy(joinedPieces(pieces).replaceAll(`${CELL_END}\n`, '\n')), kind: 'rtf' };
}
