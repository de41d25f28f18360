// A word and its neighbours within one clause. Punctuation hides what lies beyond it: in "it was better. Then we
// left", "Then" has no word before it.
import { formOf, type Token } from './tokens.ts';

/** How far a rule may look to either side. */
const REACH = 10;

export interface Surroundings {
  token: Token;
  previous: Token | undefined;
  /** The normalised words on each side, nearest first. */
  before: string[];
  after: string[];
}

/** The dot of "your .env file" and "your ~/.vimrc" belongs to the name, and the comma of "2,500" to the number. */
export function endsClause(token: Token): boolean {
  if (token.after === ' ') return false;
  return token.after === '' || /[!?;:\n—…،؟]|,(?!$)|(?<![ /])\./.test(token.after);
}

export function surroundings(tokens: readonly Token[], position: number, token: Token): Surroundings {
  const before: string[] = [];
  for (const earlier of tokens.slice(Math.max(0, position - REACH), position).toReversed()) {
    if (endsClause(earlier)) break;
    before.push(formOf(earlier));
  }
  const after: string[] = [];
  let last = token;
  for (const later of tokens.slice(position + 1, position + 1 + REACH)) {
    if (endsClause(last)) break;
    after.push(formOf(later));
    last = later;
  }
  return { token, previous: tokens[position - 1], before, after };
}
