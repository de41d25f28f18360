// What a request quotes is said in the recording, or is to be shown. It asks for nothing itself: Cut "we add music".

/** Also in single marks, which are no apostrophes. */
const QUOTED =
  /["“”„«»]([^"“”„«»]+)["“”«»]|(?<![\p{L}\p{N}])['‘]((?:[^'‘’]|(?<=\p{L})['’](?=\p{L}))+)['’](?![\p{L}\p{N}])/gu;

/** With the marks that every rule knows. */
export function withPlainQuotes(text: string): string {
  return text.replace(
    QUOTED,
    (_, double?: string, single?: string) => `"${(double ?? single ?? '').trim()}"`,
  );
}

export function quotesIn(text: string): string[] {
  return [...withPlainQuotes(text).matchAll(/"([^"]+)"/g)].flatMap(([, quote]) => quote ?? []);
}

/** Nothing is split within quotation marks. */
export function splitOutsideQuotes(text: string, joint: RegExp): string[] {
  const quotes: string[] = [];
  const masked = text.replace(QUOTED, (quote) => `"${quotes.push(quote) - 1}"`);
  return masked
    .split(joint)
    .map((part) => part.replace(/"(\d+)"/g, (_, at: string) => quotes[Number(at)] ?? ''));
}
