// Takes out what was said twice in a row by accident. A speaker who begins again says the same words once more, so the
// first copy goes, unless saying them twice means something: a number, a name, a word that insists ("very very"), or
// two clauses that meet ("log in in the morning").
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { hasArabic, wordForMatch } from '../../../../shared/language/arabic.ts';
import { ENGLISH_NUMBERS } from '../../../../shared/language/english-numbers.ts';
import { trailingRun } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { symbolNamed } from '../format/punctuation-names.ts';
import { isCommonWord } from '../words/common-words.ts';
import { CLASS, hasClass, isClosedClass, MODALS, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';

const NUMBER_WORDS: ReadonlySet<string> = new Set([
  ...ENGLISH_NUMBERS.keys(),
  ...ARABIC_NUMBERS.keys(),
  ...wordSet('oh nil hundred thousand double triple صفر'),
]);

/** Calls, greetings, sounds and marks that are said twice, beside all describing words. */
const SAID_TWICE = wordSet(`
  had that did so much many more no yes yeah yep okay ok well please thanks sorry hey hi hello bye ha ho haha la na da
  blah boo boom bang beep knock tick chop hush tut aye win go come run wait stop look night dot slash dash colon star
  لا ايوه ايوا اه بس طيب خلاص يلا نعم اهلا هلا حاضر تمام لازم الان دلوقتي اليوم`);

/** No clause ends in one of these. */
const NEVER_LAST = wordSet(`
  a an the and but or if because we're my your our their its i we he she they
  يعني ال الي عن مع ان انه انها لو عشان علشان لكن او ثم اللي الذي التي بتاع بتاعه بتوع كل`);
/** A clause ends in one of these only where its noun came first: "what are you looking for", "how old he is". */
const STRANDED = wordSet('to at for with from of into is are was were am be');
const NOUN_CAME_FIRST =
  /\b(?:what|who|whom|which|where|when|why|how|\w+ever|all|one|(?:some|any|no)(?:thing|one|body|where))\b[^.?!]*$/i;
/** "The way it is is fine", but not "I think it is is fine" */
const ENDS_IN_RELATIVE = new RegExp(
  String.raw`\b(?!(?:and|but|or|if|because|so|that|think|said)\b)[\w’']+ (?:${[...SUBJECT_PRONOUNS].join('|')})\s*$`,
  'i',
);
/** One clause can end in these and the next begin with them: "pass it on on Monday", "I told you you were right". */
const LAST_AND_FIRST = wordSet(
  'in on by up off out over you it her him what where why how this there انا احنا هو هي ده دي هذا هذه هذي',
);
const OPENS_CLAUSE = wordSet('and but or if because so when و بس لكن');
/** "We're" and "that's", which no clause ends in. "No, I don't, don't worry" says both. */
const SHORT_CLAUSE = /^(?:i|we|you|he|she|it|they|that|there|what|who|here|let)['’](?:m|s|re|ve|ll|d)$/;

/**
 * No Arabic clause ends in one of these, but one can begin with them: «في في البيت أكل؟» asks whether there is food in the
 * house, and «اللي كان كان» lets bygones be bygones.
 */
const ARABIC_INSIDE = wordSet(`
  في من علي الي بين كان كانت كنت كنا كانوا يكون تكون اكون نكون هيكون هتكون بيكون بتكون`);
const OPENS_ARABIC_CLAUSE = wordSet(`
  ما مين ايش وش شو ايه هل اللي الذي التي زي كما مهما كل كم لو اذا ان كان اكيد و بس لكن يعني طيب`);
/** Nobody stops after these when more follows: "أنا كنت أنا كنت عايز أسأل". Alone they may be said twice to insist. */
const ARABIC_MODALS = wordSet(`
  يرجي الرجاء ارجو نرجو عايز عايزه عايزين عاوز عاوزه عاوزين لازم ممكن بدي بدنا ابغي ابغا نبغي ابي نبي ودي نود اود يجب اريد نريد محتاج محتاجه
  حابب حابه راح رح قال قالت قلت بس`);
/** «المريض»: an indefinite noun may be a name, or mean one after the other («صفحة صفحة»). */
const ARABIC_WITH_ARTICLE = /^(?:[وبفك]?ال|لل)\p{L}{3}/u;

const REACH = 80;
const SENTENCE_WORDS = 40;
const OPEN_CLASSES = CLASS.NOUN | CLASS.VERB | CLASS.ADJ | CLASS.ADV;

function matchForm(word: string): string {
  const plain = word.replaceAll('’', "'");
  return /^[a-z0-9']+$/i.test(plain) ? plain.toLowerCase() : wordForMatch(word);
}

function isNumber(form: string): boolean {
  return /\d/.test(form) || NUMBER_WORDS.has(form);
}

export function isNumberWord(word: string): boolean {
  return isNumber(matchForm(word));
}

function lastWord(text: string): string {
  return trailingRun(text.trimEnd(), /[\p{L}\p{M}\p{N}'’]/u);
}

/** Whether the speaker cannot have stopped after the word, so that what follows it begins again. */
function breaksOff(form: string, before: string): boolean {
  if (SHORT_CLAUSE.test(form)) return true;
  const previous = matchForm(lastWord(before));
  if (/^(?:i|we|he|she|they)$/.test(form)) return !hasClass(previous, CLASS.AUX) || previous === 'that';
  if (NEVER_LAST.has(form)) return true;
  if (STRANDED.has(form)) return !NOUN_CAME_FIRST.test(before) && !ENDS_IN_RELATIVE.test(before);
  if (/^كنتا?$/.test(form) && previous === '') return true;
  return ARABIC_INSIDE.has(form) && previous !== '' && !OPENS_ARABIC_CLAUSE.has(previous);
}

function isArabicStutter(word: string, form: string): boolean {
  return ARABIC_MODALS.has(form) || (ARABIC_WITH_ARTICLE.test(form) && !word.endsWith('الله'));
}

/**
 * Whether a word that was said twice in a row was meant once. `word` is the second copy as written, and `text` what was
 * said before both.
 */
export function isStutter(word: string, text = ''): boolean {
  const form = matchForm(word);
  const before = text.slice(-REACH);
  // "That that would help", but "I think that that would help"
  if (form === 'that' && before.trim() === '') return true;
  if (isNumber(form) || SAID_TWICE.has(form)) return false;
  // «أحمد علي علي» is a name.
  if (word !== 'علي' && breaksOff(form, before)) return true;
  const previous = matchForm(lastWord(before));
  if (LAST_AND_FIRST.has(form)) return previous === '' || OPENS_CLAUSE.has(previous);
  if (hasArabic(word)) return isArabicStutter(word, form);
  // "Duran Duran", and "those who can can help"
  if (STRANDED.has(form) || /^\p{Lu}/u.test(word) || word.length === 1) return false;
  if (hasClass(form, CLASS.AUX)) return !NOUN_CAME_FIRST.test(before);
  // "It was very very late", but not "I just just called"
  if (hasClass(form, CLASS.ADV)) return /^(?:just|also|still|already|almost|nearly|only|even)$/.test(form);
  // "The plan plan", but not "a tuk tuk" and "what happened happened"
  return (
    isCommonWord(form) && !hasClass(previous, CLASS.WH) && (form.endsWith('ed') || !canBeAdjective(form))
  );
}

const STAMMER = /(?<![\p{L}\p{N}'’-])([\p{L}'’]{1,5})-(?:\1-)*(?=(\1[\p{L}'’]*)(?![\p{L}\p{N}-]))/giu;

/** "I-I don't know", "W-what?", but "so-so", "bye-bye" and "t-test" */
export function withoutStammers(text: string): string {
  return text.replace(STAMMER, (said, begun: string, word: string) => {
    const isWhole = begun.length === word.length;
    return isClosedClass(word) && !(isWhole && SAID_TWICE.has(matchForm(word))) ? '' : said;
  });
}

const ENDS_WITH_MARK = /[^\p{L}\p{N}\p{M}'’]$/u;
const ENDS_SENTENCE = /[.?!؟…:;]["”’)]*$/;
const TRAILING_MARKS = /(?<![^\p{L}\p{N}\p{M}])[^\p{L}\p{N}\p{M}]*$/u;

interface Word {
  text: string;
  form: string;
  /** Two of these make a run that nobody says twice by chance. */
  isTelling: boolean;
}

function readWord(text: string): Word {
  const bare = text.replace(TRAILING_MARKS, '');
  const form = matchForm(bare);
  return { text, form, isTelling: /\p{L}{3}/u.test(form) && !NUMBER_WORDS.has(form) };
}

function endsWithMark(word: Word | undefined): boolean {
  return ENDS_WITH_MARK.test(word?.text ?? '');
}

/** Two copies of a run of words, the second right behind the first. */
interface Copies {
  words: readonly Word[];
  start: number;
  length: number;
}

/** So many words before a place tell what may stand there. */
const SEEN_BEFORE = 16;

function textBefore({ words }: Copies, end: number): string {
  let from = end;
  while (from > Math.max(0, end - SEEN_BEFORE) && !ENDS_SENTENCE.test(words[from - 1]?.text ?? '')) from--;
  return words
    .slice(from, end)
    .map(({ text }) => text)
    .join(' ');
}

/** "K A A T" and "plan A A": letters are being read out, while "I I think" is a stutter. */
function isSpelling({ words, start, length }: Copies): boolean {
  const near = words.slice(Math.max(0, start - 1), start + 2 * length + 1);
  return (
    near.filter(({ text, form }) => /^[a-z]$/.test(form) && form !== 'i' && /^(?!I)\p{Lu}/u.test(text))
      .length > 1
  );
}

/** "As soon as I can I can start", "what I do you can do": there a clause ends in what is otherwise its beginning. */
const BEFORE_WHOLE = /\b(?:what|all|as|if|how|when|where|who|whether|because)\b[^.?!]*$/i;
const isSubject = (form: string) => SUBJECT_PRONOUNS.has(form) || /^(?:there|this|that)$/.test(form);

/** "Can you, can you bring it", "we should, we should wait", "the, the test": more had to follow the first copy. */
function isBegunAgain(copies: Copies, opens: boolean): boolean {
  const { words, start, length } = copies;
  const [first = '', last = ''] = [words[start]?.form, words[start + length - 1]?.form];
  if (ARABIC_MODALS.has(last)) return true;
  if (length === 1)
    return (opens && OPENS_UNFINISHED.test(last)) || breaksOff(last, textBefore(copies, start));
  // "Is there, is there any milk?", but not "how old is he, is he ten?"
  if (isSubject(last) && hasClass(first, CLASS.AUX)) return opens || MODALS.has(first);
  if (first === 'let' || (SUBJECT_PRONOUNS.has(last) && hasClass(first, CLASS.CONJ | CLASS.WH))) return true;
  // "I think I think we need it"
  const isVerb = hasClass(last, CLASS.AUX | CLASS.ADV) || (length === 2 && !endsWithMark(words[start + 1]));
  if (isSubject(first) && isVerb && !/^(?:you|it)$/.test(last))
    return !BEFORE_WHOLE.test(textBefore(copies, start));
  return last !== 'you' && last !== 'it' && breaksOff(last, textBefore(copies, start + length - 1));
}

/** "Time to time", "waited and waited": the second word joins two copies of the first. */
function isLinked([first, link]: readonly Word[]): boolean {
  return !hasClass(first?.form ?? '', ~OPEN_CLASSES) && hasClass(link?.form ?? '', CLASS.PREP | CLASS.CONJ);
}

/** What a clause opens with and goes on from */
const OPENS_UNFINISHED =
  /^(?:you|it|i|what|where|how|when|can|do|did|is|are|انا|احنا|هو|هي|هم|انت|انتي|انتو)$/;

/** What stands around two copies. */
interface Around {
  next: Word | undefined;
  /** A clause begins with the first copy. */
  opens: boolean;
  /** A clause ends with the last. */
  closes: boolean;
}

/** "The the test", "the, the test" */
function isWordSaidAgain(copies: Copies, { next, opens, closes }: Around): boolean {
  const { words, start } = copies;
  const { text = '', form = '' } = words[start] ?? {};
  const following = next?.form ?? '';
  // "My my, how time flies"
  if (!endsWithMark(words[start]))
    return !(opens && closes && next) && isStutter(text, textBefore(copies, start));
  // "Hey, you, you there"
  if (closes || (form === 'you' && !hasClass(following, CLASS.AUX | CLASS.VERB))) return false;
  // "I could, could easily", but not "he is, is he?"
  const isAuxiliary = hasClass(form, CLASS.AUX) && !hasClass(form, CLASS.NEG);
  return isAuxiliary ? !isSubject(following) : isBegunAgain(copies, opens);
}

/** "We should, we should wait", "we need more time, we need more time" */
function isRunSaidAgain(copies: Copies, lastCopy: number, { next, opens, closes }: Around): boolean {
  const { words, start, length } = copies;
  const run = words.slice(start, start + length);
  const pauses = endsWithMark(run.at(-1));
  // "You and you and you", "from time to time to the door"
  if (!pauses && (next?.form === run[0]?.form || (length === 2 && isLinked(run)))) return false;
  if (!closes && run.every(({ form }) => !isNumber(form)) && isBegunAgain(copies, opens)) return true;
  // "He did, and he did it on time"
  const says = run.some(({ form, isTelling }) => isTelling && !isClosedClass(form));
  const telling = says || !pauses ? run.filter(({ isTelling }) => isTelling).length : 0;
  const opening = run[0]?.form ?? '';
  if (!pauses) return telling > 1 || (telling === 1 && hasClass(opening, CLASS.DET));
  // "Run the tests, run the tests again" and "number one, we are number one!" insist.
  const end = words.slice(lastCopy, lastCopy + SENTENCE_WORDS).find(({ text }) => ENDS_SENTENCE.test(text));
  const insists = end?.text.includes('!') === true || /^(?:again|too|also|twice)$/.test(next?.form ?? '');
  const leadsOn = !closes && telling === 1 && hasClass(opening, CLASS.DET | CLASS.PREP | CLASS.PRON);
  // "Very well, very well"
  return opens && !insists && (leadsOn || (telling > 1 && !(closes && length === 2)));
}

function isRepeat(copies: Copies): boolean {
  const { words, start, length } = copies;
  const run = words.slice(start, start + length);
  // "I, I, I wanted": what follows the last copy counts.
  const lastCopy = lastCopyOf(copies);
  const second = words.slice(lastCopy, lastCopy + length);
  const [last, lastAgain] = [run.at(-1), second.at(-1)];
  if (last && lastAgain && last.form !== lastAgain.form) {
    if (!isShortened(last, lastAgain)) return true;
    // "Where is she she's late"
    if (hasClass(words[start - 1]?.form ?? '', CLASS.AUX)) return false;
  }
  // "Press, hold, release, press, hold, release" lists what to do, and «الله» is said again in prayer. An ellipsis ends nothing.
  const isWhole =
    run.slice(0, -1).some(endsWithMark) || /(?:[?!؟:;"”]|(?<!\.)\.)$/.test(run.at(-1)?.text ?? '');
  if (isWhole || isSpelling(copies) || run.some(({ form }) => /\d/.test(form) || form === 'الله'))
    return false;
  // "New line, new line" leaves one out.
  if (symbolNamed(run.map(({ form }) => form).join(' '))) return false;
  const [before, next] = [words[start - 1], words[lastCopy + length]];
  const opens = !before || endsWithMark(before) || OPENS_ARABIC_CLAUSE.has(before.form);
  // "New York New York", "Mohamed Mohamed"
  const isName = second.every(({ text }) => /^(?!I\b)\p{Lu}/u.test(text));
  if (isName && !(opens && length === 1 && next)) return false;
  // "I love you, I love you, I love you": what is said three times is meant, unless more had to follow each time.
  if (lastCopy > start + length && !isBegunAgain(copies, opens)) return false;
  const around = { next, opens, closes: !next || endsWithMark(second.at(-1)) };
  return length === 1 ? isWordSaidAgain(copies, around) : isRunSaidAgain(copies, lastCopy, around);
}

/** What an Arabic word can break off at: its article or the prefix of its verb, as in «هن هنسلم». */
const FRAGMENT = /^(?:ال|[هب][نتي]|[هبح])$/;
const SHORTEST_BEFORE_FRAGMENT = 3;

/** "أنا عايزة أقول أنا عايزة أقولك": the first copy broke off within its last word. */
function isFragment({ text, form }: Word, whole: Word, length: number): boolean {
  const isLonger =
    whole.form.length > form.length + Number(FRAGMENT.test(form)) && whole.form.startsWith(form);
  if (!isLonger) return false;
  // "I wa I wanted", but "for John for Johnson"
  if (!hasArabic(form)) return /^\p{Ll}{2}/u.test(text) && !isCommonWord(form);
  return FRAGMENT.test(form) || length >= SHORTEST_BEFORE_FRAGMENT;
}

/** "I I'm not sure", "we we're late" */
function isShortened({ form }: Word, whole: Word): boolean {
  return whole.form.startsWith(`${form}'`);
}

function isSaidAgain(words: readonly Word[], start: number, length: number): boolean {
  for (let at = start; at < start + length; at++) {
    const [word, again] = [words[at], words[at + length]];
    if (!word?.form || !again) return false;
    const isLast = at === start + length - 1;
    const goesOn = isLast && (isFragment(word, again, length) || isShortened(word, again));
    if (word.form !== again.form && !goesOn) return false;
  }
  return true;
}

/** Where the last copy begins. The next sentence may begin with the same words: it is another one. */
function lastCopyOf({ words, start, length }: Copies): number {
  let copy = start + length;
  while (!ENDS_SENTENCE.test(words[copy + length - 1]?.text ?? '') && isSaidAgain(words, copy, length))
    copy += length;
  return copy;
}

/** The lengths of the runs that are said again at `start`, the longest first. "A b a b" is no more than two "a b". */
function repeatedLengths(words: readonly Word[], start: number, shortest: number, longest: number): number[] {
  const lengths: number[] = [];
  const most = Math.min(longest, Math.floor((words.length - start) / 2));
  for (let length = shortest; length <= most; length++) {
    const isMultiple = lengths.some((shorter) => length % shorter === 0);
    if (!isMultiple && isSaidAgain(words, start, length)) lengths.unshift(length);
  }
  return lengths;
}

/** Removes the second copy of what was said twice in a row by accident. Run lengths count words. */
export function collapseRepeatedRuns(
  text: string,
  shortest = 1,
  longest = 12,
): { text: string; removed: string[] } {
  const removed: string[] = [];
  // A text holds few different words.
  const known = new Map<string, Word>();
  const read = (word: string): Word => {
    const found = known.get(word) ?? readWord(word);
    known.set(word, found);
    return { ...found };
  };
  const collapseLine = (line: string) => {
    const words = line.split(/ +/).map(read);
    const kept: string[] = [];
    const keep = (place: number) => kept.push(words[place]?.text ?? '');
    for (let start = 0; start < words.length; start++) {
      const lengths = repeatedLengths(words, start, shortest, longest);
      const length = lengths.find((count) => isRepeat({ words, start, length: count }));
      if (length === undefined) {
        keep(start);
        // What is meant twice is meant as often as its sentence goes on with it: "no, no, no, no"
        const [meant = 0] = lengths;
        const goesOn = () => !ENDS_SENTENCE.test(words[start]?.text ?? '');
        while (meant > 0 && goesOn() && isSaidAgain(words, start + 1, meant)) keep(++start);
        continue;
      }
      const count = lastCopyOf({ words, start, length }) - start;
      const copy = words.slice(start + length, start + length + count);
      for (let at = 0; at < count; at += length)
        removed.push(
          copy
            .slice(at, at + length)
            .map(({ text }) => text)
            .join(' '),
        );
      if (start < SEEN_BEFORE) words.splice(start + length, count);
      else {
        // The few words that are still looked at move up. Of those behind there may be thousands.
        words.copyWithin(start - SEEN_BEFORE + count, start - SEEN_BEFORE, start + length);
        start += count;
      }
      // The sentence goes on from the last copy, so its last word is the one that counts.
      const [last, lastAgain] = [words[start + length - 1], copy.at(-1)];
      if (last && lastAgain) {
        const marks = TRAILING_MARKS.exec(lastAgain.text)?.[0] ?? '';
        last.text =
          last.form === lastAgain.form ? last.text.replace(TRAILING_MARKS, () => marks) : lastAgain.text;
        last.form = lastAgain.form;
      }
      // Another run may begin here too: "I I think I think so"
      start--;
    }
    return kept.join(' ');
  };
  return { text: text.split('\n').map(collapseLine).join('\n'), removed };
}
