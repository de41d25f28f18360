// Reads and sets the fields of a PDF form. It runs in the documents worker.
import type * as PdfLibModule from '@cantoo/pdf-lib';
import type { PDFDocument, PDFField } from '@cantoo/pdf-lib';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';

type PdfLib = typeof PdfLibModule;

const KIND_COLUMN = 10;
const MEANS_CHECKED = /^(?:true|yes|checked|x|on|1)$/i;

export interface FilledForm {
  filled: number;
  notFound: string[];
  problems: string[];
  /** Null when nothing was filled. */
  saved: { bytes: Uint8Array } | { error: string } | null;
}

async function open(bytes: Uint8Array): Promise<{ lib: PdfLib; pdf: PDFDocument }> {
  const lib = await import('@cantoo/pdf-lib');
  // Many official forms are encrypted with the empty password. Left encrypted, they would be saved as garbage.
  const pdf = await lib.PDFDocument.load(bytes, { ignoreEncryption: true });
  return { lib, pdf: pdf.isEncrypted ? await lib.PDFDocument.load(bytes, { password: '' }) : pdf };
}

function kindAndValue(lib: PdfLib, field: PDFField): [kind: string, value?: string] {
  const choice = (selected: unknown, options: string[]) =>
    `${JSON.stringify(selected)} of ${JSON.stringify(options)}`;
  if (field instanceof lib.PDFTextField) {
    const most = field.getMaxLength();
    return ['text', JSON.stringify(field.getText() ?? '') + (most ? ` (at most ${most} characters)` : '')];
  }
  if (field instanceof lib.PDFCheckBox) return ['checkbox', field.isChecked() ? 'checked' : 'unchecked'];
  if (field instanceof lib.PDFRadioGroup)
    return ['radio', choice(field.getSelected() ?? '', field.getOptions())];
  if (field instanceof lib.PDFDropdown) return ['dropdown', choice(field.getSelected(), field.getOptions())];
  if (field instanceof lib.PDFOptionList) return ['list', choice(field.getSelected(), field.getOptions())];
  return ['other'];
}

/** One line for each field. */
export async function describeFields(bytes: Uint8Array): Promise<string[]> {
  const { lib, pdf } = await open(bytes);
  return pdf
    .getForm()
    .getFields()
    .map((field) => {
      const [kind, value] = kindAndValue(lib, field);
      return `${kind.padEnd(KIND_COLUMN)}"${field.getName()}"${value ? ` = ${value}` : ''}`;
    });
}

/** The choice that a value names in any letter case. The library would make a dropdown take any other text as well. */
function choiceFor(options: readonly string[], value: string): string {
  const named = (text: string) => text.trim().toLowerCase();
  const choice =
    options.find((option) => option === value) ?? options.find((option) => named(option) === named(value));
  if (choice === undefined) throw new Error(`"${value}" is not one of its choices`);
  return choice;
}

function setValue(lib: PdfLib, field: PDFField, value: string): void {
  if (field instanceof lib.PDFTextField) field.setText(value);
  else if (field instanceof lib.PDFCheckBox) field[MEANS_CHECKED.test(value) ? 'check' : 'uncheck']();
  else if (field instanceof lib.PDFDropdown && field.isEditable()) field.select(value);
  else if (
    field instanceof lib.PDFRadioGroup ||
    field instanceof lib.PDFDropdown ||
    field instanceof lib.PDFOptionList
  )
    field.select(choiceFor(field.getOptions(), value));
  else throw new Error('not a fillable kind');
}

/** The standard font has Latin letters only. A value in another script is left for the viewer to draw. */
function drawValues(lib: PdfLib, pdf: PDFDocument): void {
  const form = pdf.getForm();
  const font = form.getDefaultFont();
  const drawable = new Set(font.getCharacterSet());
  for (const field of form.getFields().filter((each) => each.needsAppearancesUpdate())) {
    const isButton = field instanceof lib.PDFCheckBox || field instanceof lib.PDFRadioGroup;
    const shown = isButton ? '' : (kindAndValue(lib, field)[1] ?? '');
    if (Array.from(shown).every((character) => drawable.has(character.codePointAt(0) ?? 0))) {
      field.defaultUpdateAppearances(font);
      continue;
    }
    for (const widget of field.acroField.getWidgets()) widget.dict.delete(lib.PDFName.of('AP'));
    form.acroForm.dict.set(lib.PDFName.of('NeedAppearances'), lib.PDFBool.True);
  }
}

async function save(lib: PdfLib, pdf: PDFDocument): Promise<FilledForm['saved']> {
  try {
    drawValues(lib, pdf);
    return { bytes: await pdf.save({ updateFieldAppearances: false }) };
  } catch (error) {
    return { error: errorMessage(error) };
  }
}

export async function fillForm(bytes: Uint8Array, values: UnknownRecord): Promise<FilledForm> {
  const { lib, pdf } = await open(bytes);
  const fields = new Map(
    pdf
      .getForm()
      .getFields()
      .map((field) => [field.getName(), field]),
  );
  const notFound = Object.keys(values).filter((name) => !fields.has(name));
  const problems: string[] = [];
  let filled = 0;
  for (const [name, value] of Object.entries(values)) {
    const field = fields.get(name);
    if (!field) continue;
    try {
      setValue(lib, field, Array.isArray(value) ? value.map(toText).join(',') : toText(value));
      filled++;
    } catch (error) {
      problems.push(`${name} (${errorMessage(error)})`);
    }
  }
  return { filled, notFound, problems, saved: filled > 0 ? await save(lib, pdf) : null };
}
