// What a form's fields and their choices are called, as people read it: a file may write the same letters in several ways.
import type * as PdfLibModule from '@cantoo/pdf-lib';
import type {
  PDFDropdown,
  PDFField,
  PDFHexString,
  PDFName,
  PDFOptionList,
  PDFRadioGroup,
  PDFString,
  PDFTextField,
} from '@cantoo/pdf-lib';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { isSameName } from '../../../../shared/language/names.ts';

type PdfLib = typeof PdfLibModule;
type Written = PDFName | PDFString | PDFHexString;
export type ChoiceField = PDFRadioGroup | PDFDropdown | PDFOptionList;

interface Choice<Name extends Written = Written> {
  /** What the field holds where it is chosen. */
  value: Name;
  name: string;
  /** What people see, which may be something else. */
  shown: string;
}

const utf8 = (bytes: Uint8Array) =>
  orElse(() => new TextDecoder('utf-8', { fatal: true }).decode(bytes), null);

/** A mark at its beginning tells UTF-16. Names are UTF-8, and some texts too; all others are in the Latin letters of PDF. */
function textOf(lib: PdfLib, written: Written): string {
  const bytes = written.asBytes();
  return lib.hasUtf16BOM(bytes) ? lib.utf16Decode(bytes) : (utf8(bytes) ?? lib.pdfDocEncodingDecode(bytes));
}

/** Some programs write the letters of a field's name by their numbers, such as "N#C3#A4chte". */
export const withLetters = (name: string): string =>
  name.replace(
    /(?:#[89A-F][\dA-F])+/gi,
    (numbers) => utf8(Buffer.from(numbers.replaceAll('#', ''), 'hex')) ?? numbers,
  );

/** With the names of the groups that it is in. */
export function fieldName(lib: PdfLib, { acroField }: PDFField): string {
  const names: string[] = [];
  acroField.ascend((node) => {
    const name = node.T();
    if (name) names.unshift(textOf(lib, name));
  });
  return withLetters(names.join('.'));
}

export function textIn(lib: PdfLib, { acroField }: PDFTextField): string {
  const text = acroField.getValue();
  return text ? textOf(lib, text) : '';
}

const isRadio = (lib: PdfLib, field: ChoiceField): field is PDFRadioGroup =>
  field instanceof lib.PDFRadioGroup;

function radioChoices(lib: PdfLib, { acroField }: PDFRadioGroup): Choice<PDFName>[] {
  const shown = acroField.getExportValues() ?? [];
  return acroField
    .getOnValues()
    .map((value, at) => ({ value, name: textOf(lib, value), shown: textOf(lib, shown[at] ?? value) }));
}

const listChoices = (lib: PdfLib, { acroField }: PDFDropdown | PDFOptionList) =>
  acroField
    .getOptions()
    .map(({ value, display }) => ({ value, name: textOf(lib, value), shown: textOf(lib, display) }));

const choicesOf = (lib: PdfLib, field: ChoiceField): Choice[] =>
  isRadio(lib, field) ? radioChoices(lib, field) : listChoices(lib, field);

/** As people see them. */
export const choicesShown = (lib: PdfLib, field: ChoiceField): string[] =>
  choicesOf(lib, field).map(({ shown }) => shown);

/** As people see them. */
export function chosenIn(lib: PdfLib, field: ChoiceField): string[] {
  const choices = choicesOf(lib, field);
  const value = isRadio(lib, field) ? [field.acroField.getValue()] : field.acroField.getValues();
  return value
    .filter((each) => each !== lib.PDFName.of('Off'))
    .map((each) => textOf(lib, each))
    .map((name) => choices.find((choice) => choice.name === name)?.shown ?? name);
}

/** Takes the choice that `text` names, however it is spelt: by what people see before what the file calls it. */
export function choose(lib: PdfLib, field: ChoiceField, text: string): boolean {
  const named = <Each extends Choice>(choices: readonly Each[]) =>
    choices.find(({ shown }) => shown === text) ??
    choices.find(({ shown }) => isSameName(shown, text)) ??
    choices.find(({ name }) => isSameName(name, text));
  if (isRadio(lib, field)) {
    const choice = named(radioChoices(lib, field));
    if (choice) field.acroField.setValue(choice.value);
    return choice !== undefined;
  }
  const choice = named(listChoices(lib, field));
  if (!choice) return false;
  const { dict } = field.acroField;
  dict.set(lib.PDFName.of('V'), choice.value);
  // The places of what was chosen before.
  dict.delete(lib.PDFName.of('I'));
  field.doc.getForm().markFieldAsDirty(field.ref);
  return true;
}
