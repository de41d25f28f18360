// A Google Doc as far as its indexes go: every UTF-16 unit and every mark of a table's structure takes one place, and
// each request sees what the ones before it left. A paragraph's own properties lie on its closing line break.
import { isDeepStrictEqual } from 'node:util';
import type { DocsRequest } from '../../../src/main/personal/gdocs/requests.ts';
import { asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';

interface Place {
  /** One UTF-16 unit, or the empty text for a mark of a table's structure. */
  unit: string;
  text: UnknownRecord;
  paragraph: UnknownRecord;
}

type DocsRange = { startIndex?: number | null; endIndex?: number | null } | undefined;

const STRUCTURE: Place = { unit: '', text: {}, paragraph: {} };

export class SimulatedDoc {
  /** The first place is index 1. */
  #places: Place[];

  constructor(text = '', last: Partial<Place> = {}) {
    this.#places = `${text}
`
      .split('')
      .map((unit) => ({ text: {}, paragraph: {}, ...last, unit }));
  }

  get endIndex(): number {
    return this.#places.length;
  }

  apply(requests: readonly DocsRequest[]): void {
    for (const request of requests) this.#applyOne(request);
  }

  /** The stretches of text whose style holds all of `wanted`. */
  styled(wanted: UnknownRecord): string[] {
    const stretches: string[] = [];
    let isOpen = false;
    for (const { unit, text } of this.#places) {
      const isMatch =
        unit !== '' &&
        unit !== '\n' &&
        Object.entries(wanted).every(([name, value]) => isDeepStrictEqual(text[name], value));
      if (isMatch) stretches.push((isOpen ? stretches.pop() : '') + unit);
      isOpen = isMatch;
    }
    return stretches;
  }

  /** Each paragraph with its named style, its bullet and its depth. Those in tables are marked. */
  paragraphs(): { text: string; style: string; bullet?: string; depth?: number; indent?: number }[] {
    const found = [];
    let text = '';
    for (const { unit, paragraph } of this.#places) {
      if (unit !== '\n') {
        text += unit;
        continue;
      }
      const { namedStyleType, bullet, depth, indentStart } = paragraph;
      const indent = asRecord(indentStart).magnitude;
      found.push({
        text,
        style: asString(namedStyleType, 'NORMAL_TEXT'),
        ...(bullet ? { bullet: asString(bullet), depth: Number(depth) } : {}),
        ...(indent ? { indent: Number(indent) } : {}),
      });
      text = '';
    }
    return found;
  }

  #applyOne({ insertText, insertTable, deleteContentRange, ...request }: DocsRequest): void {
    if (insertText) this.#insert(insertText.location?.index ?? 0, insertText.text ?? '');
    else if (insertTable)
      this.#insertTable(insertTable.location?.index ?? 0, insertTable.rows ?? 0, insertTable.columns ?? 0);
    else if (deleteContentRange) {
      const { from, to } = this.#range(deleteContentRange.range);
      this.#places.splice(from, to - from);
    } else if (request.updateTextStyle) {
      const { range, textStyle, fields } = request.updateTextStyle;
      const { from, to } = this.#range(range);
      for (const place of this.#places.slice(from, to))
        place.text = overlay(place.text, asRecord(textStyle), fields);
    } else if (request.updateParagraphStyle) {
      const { range, paragraphStyle, fields } = request.updateParagraphStyle;
      for (const end of this.#paragraphEnds(range))
        end.paragraph = overlay(end.paragraph, asRecord(paragraphStyle), fields);
    } else if (request.deleteParagraphBullets) {
      for (const end of this.#paragraphEnds(request.deleteParagraphBullets.range))
        end.paragraph = overlay(end.paragraph, {}, 'bullet,depth');
    } else if (request.createParagraphBullets) {
      const { range, bulletPreset } = request.createParagraphBullets;
      for (const end of this.#paragraphEnds(range)) this.#makeBullet(end, bulletPreset ?? '');
    } else if (!request.updateTableCellStyle)
      throw new Error(`The simulated document knows no ${Object.keys(request).join()}.`);
  }

  #range(range: DocsRange) {
    const from = (range?.startIndex ?? 0) - 1;
    const to = (range?.endIndex ?? 0) - 1;
    if (from < 0 || to <= from || to > this.#places.length)
      throw new Error(`There is no range ${from}-${to}.`);
    return { from, to };
  }

  #insert(index: number, text: string): void {
    const next = this.#places[index - 1];
    if (!next || next === STRUCTURE) throw new Error(`No text can stand at ${index}.`);
    // New text takes over the style before it, and its paragraphs that of the one it goes into.
    const before = this.#places[index - 2] ?? next;
    const { paragraph } = this.#places.slice(index - 1).find(({ unit }) => unit === '\n') ?? next;
    const places = text.split('').map((unit) => ({ unit, text: before.text, paragraph }));
    this.#places = [...this.#places.slice(0, index - 1), ...places, ...this.#places.slice(index - 1)];
  }

  #insertTable(index: number, rows: number, columns: number): void {
    this.#insert(index, '\n');
    const cell = [STRUCTURE, { unit: '\n', text: {}, paragraph: {} }];
    const row = () => [
      STRUCTURE,
      ...Array.from({ length: columns }, () =>
        cell.map((place) => (place === STRUCTURE ? place : { ...place })),
      ).flat(),
    ];
    this.#places.splice(index, 0, STRUCTURE, ...Array.from({ length: rows }, row).flat(), STRUCTURE);
  }

  #paragraphEnds(range: DocsRange): Place[] {
    const { from, to } = this.#range(range);
    const last = this.#places.findIndex(({ unit }, at) => at >= to - 1 && unit === '\n');
    return this.#places.slice(from, last + 1).filter(({ unit }) => unit === '\n');
  }

  #makeBullet(end: Place, bullet: string): void {
    const at = this.#places.indexOf(end);
    const start =
      this.#places.findLastIndex(({ unit }, place) => place < at && (unit === '\n' || unit === '')) + 1;
    let depth = 0;
    while (this.#places[start]?.unit === '\t') {
      this.#places.splice(start, 1);
      depth++;
    }
    end.paragraph = { ...end.paragraph, bullet, depth };
  }
}

/** As a field mask works: what it names is set, or cleared when it has no value. */
function overlay(before: UnknownRecord, style: UnknownRecord, fields?: string | null): UnknownRecord {
  const next = { ...before };
  for (const name of (fields ?? '').split(',')) {
    if (name in style) next[name] = style[name];
    else delete next[name];
  }
  return next;
}
