// Whether a word of the answer is the word that was said: respelled, put into another form, or heard better.
import { lazy } from '../../../../../shared/basics/lazy.ts';
import { hasArabic, normalizeArabic, withoutArticle } from '../../../../../shared/language/arabic.ts';
import { isOrdinaryArabic } from '../../../../language/text/words/arabic-words.ts';
import { isCommonWord } from '../../../../language/text/words/common-words.ts';
import { frequencyRank } from '../../../../language/text/words/frequency.ts';
import { isName } from '../../../../language/text/words/names.ts';
import { boundedDistance, soundKey } from '../../../../language/text/words/phonetics.ts';
import { soundSkeleton } from '../likeness.ts';
import type { Unit } from './units.ts';
import { stemOf } from './word-forms.ts';

/** A recogniser writes the one for the other. */
const NUMBERS_BY_SOUND = new Map([
  ['to', '2'],
  ['too', '2'],
  ['for', '4'],
  ['won', '1'],
  ['ate', '8'],
]);

/** Words too short to be told by their sounds. */
const SHORT_HOMOPHONES = ['to too', 'of off', 'by buy bye'].map((words) => words.split(' '));

/** Learners take the one for the other: "we was waiting since two hours", "he said me" */
const MIXED_UP = ['since for', 'was been', 'were been', 'say tell', 'said told'].map((words) =>
  words.split(' '),
);

/** Letters that sound much the same in an unstressed syllable. */
const SAME_VOWELS = ['ae', 'ei', 'iy', 'ou'];
const LONG_VOWELS: readonly (readonly [RegExp, string])[] = [
  [/(?<=[^aeiou])le$/, 'el'],
  [/(?<=\w\w)e$/, ''],
  [/^y(?=[aeiou])/, ''],
  [/ea|ee|ie|ei|ey/g, 'i'],
  [/a[iy]/g, 'e'],
  [/o[uow]|u[ei]|ew/g, 'u'],
  [/oa|au|aw/g, 'o'],
];

/** How many letters a slip may change. */
const SLIP_SHARE = 0.34;
/** "Meting" is this much rarer than "meeting", so it is a slip although it is a word. */
const MUCH_RARER = 40;
/** Shorter words have too little to be told by. */
const SHORTEST = 3;

/** "Weight" is heard for "wait", and "weigh" for "way". */
const asHeard = (word: string) => word.replace(/(?<!^h|sl)eigh/, 'ay');

function vowelsOf(word: string): string {
  return LONG_VOWELS.reduce((text, [spelling, sound]) => text.replace(spelling, sound), word).replace(
    /[^aeiouy]/g,
    '',
  );
}

/** "Sara" and "Sarah", "their" and "there", but not "Mona" and "Mina" */
function haveSameVowels(said: string, answer: string): boolean {
  const [first, second] = [vowelsOf(asHeard(said)), vowelsOf(asHeard(answer))];
  const isNear = (letter: string, at: number) =>
    letter === second[at] ||
    SAME_VOWELS.some((same) => same.includes(letter) && same.includes(second[at] ?? ' '));
  return first.length === second.length && [...first].every(isNear);
}

/** Letters that are pronounced or typed for one another. */
const ARABIC_FOLDS: readonly (readonly [RegExp, string])[] = [
  // «هاذا», «لاكن», «الرحمان»: an alef that is said and not written
  [/(?<=^[هل])ا(?=ذ|كن)|(?<=رحم)ا(?=ن)/g, ''],
  // «ارجوا» for «أرجو»: the alef is silent.
  [/(?<=\p{L}{2})وا$/u, 'و'],
  // «الطلاب يذهب» for «يذهبون», «أمهم» for «أمهن»
  [/(?<=\p{L}{2})هن$/u, 'هم'],
  [/(?<=\p{L}{3})(?:[وي]ن|ات|(?<!ا)ن)$/u, ''],
  [/ث/g, 'ت'],
  [/[ذضظ]/g, 'د'],
  [/ص/g, 'س'],
  [/ط/g, 'ت'],
  [/ق/g, 'ك'],
  [/ء/g, ''],
];
/** A letter or two make no other word of it. */
const LONG_WORD = 6;

/** The «و» of this name is silent, and tells it from «عمر». */
const AMR = 'عمرو';

function arabicForm(word: string): string {
  if (word === AMR) return word;
  const folded = ARABIC_FOLDS.reduce((text, [letters, plain]) => text.replace(letters, plain), word);
  const bare = withoutArticle(folded.replace(/^[وف](?=\p{L}{3})/u, ''));
  return bare.replace(/(?<=\p{L}{2})[اويه]$/u, '');
}

/** The first letters say who does it, and the last whose it is: «هتروح» and «هنروح», «كتابك» and «كتابه». */
function isArabicSlip(said: string, answer: string): boolean {
  if (Math.min(said.length, answer.length) < LONG_WORD) return false;
  return (
    said.slice(0, 2) === answer.slice(0, 2) &&
    said.at(-1) === answer.at(-1) &&
    boundedDistance(said, answer, 1) >= 0
  );
}

const LATIN_LETTERS = new Map(
  Object.entries({
    ب: 'b',
    ت: 't',
    ث: 's',
    ج: 'g',
    خ: 'k',
    د: 'd',
    ذ: 'z',
    ر: 'r',
    ز: 'z',
    س: 's',
    ش: 'sh',
    ص: 's',
    ض: 'd',
    ط: 't',
    ظ: 'z',
    غ: 'g',
    ف: 'f',
    ق: 'k',
    ك: 'k',
    ل: 'l',
    م: 'm',
    ن: 'n',
  }),
);

function inLatinLetters(word: string): string {
  return [...withoutArticle(word)].map((letter) => LATIN_LETTERS.get(letter) ?? '').join('');
}

/** What a word is compared by. Most words have an equal, and need none of it. */
class Forms {
  readonly key: string;
  readonly isArabic: boolean;
  constructor(key: string) {
    this.key = key;
    this.isArabic = hasArabic(key);
  }
  readonly isCommon = lazy(() => isCommonWord(this.key));
  /** Arabic words may well begin with a letter twice: «تتابع» is not «تابع». */
  readonly withoutRepeats = lazy(() => withoutArticle(this.key).replace(/(?<!^)(\p{L})\1+/gu, '$1'));
  readonly sound = lazy(() => soundKey(asHeard(this.key)));
  readonly skeleton = lazy(() => soundSkeleton(this.isArabic ? inLatinLetters(this.key) : this.key));
  readonly stem = lazy(() => (this.isArabic ? arabicForm(this.key) : stemOf(this.key)));
}

const FEWEST_SOUNDS = 4;

const statesFact = ({ negates, isDate, digits }: Unit) => negates || isDate || digits !== '';
/** Days and numbers are compared by their values, and so have other keys. */
const spellingOf = ({ key, isDate, digits, letters }: Unit) =>
  isDate || digits ? normalizeArabic(letters) : key;

/** Those of a name: an "A10" is no misspelt "A100". */
const figuresIn = ({ key }: Unit) => key.replace(/\D/g, '');

/** Compares words, and remembers their forms for as long as one answer takes. */
export class Likeness {
  readonly #forms = new Map<string, Forms>();
  readonly #isTyped: boolean;

  /** Of typed text, what is no word was misspelt. Of speech, it may be a name: "sven" is not "seven". */
  constructor(isTyped: boolean) {
    this.#isTyped = isTyped;
  }

  #formsOf(key: string): Forms {
    const forms = this.#forms.get(key) ?? new Forms(key);
    this.#forms.set(key, forms);
    return forms;
  }

  isAlike(said: Unit, answer: Unit): boolean {
    if (said.key === answer.key || this.#wasTypedTwice(said, answer)) return true;
    if (statesFact(answer) && this.#isMisspelt(said, spellingOf(answer), answer.isDate)) return true;
    if (said.negates !== answer.negates || said.isDate || answer.isDate) return false;
    if (said.digits || answer.digits) return !said.digits && NUMBERS_BY_SOUND.get(said.key) === answer.digits;
    if (figuresIn(said) !== figuresIn(answer)) return false;
    const [one, other] = [this.#formsOf(said.key), this.#formsOf(answer.key)];
    if (MIXED_UP.some((words) => words.includes(said.key) && words.includes(answer.key))) return true;
    // «ايرور» and "error"
    if (one.isArabic !== other.isArabic) return one.skeleton() !== '' && one.skeleton() === other.skeleton();
    if (one.stem() === other.stem()) return true;
    if (one.isArabic) return isArabicSlip(withoutArticle(said.key), withoutArticle(answer.key));
    if (Math.min(said.key.length, answer.key.length) < SHORTEST) {
      return SHORT_HOMOPHONES.some((words) => words.includes(said.key) && words.includes(answer.key));
    }
    return (
      (one.sound() === other.sound() && haveSameVowels(said.key, answer.key)) ||
      isSlip(one, other, answer.isName)
    );
  }

  /**
   * «الباكرر»: a letter too many makes no other word, unless there is one. Of «حدد», too little would be left. Nobody says a
   * letter twice: «سنقرر» is not «سنقر».
   */
  #wasTypedTwice(said: Unit, answer: Unit): boolean {
    const meant = spellingOf(answer);
    if (!this.#isTyped || said.key.length <= meant.length || meant.length < SHORTEST) return false;
    const [one, other] = [this.#formsOf(said.key), this.#formsOf(meant)];
    const letters = other.withoutRepeats();
    if (letters.length < SHORTEST || one.withoutRepeats() !== letters) return false;
    return !(one.isArabic ? isOrdinaryArabic(said.letters) : one.isCommon());
  }

  /** "Wensday", "dosent": what is no word states no fact that could be lost. */
  #isMisspelt(said: Unit, meant: string, isDate: boolean): boolean {
    if (!this.#isTyped || statesFact(said) || said.key.length < SHORTEST) return false;
    // Days have capitals too, so that only its length tells "Wensday" from "Frida".
    const mayBeName = isDate ? said.key.length < LONG_WORD : said.isName;
    const [one, other] = [this.#formsOf(said.key), this.#formsOf(meant)];
    if (mayBeName || one.isArabic || one.isCommon() || isName(said.key)) return false;
    return isSlip(one, other, false);
  }

  /** "Work" and "worked", which depend on the words around them, and not "regads" and "regards" */
  isOtherForm(said: Unit, answer: Unit): boolean {
    return said.key !== answer.key && this.#formsOf(said.key).stem() === this.#formsOf(answer.key).stem();
  }

  /** "A lot" for "alot", "Kubernetes" for "cooper netties" */
  areOneWord(parts: readonly Unit[], whole: Unit): boolean {
    // "Its" for "it's", "your" for "you're"
    const isContraction = parts[0]?.end === parts.at(-1)?.end;
    if (isContraction && this.#isMisspelt(whole, parts[0]?.letters ?? '', false)) return true;
    // "B twelve" and "B12"
    const isCode = /\d/.test(whole.key) && parts.map(({ key }) => key).join('') === whole.key;
    if (isCode && !whole.digits) return true;
    if (whole.digits || whole.negates || parts.some(({ digits, negates }) => digits || negates)) return false;
    const joined = isContraction
      ? (parts[0]?.letters ?? '')
      : parts.map(({ key }) => key.replace('ء', '')).join('');
    // «قال لي» for «قالي», «إن شاء الله» for «انشالله»
    if (joined === whole.key || (joined.length > SHORTEST && boundedDistance(joined, whole.key, 1) >= 0))
      return true;
    // "They're" for "their"
    if (isContraction && soundKey(joined) === this.#formsOf(whole.key).sound()) return true;
    const sound = this.#formsOf(whole.key).skeleton();
    return (
      sound.length >= FEWEST_SOUNDS &&
      sound === parts.map(({ key }) => this.#formsOf(key).skeleton()).join('')
    );
  }
}

/** "Regads" and "regards", but not "Nadia" and "Nadine": only an ordinary word is what a slip was meant to be. */
function isSlip(said: Forms, answer: Forms, isName: boolean): boolean {
  const longer = Math.max(said.key.length, answer.key.length);
  const most = said.isCommon() ? 1 : Math.max(1, Math.floor(SLIP_SHARE * longer));
  if (isName || Math.abs(said.key.length - answer.key.length) > most || !answer.isCommon()) return false;
  if (boundedDistance(said.key, answer.key, most) < 0) return false;
  const letters = ({ key }: Forms) => [...key].toSorted().join('');
  return (
    !said.isCommon() ||
    letters(said) === letters(answer) ||
    frequencyRank(said.key) > MUCH_RARER * frequencyRank(answer.key)
  );
}
