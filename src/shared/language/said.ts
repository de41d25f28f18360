// Sentences of Dorvane's own that are made in one place and shown in another. `said` keeps the text and what was put into
// it apart, so that a page can translate it.
import { asRecord, asString, type UnknownRecord } from '../basics/records.ts';

/** What is put into a sentence in the end. */
export type ShownValues = Readonly<Record<string, string | number>>;

/** What is put into a sentence. One that is itself said is translated too; all else is a name or a number, and stays. */
export type TextValues = Readonly<Record<string, string | number | Said>>;

/** A sentence of Dorvane's own: its English text, and what stands for the braces in it. */
export interface Said {
  readonly text: string;
  readonly values?: TextValues;
}

/** A plain text is a whole sentence without values. */
export type Sayable = string | Said;

/** The check for missing Arabic finds every text that is passed to it. */
export function said(text: string, values?: TextValues): Said {
  return values ? { text, values } : { text };
}

/** A whole sentence, for putting it into another. */
export function asSaid(sentence: Sayable): Said {
  return typeof sentence === 'string' ? said(sentence) : sentence;
}

/** Tells a sentence from the elements that a page composes. */
export function isSaid(value: unknown): value is Said {
  return typeof asRecord(value).text === 'string';
}

/**
 * Several, one after the other. A plain text among them is somebody's words or a name, and stays as it is. Whatever is
 * empty is left out.
 */
export function joined(given: readonly (Sayable | false | undefined)[], between = ' '): Said {
  const parts = given.filter((part) => part !== false && part !== undefined).filter((part) => part !== '');
  return {
    text: parts.map((_, at) => `{${at}}`).join(between),
    values: Object.fromEntries(parts.map((part, at) => [at, part])),
  };
}

/**
 * The English of what is said, for the log, the model and the files.
 * One scan: a value that holds braces is shown as it is, and a name without a value stays visible.
 */
export function fillPlaceholders(given: Sayable, values?: TextValues): string {
  if (typeof given !== 'string') return fillPlaceholders(given.text, given.values);
  if (!values) return given;
  return given.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
    const value = Object.hasOwn(values, name) ? values[name] : undefined;
    if (value === undefined) return placeholder;
    return typeof value === 'object' ? fillPlaceholders(value) : String(value);
  });
}

export function changeValues<Given extends string | number | Said, Value extends string | number | Said>(
  values: Readonly<Record<string, Given>>,
  change: (value: Given) => Value,
): Readonly<Record<string, Value>> {
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, change(value)]));
}

/** `values` with each sentence among them put into words by `translate`. */
export function translatedValues(values: TextValues, translate: (said: Said) => string): ShownValues {
  return changeValues(values, (value) => (typeof value === 'object' ? translate(value) : value));
}

/** A sentence as an answer of the local API carries it: in English, and as a page translates it. */
export function sentence(given: Sayable): { message: string; said?: Said } {
  return { message: fillPlaceholders(given), ...(typeof given === 'object' && { said: given }) };
}

/** The sentence that an answer carries, or the empty text. */
export function sentenceIn(answer: UnknownRecord): Sayable {
  return readSaid(answer.said) ?? asString(answer.message);
}

/** From a file or another process, in either form. Anything else is the empty text. */
export function readSayable(value: unknown): Sayable {
  return readSaid(value) ?? asString(value);
}

/** From a file or another process. Undefined for anything else than a sentence. */
export function readSaid(value: unknown): Said | undefined {
  const { text, values } = asRecord(value);
  if (typeof text !== 'string') return undefined;
  if (values === undefined) return said(text);
  const read = Object.entries(asRecord(values)).flatMap(([name, each]) => {
    const known = typeof each === 'string' || typeof each === 'number' ? each : readSaid(each);
    return known === undefined ? [] : [[name, known] as const];
  });
  return said(text, Object.fromEntries(read));
}
