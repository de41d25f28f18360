// What of a request no edit came from. The answer names it, so that nobody takes it for done.
import { isDeepStrictEqual } from 'node:util';
import { introduced, parseRequest } from './parse-request.ts';

const CLAUSE_END = /[!?؟;؛\n]+|\.(?=\s|$)|,?\s+(?:and|then|but)\s+|،\s*و/u;

/** The clauses that ask for nothing by themselves, and without which the plan is the same. */
export function unreadIn(request: string, durationMs: number): string[] {
  const parse = (text: string) => parseRequest(text, [], durationMs);
  const clauses = (introduced(request)?.rest ?? request)
    .split(CLAUSE_END)
    .map((clause) => clause.trim())
    .filter((clause) => /\p{L}{2}/u.test(clause));
  const whole = parse(clauses.join('. '));
  return clauses.filter((clause, at) => {
    if (!isDeepStrictEqual(parse(clause), {})) return false;
    return isDeepStrictEqual(parse(clauses.toSpliced(at, 1).join('. ')), whole);
  });
}
