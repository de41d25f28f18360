// Tells what people suggest in a paragraph of a Word document, each as what `word-suggestions.ts` settles as one.
import { attribute, decodeEntities, type XmlTag } from './xml.ts';

/** Changes that nobody has accepted yet. */
const AIMS = new Map([
  ['w:ins', 'to add'],
  ['w:del', 'to leave out'],
  ['w:moveFrom', 'to move from here'],
  ['w:moveTo', 'to move here'],
]);
const TEXT = /^w:(?:t|delText)$/;

export const byAuthor = (element: { attributes: string }): string => {
  const author = attribute(element, 'w:author');
  return author && ` by ${author}`;
};

interface Noted {
  by: string;
  /** By what is done with them. */
  texts: Map<string, string>;
  /** Its place among the notes. */
  at: number;
}

export class SuggestionNotes {
  readonly #notes: string[];
  /** The change that is being read. */
  #change: { by: string; aim: string; text: string } | undefined;
  /** What the same person suggests right behind goes with it. */
  #last: Noted | undefined;
  #isInRun = false;
  /** Who suggests the look of the letters that are being read. */
  #look: string | undefined;
  #lastLook: Noted | undefined;

  constructor(notes: string[]) {
    this.#notes = notes;
  }

  /** Its text stands elsewhere as well. */
  get isMovedAway(): boolean {
    return this.#change?.aim === AIMS.get('w:moveFrom');
  }

  read(tag: XmlTag, textBefore: string): void {
    const aim = AIMS.get(tag.name);
    if (aim && tag.kind === 'open') this.#change = { by: byAuthor(tag), aim, text: '' };
    else if (aim && tag.kind === 'close') this.#endChange();
    else if (tag.name === 'w:r') [this.#isInRun, this.#look] = [tag.kind === 'open', undefined];
    else if (tag.name === 'w:rPrChange' && tag.kind !== 'close' && this.#isInRun) this.#look = byAuthor(tag);
    else if (tag.name === 'w:pPrChange' && tag.kind !== 'close')
      this.#notes.push(`Suggested${byAuthor(tag)}: another look for this paragraph`);
    else if (tag.kind === 'close' && TEXT.test(tag.name)) this.#readText(decodeEntities(textBefore));
  }

  #readText(text: string): void {
    if (this.#change) this.#change.text += text;
    else this.#last = undefined;
    this.#lastLook =
      this.#look === undefined ? undefined : this.#note(this.#lastLook, this.#look, 'another look for', text);
  }

  #endChange(): void {
    const change = this.#change;
    this.#change = undefined;
    if (change?.text.trim()) this.#last = this.#note(this.#last, change.by, change.aim, change.text);
  }

  #note(last: Noted | undefined, by: string, aim: string, text: string): Noted {
    const noted = last?.by === by ? last : { by, texts: new Map<string, string>(), at: this.#notes.length };
    noted.texts.set(aim, (noted.texts.get(aim) ?? '') + text);
    const parts = Array.from(noted.texts, ([what, words]) => `${what}: "${words.trim()}"`);
    this.#notes[noted.at] = `Suggested${by} ${parts.join(', and ')}`;
    return noted;
  }
}
