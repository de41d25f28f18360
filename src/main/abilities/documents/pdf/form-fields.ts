// Reads and sets the fields of a PDF form. It runs in the documents worker.
import { randomUUID } from 'node:crypto';
import type * as PdfLibModule from '@cantoo/pdf-lib';
import type { PDFDocument, PDFField, PDFTextField } from '@cantoo/pdf-lib';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { choicesShown, choose, chosenIn, fieldName, textIn } from './field-names.ts';
import { drawTextFields, isTextual } from './form-drawing.ts';
import { unseenFields } from './seen-fields.ts';

type PdfLib = typeof PdfLibModule;
type UserPermissions = NonNullable<Parameters<PDFDocument['encrypt']>[0]['permissions']>;

const KIND_COLUMN = 10;
const MEANS_CHECKED = /^(?:true|yes|checked|x|on|1)$/i;

export interface FilledForm {
  filled: number;
  notFound: string[];
  problems: string[];
  /** The filled ones that the page does not show as they are, each with the reason. */
  unclear: string[];
  /** Null when nothing was filled. */
  saved: { bytes: Uint8Array } | { error: string } | null;
}

interface OpenForm {
  lib: PdfLib;
  pdf: PDFDocument;
  /** What its owner allows those who have no password. Left out where it is not protected. */
  allowed?: UserPermissions;
}

/** The bits of a protection's "P", counted from 1 as the format does. */
function permissionsIn(lib: PdfLib, pdf: PDFDocument): UserPermissions {
  const protection = pdf.context.lookupMaybe(pdf.context.trailerInfo.Encrypt, lib.PDFDict);
  const bits = protection?.lookupMaybe(lib.PDFName.of('P'), lib.PDFNumber)?.asNumber() ?? 0;
  const allows = (bit: number) => ((bits >> (bit - 1)) & 1) === 1;
  return {
    printing: allows(3) && (allows(12) ? 'highResolution' : 'lowResolution'),
    modifying: allows(4),
    copying: allows(5),
    annotating: allows(6),
    fillingForms: allows(9),
    contentAccessibility: allows(10),
    documentAssembly: allows(11),
  };
}

async function open(bytes: Uint8Array): Promise<OpenForm> {
  const lib = await import('@cantoo/pdf-lib');
  // Many official forms are encrypted with the empty password. Left encrypted, they would be saved as garbage.
  const pdf = await lib.PDFDocument.load(bytes, { ignoreEncryption: true });
  if (!pdf.isEncrypted) return { lib, pdf };
  const allowed = permissionsIn(lib, pdf);
  return { lib, pdf: await lib.PDFDocument.load(bytes, { password: '' }), allowed };
}

function kindAndValue(lib: PdfLib, field: PDFField): [kind: string, value?: string] {
  const choice = (selected: unknown, options: string[]) =>
    `${JSON.stringify(selected)} of ${JSON.stringify(options)}`;
  if (field instanceof lib.PDFTextField) {
    const most = field.getMaxLength();
    return ['text', JSON.stringify(textIn(lib, field)) + (most ? ` (at most ${most} characters)` : '')];
  }
  if (field instanceof lib.PDFCheckBox) return ['checkbox', field.isChecked() ? 'checked' : 'unchecked'];
  if (field instanceof lib.PDFRadioGroup)
    return ['radio', choice(chosenIn(lib, field)[0] ?? '', choicesShown(lib, field))];
  if (field instanceof lib.PDFDropdown)
    return ['dropdown', choice(chosenIn(lib, field), choicesShown(lib, field))];
  if (field instanceof lib.PDFOptionList)
    return ['list', choice(chosenIn(lib, field), choicesShown(lib, field))];
  return ['other'];
}

function isSet(lib: PdfLib, field: PDFField | undefined): boolean {
  if (field instanceof lib.PDFTextField) return textIn(lib, field).trim() !== '';
  return field instanceof lib.PDFCheckBox ? field.isChecked() : field !== undefined;
}

/** One line for each field. */
export async function describeFields(bytes: Uint8Array): Promise<string[]> {
  const { lib, pdf } = await open(bytes);
  return pdf
    .getForm()
    .getFields()
    .map((field) => {
      const [kind, value] = kindAndValue(lib, field);
      return `${kind.padEnd(KIND_COLUMN)}"${fieldName(lib, field)}"${value ? ` = ${value}` : ''}`;
    });
}

function setText(field: PDFTextField, text: string): void {
  const most = field.getMaxLength();
  if (most !== undefined && text.length > most)
    throw new Error(`it takes at most ${most} characters, and that text has ${text.length}`);
  field.setText(text);
}

function setValue(lib: PdfLib, field: PDFField, value: string): void {
  if (field instanceof lib.PDFTextField) setText(field, value);
  else if (field instanceof lib.PDFCheckBox) field[MEANS_CHECKED.test(value) ? 'check' : 'uncheck']();
  else if (
    field instanceof lib.PDFRadioGroup ||
    field instanceof lib.PDFDropdown ||
    field instanceof lib.PDFOptionList
  ) {
    if (choose(lib, field, value)) return;
    // The library would make any other dropdown take the text as well.
    if (!(field instanceof lib.PDFDropdown && field.isEditable()))
      throw new Error(`"${value}" is not one of its choices`);
    field.select(value);
  } else throw new Error('not a fillable kind');
}

/**
 * Draws what has changed, and what has never been drawn. Where the form leaves all drawing to viewers, its own pictures may be
 * empty, so every text is drawn. Gives why some cannot be read whole.
 */
async function drawValues(lib: PdfLib, pdf: PDFDocument): Promise<string[]> {
  const form = pdf.getForm();
  const isLeftToViewers = form.acroForm.dict.lookup(lib.PDFName.of('NeedAppearances')) === lib.PDFBool.True;
  const fields = form
    .getFields()
    .filter((field) => field.needsAppearancesUpdate() || (isLeftToViewers && isTextual(lib, field)));
  for (const field of fields) {
    if (field instanceof lib.PDFCheckBox || field instanceof lib.PDFRadioGroup)
      field.defaultUpdateAppearances();
  }
  const faults = await drawTextFields(
    lib,
    pdf,
    fields.filter((field) => isTextual(lib, field)),
  );
  // Else viewers would draw them anew, each with a font of its own choice.
  form.acroForm.dict.delete(lib.PDFName.of('NeedAppearances'));
  return faults;
}

/**
 * The table of contents of the protected file says that it is encrypted, and would still say so in the copy. A form that
 * Adobe's reader may save is sealed against changes, and would complain of this one.
 */
function dropProtection(lib: PdfLib, pdf: PDFDocument): void {
  for (const [reference, object] of pdf.context.enumerateIndirectObjects()) {
    // It is the one part that is not encrypted, so the library cannot read it, and keeps it as it is.
    if (!(object instanceof lib.PDFInvalidObject)) continue;
    const bytes = Buffer.alloc(object.sizeInBytes());
    object.copyBytesInto(bytes, 0);
    if (bytes.includes('/XRef')) pdf.context.delete(reference);
  }
  pdf.catalog.delete(lib.PDFName.of('Perms'));
}

export async function fillForm(bytes: Uint8Array, values: UnknownRecord): Promise<FilledForm> {
  const { lib, pdf, allowed } = await open(bytes);
  const all = pdf.getForm().getFields();
  // Also by what the file itself calls them.
  const fields = new Map(
    [(field: PDFField) => field.getName(), (field: PDFField) => fieldName(lib, field)].flatMap((nameOf) =>
      all.map((field) => [nameOf(field), field] as const),
    ),
  );
  const notFound = Object.keys(values).filter((name) => !fields.has(name));
  const problems: string[] = [];
  const filled: string[] = [];
  for (const [name, value] of Object.entries(values)) {
    const field = fields.get(name);
    if (!field) continue;
    try {
      setValue(lib, field, Array.isArray(value) ? value.map(toText).join(',') : toText(value));
      filled.push(fieldName(lib, field));
    } catch (error) {
      problems.push(`${name} (${errorMessage(error)})`);
    }
  }
  const result = { filled: filled.length, notFound, problems };
  if (filled.length === 0) return { ...result, unclear: [], saved: null };
  try {
    const unclear = await drawValues(lib, pdf);
    dropProtection(lib, pdf);
    // Its owner's password cannot be read from the form, so nobody has that of the copy.
    if (allowed) pdf.encrypt({ userPassword: '', ownerPassword: randomUUID(), permissions: allowed });
    const saved = await pdf.save({ updateFieldAppearances: false });
    const unseen = await unseenFields(
      saved,
      filled.filter((name) => isSet(lib, fields.get(name))),
    ).catch(() => []);
    unclear.push(...unseen.map((name) => `${name} (the page does not show it)`));
    return { ...result, unclear, saved: { bytes: saved } };
  } catch (error) {
    return { ...result, unclear: [], saved: { error: errorMessage(error) } };
  }
}
