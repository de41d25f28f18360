// The notation that commands are written in: "[go|skip] (back|forward) X; rewind". Square brackets hold what is
// optional, "|" and ";" separate alternatives, and a word in capitals captures what was said in its place.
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

/** Gives what the capitals captured when the whole text has one of the forms, in any letter case; else null. */
export type PhraseForms = (text: string) => Partial<Record<string, string>> | null;

// Every word takes the blanks after it, so leaving an optional one out leaves no gap behind.
function patternOf(token: string): string {
  const sign = SIGNS.get(token);
  if (sign) return sign;
  return CAPTURE.test(token) ? String.raw`(?<${token}>\S.*?)\s+` : String.raw`${escapeRegExp(token)}\s+`;
}

export function forms(notation: string): PhraseForms {
  const pattern = lazy(
    () => new RegExp(`^(?:${(notation.match(TOKEN) ?? []).map(patternOf).join('')})$`, 'i'),
  );
  return (text) => {
    const match = pattern().exec(`${text} `);
    return match && { ...match.groups };
  };
}
