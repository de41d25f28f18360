// What of a request no edit comes from. It is named, so that nobody takes it for done.
import path from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { ORDER_AR } from './introduction.ts';
import type { Recording } from './moments.ts';
import { introduced, parseRequest, REFUSED } from './parse-request.ts';
import { splitOutsideQuotes, withPlainQuotes } from './quotes.ts';
import { soundFileIn } from './sound.ts';

/** Not within "between 0:04 and 0:07". */
const CLAUSE_END = new RegExp(
  String.raw`([!?؟;؛\n]+|\.(?=\s|$)|,?\s+(?:and|then|but)\s+(?!\d)|،\s*و|\s+و(?=${ORDER_AR}))`,
  'u',
);

/** "Put the piano quietly under her" names the music by the file that came with it. */
const UNDER = /\b(?:under(?:neath)?|beneath|behind|background)\b|تحت|خلف/i;

/** The clauses that ask for nothing by themselves, and without which the plan is the same; and those whose quote is lost. */
export function unreadIn(request: string, recording: Recording, media: readonly string[] = []): string[] {
  const music = soundFileIn(media);
  const title = music && path.parse(music).name.toLowerCase();
  const isMusic = (clause: string) =>
    title !== undefined && (UNDER.test(clause) || clause.toLowerCase().includes(title));

  const parse = (text: string) => [parseRequest(text, [], recording), introduced(text)?.who];
  const given = withPlainQuotes(request);
  const introduction = introduced(given);
  // What parts them stays between them, because a clause may share the verb of the one before it.
  const parts = splitOutsideQuotes(introduction?.rest ?? given, CLAUSE_END);
  const whole = parse(parts.join(''));
  const changesNothing = (at: number, instead: string) =>
    isDeepStrictEqual(parse(parts.with(at, instead).join('')), whole);
  return parts.flatMap((part, at) => {
    const clause = part.trim();
    const asked = clause.toLowerCase().replace(REFUSED, ' ');
    if (at % 2 === 1 || !/\p{L}{2}/u.test(asked) || isMusic(clause)) return [];
    const isRead = !isDeepStrictEqual(parse(clause), [{}, undefined]) || !changesNothing(at, ' ');
    const hasLostQuote = /"[^"]+"/.test(part) && changesNothing(at, part.replace(/"[^"]+"/g, '"…"'));
    return isRead && !hasLostQuote ? [] : [clause];
  });
}
