// Brings Arabic, and the marks of any script, into the one form in which the phrases below are written.

const MARKS = /[\u0610-\u061A\u064B-\u065F\u0670\u06D6-\u06ED]|\u0640/g;
const FOLDS: readonly (readonly [RegExp, string])[] = [
  [/[\u0622\u0623\u0625\u0671]/g, '\u0627'], // alef with madda, hamza or wasla
  [/\u0629/g, '\u0647'], // teh marbuta
  [/\u0649/g, '\u064A'], // alef maksura
  [/\u061F/g, '?'],
  [/\u060C/g, ','],
];

/** Unlike `normalizeArabic`, it leaves case, digits, spacing and the hamza on waw and yeh as they are. */
export function foldArabic(text: string): string {
  let folded = text.normalize('NFC').replace(MARKS, '');
  for (const [variants, plain] of FOLDS) folded = folded.replace(variants, plain);
  return folded;
}

export function straightenQuotes(text: string): string {
  return text.replace(/[‘’]/g, "'");
}

/** Words alone, with single spaces between them. */
export function normalise(text: string): string {
  return straightenQuotes(foldArabic(text).toLowerCase())
    .replace(/[^\p{L}\p{N}'\s]/gu, ' ')
    .replace(/\s+/g, ' ')
    .trim();
}

/** Takes every match off the start, one after another. */
export function withoutOpeners(text: string, opener: RegExp): string {
  let rest = text;
  for (let length = -1; length !== rest.length;) {
    length = rest.length;
    rest = rest.replace(opener, '');
  }
  return rest;
}
