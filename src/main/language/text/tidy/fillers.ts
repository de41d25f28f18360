// Takes the hesitations, discourse fillers and accidental repeats out of a raw transcript.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { opensSentence } from '../../../../shared/text/sentences.ts';
import { closeUpMarks, wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, anyPhrase } from '../../../../shared/text/word-sets.ts';
import { isOtherLatinLanguage } from '../language/other-latin.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { carryOutCorrections } from './corrections/corrections.ts';
import {
  collapseArabicRepeats,
  collapseRepeatedRuns,
  collapseRepeatedWords,
  isNumberWord,
  isStutter,
} from './repeats.ts';

const SOUND = '(?:uhhuh|u[hm]+|er+m*|ah+|oh+m+|hm+|mm+|mhm+|oo+h+|eh)';
const ARABIC_SOUND = '(?:[اأإ]م{2,}|م{3,}|آ{2,}|[اأ]{3,})';
/** Somebody who quotes a sound means it. */
const OWN_WORD_START = String.raw`(?<![\p{L}\p{N}_'’/@"“«-]|\w\.)`;
const OWN_WORD_END = String.raw`(?![\p{L}\p{N}_/@"”»]|['’.-]\w)`;
const HESITATIONS = new RegExp(
  String.raw`${OWN_WORD_START}(${SOUND}(?:-${SOUND}|[ -](?:huh|oh)\b)?)${OWN_WORD_END}(?:([.?!…]+)|(,))?(\s*)`,
  'giu',
);
/** "In, um, in Cairo": the hesitation shows that the word was begun again. */
const BEGUN_AGAIN = new RegExp(
  String.raw`${OWN_WORD_START}(\p{L}+)[,،]?\s+(?:${SOUND}|${ARABIC_SOUND})[,،]?\s+(?=\1(?![\p{L}\p{N}'’]))`,
  'giu',
);
/** Most texts need no further look. */
const HESITATES = new RegExp(`(?<!\\p{L})(?:${SOUND}|${ARABIC_SOUND})(?!\\p{L})`, 'iu');
const SPOKEN_WORD = String.raw`\p{L}+(?:['’]\p{L}+)?`;
/** "She wrote to, um, wrote to the bank" */
const RUN_BEGUN_AGAIN = new RegExp(
  String.raw`${OWN_WORD_START}(${SPOKEN_WORD}(?:\s+${SPOKEN_WORD}){1,3})[,،]?\s+(?:${SOUND}|${ARABIC_SOUND})[,،]?\s+` +
    String.raw`(?=\1(?![\p{L}\p{N}'’]))`,
  'giu',
);
/** Stands for a hesitation between two commas, which go with it: "I'll be, uh, late". */
const BETWEEN_COMMAS = '\uFFFF';
const CUT_WITH_ITS_COMMA = /,\s*\uFFFF[\s\uFFFF]*/g;
/** "And, um, we eat on the way" */
const JOINT = /\b(?:and|but|or|so|that),\s*$/i;
const LONGEST_JOINT = 8;
const LONGEST_BEGUN_AGAIN = 20;
/** "Dear Ms. Lindqvist, um, thank you" */
const AFTER_GREETING = /(?:^|\n)(?:dear|hi|hello|hey)\b[^,!?\n]*,\s*$/i;
const LONGEST_GREETING = 60;
/** What says "yes", "I see" or "who cares" when a sentence opens with it. */
const ANSWER = /^(?:uh[ -]?huh|m+-?hm+|ah+|oo+h+|eh)$/i;

/** Two letters "م" are also the end of "أمم", nations: "أمم كثيرة سبقتنا". */
const ARABIC_HESITATIONS =
  /(?<![^\s،,.?؟!])(?:[اأإ]م{3,}|م{3,}|آ{2,}|[اأ]{3,}|(?:(?<=(?:^|[.?؟!])\s*)[اأإ]مم(?! (?!ال)\S+ة\s)|[اأإ]مم(?=[،,])))(?![^\s،,.?؟!])[،,]?/g;
/** "تناول المريض، آآآ، قرصين", but "وصلت، آآآ، بس ملقتكش" keeps a comma. */
const SET_OFF_IN_ARABIC = new RegExp(
  String.raw`[،,]\s*${ARABIC_SOUND}[،,]\s*(?!(?:بس|لكن|ثم|يعني|لا|[أا]نا|[إا]حنا|هو|هي|هم)\s|[وف])`,
  'g',
);

/**
 * Only the commas around them tell these from the same words meant: "I was, like, tired", but "I like it".
 */
const FILLER = anyOf('you know, like');
const TAG = anyOf('you know, you know what i mean');
const SENTENCE_START = String.raw`(^|\n|[.?!]\s+)`;
const DISCOURSE_FILLERS: readonly (readonly [RegExp, string])[] = [
  [new RegExp(`${SENTENCE_START}${FILLER} *, *`, 'gi'), '$1'],
  [new RegExp(`, *${FILLER} *(?=, *${anyPhrase(SUBJECT_PRONOUNS)}\\b)`, 'gi'), ''],
];
const FILLER_BETWEEN_COMMAS = new RegExp(`, *(${FILLER}) *, *`, 'gi');
const CLOSING_TAG = new RegExp(`, *${TAG} *(?=[.?!]|$)`, 'gi');

/** Not after "a.m.", "Ph.D.", "6 ft." or "Mr.", and not the "i" of "iPhone" or an address. */
const ABBREVIATION = String.raw`(?:[A-Za-z]{1,2}\.[A-Za-z]{1,2}|\d\s?[a-z]{2,3}|etc|vs|approx|Mrs?|Ms|Dr|Prof|Jr|Sr|Inc|Ltd|Co|Corp)`;
const SENTENCE_INITIAL = new RegExp(
  String.raw`(^|(?<!\b${ABBREVIATION})[.?!]\s+)([a-z])(?![A-Z]|[a-z]*:\/\/|ww\.)`,
  'g',
);

/** "Nice day, um?" keeps no comma. */
const COMMA_BEFORE_STOP = /,\s*(?=[.?!…](?!\w))/g;

/** Millimetres and ohms after a number, abbreviations such as the ER, "to err is human", "Nice day, eh?" and "Um Ahmed" */
function isRealWord(sound: string, before: string, after: string): boolean {
  // "Er is the German word for he."
  if (/^ (?:is|was|means)\b[^.?!]{1,80}[.!]/.test(after)) return true;
  if (/^(?:[A-Z]{2,}|[Uu]h[ -]oh)$/.test(sound)) return true;
  // "He says um before every answer", "open your mouth and say ah"
  if (
    /^sa(?:y(?:s|ing)?|id)$/.test(before) &&
    /^(?: (?:before|after|when|every|far|way|a lot|too|twice)\b|[.?!]|$)/.test(after)
  )
    return true;
  // "He gave an um and an ah"
  if (/^an?$/.test(before) && /^(?: (?:and|or)\b|[.?!])/.test(after)) return true;
  if (/^err$/i.test(sound)) return before === 'to' || after.startsWith(' on ');
  if (/^eh$/i.test(sound)) return after.startsWith('?');
  if (/^um+$/i.test(sound)) return /^ (?!I\b)\p{Lu}/u.test(after);
  return /^(?:mm|ohm)$/i.test(sound) && isNumberWord(before);
}

function removeHesitations(transcript: string): string {
  if (!HESITATES.test(transcript)) return transcript;
  const text = transcript
    .replace(RUN_BEGUN_AGAIN, '')
    .replace(BEGUN_AGAIN, (said, word: string) => (isStutter(word) || hasArabic(word) ? '' : said));
  const spoken = text.replace(
    HESITATIONS,
    (said, sound: string, stop: string | undefined, comma: string | undefined, gap: string, at: number) => {
      const opens = opensSentence(text, at);
      const isMeant = isRealWord(sound, wordBefore(text, at), text.slice(at + sound.length));
      if (isMeant || (opens && ANSWER.test(sound))) return said;
      // The stop stays when it ends more than the hesitation.
      if (stop) return opens ? '' : stop + gap;
      const before = text.slice(Math.max(0, at - LONGEST_JOINT), at);
      if (!comma || !/,\s*$/.test(before)) return '';
      // "When I got there, um, he had left" keeps one, and so does "in the login, uh, in the logout".
      const next = wordAfter(text, at + said.length);
      const isSaidAgain = splitWords(text.slice(Math.max(0, at - LONGEST_BEGUN_AGAIN), at)).includes(next);
      const opensClause =
        isSaidAgain ||
        SUBJECT_PRONOUNS.has(next) ||
        AFTER_GREETING.test(text.slice(Math.max(0, at - LONGEST_GREETING), at));
      return opensClause && !JOINT.test(before) ? '' : BETWEEN_COMMAS;
    },
  );
  if (spoken === text) return text;
  return spoken
    .replace(CUT_WITH_ITS_COMMA, ' ')
    .replaceAll(BETWEEN_COMMAS, '')
    .replace(COMMA_BEFORE_STOP, '');
}

function removeArabicHesitations(text: string): string {
  return text
    .replace(SET_OFF_IN_ARABIC, ' ')
    .replace(ARABIC_HESITATIONS, (_, offset: number) => (/\S/.test(text.charAt(offset - 1)) ? ' ' : ''));
}

/** "She, like, forgot" and "do you, like, want to come", but not "can I get you, like, beer" */
function leavesSubject(text: string, end: number): boolean {
  const last = wordBefore(text, end);
  const verb = wordBefore(text, text.slice(0, end).trimEnd().length - last.length);
  return SUBJECT_PRONOUNS.has(last) && (!/^(?:you|it)$/.test(last) || hasClass(verb, CLASS.AUX));
}

/** "I was, like, tired" and "it took, like, three hours", but not "what do you mean, like, forever?" */
function isPause(text: string, start: number, end: number): boolean {
  const next = wordAfter(text, end);
  return (
    leavesSubject(text, start) ||
    hasClass(wordBefore(text, start), CLASS.AUX | CLASS.PREP | CLASS.CONJ | CLASS.DET) ||
    hasClass(next, CLASS.DET | CLASS.ADV) ||
    isNumberWord(next)
  );
}

/** Twice over, because taking one filler out can bring the next to the start of its sentence. */
function removeDiscourseFillers(text: string): string {
  return [...DISCOURSE_FILLERS, ...DISCOURSE_FILLERS]
    .reduce((result, [filler, replacement]) => result.replace(filler, replacement), text)
    .replace(FILLER_BETWEEN_COMMAS, (said, filler: string, at: number, whole: string) =>
      /^you/i.test(filler) || isPause(whole, at, at + said.length) ? ' ' : said,
    );
}

/** `asWritten` adds no capital and leaves the spaces before marks: "git add ." */
export function removeFillers(transcript: string, language?: string, asWritten = false): string {
  const english = !isOtherLatinLanguage(language);
  let text = english ? removeHesitations(transcript) : transcript;
  text = collapseArabicRepeats(removeArabicHesitations(text));
  text = collapseRepeatedRuns(text).text;
  if (english && !asWritten) text = carryOutCorrections(text);
  if (english) {
    const fluent = removeDiscourseFillers(text);
    // "I like you, you know" means it. Beside other fillers it is one more.
    const hesitates = fluent !== text || text.length < transcript.length;
    text = collapseRepeatedWords(hesitates ? fluent.replace(CLOSING_TAG, '') : fluent);
  }
  text = text.trim().replace(/\s{2,}/g, ' ');
  if (asWritten) return text;
  return closeUpMarks(
    text.replace(SENTENCE_INITIAL, (_, before: string, letter: string) => before + letter.toUpperCase()),
  );
}
