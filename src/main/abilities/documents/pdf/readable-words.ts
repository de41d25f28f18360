// The letters of Arabic change with their neighbours, and a reader of a PDF's text cannot tell which letter a drawn form
// stands for. So the words are laid over the drawing once more, unseen, for those who search, copy or listen.
import type * as PdfLibModule from '@cantoo/pdf-lib';
import type { PDFDocument, PDFOperator, PDFRef } from '@cantoo/pdf-lib';
import type { DrawnLine } from './field-text.ts';

/** A font names its letters by one byte. */
const MOST_LETTERS = 255;
/** Of the letters' size, in the font's own measure. */
const UNITS = 1000;
/** What runs from left to right between Arabic words: numbers, addresses, names. */
const OTHER_WAY =
  /[\p{Script=Latin}\p{N}+](?:[^\p{Script=Arabic}\p{Script=Hebrew}،؛؟]*[\p{Script=Latin}\p{N}])?/gu;

const reversed = (text: string) => Array.from(text).toReversed().join('');

/** From left to right, as the letters stand on the page. Readers put them in their order again. */
const asSeen = (line: string) => reversed(line.replace(OTHER_WAY, reversed));

const hex = (value: number, digits: number) => value.toString(16).padStart(digits, '0');
const utf16 = (letter: string) =>
  Array.from({ length: letter.length }, (_, at) => hex(letter.charCodeAt(at), 4)).join('');

function toUnicode(letters: readonly string[]): string {
  const rows = letters.map((letter, at) => `<${hex(at + 1, 2)}> <${utf16(letter)}>`);
  // A table of the format holds no more than a hundred rows.
  const tables = Array.from({ length: Math.ceil(rows.length / 100) }, (_, at) => {
    const part = rows.slice(at * 100, (at + 1) * 100);
    return `${part.length} beginbfchar\n${part.join('\n')}\nendbfchar`;
  });
  return [
    '/CIDInit /ProcSet findresource begin 12 dict begin begincmap /CMapName /Words def /CMapType 2 def',
    '1 begincodespacerange <00> <FF> endcodespacerange',
    ...tables,
    'endcmap CMapName currentdict /CMap defineresource pop end end',
  ].join('\n');
}

/** A font whose letters are as wide as half their size, and have nothing to draw. */
function unseenFont(pdf: PDFDocument, letters: readonly string[]): PDFRef {
  const { context } = pdf;
  const nothing = context.register(context.stream(`${UNITS / 2} 0 d0`));
  return context.register(
    context.obj({
      Type: 'Font',
      Subtype: 'Type3',
      FontBBox: [0, 0, UNITS, UNITS],
      FontMatrix: [1 / UNITS, 0, 0, 1 / UNITS, 0, 0],
      CharProcs: { none: nothing },
      Encoding: { Type: 'Encoding', Differences: [1, ...letters.map(() => 'none')] },
      FirstChar: 1,
      LastChar: letters.length,
      Widths: letters.map(() => UNITS / 2),
      Resources: {},
      ToUnicode: context.register(context.stream(toUnicode(letters))),
    }),
  );
}

/** What stands before and after the drawing of a field. `height` is that of the field. */
export function wordsToRead(
  lib: typeof PdfLibModule,
  pdf: PDFDocument,
  lines: readonly DrawnLine[],
  height: number,
): { font: PDFRef; before: PDFOperator[]; after: PDFOperator[] } | undefined {
  const letters = [...new Set(lines.flatMap(({ text }) => Array.from(text)))];
  if (letters.length === 0 || letters.length > MOST_LETTERS) return undefined;
  const written = lines.flatMap(({ text, x, y, width, size }) => {
    const shown = Array.from(asSeen(text));
    const codes = shown.map((letter) => hex(letters.indexOf(letter) + 1, 2)).join('');
    const stretch = (width / (shown.length * size * 0.5)) * 100;
    return shown.length === 0
      ? []
      : [
          lib.beginText(),
          lib.setFontAndSize('Words', size),
          lib.setCharacterSqueeze(stretch),
          lib.moveText(x, height - y),
          lib.showText(lib.PDFHexString.of(codes)),
          lib.endText(),
        ];
  });
  const drawing = lib.PDFOperator.of(lib.PDFOperatorNames.BeginMarkedContentSequence, [
    '/Span',
    '<</ActualText ()>>',
  ]);
  return {
    font: unseenFont(pdf, letters),
    before: [drawing],
    after: [lib.endMarkedContent(), lib.pushGraphicsState(), ...written, lib.popGraphicsState()],
  };
}
