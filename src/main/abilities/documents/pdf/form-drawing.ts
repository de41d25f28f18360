// Puts the drawn texts of a form's fields into the form, which stays fillable.
import type * as PdfLibModule from '@cantoo/pdf-lib';
import type {
  PDFDict,
  PDFDocument,
  PDFDropdown,
  PDFField,
  PDFOptionList,
  PDFTextField,
} from '@cantoo/pdf-lib';
import { hasRtlLetter, isRtl } from '../../../../shared/language/direction.ts';
import { chosenIn, fieldName, textIn } from './field-names.ts';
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

const lettersOf = (name: string) => name.toLowerCase().replace(/[^\p{L}\p{N}]+/gu, '');

/** What draws like a font of a form, such as "BAAAAA+DejaVuSans-Bold": itself where this computer has it. */
function familyLike(name: string, families: readonly string[]): string {
  const letters = lettersOf(name.replace(/^[A-Z]{6}\+/, ''));
  const [own] = families
    .filter((family) => letters.startsWith(lettersOf(family)))
    .toSorted((one, other) => other.length - one.length);
  const similar = FONTS.find(([sign]) => sign.test(name))?.[1] ?? SANS;
  return own ? `"${own}", ${similar}` : similar;
}

/** The font, its size and the colour, as "/Helv 12 Tf 0 g" says them. The form may draw with another font than it says. */
function lookOf(
  appearance: string,
  drawn: DrawnFont | undefined,
  families: readonly string[],
): Pick<FieldText, 'font' | 'isBold' | 'size' | 'colour'> {
  const [, name = '', size = '0'] = /\/(\S+)\s+([\d.]+)\s+Tf/.exec(appearance) ?? [];
  const colour = /((?:[\d.]+\s+){1,4})(?:g|rg|k)\b/.exec(appearance)?.[1]?.trim().split(/\s+/).map(Number);
  const font = drawn?.name ?? name;
  return {
    font: familyLike(font, families),
    isBold: /bold|bo$/i.test(font),
    // 0 leaves the size to the text.
    size: Number(size) && (drawn?.size ?? Number(size)),
    colour: colourOf(colour) ?? 'black',
  };
}

/** As it is meant: some programs write a sign of it as its number, such as "\057" for a slash. */
function saidLook(lib: PdfLib, dict: PDFDict): string | undefined {
  const written = dict.lookup(lib.PDFName.of('DA'));
  const isText = written instanceof lib.PDFString || written instanceof lib.PDFHexString;
  return isText ? written.decodeText() : undefined;
}

/** What the form's own maker has drawn in a field. */
function drawnIn(lib: PdfLib, widget: Widget): { operators: string; resources: unknown } | undefined {
  const drawn = widget.getAppearances()?.normal;
  if (!(drawn instanceof lib.PDFRawStream)) return undefined;
  const operators = Buffer.from(lib.decodePDFRawStream(drawn).decode()).toString('latin1');
  return { operators, resources: drawn.dict.lookup(lib.PDFName.of('Resources')) };
}

interface DrawnFont {
  name: string;
  size?: number;
}

/** The font that its text is drawn with. */
function fontDrawn(lib: PdfLib, widget: Widget, ofForm: unknown): DrawnFont | undefined {
  const { operators = '', resources } = drawnIn(lib, widget) ?? {};
  // The last one before a text is shown.
  const [, name, size] = /\/(\S+)\s+([\d.]+)\s+Tf(?:(?!\sTf)[^])*?\sT[jJ]\b/.exec(operators) ?? [];
  if (!name) return undefined;
  const found = [resources, ofForm].map((each) => {
    const fonts = each instanceof lib.PDFDict ? each.lookup(lib.PDFName.of('Font')) : undefined;
    const font = fonts instanceof lib.PDFDict ? fonts.lookup(lib.PDFName.of(name)) : undefined;
    return font instanceof lib.PDFDict ? font.lookup(lib.PDFName.of('BaseFont')) : undefined;
  });
  const base = found.find((each) => each instanceof lib.PDFName);
  return base && { name: base.decodeText(), size: Number(size) };
}

/** Where its text stands, above and right of its corner. */
function placeDrawn(lib: PdfLib, widget: Widget): { x: number; y: number } | undefined {
  const { operators = '' } = drawnIn(lib, widget) ?? {};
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

interface FormLook {
  /** How its texts look where a field does not say. */
  usual: string;
  /** Of its fonts, those that it shares with its fields. */
  resources: unknown;
  /** The font that its other fields are drawn with. */
  font?: DrawnFont;
  /** The fonts of this computer. */
  families: readonly string[];
}

function textFor(lib: PdfLib, field: TextualField, widget: Widget, form: FormLook): FieldText {
  const isText = field instanceof lib.PDFTextField;
  const rectangle = widget.getRectangle();
  const look = widget.getAppearanceCharacteristics();
  const isTurned = (look?.getRotation() ?? 0) % 180 !== 0;
  const [width, height] = [Math.abs(rectangle.width), Math.abs(rectangle.height)];
  const border = colourOf(look?.getBorderColor());
  const isUnderline = widget.BS()?.get(lib.PDFName.of('S')) === lib.PDFName.of('U');
  const text = (isText ? textIn(lib, field) : chosenIn(lib, field).join('\n')).replace(/\r\n?/g, '\n');
  // A field that does not say where its text stands leaves that to the text.
  const place = [widget.dict, field.acroField.dict]
    .map((dict) => dict.lookup(lib.PDFName.of('Q')))
    .find((each) => each instanceof lib.PDFNumber);
  const align = (place && ALIGNMENTS[place.asNumber()]) || (isRtl(text) ? 'right' : 'left');
  const drawn = align === 'left' && !isTurned ? placeDrawn(lib, widget) : undefined;
  const edge = border ? (widget.getBorderStyle()?.getWidth() ?? 1) : 0;
  const written = saidLook(lib, widget.dict) ?? saidLook(lib, field.acroField.dict) ?? form.usual;
  return {
    text,
    width: isTurned ? height : width,
    height: isTurned ? width : height,
    ...lookOf(written, fontDrawn(lib, widget, form.resources) ?? form.font, form.families),
    align,
    padding: drawn?.x ?? 2 * edge + PADDING,
    baseline: drawn?.y,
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
  const resources = pdf.getForm().acroForm.dict.lookup(lib.PDFName.of('DR'));
  const others = pdf
    .getForm()
    .getFields()
    .filter((field) => isTextual(lib, field));
  const fonts = others
    .flatMap((field) => field.acroField.getWidgets())
    .flatMap((widget) => fontDrawn(lib, widget, resources) ?? []);
  const { GlobalFonts } = await import('@napi-rs/canvas');
  const form = {
    usual: saidLook(lib, pdf.getForm().acroForm.dict) ?? '',
    resources,
    font: fonts[0] && { name: fonts[0].name },
    families: GlobalFonts.families.map(({ family }) => family),
  };
  const places = fields.flatMap((field) =>
    field.acroField
      .getWidgets()
      .map((widget) => ({ field, widget, text: textFor(lib, field, widget, form) })),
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
    ...new Set(
      shown.flatMap(({ field }, at) => (faults[at] ? [`${fieldName(lib, field)} (${faults[at]})`] : [])),
    ),
  ];
}
