// Takes out what was said twice in a row by accident. A speaker who begins again says the same words once more, so the
// first copy goes, unless saying them twice means something: a number, a name, a word that insists ("very very"), or
// two clauses that meet ("log in in the morning").
import { hasArabic, wordForMatch } from '../../../../shared/language/arabic.ts';
import { trailingRun } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isCommonWord } from '../words/common-words.ts';
import { CLASS, hasClass, MODALS, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';

const NUMBER_WORDS = wordSet(`
  zero oh one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand double triple
  صفر واحد اتنين اثنين تلاته ثلاثه اربعه خمسه سته سبعه تمانيه ثمانيه تسعه عشره`);

/** Calls, greetings, sounds and marks that are said twice, beside all describing words. */
const SAID_TWICE = wordSet(`
  had that did so much many more no yes yeah yep okay ok well please thanks sorry hey hi hello bye ha ho haha la na da
  blah boo boom bang beep knock tick chop hush tut aye win go come run wait stop look night dot slash dash colon star
  لا ايوه ايوا اه بس طيب خلاص يلا نعم اهلا هلا حاضر تمام لازم الان دلوقتي اليوم هو هي`);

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
  'in on by up off out over you it her him what where why how this there انا احنا ده دي هذا هذه هذي',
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
  return /^[a-z0-9']+$/i.test(word) ? word.toLowerCase() : wordForMatch(word);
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
  return form.endsWith('ed') || !canBeAdjective(form);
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

/** "If we can we can help", "we do what we can, we can't do more" */
const SPEAKS_OF_ABILITY = /\b(?:what|as|if|how|when|where|who|whether|because)\s*$/i;

/** "Can you, can you bring it", "we should, we should wait": more had to follow the first copy. */
function isClauseBegunAgain(copies: Copies, opens: boolean): boolean {
  const { words, start, length } = copies;
  const run = words.slice(start, start + length).map(({ form }) => form);
  const [first = '', last = ''] = [run[0], run.at(-1)];
  const before = textBefore(copies, start + length - 1);
  if (first === 'let' && /^(?:me|us)$/.test(last)) return true;
  // "Is there, is there any milk?", but not "how old is he, is he ten?"
  const isSubject = SUBJECT_PRONOUNS.has(last) || /^(?:there|this|that)$/.test(last);
  if (isSubject && hasClass(first, CLASS.AUX)) return opens || MODALS.has(first);
  if (SUBJECT_PRONOUNS.has(last) && (OPENS_CLAUSE.has(first) || hasClass(first, CLASS.WH))) return true;
  if (ARABIC_MODALS.has(last)) return true;
  const isAuxiliary = MODALS.has(last) || /n['’]?t$/.test(last) || /^(?:have|has|think|just)$/.test(last);
  if (isAuxiliary && SUBJECT_PRONOUNS.has(first))
    return opens || !SPEAKS_OF_ABILITY.test(textBefore(copies, start));
  return last !== 'you' && last !== 'it' && breaksOff(last, before);
}

/** "Time to time", "waited and waited": the second word joins two copies of the first. */
function isLinked([first, link]: readonly Word[]): boolean {
  return !hasClass(first?.form ?? '', ~OPEN_CLASSES) && hasClass(link?.form ?? '', CLASS.PREP | CLASS.CONJ);
}

/** "The patient", and at the start of a clause also "I wanted" and "on Tuesday" */
function isPhraseBegunAgain([first, last]: readonly Word[], opens: boolean): boolean {
  const classes = opens ? CLASS.DET | CLASS.PREP | CLASS.PRON : CLASS.DET;
  // «أعطي المريض، أعطي المريض جرعة»
  if (opens && /^\p{Script=Arabic}/u.test(first?.form ?? '') && /^ال\p{L}{2}/u.test(last?.form ?? ''))
    return true;
  // "As bright as bright can be"
  return last?.isTelling === true && first?.form !== 'as' && hasClass(first?.form ?? '', classes);
}

/** What a clause opens with and goes on from: "you", "can", "what". But "Will, will you come?" calls somebody. */
const OPENS_UNFINISHED = /^(?:you|it|انا|احنا|هو|هي|هم|انت|انتي|انتو)$/;
const opensUnfinished = (form: string) =>
  OPENS_UNFINISHED.test(form) || (hasClass(form, CLASS.AUX | CLASS.WH) && !/^(?:will|why)$/.test(form));

/** "The, the test", «أنا، أنا عايز», «ليوم، ليوم الخميس» */
function isBrokenOff(form: string, before: string, opens: boolean): boolean {
  return (
    (opens && opensUnfinished(form)) ||
    breaksOff(form, before) ||
    ARABIC_MODALS.has(form) ||
    /^[بل]\p{Script=Arabic}{3}/u.test(form)
  );
}

function isRepeat(copies: Copies): boolean {
  const { words, start, length } = copies;
  const run = words.slice(start, start + length);
  // "I, I, I wanted": what follows the last copy counts.
  const lastCopy = lastCopyOf(copies);
  const second = words.slice(lastCopy, lastCopy + length);
  const next = words[lastCopy + length];
  const pauses = endsWithMark(run.at(-1));
  const before = words[start - 1];
  const opens = !before || endsWithMark(before) || OPENS_ARABIC_CLAUSE.has(before.form);
  const isLast = !next || endsWithMark(second.at(-1));
  const isOne = length === 1;
  if (run.at(-1)?.form !== second.at(-1)?.form) return true;
  if (ENDS_SENTENCE.test(run.at(-1)?.text ?? '') || run.some(({ form }) => form === 'الله')) return false;
  if (run.some(({ form }) => /\d/.test(form)) || isSpelling(copies)) return false;
  const said = second[0]?.text.replace(TRAILING_MARKS, '') ?? '';
  if (isOne) {
    const clause = textBefore(copies, start);
    // "The, the test", but "very, very good", "no, no" and "my my, how time flies"
    // "Hey, you, you there" calls somebody.
    const calls =
      run[0]?.form === 'you' &&
      (hasClass(next?.form ?? '', CLASS.PREP | CLASS.DET) || /^(?:there|here)$/.test(next?.form ?? ''));
    if (pauses) return !isLast && !calls && isBrokenOff(run[0]?.form ?? '', clause, opens);
    // "Thank you you and your team"
    const isObject =
      /^(?:you|it|him|her)$/.test(run[0]?.form ?? '') && hasClass(next?.form ?? '', CLASS.CONJ);
    // «من من فضلك», but «من من الطلاب حضر؟» asks who
    const isFrom = run[0]?.form === 'من' && next !== undefined && !next.form.startsWith('ال');
    return isObject || isFrom || (!(opens && isLast && next) && isStutter(said, clause));
  }
  // "You and you and you", "a rose is a rose is a rose", "from time to time to the door"
  const isRefrain = next?.form === run[0]?.form && lastCopy === start + length;
  if (!pauses && (isRefrain || (length === 2 && isLinked(run)))) return false;
  // "New York New York"
  if (second.every(({ text }) => /^(?!I\b)\p{Lu}/u.test(text))) return false;
  if (!isLast && run.every(({ form }) => !isNumber(form)) && isClauseBegunAgain(copies, opens)) return true;
  const telling = run.filter(({ isTelling }) => isTelling).length;
  // "The patient, the patient is allergic", but "not the yellow pipe, the yellow pipe is gas"
  if (length === 2) return !isLast && (opens || !pauses) && isPhraseBegunAgain(run, opens);
  const rest = words.slice(lastCopy, lastCopy + SENTENCE_WORDS);
  const insists = rest.find(({ text }) => ENDS_SENTENCE.test(text))?.text.includes('!') === true;
  // "Run the tests, run the tests again"
  const isOnceMore = /^(?:again|too|also|twice)$/.test(next?.form ?? '');
  return telling > 1 && (!pauses || (opens && !insists && !isOnceMore));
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

function isSaidAgain(words: readonly Word[], start: number, length: number): boolean {
  for (let at = start; at < start + length; at++) {
    const [word, again] = [words[at], words[at + length]];
    if (!word?.form || !again) return false;
    const isLast = at === start + length - 1;
    if (word.form !== again.form && !(isLast && isFragment(word, again, length))) return false;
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
