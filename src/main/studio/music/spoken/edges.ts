// The polite words around a request. Only whole words are taken off.

/** Each to be removed from the start, as often as there is one. */
export const OPENERS =
  /^(?:hey|hi|ok|okay|so|um|uh|er|well|right|please|quick|quickly|just|actually|sorry)[\s,]+/i;
export const ARABIC_OPENERS = /^(?:يا \S+|لو سمحت|من فضلك|ممكن|بليز|طب|طيب|بقولك)\s+/;

const CLOSERS = /(?<![\p{L}\p{N}'])(?:please|thanks|thank you|for me|mate|man|buddy)[\s.?!]*$/iu;
const ARABIC_CLOSERS = /(?:\s+(?:لو سمحت|من فضلك|بليز|شكرا))+\s*$/;

/** One English closer, then every Arabic one. */
export function withoutClosers(text: string): string {
  return text
    .replace(CLOSERS, '')
    .replace(/[\s,]+$/, '')
    .replace(ARABIC_CLOSERS, '');
}
