// Finds where in the memory a new fact belongs, and whether it restates one that is there.
import { nameKey } from '../../../../shared/language/names.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import type { Tokeniser } from '../text/measures.ts';
import { bothHold, names } from './both-hold.ts';
import { sameText, type MemoryDoc, type MemoryFact, type MemorySection } from './records.ts';
import { GENERAL } from './subjects.ts';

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

interface Shelf<Doc extends MemoryDoc> {
  doc: Doc;
  section: MemorySection;
  /** The title as `nameKey` gives it, and its content words. */
  name: string;
  words: ReadonlySet<string>;
}

/** A fact as it was read or last written. A later change of its text makes the row void. */
interface FactRow<Doc extends MemoryDoc> {
  place: Required<Place<Doc>>;
  text: string;
}

function restates(shared: number, first: number, second: number): boolean {
  return shared >= MIN_SHARED_WORDS && shared / Math.min(first, second) >= SAME_SUBJECT;
}

/** All that is remembered, laid out so that many new facts can be placed in one go. */
export class MemoryMap<Doc extends MemoryDoc> {
  readonly #docs: readonly Doc[];
  readonly #words: Tokeniser;
  /** In the order of the files. */
  readonly #shelves: Shelf<Doc>[] = [];
  readonly #rows: FactRow<Doc>[] = [];
  /** The rows that hold each word of the new facts. No other word can lead to one. */
  readonly #holders: ReadonlyMap<string, number[]>;

  constructor(docs: readonly Doc[], newTexts: readonly string[], words: Tokeniser) {
    this.#docs = docs;
    this.#words = words;
    this.#holders = new Map(newTexts.flatMap((text) => words(text).map((word) => [word, []])));
    for (const doc of docs) for (const section of doc.sections) this.addSection(doc, section);
  }

  addSection(doc: Doc, section: MemorySection): void {
    const { title, facts } = section;
    const shelf = { doc, section, name: nameKey(title), words: new Set(this.#words(title)) };
    const order = this.#docs.indexOf(doc);
    const before = this.#shelves.findLastIndex((other) => this.#docs.indexOf(other.doc) <= order);
    this.#shelves.splice(before + 1, 0, shelf);
    for (const fact of facts) this.note({ doc, section, replaces: fact });
  }

  /** Takes in a fact that was added, or whose text has changed. */
  note(place: Required<Place<Doc>>): void {
    const { text } = place.replaces;
    const row = this.#rows.push({ place, text }) - 1;
    for (const word of this.#words(text)) {
      const holders = this.#holders.get(word);
      if (holders && holders.at(-1) !== row) holders.push(row);
    }
  }

  locate(fact: NewFact): Place<Doc> | null {
    const words = new Set(this.#words(fact.text));
    const subject = nameKey(fact.subject);
    const ofSubject = subject && this.#pick(fact, ({ name }) => name === subject);
    if (ofSubject) return this.#placeIn(ofSubject, this.#restatedIn(ofSubject, fact.text, words));
    const named = this.#pickNamed(fact, words);
    if (!named) return this.#restatedAnywhere(fact, words);
    const restated = this.#restatedIn(named, fact.text, words);
    return this.#placeIn(named, restated && this.#mayReplace(restated.text, fact) ? restated : undefined);
  }

  #placeIn({ doc, section }: Shelf<Doc>, replaces: MemoryFact | undefined): Place<Doc> {
    return { doc, section, replaces };
  }

  /** The first of the wanted category, else the first. */
  #pick({ category }: NewFact, fits: (shelf: Shelf<Doc>) => boolean): Shelf<Doc> | undefined {
    const fitting = this.#shelves.filter(fits);
    return fitting.find(({ doc }) => doc.category === category) ?? fitting[0];
  }

  /** The section whose whole title the fact names; of several, one with the longest title. */
  #pickNamed(fact: NewFact, words: ReadonlySet<string>): Shelf<Doc> | undefined {
    const named = this.#shelves.filter(
      (shelf) => shelf.words.size > 0 && shelf.section.title !== GENERAL && shelf.words.isSubsetOf(words),
    );
    const longest = Math.max(0, ...named.map((shelf) => shelf.words.size));
    return longest > 0
      ? this.#pick(fact, (shelf) => shelf.words.size === longest && named.includes(shelf))
      : undefined;
  }

  /** The title's words say nothing here, since every fact of the section may hold them. */
  #restatedIn(shelf: Shelf<Doc>, text: string, words: ReadonlySet<string>): MemoryFact | undefined {
    const own = words.difference(shelf.words);
    return shelf.section.facts.find((fact) => {
      const others = new Set(this.#words(fact.text)).difference(shelf.words);
      const shared = own.intersection(others).size;
      return restates(shared, own.size, others.size) && !bothHold(fact.text, text, this.#words);
    });
  }

  /** A fact about one person must not take the place of a like-worded one about another. */
  #mayReplace(known: string, { text, subject }: NewFact): boolean {
    if (subject && !sameText(known, text) && !names(known, subject)) return false;
    return !bothHold(known, text, this.#words);
  }

  #restatedAnywhere(fact: NewFact, words: ReadonlySet<string>): Place<Doc> | null {
    const shared = new Uint16Array(this.#rows.length);
    for (const word of words)
      for (const row of this.#holders.get(word) ?? []) shared[row] = (shared[row] ?? 0) + 1;
    const restated = this.#rows.filter(({ place, text }, row) => {
      const count = shared[row] ?? 0;
      return (
        count >= MIN_SHARED_WORDS &&
        text === place.replaces.text &&
        restates(count, words.size, new Set(this.#words(text)).size) &&
        this.#mayReplace(text, fact)
      );
    });
    const [only, another] = restated;
    if (!another) return only?.place ?? null;
    // Rows are in the order in which they were noted, which a batch's own facts do not keep.
    const found = new Set(restated.map(({ place }) => place.replaces));
    for (const shelf of this.#shelves) {
      const replaces = shelf.section.facts.find((known) => found.has(known));
      if (replaces) return this.#placeIn(shelf, replaces);
    }
    return null;
  }
}
