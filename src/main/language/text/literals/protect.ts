// Masks strings that later passes must not change. A placeholder is U+0002, a letter, a number and U+0003; every
// pass that runs on masked text leaves it whole.

export interface MaskedText {
  text: string;
  /** Puts each literal back at every copy of its placeholder, and drops placeholders that a model made up. */
  restore(text: string): string;
}

const LITERAL_PLACEHOLDER = /\u0002L(\d+)\u0003/g;

function mask(text: string, literal: string, position: number): string {
  // The odd pieces are earlier placeholders, in which a literal such as "1" must not be found.
  const pieces = text.split(/(\u0002L\d+\u0003)/);
  return pieces
    .map((piece, at) => (at % 2 ? piece : piece.replaceAll(literal, `\u0002L${position}\u0003`)))
    .join('');
}

export function protectLiterals(text: string, literals: readonly string[]): MaskedText {
  if (literals.length === 0) return { text, restore: (unmasked) => unmasked };
  // Longest first: a short literal masked inside a longer one would leave the rest of that one exposed.
  const longestFirst = [...literals.entries()].toSorted(
    ([, first], [, second]) => second.length - first.length,
  );
  const masked = new Map<number, string>();
  let result = text;
  for (const [position, literal] of longestFirst) {
    if (!literal || !result.includes(literal)) continue;
    result = mask(result, literal, position);
    masked.set(position, literal);
  }
  return {
    text: result,
    restore: (edited) =>
      edited.replace(LITERAL_PLACEHOLDER, (_, position: string) => masked.get(Number(position)) ?? ''),
  };
}
