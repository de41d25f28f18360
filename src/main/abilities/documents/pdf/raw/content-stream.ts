// The text that one content stream shows, from its text operators.
import { asciiHex } from './filters.ts';
import type { CharacterMap, FontMap } from './fonts.ts';

/** In thousandths of the font's size. A smaller move between two strings is kerning. */
const WORD_GAP = -120;

const LITERAL_STRING = String.raw`\((?<literal>(?:[^\\)]|\\[^])*)(?:\)|\\?$)`;
const HEX_STRING = String.raw`<(?<hex>[\da-fA-F\s]*)>`;
const NAME = String.raw`/(?<name>[^\s/<>[\]()]*)`;
const NUMBER = String.raw`(?<number>[+-]?(?:\d+\.?\d*|\.\d+))`;
const OPERATOR = String.raw`(?<operator>[A-Za-z]+\*?|['"])`;
const TOKEN = new RegExp([LITERAL_STRING, HEX_STRING, NAME, NUMBER, OPERATOR].join('|'), 'g');
const ESCAPES: Record<string, string> = { n: '\n', r: '\r', t: '\t', b: '\b', f: '\f' };

type Operand = number | { bytes: string } | { name: string };

function unescaped(literal: string): string {
  return literal.replace(
    /\\(?:([0-7]{1,3})|([nrtbf()\\]))/g,
    (_, octal: string | undefined, character: string) =>
      octal ? String.fromCharCode(parseInt(octal, 8) % 256) : (ESCAPES[character] ?? character),
  );
}

/** A code of two bytes is tried before one of one. */
function decoded(bytes: string, map: CharacterMap | undefined): string {
  if (!map) return bytes;
  let text = '';
  for (let at = 0; at < bytes.length; at++) {
    const wide = map.get(bytes.charCodeAt(at) * 256 + bytes.charCodeAt(at + 1));
    text += wide ?? map.get(bytes.charCodeAt(at)) ?? bytes.charAt(at);
    if (wide !== undefined) at++;
  }
  return text;
}

function shown(operands: readonly Operand[], map: CharacterMap | undefined): string {
  let text = '';
  for (const operand of operands) {
    if (typeof operand !== 'number') text += 'bytes' in operand ? decoded(operand.bytes, map) : '';
    else if (operand < WORD_GAP && text && !text.endsWith(' ')) text += ' ';
  }
  return text;
}

function textOf(operator: string, operands: readonly Operand[], map: CharacterMap | undefined): string {
  const last = operands.at(-1);
  switch (operator) {
    case 'Tj':
    case 'TJ':
      return shown(operands, map);
    case "'":
    case '"':
      return `\n${shown(operands, map)}`;
    case 'Td':
    case 'TD':
      return typeof last === 'number' && last < 0 ? '\n' : ' ';
    case 'T*':
    case 'ET':
      return '\n';
    default:
      return '';
  }
}

export function fromPdfContentStream(content: string, fonts: FontMap): string {
  let map: CharacterMap | undefined;
  let operands: Operand[] = [];
  let text = '';
  for (const { groups = {} } of content.matchAll(TOKEN)) {
    const { literal, hex, name, number, operator } = groups;
    if (literal !== undefined) operands.push({ bytes: unescaped(literal) });
    else if (hex !== undefined) operands.push({ bytes: asciiHex(hex).toString('latin1') });
    else if (name !== undefined) operands.push({ name });
    else if (number) operands.push(Number(number));
    if (!operator) continue;
    const font = operator === 'Tf' ? operands.at(-2) : undefined;
    if (typeof font === 'object' && 'name' in font) map = fonts.get(font.name);
    text += textOf(operator, operands, map);
    operands = [];
  }
  return text;
}
