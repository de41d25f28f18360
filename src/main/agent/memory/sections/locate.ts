// Finds where in the memory a new fact belongs, and whether it restates one that is there.
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import type { Tokeniser } from '../text/measures.ts';
import { sameText, type MemoryDoc, type MemoryFact, type MemorySection } from './records.ts';
import { GENERAL, openingName } from './subjects.ts';

/** The share of the shorter text's words, and how many, that two facts share when one restates the other. */
const SAME_SUBJECT = 0.6;
const MIN_SHARED_WORDS = 2;

export interface Place<Doc extends MemoryDoc> {
  doc: Doc;
  section: MemorySection;
  /** The fact that the new one takes the place of. */
  replaces?: MemoryFact;
}

export interface NewFact {
  text: string;
  /** What it is about, when that was said. */
  subject: string;
  category: MemoryCategory;
}

/** A fact as it was read or last written. A later change of its text makes the row void. */
interface FactRow<Doc extends MemoryDoc> extends Required<Place<Doc>> {
  text: string;
  size: number;
}

function names(text: string, subject: string): boolean {
  return ` ${plainWords(text)} `.includes(` ${plainWords(subject)} `);
}

/** Two facts worded alike, of which each begins with the name of somebody else. */
function openOnDifferentNames(first: string, second: string): boolean {
  const [one, other] = [openingName(first), openingName(second)];
  return one !== null && other !== null && !names(first, other) && !names(second, one);
}

function restates(shared: number, first: number, second: number): boolean {
  return shared >= MIN_SHARED_WORDS && shared / Math.min(first, second) >= SAME_SUBJECT;
}

/** All that is remembered, laid out so that many new facts can be placed in one go. */
export class MemoryMap<Doc extends MemoryDoc> {
  readonly #docs: readonly Doc[];
  readonly #words: Tokeniser;
  readonly #rows: FactRow<Doc>[] = [];
  /** By word, the rows that hold it. */
  readonly #holders = new Map<string, number[]>();

  constructor(docs: readonly Doc[], words: Tokeniser) {
    this.#docs = docs;
    this.#words = words;
    for (const { doc, section } of this.#sections())
      for (const fact of section.facts) this.note({ doc, section, replaces: fact });
  }

  /** Takes in a fact that was added, or whose text has changed. */
  note({ doc, section, replaces }: Required<Place<Doc>>): void {
    const words = new Set(this.#words(replaces.text));
    const row = this.#rows.push({ doc, section, replaces, text: replaces.text, size: words.size }) - 1;
    for (const word of words) {
      const holders = this.#holders.get(word);
      if (holders) holders.push(row);
      else this.#holders.set(word, [row]);
    }
  }

  locate(fact: NewFact): Place<Doc> | null {
    const words = new Set(this.#words(fact.text));
    const ofSubject =
      fact.subject !== '' && this.#pick(fact, ({ section }) => sameText(section.title, fact.subject));
    if (ofSubject) return { ...ofSubject, replaces: this.#restatedIn(ofSubject.section, fact.text, words) };
    const named = this.#pickNamed(fact, words);
    if (!named) return this.#restatedAnywhere(fact, words);
    const replaces = this.#restatedIn(named.section, fact.text, words);
    return { ...named, replaces: replaces && this.#mayReplace(replaces.text, fact) ? replaces : undefined };
  }

  #sections(): Place<Doc>[] {
    return this.#docs.flatMap((doc) => doc.sections.map((section) => ({ doc, section })));
  }

  /** The first of the wanted category, else the first. */
  #pick({ category }: NewFact, fits: (place: Place<Doc>) => boolean): Place<Doc> | undefined {
    const places = this.#sections().filter(fits);
    return places.find(({ doc }) => doc.category === category) ?? places[0];
  }

  /** The section whose whole title the fact names; of several, one with the longest title. */
  #pickNamed(fact: NewFact, words: ReadonlySet<string>): Place<Doc> | undefined {
    const lengthOf = ({ section: { title } }: Place<Doc>) => {
      const titleWords = title === GENERAL ? [] : this.#words(title);
      return titleWords.every((word) => words.has(word)) ? new Set(titleWords).size : 0;
    };
    const longest = Math.max(0, ...this.#sections().map(lengthOf));
    return longest > 0 ? this.#pick(fact, (place) => lengthOf(place) === longest) : undefined;
  }

  /** The title's words say nothing here, since every fact of the section may hold them. */
  #restatedIn({ title, facts }: MemorySection, text: string, words: ReadonlySet<string>) {
    const titleWords = new Set(this.#words(title));
    const own = words.difference(titleWords);
    return facts.find((fact) => {
      const others = new Set(this.#words(fact.text)).difference(titleWords);
      const shared = own.intersection(others).size;
      return restates(shared, own.size, others.size) && !openOnDifferentNames(fact.text, text);
    });
  }

  /** A fact about one person must not take the place of a like-worded one about another. */
  #mayReplace(known: string, { text, subject }: NewFact): boolean {
    if (subject) return sameText(known, text) || names(known, subject);
    return !openOnDifferentNames(known, text);
  }

  #restatedAnywhere(fact: NewFact, words: ReadonlySet<string>): Place<Doc> | null {
    const shared = new Uint16Array(this.#rows.length);
    for (const word of words)
      for (const row of this.#holders.get(word) ?? []) shared[row] = (shared[row] ?? 0) + 1;
    const restated = this.#rows.filter(
      ({ size, text, replaces }, row) =>
        restates(shared[row] ?? 0, words.size, size) &&
        text === replaces.text &&
        this.#mayReplace(text, fact),
    );
    if (restated.length < 2) return restated[0] ?? null;
    // Rows are in the order in which they were noted, which a batch's own facts do not keep.
    const found = new Set(restated.map(({ replaces }) => replaces));
    for (const place of this.#sections()) {
      const replaces = place.section.facts.find((known) => found.has(known));
      if (replaces) return { ...place, replaces };
    }
    return null;
  }
}
