// Whether replacing one phrase by another can be shown to put a mis-hearing right, and not to change what was said.
import { CAPITALISED } from '../../../../shared/text/letters.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { normalizePhrase } from '../../../language/text/words/normalize.ts';
import {
  countPhrase,
  soundsAlike,
  vocabularyTerm,
  withinALetterOrTwo,
  withinEdits,
  withoutSpaces,
} from './likeness.ts';
import { ARTICLES, hasDigit, keySet, keysOf, type Token, tokensOf } from './tokens.ts';

const MAX_HEARD_WORDS = 4;
const MAX_MEANT_WORDS = 5;
const MAX_EXTRA_WORDS = 2;

/** How alike the two must sound. The more ordinary the words, the likelier that they were really said. */
const LEAST_SOUND = {
  termForNonWord: 0.55,
  termForOtherWords: 0.6,
  termThatIsACommonWord: 0.75,
  saidElsewhere: 0.5,
  saidElsewhereInSamePhrase: 0.2,
  nonWord: 0.6,
  closeSpelling: 0.8,
};
const NAME_EDIT_SHARE = 0.5;
const TERM_EDIT_SHARE = 0.6;

export interface Vetting {
  ok: boolean;
  why: string;
}

export interface VettingContext {
  /** The whole dictation, as it was transcribed. */
  said: string;
  vocabulary: readonly string[];
}

/** The part of a phrase that the fix changes. */
interface Middle {
  tokens: readonly Token[];
  text: string;
  /** Its keys, run together. */
  letters: string;
}

interface Fix {
  heard: string;
  meant: string;
  heardMiddle: Middle;
  meantMiddle: Middle;
  sharesEdges: boolean;
  /** The vocabulary term that the whole meant phrase stands for. */
  known: string | null;
}

type Oddity = 'non-word' | 'name' | 'none';

const yes = (why: string): Vetting => ({ ok: true, why });
const no = (why: string): Vetting => ({ ok: false, why });

function middleOf(tokens: readonly Token[]): Middle {
  return {
    tokens,
    text: tokens.map(({ text }) => text).join(' '),
    letters: withoutSpaces(keysOf(tokens).join('')),
  };
}

function changedParts(heardTokens: readonly Token[], meantTokens: readonly Token[]) {
  const heard = [...heardTokens];
  const meant = [...meantTokens];
  const agreeAt = (place: number) => heard.length > 0 && heard.at(place)?.key === meant.at(place)?.key;
  for (const edge of [0, -1]) {
    while (agreeAt(edge)) {
      heard.splice(edge, 1);
      meant.splice(edge, 1);
    }
  }
  while (meant.length > 1 && ARTICLES.has(meant[0]?.key ?? '')) meant.shift();
  return {
    heardMiddle: middleOf(heard),
    meantMiddle: middleOf(meant),
    sharesEdges: heard.length < heardTokens.length,
  };
}

function oddityOf(unknownWords: readonly Token[]): Oddity {
  if (unknownWords.length === 0) return 'none';
  return unknownWords.every(({ text }) => CAPITALISED.test(text)) ? 'name' : 'non-word';
}

function leastSoundForTerm({ tokens, text }: Middle, oddity: Oddity): number {
  if (oddity === 'non-word') return LEAST_SOUND.termForNonWord;
  const isOneCommonWord = oddity === 'none' && tokens.length === 1 && isCommonWord(text);
  return isOneCommonWord ? LEAST_SOUND.termThatIsACommonWord : LEAST_SOUND.termForOtherWords;
}

function soundsLikeTerm(fix: Fix, oddity: Oddity, sound: number): boolean {
  const [heard, meant] = fix.known
    ? [withoutSpaces(normalizePhrase(fix.heard)), withoutSpaces(normalizePhrase(fix.meant))]
    : [fix.heardMiddle.letters, fix.meantMiddle.letters];
  const longer = Math.max(heard.length, meant.length);
  const edits =
    oddity === 'name' ? Math.floor(NAME_EDIT_SHARE * longer) : Math.ceil(TERM_EDIT_SHARE * longer);
  const bestSound = fix.known ? Math.max(sound, soundsAlike(fix.heard, fix.meant)) : sound;
  return withinEdits(heard, meant, edits) && bestSound >= leastSoundForTerm(fix.meantMiddle, oddity);
}

function wasSaidElsewhere({ meant, meantMiddle }: Fix, said: string): boolean {
  if (countPhrase(said, meant) > 0) return true;
  return meantMiddle.tokens.some(({ key }) => !ARTICLES.has(key)) && countPhrase(said, meantMiddle.text) > 0;
}

function weighEvidence(fix: Fix, { said, vocabulary }: VettingContext): Vetting {
  const { heardMiddle, meantMiddle } = fix;
  const termWords = keySet(...vocabulary);
  const isUnknown = ({ text, key }: Token) => !isCommonWord(text) && !termWords.has(key);
  const stranger = meantMiddle.tokens.find((token) => isUnknown(token) && !keySet(said).has(token.key));
  if (stranger) return no(`"${stranger.text}" is not a word this speaker uses`);

  const oddity = oddityOf(heardMiddle.tokens.filter(isUnknown));
  const sound = soundsAlike(heardMiddle.text, meantMiddle.text);
  const target = fix.known ?? vocabularyTerm(meantMiddle.text, vocabulary);
  if (target && soundsLikeTerm(fix, oddity, sound)) return yes(`the known term "${target}" sounds like it`);

  const leastForRepeat = fix.sharesEdges ? LEAST_SOUND.saidElsewhereInSamePhrase : LEAST_SOUND.saidElsewhere;
  if (sound >= leastForRepeat && wasSaidElsewhere(fix, said))
    return yes('said that way elsewhere in this dictation');
  if (oddity === 'non-word' && sound >= LEAST_SOUND.nonWord)
    return yes('not a word, and it sounds like the replacement');
  if (sound >= LEAST_SOUND.closeSpelling && withinALetterOrTwo(heardMiddle.letters, meantMiddle.letters)) {
    return yes('sounds the same, spelled within a letter or two');
  }
  return no(`not close enough in sound (${sound.toFixed(2)}) and not a known term`);
}

export function vetCorrection(heard: string, meant: string, context: VettingContext): Vetting {
  const heardTokens = tokensOf(heard);
  const meantTokens = tokensOf(meant);
  if (heardTokens.length === 0 || meantTokens.length === 0) return no('nothing to compare');
  const mostMeant = Math.min(MAX_MEANT_WORDS, heardTokens.length + MAX_EXTRA_WORDS);
  if (heardTokens.length > MAX_HEARD_WORDS || meantTokens.length > mostMeant)
    return no('too long to be one mis-hearing');
  if (hasDigit(heard) || hasDigit(meant)) return no('numbers are never changed');
  if (countPhrase(context.said, heard) === 0) return no('not in what was said');

  const known = vocabularyTerm(meant, context.vocabulary);
  const fix: Fix = { heard, meant, known, ...changedParts(heardTokens, meantTokens) };
  const replacesNothing = fix.heardMiddle.tokens.length === 0;
  const writesNothing = fix.meantMiddle.tokens.length === 0;
  if (replacesNothing && writesNothing) {
    return meant.trim() === known && heard.trim() !== known
      ? yes('the known spelling')
      : no('only the case changed');
  }
  if (replacesNothing) return no('adds words and replaces none');
  if (writesNothing) return no('only deletes words');
  if (vocabularyTerm(fix.heardMiddle.text, context.vocabulary)) {
    return no('what was heard is already a term this speaker uses');
  }
  return weighEvidence(fix, context);
}
