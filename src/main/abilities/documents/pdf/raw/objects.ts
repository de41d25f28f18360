// A light scanner over a PDF's own bytes, read as Latin-1 so that offsets in the text are offsets in the file.
// It needs no cross-reference table, and so reads what is left of a damaged file.

export const OBJECT_HEADER = String.raw`(\d{1,10})\s{1,8}(\d{1,5})\s{1,8}obj\b`;
export const REFERENCE = String.raw`(\d+)\s+(\d+)\s+R\b`;
const MAX_BODY_CHARS = 200;

export interface PdfObject {
  obj: number;
  gen: number;
  /** From "<<" to its ">>". */
  dict: string | null;
  dataStart?: number;
  dataLength?: number;
  /** The value of a short object that is no dictionary. */
  body?: string;
}

export type PdfObjects = ReadonlyMap<number, PdfObject>;

/** The text from an opening mark to its closing one, or null. */
function balanced(text: string, start: number, marks: RegExp): string | null {
  let depth = 0;
  marks.lastIndex = start;
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    depth += mark[1] ? 1 : -1;
    if (depth === 0) return text.slice(start, marks.lastIndex);
  }
  return null;
}

/** The dictionary that begins at an offset, after a little white space. */
export function dictionaryAt(text: string, offset: number): { dict: string; end: number } | null {
  const lead = /^\s*(?=<<)/.exec(text.slice(offset, offset + 64))?.[0];
  if (lead === undefined) return null;
  const dict = balanced(text, offset + lead.length, /(<<)|>>/g);
  return dict ? { dict, end: offset + lead.length + dict.length } : null;
}

/** The text of a key's value, in nested dictionaries too. */
export function dictValue(dict: string, key: string): string | null {
  const found = new RegExp(String.raw`/${key}(?![A-Za-z0-9])\s*`).exec(dict);
  if (!found) return null;
  const rest = dict.slice(found.index + found[0].length);
  const reference = new RegExp(`^${REFERENCE}`).exec(rest);
  if (reference) return `${reference[1]} ${reference[2]} R`;
  if (rest.startsWith('[')) return balanced(rest, 0, /(\[)|\]/g) ?? rest;
  if (rest.startsWith('<<')) return balanced(rest, 0, /(<<)|>>/g);
  return /^(?:\/[^\s/<>[\](){}%]*|[\d+.-]+|true|false|null)/.exec(rest)?.[0] ?? null;
}

/** `fallback` also stands in for a reference. */
export function dictNumber(dict: string, key: string, fallback: number): number {
  return Number(dictValue(dict, key)) || fallback;
}

export function filtersOf(dict: string): string[] {
  return dictValue(dict, 'Filter')?.match(/(?<=\/)[A-Za-z0-9]+/g) ?? [];
}

export function isImage(dict: string): boolean {
  return /\/Subtype\s*\/Image\b/.test(dict);
}

/** The object that a value refers to, when it is a reference. */
export function referredTo(value: string | null | undefined, objects: PdfObjects): PdfObject | undefined {
  return value?.endsWith(' R') ? objects.get(parseInt(value)) : undefined;
}

export function streamData(
  bytes: Buffer,
  { dataStart = 0, dataLength = 0 }: Pick<PdfObject, 'dataStart' | 'dataLength'>,
): Buffer {
  return bytes.subarray(dataStart, dataStart + dataLength);
}

/** A stated length is believed only when the stream does end there. */
function checkedLength(
  text: string,
  dataStart: number,
  stated: string | null | undefined,
): number | undefined {
  if (!/^\d+$/.test(stated ?? '')) return undefined;
  const end = dataStart + Number(stated);
  return /^\s*endstream/.test(text.slice(end, end + 32)) ? Number(stated) : undefined;
}

function searchedLength(text: string, dataStart: number): number {
  const found = text.indexOf('endstream', dataStart);
  let end = found < 0 ? text.length : found;
  if (text[end - 1] === '\n') end--;
  if (text[end - 1] === '\r') end--;
  return Math.max(0, end - dataStart);
}

function readValue(text: string, start: number): Omit<PdfObject, 'obj' | 'gen'> {
  const found = dictionaryAt(text, start);
  if (!found) {
    const length = text.slice(start, start + MAX_BODY_CHARS + 'endobj'.length).indexOf('endobj');
    return length < 0 ? { dict: null } : { dict: null, body: text.slice(start, start + length).trim() };
  }
  const { dict, end } = found;
  const keyword = /^\s*stream\r?\n/.exec(text.slice(end, end + 40))?.[0];
  if (!keyword) return { dict };
  const dataStart = end + keyword.length;
  return {
    dict,
    dataStart,
    dataLength: checkedLength(text, dataStart, dictValue(dict, 'Length')) ?? searchedLength(text, dataStart),
  };
}

/** By number, in the order first met. A later definition replaces an earlier one, as in an updated file. */
export function scanObjects(bytes: Buffer): PdfObjects {
  const text = bytes.toString('latin1');
  const headers = new RegExp(String.raw`(?<![^\s>\]])${OBJECT_HEADER}`, 'g');
  const objects = new Map<number, PdfObject>();
  for (let header = headers.exec(text); header; header = headers.exec(text)) {
    const object = {
      obj: Number(header[1]),
      gen: Number(header[2]),
      ...readValue(text, headers.lastIndex),
    };
    objects.set(object.obj, object);
    if (object.dataStart) headers.lastIndex = object.dataStart + (object.dataLength ?? 0);
  }
  for (const object of objects.values()) {
    if (!object.dict || !object.dataStart) continue;
    const stated = referredTo(dictValue(object.dict, 'Length'), objects)?.body;
    object.dataLength = checkedLength(text, object.dataStart, stated) ?? object.dataLength;
  }
  return objects;
}
