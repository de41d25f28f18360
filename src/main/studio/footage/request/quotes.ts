// What a request quotes is said in the recording, or is to be shown. It asks for nothing itself: Cut "we add music".

/** Also in single marks, which are no apostrophes. */
const QUOTED =
  /["“”„«»]([^"“”„«»]+)["“”«»]|(?<![\p{L}\p{N}])['‘]((?:[^'‘’]|(?<=\p{L})['’](?=\p{L}))+)['’](?![\p{L}\p{N}])/gu;
export const QUOTE = /"([^"]+)"/g;

/** With the marks that every rule knows. */
export function withPlainQuotes(text: string): string {
  return text.replace(
    QUOTED,
    (_, double?: string, single?: string) => `"${(double ?? single ?? '').trim()}"`,
  );
}

export const quotesIn = (text: string) => [...text.matchAll(QUOTE)].flatMap(([, quote]) => quote ?? []);
