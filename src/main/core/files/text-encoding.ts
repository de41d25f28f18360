// Text files as other programs save them. Windows' own still write UTF-16, and the code page of the system's language.
import { lazy } from '../../../shared/basics/lazy.ts';

export type TextEncoding = 'utf-8' | 'utf-16le' | 'utf-16be' | 'windows-1256' | 'windows-1252';

const MARKS: readonly [mark: string, encoding: TextEncoding][] = [
  ['fffe', 'utf-16le'],
  ['feff', 'utf-16be'],
];
const BEYOND_ASCII = /[\u0080-\u00FF]+/g;

/** The letters of Arabic words all lie beyond ASCII. In other languages few do, and hardly ever more than two in a row. */
export function codePageOf(bytes: Buffer): TextEncoding {
  const runs = bytes.toString('latin1').match(BEYOND_ASCII) ?? [];
  const letters = runs.filter((run) => run.length > 2).join('').length;
  return letters * 2 > runs.join('').length ? 'windows-1256' : 'windows-1252';
}

/** What is no text at all counts as UTF-8. Cut bytes may end in the middle of a character. */
export function encodingOf(bytes: Buffer, isCut = true): TextEncoding {
  const marked = MARKS.find(([mark]) => bytes.toString('hex', 0, 2) === mark)?.[1];
  if (marked) return marked;
  if (bytes.includes(0)) return 'utf-8';
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(bytes, { stream: isCut });
    return 'utf-8';
  } catch {
    return codePageOf(bytes);
  }
}

/** Without a byte-order mark. */
export function decodeText(bytes: Buffer, isCut = false): string {
  return new TextDecoder(encodingOf(bytes, isCut)).decode(bytes);
}

const bytesOf = lazy(() => {
  const all = Uint8Array.from({ length: 256 }, (_, byte) => byte);
  const table = (codePage: TextEncoding) =>
    new Map([...new TextDecoder(codePage).decode(all)].map((character, byte) => [character, byte]));
  return { 'windows-1252': table('windows-1252'), 'windows-1256': table('windows-1256') };
});

/** Null where the code page lacks a character of the text. Text in UTF-16 begins with its mark. */
export function encodeText(text: string, encoding: TextEncoding): Buffer | null {
  if (encoding === 'utf-8') return Buffer.from(text);
  if (encoding === 'utf-16le' || encoding === 'utf-16be') {
    const bytes = Buffer.from(`\uFEFF${text.replace(/^\uFEFF/, '')}`, 'utf16le');
    return encoding === 'utf-16le' ? bytes : bytes.swap16();
  }
  const codes = Array.from(text, (character) => bytesOf()[encoding].get(character));
  return codes.includes(undefined) ? null : Buffer.from(codes.map(Number));
}

/** What programs printed, each in an encoding of its own: a line that is no UTF-8 is read in a code page. */
export function decodeOutput(bytes: Buffer, isCut = true): string {
  const text = bytes.toString('utf8');
  if (!text.includes('\uFFFD')) return text;
  const lines = bytes.toString('latin1').split('\n');
  return lines
    .map((line, index) => decodeText(Buffer.from(line, 'latin1'), isCut && index === lines.length - 1))
    .join('\n');
}
