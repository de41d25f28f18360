// The pieces of pattern that calling the agent, or its teacher, by name is made of.
import { anyOf } from '../../text/word-sets.ts';

export const BRAND_EN = String.raw`dor\s?vane`;
/** With the letters that a recogniser writes for its "v" and its vowels. */
export const BRAND_AR = String.raw`دور\s?[فڤ]ا?ي{1,2}ن`;

/** The marks that set a name off from the rest, for a character class. */
export const PAUSE_MARKS = String.raw`,،:;\-–—…`;
/** What follows a name that opens the sentence. */
export const SEPARATOR = String.raw`\s*[${PAUSE_MARKS}!?.]+\s*|\s+|$`;

/** Words after which the name was the subject of a sentence, and nobody was called. */
export const CONTINUES = new RegExp(
  String.raw`^(?:${anyOf(`is, isn't, was, wasn't, are, were, has, have, had, does, doesn't, did, didn't, will, won't,
    would, should, needs, need, went, got, gets, keeps, can't, cannot, as, of, in, for, with, to, on, at, by, from, which,
    who, whose, that, and, or, but, so, an, a, the, its, it's, itself, team, app, application, website, site, mode, card,
    run, runs, library, stuff, thing, com, io, ai, feature, update, version`)}\b|` +
    String.raw`${anyOf(`هو, هي, كان, كانت, بيشتغل, شغال, مش, ده, دي, اللي, الذي, التي, و, او, أو, بس, لكن, في, من, على,
    عن, مع`)}(?:\s|$))`,
  'i',
);

const LOOSE_ENDS = new RegExp(String.raw`^[\s${PAUSE_MARKS}]+|[\s${PAUSE_MARKS}]+$`, 'g');

export function tidy(text: string): string {
  return text.replace(LOOSE_ENDS, '');
}
