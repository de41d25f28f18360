// Patterns from which the safety rules' word lists are made. The pieces are regular expressions, in which a space
// stands for any white space and an apostrophe for either kind.

function alternatives(pieces: readonly string[]): string {
  return pieces
    .join('|')
    .replaceAll(' ?', String.raw`\s*`)
    .replaceAll(' ', String.raw`\s+`)
    .replaceAll("'", "['’]");
}

/** Any of the English pieces as whole words, in any case; or any of the Arabic ones, anywhere. */
export function phrases(english: readonly string[], arabic: readonly string[] = []): RegExp {
  const anywhere = arabic.length > 0 ? `|${alternatives(arabic)}` : '';
  return new RegExp(String.raw`\b(?:${alternatives(english)})\b${anywhere}`, 'i');
}

/** Any of the pieces: whole words where they are in Latin letters, and anywhere where they are not. */
export function inAnyScript(pieces: readonly string[]): RegExp {
  const { true: latin = [], false: others } = Object.groupBy(pieces, (piece) => `${/[a-z]{3}/.test(piece)}`);
  return phrases(latin, others);
}

/** Any of the pieces at the very start of a text. */
export function opening(pieces: readonly string[]): RegExp {
  return new RegExp(`^(?:${alternatives(pieces)})`, 'i');
}

/** A text that is one of the pieces and nothing else. */
export function exactly(pieces: readonly string[]): RegExp {
  return new RegExp(`^(?:${alternatives(pieces)})$`, 'i');
}

/** Any of the pieces with white space or an end on both sides, which is how an Arabic word stands alone. */
export function standingAlone(pieces: readonly string[]): RegExp {
  return new RegExp(String.raw`(?<!\S)(?:${alternatives(pieces)})(?!\S)`, 'i');
}

export function occurrences(pattern: RegExp, text: string): RegExpExecArray[] {
  return [...text.matchAll(new RegExp(pattern.source, `${pattern.flags}g`))];
}
