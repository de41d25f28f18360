// What goes into the model that fills in Arabic vowel marks, and what its answer means.

const LIMIT = 12_000;

const [FATHATAN, DAMMATAN, KASRATAN, FATHA, DAMMA, KASRA, SHADDA, SUKUN] = Array.from(
  '\u064B\u064C\u064D\u064E\u064F\u0650\u0651\u0652',
);
const MARK = /[\u064B-\u0652]/;

function lettersBetween(first: number, last: number): string {
  return String.fromCharCode(...Array.from({ length: last - first + 1 }, (_, index) => first + index));
}

/** By id. "#" stands for any digit. */
const CHARACTERS = `_ #!"()-./:[]«»،؛؟${lettersBetween(0x621, 0x63a)}${lettersBetween(0x641, 0x64a)}`;
const LETTER = /[\u0621-\u063A\u0641-\u064A]/;
const DIGIT = /[0-9\u0660-\u0669]/;

/** By class. The shadda comes first: a voice passes over one that follows its vowel. */
const MARKS = [
  '',
  '',
  FATHATAN,
  DAMMATAN,
  KASRATAN,
  FATHA,
  DAMMA,
  KASRA,
  `${SHADDA}${FATHATAN}`,
  `${SHADDA}${DAMMATAN}`,
  `${SHADDA}${KASRATAN}`,
  `${SHADDA}${FATHA}`,
  `${SHADDA}${DAMMA}`,
  `${SHADDA}${KASRA}`,
  SUKUN,
  SHADDA,
];
const PAD = 0;
const NO_MARK = 1;

export interface TashkeelInput {
  ids: number[];
  /** The class of the marks that each character has already. */
  hints: number[];
  text: string;
  /** Characters that the model does not know. */
  skipped: ReadonlySet<string>;
}

export function needsTashkeel(text: string): boolean {
  return LETTER.test(text);
}

function hintOf(marks: string): number {
  const reversed = Array.from(marks).toReversed().join('');
  const known = MARKS.findIndex((each, index) => index > NO_MARK && (each === marks || each === reversed));
  return known < 0 ? NO_MARK : known;
}

/** Null when there is nothing to fill in. */
export function tashkeelInput(written: string): TashkeelInput | null {
  const text = written.trim();
  if (!needsTashkeel(text) || (text.length > LIMIT && Array.from(text).length > LIMIT)) return null;
  const skipped = new Set<string>();
  const read: { id: number; marks: string }[] = [];
  for (const character of text) {
    const id = CHARACTERS.indexOf(DIGIT.test(character) ? '#' : character);
    const last = read.at(-1);
    if (MARK.test(character)) {
      if (last) last.marks += character;
    } else if (id < 0) skipped.add(character);
    else read.push({ id, marks: '' });
  }
  return { ids: read.map(({ id }) => id), hints: read.map(({ marks }) => hintOf(marks)), text, skipped };
}

/** The text with the predicted marks in place of its own. */
export function applyTashkeel({ text, skipped }: TashkeelInput, predictions: Iterable<number>): string {
  const marks = Array.from(predictions)
    .filter((prediction) => prediction !== PAD)
    .map((prediction) => MARKS[prediction] ?? '');
  let next = 0;
  let result = '';
  for (const character of text) {
    if (MARK.test(character)) continue;
    result += character + (skipped.has(character) ? '' : (marks[next++] ?? ''));
  }
  return result;
}
