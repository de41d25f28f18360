// Takes the hesitations, discourse fillers and accidental repeats out of a raw transcript.
import { opensSentence } from '../../../../shared/text/sentences.ts';
import { closeUpMarks, wordBefore } from '../../../../shared/text/spacing.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { isOtherLatinLanguage } from '../language/other-latin.ts';
import {
  collapseArabicRepeats,
  collapseRepeatedRuns,
  collapseRepeatedWords,
  isNumberWord,
} from './repeats.ts';

const SOUND = '(?:uhhuh|u[hm]+|er+m*|ah+|oh+m+|hm+|mm+|mhm+|oo+h+|eh)';
const OWN_WORD_START = String.raw`(?<![\p{L}\p{N}_'’/@-]|\w\.)`;
const OWN_WORD_END = String.raw`(?![\p{L}\p{N}_/@]|['’.-]\w)`;
const HESITATIONS = new RegExp(
  String.raw`${OWN_WORD_START}(${SOUND}(?:-(?:${SOUND}|huh))?)${OWN_WORD_END}(?:([.?!…]+)|,)?(\s*)`,
  'giu',
);
const ARABIC_HESITATIONS = /(?<![^\s،,.?؟!])(?:[اأإ]م{2,}|م{3,}|آ{2,}|ا{3,})(?![^\s،,.?؟!])[،,]?/g;

const SENTENCE_START = String.raw`(^|\n|[.?!]\s+)`;
const OPENER = anyOf('so, okay, ok, right, well, now, anyway, you know, i mean, like');
const ASIDE = anyOf('you know, i mean, like, right, okay, ok, well, sort of, kind of');
const TAG = anyOf('you know, i mean, right, okay, ok, you know what i mean');
/** "You're coming, right?" would be no question without it. */
const QUESTION_TAG = String.raw`(?:right|okay|ok) *\?`;
const EMPTY_SENTENCE = anyOf('you know, i mean, okay, ok, right, yeah');

/** Only punctuation tells a filler from the same word meant: "I was, like, tired", but "I like it". */
const DISCOURSE_FILLERS: readonly (readonly [RegExp, string])[] = [
  [new RegExp(`${SENTENCE_START}${OPENER} *, *`, 'gi'), '$1'],
  [new RegExp(`, *${ASIDE} *, *`, 'gi'), ' '],
  [new RegExp(`, *(?!${QUESTION_TAG})${TAG} *(?=[.?!]|$)`, 'gi'), ''],
  [new RegExp(String.raw`${SENTENCE_START}${EMPTY_SENTENCE} *[.?!]+\s*`, 'gi'), '$1'],
];

/** Not after "a.m.", "U.S." or "Mr.", and not the "i" of "iPhone". */
const ABBREVIATION = String.raw`(?:[A-Za-z]\.[A-Za-z]|etc|vs|approx|Mrs?|Ms|Dr|Prof|Jr|Sr|Inc|Ltd|Co|Corp)`;
const SENTENCE_INITIAL = new RegExp(String.raw`(^|(?<!\b${ABBREVIATION})[.?!]\s+)([a-z])(?![A-Z])`, 'g');

/** "Nice day, um?" keeps no comma. */
const COMMA_BEFORE_STOP = /,\s*(?=[.?!…](?!\w))/g;

/** Millimetres and ohms after a number, the emergency room, "to err is human", and "Nice day, eh?" */
function isRealWord(sound: string, before: string, after: string): boolean {
  if (/^err$/i.test(sound)) return before === 'to' || after.startsWith(' on the side');
  if (/^eh$/i.test(sound)) return after.startsWith('?');
  return sound === 'ER' || (/^(?:mm|ohm)$/i.test(sound) && isNumberWord(before));
}

function removeHesitations(text: string): string {
  const spoken = text.replace(
    HESITATIONS,
    (said, sound: string, stop: string | undefined, gap: string, offset: number) => {
      if (isRealWord(sound, wordBefore(text, offset), text.slice(offset + sound.length))) return said;
      // The stop stays when it ends more than the hesitation.
      return stop && !opensSentence(text, offset) ? stop + gap : '';
    },
  );
  return spoken === text ? text : spoken.replace(COMMA_BEFORE_STOP, '');
}

function removeArabicHesitations(text: string): string {
  return text.replace(ARABIC_HESITATIONS, (_, offset: number) =>
    /\S/.test(text.charAt(offset - 1)) ? ' ' : '',
  );
}

/** Twice over, because taking one filler out can bring the next to the start of its sentence. */
function removeDiscourseFillers(text: string): string {
  return [...DISCOURSE_FILLERS, ...DISCOURSE_FILLERS].reduce(
    (result, [filler, replacement]) => result.replace(filler, replacement),
    text,
  );
}

/** `asWritten` adds no capital and leaves the spaces before marks: "git add ." */
export function removeFillers(transcript: string, language?: string, asWritten = false): string {
  const english = !isOtherLatinLanguage(language);
  let text = english ? removeHesitations(transcript) : transcript;
  text = collapseArabicRepeats(removeArabicHesitations(text));
  text = collapseRepeatedRuns(text).text;
  if (english) text = collapseRepeatedWords(removeDiscourseFillers(text));
  text = text.trim().replace(/\s{2,}/g, ' ');
  if (asWritten) return text;
  return closeUpMarks(
    text.replace(SENTENCE_INITIAL, (_, before: string, letter: string) => before + letter.toUpperCase()),
  );
}
