// The numbers that Word writes before paragraphs by itself, such as those of a contract's clauses. A document holds only
// how they are counted.
import { attribute, elementsOf } from './xml.ts';

interface Level {
  start: number;
  format: string;
  /** "%1.%2" stands for the numbers of the first two levels. */
  text: string;
  /** All numbers in digits, whatever the format of their own levels. */
  isLegal: boolean;
}

interface NumberedList {
  levels: Level[];
  /** Lists of one kind go on counting where the last one stopped. */
  counts: number[];
  /** The levels that this list begins anew, and at what. */
  restarts: Map<number, number>;
}

/** A paragraph's own place in a list, or that of its style. */
export interface ListPlace {
  list?: string;
  level?: string;
}

/** What the first element of that name is set to. */
export const valueOf = (xml: string, name: string) => {
  const [found] = elementsOf(xml, name);
  return found && attribute(found, 'w:val');
};

const ROMAN = [
  [1000, 'm'],
  [900, 'cm'],
  [500, 'd'],
  [400, 'cd'],
  [100, 'c'],
  [90, 'xc'],
  [50, 'l'],
  [40, 'xl'],
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i'],
] as const;

function roman(number: number): string {
  let rest = number;
  return ROMAN.map(([worth, letters]) => {
    const times = Math.floor(rest / worth);
    rest %= worth;
    return letters.repeat(times);
  }).join('');
}

const LATIN = 'abcdefghijklmnopqrstuvwxyz';
const ABJAD = 'أبجدهوزحطيكلمنسعفصقرشتثخذضظغ';
const ALPHABET = 'أبتثجحخدذرزسشصضطظعغفقكلمنهوي';
/** After its last letter an alphabet begins again, with every letter doubled. */
const lettered = (alphabet: string) => (number: number) =>
  (alphabet[(number - 1) % alphabet.length] ?? '').repeat(Math.ceil(number / alphabet.length));

const FORMATS: ReadonlyMap<string, (number: number) => string> = new Map([
  ['lowerRoman', roman],
  ['upperRoman', (number) => roman(number).toUpperCase()],
  ['lowerLetter', lettered(LATIN)],
  ['upperLetter', lettered(LATIN.toUpperCase())],
  ['arabicAlpha', lettered(ALPHABET)],
  ['arabicAbjad', lettered(ABJAD)],
  ['decimalZero', (number) => String(number).padStart(2, '0')],
  ['none', () => ''],
]);
const DEEPEST_LEVEL = 8;

function levelsOf(xml: string): Level[] {
  const levels: Level[] = [];
  for (const level of elementsOf(xml, 'w:lvl')) {
    levels[Number(attribute(level, 'w:ilvl'))] = {
      start: Number(valueOf(level.content, 'w:start') ?? 1),
      format: valueOf(level.content, 'w:numFmt') ?? 'decimal',
      text: valueOf(level.content, 'w:lvlText') ?? '',
      isLegal: valueOf(level.content, 'w:isLgl') !== undefined,
    };
  }
  return levels;
}

export class WordNumbers {
  readonly #lists = new Map<string, NumberedList>();
  readonly #styles = new Map<string, ListPlace & { basedOn?: string }>();

  constructor(numbering: string, styles: string) {
    const kinds = new Map(
      Array.from(elementsOf(numbering, 'w:abstractNum'), (kind) => [
        attribute(kind, 'w:abstractNumId'),
        { levels: levelsOf(kind.content), counts: [] as number[] },
      ]),
    );
    for (const list of elementsOf(numbering, 'w:num')) {
      const kind = kinds.get(valueOf(list.content, 'w:abstractNumId') ?? '');
      if (!kind) continue;
      const levels = [...kind.levels];
      levelsOf(list.content).forEach((level, at) => (levels[at] = level));
      const restarts = new Map<number, number>();
      for (const override of elementsOf(list.content, 'w:lvlOverride')) {
        const start = valueOf(override.content, 'w:startOverride');
        if (start) restarts.set(Number(attribute(override, 'w:ilvl')), Number(start));
      }
      this.#lists.set(attribute(list, 'w:numId'), { levels, counts: kind.counts, restarts });
    }
    for (const style of elementsOf(styles, 'w:style')) {
      this.#styles.set(attribute(style, 'w:styleId'), {
        basedOn: valueOf(style.content, 'w:basedOn'),
        list: valueOf(style.content, 'w:numId'),
        level: valueOf(style.content, 'w:ilvl'),
      });
    }
  }

  #placeOfStyle(id: string): ListPlace {
    const seen = new Set<string>();
    for (let at: string | undefined = id; at && !seen.has(at); at = this.#styles.get(at)?.basedOn) {
      seen.add(at);
      const { list, level } = this.#styles.get(at) ?? {};
      if (list) return { list, level };
    }
    return {};
  }

  /** Counts the paragraph, and gives its number. Empty for one without a number, as with a bullet. */
  next(own: ListPlace, style: string): string {
    const ofStyle = this.#placeOfStyle(style);
    const list = this.#lists.get(own.list ?? ofStyle.list ?? '');
    const depth = Math.min(DEEPEST_LEVEL, Number(own.level ?? ofStyle.level ?? 0));
    const level = list?.levels[depth];
    if (!list || !level || level.format === 'bullet') return '';
    const { levels, counts, restarts } = list;
    const restart = restarts.get(depth);
    restarts.delete(depth);
    counts[depth] = restart ?? (counts[depth] ?? level.start - 1) + 1;
    counts.length = depth + 1;
    return level.text
      .replace(/%(\d)/g, (_, digit: string) => {
        const at = Number(digit) - 1;
        const { start = 1, format = 'decimal' } = levels[at] ?? {};
        const number = counts[at] ?? start;
        return (level.isLegal ? undefined : FORMATS.get(format))?.(number) ?? String(number);
      })
      .trim();
  }
}
