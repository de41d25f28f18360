// The notation that commands are written in: "[go|skip] (back|forward) X; rewind". Square brackets hold what is
// optional, "|" and ";" separate alternatives, and a word in capitals captures what was said in its place.
// An Arabic verb that ends in "~" stands for all that is joined to it: "افتح~" is "افتحي" and "افتحهالي" too.
import { lazy } from '../basics/lazy.ts';
import { escapeRegExp } from './strings.ts';

const SIGNS = new Map([
  ['[', '(?:'],
  [']', ')?'],
  ['(', '(?:'],
  [')', ')'],
  ['|', '|'],
  [';', '|'],
]);
const TOKEN = /[[\]()|;]|[^\s[\]()|;]+/g;
const CAPTURE = /^[A-Z]+$/;

/** To whom it is said, what it is done to, for whom, and the end of "don't": "-ي", "-ها", "-لي", "-ش". */
const VERB_ENDINGS = '(?:ي|وا?)?(?:ه[امنو]?|ن)?(?:ل(?:ي|نا|ه|ها))?ش?';

/** Gives what the capitals captured when the whole text has one of the forms, in any letter case; else null. */
export type PhraseForms = (text: string) => Partial<Record<string, string>> | null;

// Every word takes the blanks after it, so leaving an optional one out leaves no gap behind.
function patternOf(token: string): string {
  const sign = SIGNS.get(token);
  if (sign) return sign;
  if (CAPTURE.test(token)) return String.raw`(?<${token}>\S.*?)\s+`;
  const word = token.endsWith('~') ? escapeRegExp(token.slice(0, -1)) + VERB_ENDINGS : escapeRegExp(token);
  return String.raw`${word}\s+`;
}

function sourceOf(notation: string): string {
  return (notation.match(TOKEN) ?? []).map(patternOf).join('');
}

export function forms(notation: string): PhraseForms {
  const pattern = lazy(() => new RegExp(`^(?:${sourceOf(notation)})$`, 'i'));
  return (text) => {
    const match = pattern().exec(`${text} `);
    return match && { ...match.groups };
  };
}

/** Whether a text begins with one of the forms, as whole words. */
export function opensWith(notation: string): (text: string) => boolean {
  const pattern = lazy(() => new RegExp(`^(?:${sourceOf(notation)})`, 'i'));
  return (text) => pattern().test(`${text} `);
}

/**
 * Takes a text apart into phrases, the longest first, and gives the meaning of each. Null when some of its words are in
 * no phrase. Here ";" separates whole phrases, so it stands in no brackets.
 */
export function phraseSequence<Meaning>(
  table: readonly (readonly [Meaning, notation: string])[],
): (text: string) => Meaning[] | null {
  const phrases = lazy(() =>
    table.flatMap(([meaning, notation]) =>
      notation.split(';').map((phrase) => ({ meaning, pattern: new RegExp(`^${sourceOf(phrase)}`, 'i') })),
    ),
  );
  const longestAt = (text: string) =>
    phrases()
      .map(({ meaning, pattern }) => ({ meaning, length: pattern.exec(text)?.[0].length ?? 0 }))
      .reduce((longest, each) => (each.length > longest.length ? each : longest));
  return (text) => {
    const meanings: Meaning[] = [];
    let rest = `${text.trim()} `;
    while (rest.trim()) {
      const { meaning, length } = longestAt(rest);
      if (length === 0) return null;
      meanings.push(meaning);
      rest = rest.slice(length);
    }
    return meanings;
  };
}
