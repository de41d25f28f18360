// People's names: the ones the user has vouched for, the ones a text mentions, and a misheard form of one.
import type { LexiconEntry, LexiconState } from '../../../../shared/data/lexicon.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { partsOfName } from '../../../../shared/language/person-name.ts';
import { anyOf, WORD_END, WORD_START, wordSet } from '../../../../shared/text/word-sets.ts';
import { isOrdinaryArabic } from '../words/arabic-words.ts';
import { isCommonWord } from '../words/common-words.ts';
import { COMMON_WORDS } from '../words/lists/common.ts';
import { normalizeToken } from '../words/normalize.ts';
import { boundedDistance, soundKey } from '../words/phonetics.ts';
import { isKnownVocab } from '../words/vocabulary.ts';

const SHORTEST_NAME = 3;
const MOST_LENGTH_DIFFERENCE = 2;
const LONGEST_SHORT_NAME = 4;
const MOST_EDITS = 2;

const NAME = String.raw`(\p{Lu}[\p{Ll}'’-]{2,})`;
const CONTACT_VERB = anyOf(`
  spoke to, spoke with, talked to, talked with, speak to, speak with, met, met with, meeting, meeting with, call,
  called, calling, ask, asked, asking, tell, told, email, emailed, message, messaged, ping, pinged, text, texted, dear,
  cc, remind`);
const GREETING = anyOf('thanks, thank you, hi, hey, hello');
const SPEECH_VERB = anyOf(`
  said, says, told me, mentioned, thinks, wants, needs, asked me, sent me, replied, confirmed, is going to, will send,
  will do`);
const BEFORE = new RegExp(String.raw`\b(?:${CONTACT_VERB}|${GREETING},?)\s+${NAME}${WORD_END}`, 'gu');
const AFTER = new RegExp(String.raw`${WORD_START}${NAME}\s+${SPEECH_VERB}\b`, 'gu');

/** Written with a capital, and alike in sound to Sean, Nabil and Sara. */
const OTHER_CAPITALS = wordSet('san nobel sahara');

/** Seen once in a dictation, and never confirmed. */
function isWeak({ source, locked, hits }: LexiconEntry): boolean {
  return source === 'learned' && !locked && hits < 2;
}

export function knownPeople(state: LexiconState | null | undefined): string[] {
  if (!state) return [];
  const { people, nicknames, fullName } = state.profile;
  // Nothing tells an Arabic name from another term.
  const isName = ({ kind, canonical }: LexiconEntry) => kind === 'name' || hasArabic(canonical);
  const entries = state.entries.filter((entry) => isName(entry) && !isWeak(entry));
  const fullNames = [fullName, ...entries.map(({ canonical }) => canonical)];
  const names = [...people, ...nicknames, ...fullNames.flatMap((name) => [name, ...partsOfName(name)])];
  return [...new Set(names.map((name) => name.trim()))].filter((name) => name.length >= SHORTEST_NAME);
}

function mayBeAName(word: string): boolean {
  const form = normalizeToken(word);
  return form.length >= SHORTEST_NAME && !isCommonWord(form) && !isKnownVocab(word);
}

/** The capitalised words that stand beside a verb of talking: "spoke to Nadia", "Tariq said". */
export function findNamedPeople(text: string): string[] {
  const found = [...text.matchAll(BEFORE), ...text.matchAll(AFTER)];
  return [...new Set(found.map(([, name = '']) => name.replace(/['’]s$/, '')))].filter(mayBeAName);
}

/** A double letter sounds like one: "Muhammad" is two letters away from "Mohamed". */
export const withoutDoubles = (form: string) => form.replace(/(.)\1+/g, '$1');

/** As "Paula" and "Georgia" do, and "Paul" and "George" do not. */
const endsInVowel = (form: string) => /(?:[aiouy]h?|[aeiouy]e)$/.test(form);

/** Arabic writes no short vowels, so that «ميرفت» may be heard with a letter less. */
const withoutLongVowels = (form: string) => form.replace(/(?<=.)[اوي](?=.)/gu, '');

function mayBeMisheard(heard: string, name: string): boolean {
  if (hasArabic(heard))
    return Math.abs(name.length - heard.length) === 1 && withoutLongVowels(name) === withoutLongVowels(heard);
  const edits = Math.max(heard.length, name.length) > LONGEST_SHORT_NAME ? MOST_EDITS : 1;
  return (
    name[0] === heard[0] &&
    name.length >= SHORTEST_NAME &&
    Math.abs(name.length - heard.length) <= MOST_LENGTH_DIFFERENCE &&
    soundKey(name) === soundKey(heard) &&
    endsInVowel(name) === endsInVowel(heard) &&
    boundedDistance(withoutDoubles(heard), withoutDoubles(name), edits) >= 0
  );
}

/** The one known single-word name that the word is a mishearing of. An everyday word is itself: "Monday" is not Mandy. */
export function resolvePerson(word: string, people: readonly string[]): string | undefined {
  const heard = normalizeToken(word);
  const isItself = COMMON_WORDS.has(heard) || OTHER_CAPITALS.has(heard) || isOrdinaryArabic(word);
  if (heard.length < SHORTEST_NAME || isItself) return undefined;
  if (people.some((name) => normalizeToken(name) === heard)) return undefined;
  const meant = people.filter((name) => !/\s/.test(name) && mayBeMisheard(heard, normalizeToken(name)));
  const [only, rival] = new Set(meant);
  return rival ? undefined : only;
}
