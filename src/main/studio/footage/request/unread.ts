// What of a request no edit came from. The answer names it, so that nobody takes it for done.
import path from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import type { Recording } from './moments.ts';
import { introduced, parseRequest } from './parse-request.ts';
import { splitOutsideQuotes } from './quotes.ts';
import { soundFileIn } from './sound.ts';

const CLAUSE_END = /[!?؟;؛\n]+|\.(?=\s|$)|,?\s+(?:and|then|but)\s+|،\s*و/u;

/** "Put the piano quietly under her" names the music by the file that came with it. */
const UNDER = /\b(?:under(?:neath)?|beneath|behind|background)\b|تحت|خلف/i;

/** The clauses that ask for nothing by themselves, and without which the plan is the same. */
export function unreadIn(request: string, recording: Recording, media: readonly string[] = []): string[] {
  const music = soundFileIn(media);
  const title = music && path.parse(music).name.toLowerCase();
  const isMusic = (clause: string) =>
    title !== undefined && (UNDER.test(clause) || clause.toLowerCase().includes(title));
  const parse = (text: string) => parseRequest(text, [], recording);
  const clauses = splitOutsideQuotes(introduced(request)?.rest ?? request, CLAUSE_END)
    .map((clause) => clause.trim())
    .filter((clause) => /\p{L}{2}/u.test(clause));
  const whole = parse(clauses.join('. '));
  return clauses.filter((clause, at) => {
    if (isMusic(clause) || !isDeepStrictEqual(parse(clause), {})) return false;
    return isDeepStrictEqual(parse(clauses.toSpliced(at, 1).join('. ')), whole);
  });
}
