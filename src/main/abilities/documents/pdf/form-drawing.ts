// Puts the drawn texts of a form's fields into the form, which stays fillable.
import type * as PdfLibModule from '@cantoo/pdf-lib';
import type { PDFDocument, PDFDropdown, PDFField, PDFOptionList, PDFTextField } from '@cantoo/pdf-lib';
import { hasRtlLetter, isRtl } from '../../../../shared/language/direction.ts';
import { wordsToRead } from './readable-words.ts';
import { drawFieldTexts, type FieldText } from './field-text.ts';

type PdfLib = typeof PdfLibModule;
type TextualField = PDFTextField | PDFDropdown | PDFOptionList;
type Widget = ReturnType<PDFField['acroField']['getWidgets']>[number];

const ALIGNMENTS = ['left', 'center', 'right'] as const;

const FONTS: readonly [name: RegExp, family: string][] = [
  [/cour|mono/i, '"Courier New", monospace'],
  [/tim|tiro|tibo|serif|roman/i, '"Times New Roman", serif'],
];
/** Of a text from the border of its field. */
const PADDING = 2;
const SANS = 'Arial, Helvetica, "Segoe UI", sans-serif';

/** Of grey, RGB or CMYK, each from 0 to 1. */
function colourOf(values: readonly number[] = []): string | undefined {
  const [first = 0, second = 0, third = 0, black = 0] = values;
  const rgb =
    values.length === 4
      ? [first, second, third].map((ink) => (1 - ink) * (1 - black))
      : values.length === 3
        ? [first, second, third]
        : [first, first, first];
  return values.length === 0 ? undefined : `rgb(${rgb.map((part) => Math.round(part * 255)).join(', ')})`;
}

/** The font, its size and the colour, as "/Helv 12 Tf 0 g" says them. */
function lookOf(appearance: string): Pick<FieldText, 'font' | 'size' | 'colour'> {
  const [, name = '', size = '0'] = /\/(\S+)\s+([\d.]+)\s+Tf/.exec(appearance) ?? [];
  const colour = /((?:[\d.]+\s+){1,4})(?:g|rg|k)\b/.exec(appearance)?.[1]?.trim().split(/\s+/).map(Number);
  const family = FONTS.find(([sign]) => sign.test(name))?.[1] ?? SANS;
  return { font: family, size: Number(size), colour: colourOf(colour) ?? 'black' };
}

/** Where the form's own maker has drawn the text of a field, above and right of its corner. */
function placeDrawn(lib: PdfLib, widget: Widget): { x: number; y: number } | undefined {
  const drawn = widget.getAppearances()?.normal;
  if (!(drawn instanceof lib.PDFRawStream)) return undefined;
  const operators = Buffer.from(lib.decodePDFRawStream(drawn).decode()).toString('latin1');
  const [, x, y] = /\bBT\b[^]*?([\d.]+)\s+([\d.]+)\s+T[dm]\b/.exec(operators) ?? [];
  return x === undefined ? undefined : { x: Number(x), y: Number(y) };
}

export function isTextual(lib: PdfLib, field: PDFField): field is TextualField {
  return (
    field instanceof lib.PDFTextField ||
    field instanceof lib.PDFDropdown ||
    field instanceof lib.PDFOptionList
  );
}

function textFor(lib: PdfLib, field: TextualField, widget: Widget, usual: string): FieldText {
  const isText = field instanceof lib.PDFTextField;
  const rectangle = widget.getRectangle();
  const look = widget.getAppearanceCharacteristics();
  const isTurned = (look?.getRotation() ?? 0) % 180 !== 0;
  const [width, height] = [Math.abs(rectangle.width), Math.abs(rectangle.height)];
  const border = colourOf(look?.getBorderColor());
  const isUnderline = widget.BS()?.get(lib.PDFName.of('S')) === lib.PDFName.of('U');
  const text = (isText ? (field.getText() ?? '') : field.getSelected().join('\n')).replace(/\r\n?/g, '\n');
  // A field that does not say where its text stands leaves that to the text.
  const isPlaced = field.acroField.dict.has(lib.PDFName.of('Q'));
  const align = (isText && isPlaced && ALIGNMENTS[field.getAlignment()]) || (isRtl(text) ? 'right' : 'left');
  const place = align === 'left' && !isTurned ? placeDrawn(lib, widget) : undefined;
  const edge = border ? (widget.getBorderStyle()?.getWidth() ?? 1) : 0;
  const written = widget.getDefaultAppearance() ?? field.acroField.getDefaultAppearance() ?? usual;
  return {
    text,
    width: isTurned ? height : width,
    height: isTurned ? width : height,
    ...lookOf(written),
    align,
    padding: place?.x ?? 2 * edge + PADDING,
    baseline: place?.y,
    isMultiline: isText ? field.isMultiline() : field instanceof lib.PDFOptionList,
    boxes: isText && field.isCombed() ? (field.getMaxLength() ?? 0) : 0,
    background: colourOf(look?.getBackgroundColor()),
    ...(border && {
      border: { colour: border, width: edge, isUnderline },
    }),
  };
}

const TURNS: Record<number, number[]> = {
  90: [0, 1, -1, 0, 0, 0],
  180: [-1, 0, 0, -1, 0, 0],
  270: [0, -1, 1, 0, 0, 0],
};

/** Gives why some cannot be read whole, each with the name of its field. */
export async function drawTextFields(
  lib: PdfLib,
  pdf: PDFDocument,
  fields: readonly TextualField[],
): Promise<string[]> {
  const usual = pdf.getForm().acroForm.dict.lookup(lib.PDFName.of('DA'));
  const usualLook =
    usual instanceof lib.PDFString || usual instanceof lib.PDFHexString ? usual.decodeText() : '';
  const places = fields.flatMap((field) =>
    field.acroField
      .getWidgets()
      .map((widget) => ({ field, widget, text: textFor(lib, field, widget, usualLook) })),
  );
  const shown = places.filter(({ text }) => text.width > 0 && text.height > 0);
  if (shown.length === 0) return [];
  const { bytes, faults, lines } = await drawFieldTexts(shown.map(({ text }) => text));
  const drawn = await pdf.embedPdf(
    bytes,
    shown.map((_, at) => at),
  );
  for (const [at, { widget, text }] of shown.entries()) {
    const page = drawn[at];
    if (!page) continue;
    const turn = TURNS[(((widget.getAppearanceCharacteristics()?.getRotation() ?? 0) % 360) + 360) % 360];
    const words = hasRtlLetter(text.text) ? wordsToRead(lib, pdf, lines[at] ?? [], text.height) : undefined;
    const appearance = pdf.context.formXObject(
      [
        lib.beginMarkedContent('Tx'),
        ...(words?.before ?? []),
        lib.pushGraphicsState(),
        lib.drawObject('Text'),
        lib.popGraphicsState(),
        ...(words?.after ?? []),
        lib.endMarkedContent(),
      ],
      {
        BBox: pdf.context.obj([0, 0, text.width, text.height]),
        Resources: pdf.context.obj({
          XObject: { Text: page.ref },
          ...(words && { Font: { Words: words.font } }),
        }),
        ...(turn && { Matrix: pdf.context.obj(turn) }),
      },
    );
    widget.setNormalAppearance(pdf.context.register(appearance));
  }
  return [
    ...new Set(shown.flatMap(({ field }, at) => (faults[at] ? [`${field.getName()} (${faults[at]})`] : []))),
  ];
}
