// The main process makes its sentences whole, with names and numbers in them. To be translated, they are taken apart
// again by the patterns of a feature's Arabic rows.

export type TextValues = Readonly<Record<string, string | number>>;

const PLACEHOLDER = /\{(\w+)\}/;

/** Finds the text that a sentence was made from, with what was put into it. */
export type TakeApart = (sentence: string) => [text: string, values?: TextValues];

export function takenApartBy(rows: Readonly<Record<string, string>>): TakeApart {
  const patterns = Object.keys(rows)
    .filter((text) => PLACEHOLDER.test(text))
    .map((text) => {
      // Every second piece is a placeholder's name.
      const pieces = text.split(PLACEHOLDER);
      const source = pieces.map((piece, at) => (at % 2 === 1 ? '(.+?)' : RegExp.escape(piece))).join('');
      return { text, names: pieces.filter((_, at) => at % 2 === 1), pattern: new RegExp(`^${source}$`, 's') };
    });
  return (sentence) => {
    if (Object.hasOwn(rows, sentence)) return [sentence];
    for (const { text, names, pattern } of patterns) {
      const found = pattern.exec(sentence);
      if (found) return [text, Object.fromEntries(names.map((name, at) => [name, found[at + 1] ?? '']))];
    }
    return [sentence];
  };
}

/** One scan: a value that holds braces is shown as it is, and a name without a value stays visible. */
export function fillPlaceholders(text: string, values?: TextValues): string {
  if (!values) return text;
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}
