// Words that are boxes of their own stand in a row in the direction of the whole text, whatever they say. Names of two
// words and phone numbers in an Arabic line, and Arabic words in an English one, have to be put in their own order.
import { hasRtlLetter } from '../../../shared/language/direction.ts';
import { makeEl } from './elements.ts';

/** A list goes on in the direction of its text. */
const LIST_MARK = /[،؛]$/;

type Reading = 'rtl' | 'ltr' | 'number' | 'mark';

function readingOf(word: string): Reading {
  if (hasRtlLetter(word.replace('٪', ''))) return 'rtl';
  if (/\p{L}/u.test(word)) return 'ltr';
  return /\p{N}/u.test(word) ? 'number' : 'mark';
}

/** The places of neighbouring words that read against the direction of their text. */
export function foreignRuns(words: readonly string[], isRtl: boolean): number[][] {
  const runs: { kind: Reading; places: number[] }[] = [];
  words.forEach((word, at) => {
    const reading = readingOf(word);
    const run = runs.at(-1);
    const isNext = run?.places.at(-1) === at - 1 && !(isRtl && LIST_MARK.test(words[at - 1] ?? ''));
    const begins = isRtl ? reading === 'ltr' || reading === 'number' : reading === 'rtl';
    if (run && isNext && (reading === run.kind || reading === 'number' || reading === 'mark'))
      run.places.push(at);
    else if (begins) runs.push({ kind: reading, places: [at] });
  });
  return runs
    .map(({ places }) =>
      places.slice(0, places.findLastIndex((at) => readingOf(words[at] ?? '') !== 'mark') + 1),
    )
    .filter(({ length }) => length > 1);
}

/** The mark at the end of a run belongs to the text around it: the comma of «Studio 9، شارع» stands on the left of both. */
function takeLastMark({ firstChild }: HTMLElement): Text | null {
  if (!(firstChild instanceof Text)) return null;
  const at = firstChild.data.search(/[.,;:!?…،؛؟]+$/);
  return at > 0 ? firstChild.splitText(at) : null;
}

/** Appends word boxes with blanks between them, each where a reader looks for it. */
export function appendWords(parent: HTMLElement, words: readonly HTMLElement[]): void {
  const isRtl = getComputedStyle(parent).direction === 'rtl';
  const runs = foreignRuns(
    words.map(({ textContent }) => textContent),
    isRtl,
  );
  let place = parent;
  words.forEach((word, at) => {
    if (at > 0) place.append(' ');
    const run = runs.find((places) => places.includes(at));
    if (run?.[0] === at) {
      place = makeEl('bdi', '', parent);
      place.dir = isRtl ? 'ltr' : 'rtl';
    }
    place.append(word);
    if (run?.at(-1) !== at) return;
    place = parent;
    const mark = takeLastMark(word);
    if (mark) makeEl('span', 'w', place).append(mark);
  });
}
