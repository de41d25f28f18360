// Takes out of a raw transcript what the speaker would have struck out: hesitations, fillers and what was begun again.
// A hesitation is known by its sound, and a filler by standing between two marks without saying anything.
import { opensSentence } from '../../../../shared/text/sentences.ts';
import { closeUpMarks, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { symbolNamed } from '../format/punctuation-names.ts';
import { isOtherLatinLanguage } from '../language/other-latin.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { ENDS_SENTENCE, wantsComma, type Stretch } from './commas.ts';
import { carryOutCorrections } from './corrections/corrections.ts';
import { collapseRepeatedRuns, isNumberWord, withoutStammers } from './repeats.ts';

const SOUND = '(?:uhhuh|u[hm]+|er+m*|ah+|oh+m+|hm+|mm+|mhm+|oo+h+|ehm*)';
const ARABIC_SOUND = '(?:[اأإ]م{2,}|م{3,}|آ{2,}|[اأ]{2,})';
/** Somebody who quotes a sound means it. */
const OWN_WORD_START = String.raw`(?<![\p{L}\p{N}_'’/@"“«-]|\w\.)`;
const OWN_WORD_END = String.raw`(?![\p{L}\p{N}_/@"”»]|['’.-]\w)`;
/** "We leave uh, tomorrow", "Uh— I think so" */
const ITS_MARK = String.raw`(?:(?<=[^\s,.?!] \S+),|\s*[—–]|\s+-(?=\s))?`;
const HESITATIONS = new RegExp(
  String.raw`${OWN_WORD_START}(${SOUND}(?:-${SOUND}|[ -](?:huh|oh)\b)?)${OWN_WORD_END}${ITS_MARK}`,
  'giu',
);
/** Most texts need no further look. */
const HESITATES = new RegExp(`(?<!\\p{L})(?:${SOUND}|${ARABIC_SOUND})(?!\\p{L})`, 'iu');
/** "She wrote to, um, wrote to the bank": the hesitation shows that the words were begun again. */
const SPOKEN_WORD = String.raw`[\p{L}\p{M}]+(?:['’]\p{L}+)?`;
const BEGUN_AGAIN = new RegExp(
  String.raw`${OWN_WORD_START}(${SPOKEN_WORD}(?:\s+${SPOKEN_WORD}){0,3})[,،]?\s+(?:${SOUND}|${ARABIC_SOUND})[,،]?\s+` +
    String.raw`(?=\1(?![\p{L}\p{N}'’]))`,
  'giu',
);
/** Said twice in answer or to insist: "no, um, no", "very, um, very" */
const SAID_AGAIN = /^(?:no|yes|yeah|very|so|لا|نعم)$/i;

/** Two letters "م" are also the end of "أمم", nations: "أمم كثيرة سبقتنا". */
const ARABIC_HESITATIONS =
  /(?<![^\s،,.?؟!])(?:[اأإ]م{3,}|م{3,}|آ{2,}|[اأ]{2,}|(?:(?<=(?:^|[.?؟!])\s*)[اأإ]مم(?! (?!ال)\S+ة\s)|[اأإ]مم(?=[،,])))(?![^\s،,.?؟!])(?:(?<=\p{L} \S+)[،,])?/gu;

/** What says nothing between two marks, at each place of a sentence. */
const FILLERS = {
  opening: fillers('so, okay, ok, right, well, now, anyway, you know, i mean, like, يعني'),
  inside: fillers('you know, i mean, like, right, okay, ok, well, sort of, kind of, يعني, اه, آه, أه, ااه'),
  closing: fillers('you know, you know what i mean, i mean, right, okay, ok'),
  alone: fillers('you know, i mean, okay, ok, right'),
};

const QUOTES = /\b(?:sa(?:y|ys|id)|asked|answered|replied|like|goes|went)\s*$/i;
/** "So, okay, we leave", "so, yeah, we leave" */
const GOES_ON = new RegExp(String.raw`${FILLERS.opening.source}|^\s*yeah\s*$`, 'i');
const SIDE = /\b(?:left|straight|turn)\b/i;

function fillers(phrases: string): RegExp {
  const phrase = anyOf(phrases);
  // "So you know", but not "right now" and "well well well"
  return new RegExp(String.raw`^\s*(?:(so|okay|ok|well)\s+(?!\1\b))*${phrase}\s*$`, 'i');
}

/** Not the "i" of "iPhone" or an address. */
const NO_NAME = String.raw`(?![A-Z]|[a-z]*:\/\/|ww\.)`;
/** Not after an ellipsis. */
const SENTENCE_INITIAL = new RegExp(String.raw`(?<=^|(?<!\.)[.?!]\s+)[a-z]${NO_NAME}`, 'g');
const PLAIN_INITIAL = new RegExp(`^[a-z]${NO_NAME}`);

/** Millimetres and ohms after a number, abbreviations such as the ER, "to err is human", "Nice day, eh?" and "Um Ahmed" */
function isRealWord(sound: string, before: string, after: string): boolean {
  // "Er is the German word for he."
  if (/^ (?:is|was|means)\b[^.?!]{1,80}[.!]/.test(after)) return true;
  if (/^(?:[A-Z]{2,}|[Uu]h[ -]oh|[Uu]h[ -]?huh)$/.test(sound)) return true;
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

const MARK = /(?<![,،;؛:.?!؟…])[,،;؛:.?!؟…]+(?=\s|$)\s*|\n\s*/g;

function stretchesOf(text: string): Stretch[] {
  const stretches: Stretch[] = [];
  let start = 0;
  for (const { 0: mark, index } of text.matchAll(MARK)) {
    const end = index + mark.length;
    // "Mr. Adel", "in the U.S. now"
    if (/^\.\s/.test(mark) && end < text.length && !opensSentence(text, end)) continue;
    stretches.push({ words: text.slice(start, index), mark });
    start = end;
  }
  return [...stretches, { words: text.slice(start), mark: '' }];
}

/** Where a stretch stands. */
interface Place {
  /** The last one that stays. */
  before: Stretch | undefined;
  next: Stretch | undefined;
}

type SaysNothing = (stretch: Stretch, place: Place) => boolean;

/** Takes out the stretches that say nothing, and the marks that set them off. */
function strikeOut(text: string, saysNothing: SaysNothing): string {
  const all = stretchesOf(text);
  const kept: Stretch[] = [];
  /** The next one that stays, once it was looked for. */
  let ahead = 0;
  /** "We meet at 3 p.m. So, be on time": the next word takes the capital over. */
  let hasCapital = false;
  for (const [at, stretch] of all.entries()) {
    const before = kept.at(-1);
    const isStruck = (place: number) => saysNothing(all[place] ?? stretch, { before, next: all[place + 1] });
    if (!isStruck(at)) {
      const words = hasCapital ? stretch.words.replace(PLAIN_INITIAL, upperFirst) : stretch.words;
      kept.push({ ...stretch, words });
      hasCapital = false;
      continue;
    }
    // At the start of a sentence it goes with its mark, even a full stop: "Okay. Let's go"
    if (!before || ENDS_SENTENCE.test(before.mark)) {
      hasCapital ||= before !== undefined && /^\p{Lu}/u.test(stretch.words);
      continue;
    }
    if (ahead <= at) {
      ahead = at + 1;
      while (ahead < all.length && isStruck(ahead)) ahead++;
    }
    const next = all[ahead];
    if (ENDS_SENTENCE.test(stretch.mark) || !next) before.mark = stretch.mark;
    else if (!wantsComma(kept, next.words + next.mark + (all[ahead + 1]?.words ?? ''))) before.mark = ' ';
  }
  return kept.length === all.length ? text : kept.map(({ words, mark }) => words + mark).join('');
}

/** Without the sounds, and without the marks around those that stood alone. */
function removeHesitations(transcript: string): string {
  if (!HESITATES.test(transcript)) return transcript;
  const text = transcript.replace(BEGUN_AGAIN, (said, words: string) => (SAID_AGAIN.test(words) ? said : ''));
  const isMeant = (sound: string, at: number) =>
    isRealWord(sound, wordBefore(text, at), text.slice(at + sound.length));
  const quiet = text
    .replace(HESITATIONS, (said, sound: string, at: number) => (isMeant(sound, at) ? said : ''))
    .replace(ARABIC_HESITATIONS, '');
  return quiet === text ? text : strikeOut(quiet, ({ words }) => words.trim() === '');
}

/** "Well, well, look at that", "okay, okay, I get it": said twice it means something. */
const EXCLAIMED = /^\s*(?:well|okay|ok|now|right)\s*$/i;
const isSame = (one: string, other = '') => one.trim().toLowerCase() === other.trim().toLowerCase();

function isFiller({ words, mark }: Stretch, { before, next }: Place): boolean {
  if (EXCLAIMED.test(words) && (isSame(words, before?.words) || isSame(words, next?.words))) return false;
  const opens = !before || ENDS_SENTENCE.test(before.mark);
  const closes = !next || ENDS_SENTENCE.test(mark);
  // "She said, okay", "I was like, okay, let's go"
  if (!opens && QUOTES.test(before.words)) return false;
  // "Turn left, right, then left again"
  if (/\bright\b/i.test(words) && SIDE.test(`${before?.words} ${next?.words}`)) return false;
  // "Is it good? Okay." answers, and "you're coming, right?" and "it's cold, you know?" ask no more than that.
  if (opens && closes) return FILLERS.alone.test(words) && !before?.mark.includes('?') && next !== undefined;
  if (closes) return FILLERS.closing.test(words) && !mark.includes('?');
  const clause = splitWords(next.words);
  // "Well, dot dot dot"
  if (symbolNamed(next.words.trim())) return false;
  // "Okay, so the doctor says it's nothing" opens with both.
  if (opens && /^so$/i.test(clause[0] ?? '') && clause.length > 1) return false;
  if (opens) return FILLERS.opening.test(words) && (clause.length > 1 || GOES_ON.test(next.words));
  // "Like, share and subscribe" is a list.
  if (!FILLERS.inside.test(words) || /^(?:and|or)$/i.test(clause[0] ?? '')) return false;
  // "He's a teacher, I mean, a doctor" and "we should, I mean, we could" put right what was said.
  const startsAnew = SUBJECT_PRONOUNS.has(clause[0]?.toLowerCase().replace(/['’].*/, '') ?? '');
  return !/^\s*i mean\s*$/i.test(words) || (endsOpen(before.words) && !startsAnew);
}

/** "We should, I mean, the whole team" */
function endsOpen(words: string): boolean {
  return hasClass(wordBefore(words, words.length), CLASS.AUX | CLASS.DET | CLASS.PREP | CLASS.CONJ);
}

/** "Tell Priya the, that the lift is fixed": no noun came. */
const ARTICLE_BROKEN_OFF =
  /(?<!\b(?:word|words|article)\s)(?<![\p{L}\p{N}'’-])the, (?=(?:that|this|these|those|an?|my|our|your|his|her|their) \p{L})/gu;

/** «أنا يعني، كنت عايز أسأل»: no clause ends in «يعني» and goes on behind a comma. */
const MEANS_AT_PAUSE = /(?<=\p{L}) (?=يعني[،,])/gu;

/** `asWritten` adds no capital and leaves the spaces before marks: "git add ." */
export function removeFillers(transcript: string, language?: string, asWritten = false): string {
  const english = !isOtherLatinLanguage(language);
  let text = english
    ? removeHesitations(withoutStammers(transcript))
    : transcript.replace(ARABIC_HESITATIONS, '');
  text = collapseRepeatedRuns(text).text;
  if (english && !asWritten) text = carryOutCorrections(text);
  if (english)
    text = collapseRepeatedRuns(
      strikeOut(text.replace(ARTICLE_BROKEN_OFF, '').replace(MEANS_AT_PAUSE, '، '), isFiller),
    ).text;
  text = text.trim().replace(/\s{2,}/g, ' ');
  if (asWritten) return text;
  return closeUpMarks(
    text.replace(SENTENCE_INITIAL, (letter, at: number) =>
      opensSentence(text, at) ? letter.toUpperCase() : letter,
    ),
  );
}
