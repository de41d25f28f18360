// Decides which names of marks are said to the program ("Hi Ben comma is it ready question mark") and which are words of
// the sentence ("There is no comma").
//
// Whoever says one mark says them all, so there is one decision for the whole dictation. Each name gets points: its own,
// and those of the words or pauses around it. The points of names near one another are added up. From a threshold on, the
// speaker says marks, and then every name is one, but for those that an article or the like makes a thing.
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { opensSentence } from '../../../../shared/text/sentences.ts';
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass, MODALS, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { DESCRIBES_PERIOD, DESCRIBING_WORDS, TERMS } from '../words/describing-words.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { canBeAdjective } from '../words/word-forms.ts';
import { MARK_NAME, symbolNamed, type SpokenSymbol } from './punctuation-names.ts';

export interface SaidName {
  symbol: SpokenSymbol;
  start: number;
  end: number;
}

/** What the words in front of a name make of it: points, or a thing, which is never a mark. */
type Evidence = number | 'thing';

/** From so many points together, the speaker says marks. */
const SAYS_MARKS = 3;
/** So few points tell a word even where marks are said. */
const AGAINST = -3;
/** Names at most this far apart are said by one habit. */
const NEAR = 250;
/** The recogniser wrote a pause before the name and another behind it. */
const PAUSES = 3;

const WHOLE_NAME = String.raw`(?<![\p{L}\p{N}_'’-])${MARK_NAME}(?![\p{L}\p{N}_'’-])`;
const NAME = new RegExp(WHOLE_NAME, 'giu');
const ANOTHER_NAME = new RegExp(String.raw`^\s+${WHOLE_NAME}`, 'iu');
/** So much of the clause before a name is looked at. */
const CLAUSE_REACH = 80;
/** The parts of a word that stay, placeholders of masked ones among them */
const CLAUSE_BREAK = /[^\p{L}\p{N}\p{M}\s'’&%$\u0002\u0003-]/u;

// English: a name is a singular noun, so as a thing it stands behind a determiner.

const DETERMINERS = wordSet('a an the my your our their its his every each no another');
const POSSESSIVE = /(?<!^(?:it|that|he|she|there|what|who|here|where|how|let))['’]s$|s['’]$/;
/** They end a clause as well: "I told her comma". "All" and the like stand before no singular noun. */
const MAY_END_CLAUSE = wordSet('this that her some any either neither one to');
/** "Line one new line line two" counts, and "I added one new paragraph" does not. */
const COUNTED = wordSet(
  'line item point step number part chapter phase day page option question this that which no',
);
const FORMS_OF_BE = wordSet('is are was were am be been');

/** What stands behind a name: nothing, a sentence of its own, or more words. */
type Following = 'nothing' | 'sentence' | 'words';

const UNIT_OF_TIME = /^(?:second|minute|hour|day|week|month|year)$/;

/** "A perforated", "a very busy", "over a three month": without another noun these are not whole. */
function lacksNoun(words: readonly string[]): boolean {
  const [last = '', count = ''] = words;
  if (UNIT_OF_TIME.test(last) && count !== 'one' && isNumberWord(count)) return true;
  const describes = (word: string) => DESCRIBING_WORDS.has(word) || canBeAdjective(word);
  const lead = words.find((word) => !describes(word) && !hasClass(word, CLASS.ADV));
  return describes(last) && /^an?$/.test(lead ?? '');
}

function beforeInEnglish(words: readonly string[], name: string, following: Following = 'words'): Evidence {
  // "Bring the following colon" announces it.
  if (words[0] === 'following' && name === 'colon') return 2;
  const describes = (word: string) =>
    DESCRIBING_WORDS.has(word) || (name === 'period' && DESCRIBES_PERIOD.has(word));
  const described = words.findIndex((word) => !describes(word));
  const head = words[described] ?? '';
  // "No comma thanks" and "the answer is no full stop" answer, unlike "there is no comma".
  const [, verb = '', subject = ''] = words;
  const isAnswer =
    /^(?:said|says?|)$/.test(verb) ||
    symbolNamed(verb) !== undefined ||
    (FORMS_OF_BE.has(verb) && !hasClass(subject, CLASS.PRON));
  if (head === 'no' && isAnswer) return following === 'nothing' && verb ? 1 : 0;
  // "He drew a huge exclamation mark", but also "I take the blue exclamation mark"
  if (DETERMINERS.has(head) || POSSESSIVE.test(head)) {
    if (described === 0 || following === 'words') return 'thing';
    return following === 'nothing' ? -2 : 0;
  }
  if ((name === 'period' || name === 'colon') && lacksNoun(words)) return 'thing';
  // "Notice period still applies" names it without an article.
  const isCompound = name === 'period' && DESCRIBES_PERIOD.has(words[0] ?? '') && following === 'words';
  if (isCompound) return 'thing';
  // "Her colon", "her blue period", but "I told her comma"
  if (head === 'her' && /^(?:period|colon)$/.test(name)) return 'thing';
  // "A huge", but "dinner was great"
  if (described > 0 && !FORMS_OF_BE.has(head)) return 1;
  // "We had to dash", "they dash home"
  if (name === 'dash' && (/^(?:to|i|we|they)$/.test(head) || MODALS.has(head))) return 'thing';
  // "Add question mark stickers to the order"
  if (words.length === 1 && /^(?:add|type|insert|put|write)$/.test(head) && following === 'words')
    return 'thing';
  if (head === 'one' && COUNTED.has(words[1] ?? '')) return 1;
  if (MAY_END_CLAUSE.has(head)) return 0;
  const asks = words.some((word) => hasClass(word, CLASS.WH));
  // Something has to follow in "ends with comma". In a question it may have come before: "Who is it from?"
  if (hasClass(head, CLASS.PREP | CLASS.CONJ) && !hasClass(head, CLASS.ADV | CLASS.WH) && !asks) return -2;
  // "We got home period", but "the lunch period" and "we have lunch period"
  const subjects = words.map((word) => word.replace(/['’].*/, ''));
  const [, earlier = ''] = subjects;
  const takesNoun = hasClass(earlier, CLASS.DET | CLASS.PREP) || /^(?:have|has|had)$/.test(earlier);
  // "It's raining dash bring a coat": nobody dashes behind a whole clause.
  const isClause = subjects.some((word) => SUBJECT_PRONOUNS.has(word) || hasClass(word, CLASS.AUX));
  return (earlier && !takesNoun ? 2 : 1) + Number(name === 'dash' && isClause);
}

// Arabic: verbs and nouns look alike, so what follows a name tells as much as what stands before it.

/** Prepositions, demonstratives and quantities: "في سطر جديد", "هذه نقطة", "كل نقطة" */
const TAKES_A_THING = wordSet(`
  ال هذا ابدا توجد يوجد في من علي عن غير بدون الي مع عند بين حول كل اي اول اخر هذه هذي هاي دي تلك نفس ولا اسمه اسمها
  محتاج محتاجه محتاجين`);
/** "لدينا نقطة", "يخلص فقرة جديدة", but also "يعمل لدينا نقطة" */
const MAY_TAKE_A_THING =
  /^(?:(?:علي|في|عند|لدي|مع)(?:ه|ها|ك|ي|نا|هم|اه|اها)|لدي|كام|كم|ب?ي(?!وم|مين|ناير|ونيو|وليو)\p{L}{3,})$/u;
/** "أهم نقطة في التقرير", but "أراك أمس نقطة" */
const COMPARED = /^ا(?!ل)\p{L}{2,3}$/u;
/** "ستين نقطة", but "الساعة حداشر نقطة" */
const isCount = (word: string) => /^\d+$/.test(word) || (ARABIC_NUMBERS.get(word) ?? 0) > 12;
const FEMININE = /^(?!ال)\p{L}{2,}(?:ه|ات)$/u;
/** "نقطة في العقد", "فقرة جديدة عن الأسعار", "علامة استفهام كبيرة" */
const GOES_ON =
  /^(?:في|من|على|عن|إلى|الى|حول|بين|بعد|قبل|تحت|فوق|جنب|بجانب|كل|لل\p{L}+|(?!ال|بكرة)\p{L}{2,}ة)$/u;

function beforeInArabic(
  words: readonly string[],
  { name, glyph, hug }: SpokenSymbol,
  next: string,
): Evidence {
  const [last = ''] = words;
  // Nobody has an English one: "عليه question mark" asks for it.
  const canBeThing = last === 'ال' || hug === 'break' || (hasArabic(name) && glyph !== '…');
  if (!canBeThing) return 1;
  // "نقطة مهمة"
  const isDescribed = name === 'نقطة' && next.endsWith('ة') && GOES_ON.test(next);
  if (TAKES_A_THING.has(last) || isDescribed || (COMPARED.test(last) && GOES_ON.test(next))) return 'thing';
  // «اقترحت فقرة جديدة»
  const isShort = hug === 'break' && words.length === 1;
  // «كانت لحظة فاصلة»: hardly anybody ends in a comma, or has one.
  const mayTake =
    glyph === '،' ? next === '' && FEMININE.test(last) : MAY_TAKE_A_THING.test(last) || isCount(last);
  return isShort || mayTake ? -1 : 1;
}

// What follows, in both languages.

/** "Comma thanks for the file", "full stop we leave at five" */
const OPENS_CLAUSE = wordSet(`
  i i'm i'll i've we we're we'll you you're he she they it it's there there's that's this the my our your please thanks
  thank but so then because can could would will do does did don't let let's what when where why how who if`);
const SPEAKS_OF_IT = wordSet('is was are were has of per');
/** "هنتقابل", "سأرسل" */
const OPENS_ARABIC_CLAUSE =
  /^(?:[هس][اأينت]\p{L}{2,}|هل|[أا]نا|[إا]حنا|نحن|[إا]نت\p{L}?|يا|ممكن|شكرا|[أان]رجو)$/u;

/** The word behind a name, unless another name ends the clause: "full stop new line". */
function nextWord(text: string, end: number): string {
  return ANOTHER_NAME.test(text.slice(end, end + CLAUSE_REACH)) ? '' : wordAfter(text, end).replace('’', "'");
}

function pointsAfter(text: string, { symbol, end }: SaidName): number {
  const next = nextWord(text, end);
  const isArabic = hasArabic(symbol.name);
  // No new line ends a dictation.
  if (symbol.hug === 'break' && isArabic && /^[\s.]*$/.test(text.slice(end))) return -2;
  // A masked word
  if (/^\s*\u0002/.test(text.slice(end, end + 2))) return 0;
  if (next === '') {
    // An item needs words.
    if (symbol.glyph.endsWith(' ')) return -2;
    // "The hundred metre dash": nothing is left to part.
    if (symbol.glyph === '-') return -5;
    // The recogniser heard "the Ming period." as the end of the sentence.
    const isHeardAsWord = Number(symbol.points) <= 0 && /^[.?!]/.test(text.slice(end, end + 1));
    if (isHeardAsWord || /^[,،]/.test(text.slice(end, end + 1))) return 0;
    // Hardly anybody ends in a comma.
    return symbol.hug === 'break' || /^[,،]$/.test(symbol.glyph) ? 1 : 2;
  }
  if (isArabic) {
    if (GOES_ON.test(next) || (symbol.name === 'نقطة' && next.startsWith('ال'))) return -1;
    // No noun follows the ending of «نقطتين».
    return OPENS_ARABIC_CLAUSE.test(next) ||
      (symbol.glyph === ':' && !/^(?:و|(?:بس|كمان|عل?شان)$)/.test(next))
      ? 2
      : 0;
  }
  // "An unscheduled full stop in a field", but "late comma as usual"
  if (SPEAKS_OF_IT.has(next) || (symbol.glyph !== ',' && hasClass(next, CLASS.PREP))) return -2;
  return Number(OPENS_CLAUSE.has(next));
}

/** "We won the final. I can't believe it", while "the last full stop I typed" goes on. */
function followingOf(text: string, { symbol, end }: SaidName): Following {
  const [first = '', second = ''] = splitWords(text.slice(end, end + CLAUSE_REACH).toLowerCase());
  if (first === '') return 'nothing';
  const subject = first.replace(/['’].*/, '');
  const hasVerb = subject !== first || FORMS_OF_BE.has(second) || hasClass(second, CLASS.NEG);
  const isSentence = hasVerb && SUBJECT_PRONOUNS.has(subject) && /^[.?!]$/.test(symbol.glyph);
  return isSentence ? 'sentence' : 'words';
}

const ORGANS = wordSet(
  'lung lungs liver breast stomach rectum bowel kidneys spleen pancreas prostate bladder',
);

/** "Lung, colon, and breast", "a space, comma, backslash": the pauses are those of a list. But "regards, new line, Sara" */
function isInList(before: string, text: string, { symbol, end }: SaidName): boolean {
  const [next = ''] = text
    .slice(end, end + CLAUSE_REACH)
    .replace(/^[^\p{L}\p{N}]+/u, '')
    .split(/[,،.]/, 1);
  const [previous = ''] = before
    .replace(/[\s,،]+$/, '')
    .split(/[,،.]/)
    .slice(-1);
  const isOneWord = splitWords(next).length === 1 && symbol.hug !== 'break';
  const goesOn = splitWords(previous).length === 1 && !opensSentence(before, before.lastIndexOf(previous));
  const isOrgan = symbol.name === 'colon' && ORGANS.has(splitWords(next)[0] ?? '');
  return isOrgan || /^(?:and|or)\b/i.test(next) || (isOneWord && (goesOn || symbolNamed(next) !== undefined));
}

/** The words before a place in its clause, nearest first. */
function clauseBefore(text: string, start: number): string[] {
  const clause = text
    .slice(Math.max(0, start - CLAUSE_REACH), start)
    .split(CLAUSE_BREAK)
    .at(-1);
  return splitWords(clause?.toLowerCase() ?? '').toReversed();
}

/** Whether an article or the like makes what stands at `start` a thing: "the dash", "my last tab". */
export function isThing(text: string, start: number): boolean {
  const words = clauseBefore(text, start);
  return words.length > 0 && beforeInEnglish(words, '') === 'thing';
}

function evidenceFor(text: string, name: SaidName): Evidence {
  const { symbol, start, end } = name;
  const before = text.slice(Math.max(0, start - CLAUSE_REACH), start);
  const isPaused =
    /(?:^|[.,،!?؟:;…])\s*$/.test(before) && /^(?:[.,،!?؟](?!\S)|\s*$)/.test(text.slice(end, end + 2));
  if (isPaused && !isInList(before, text, name)) return PAUSES;
  const words = clauseBefore(text, start);
  const [last = ''] = words;
  const next = wordAfter(text, end);
  const term = symbol.name.replaceAll(' ', '-');
  if (TERMS.has(`${last}-${term}`) || TERMS.has(`${term}-${next}`)) return 'thing';
  // Behind a pause nothing makes it a thing, unless the pauses are those of a list.
  if (last === '') return (before.trim() && !isPaused ? 1 : 0) + pointsAfter(text, name);
  if (isSomebody(text, name)) return 'thing';
  const isArabic = hasArabic(words.find((word) => /\p{L}/u.test(word)) ?? '');
  const front = isArabic
    ? beforeInArabic(words.map(normalizeForMatch), symbol, nextWord(text, end))
    : beforeInEnglish(words, symbol.name, followingOf(text, name));
  return front === 'thing' ? front : front + pointsAfter(text, name);
}

/**
 * "His name is Dash.", "I'd question Mark about it". The recogniser may write a name of several words with capitals where it
 * ends the sentence: "Can you come on Friday Question Mark?"
 */
function isSomebody(text: string, { start, end }: SaidName): boolean {
  const name = text.slice(start, end);
  const isCapitalised = /\p{Lu}/u.test(name) && !(/^\p{Lu}/u.test(name) && opensSentence(text, start));
  return isCapitalised && (!/\s/.test(name) || wordAfter(text, end) !== '');
}

/** "نقطة نقطة": point by point */
function isRepeated(text: string, { start, end }: SaidName): boolean {
  const name = text.slice(start, end);
  return hasArabic(name) && [wordBefore(text.slice(0, start), start), wordAfter(text, end)].includes(name);
}

/** What closes each mark that opens something. */
const CLOSED_BY: Readonly<Record<string, string>> = { '(': ')', '[': ']', '{': '}', '"': '"' };

const isHalf = ({ symbol }: Pick<SaidName, 'symbol'>) =>
  symbol.glyph in CLOSED_BY || /^[)\]}]$/.test(symbol.glyph);

/** A pair is surely meant. "Quotation mark" opens and closes in turn. */
function pairsOf(names: readonly SaidName[]): SaidName[] {
  const pairs: SaidName[] = [];
  const open = new Map<string, SaidName>();
  for (const name of names) {
    const { glyph, hug } = name.symbol;
    const opened = open.get(glyph);
    if (opened && hug !== 'open') {
      pairs.push(
        { ...opened, symbol: { ...opened.symbol, hug: 'open' } },
        { ...name, symbol: { ...name.symbol, hug: 'close' } },
      );
      open.delete(glyph);
    } else if (hug !== 'close') open.set(CLOSED_BY[glyph] ?? '', name);
  }
  return pairs;
}

const isStop = ({ symbol }: SaidName) => symbol.hug === 'close' && !isHalf({ symbol });

/** "Full stop, comma or question mark": whoever names different marks in a row speaks of them. But "really?!" */
function areListed(text: string, first?: SaidName, second?: SaidName): boolean {
  if (!first || !second || !isStop(first) || !isStop(second)) return false;
  const joint = /^[\s,،]*(?:(and|or|و|[أا]و)\s+)?$/i.exec(text.slice(first.end, second.start));
  const [one, other] = [first.symbol, second.symbol];
  // "The colon comma" has one mark.
  const areOther = one.glyph !== other.glyph && one.points === 2 && other.points === 2;
  return (
    joint !== null && (joint[1] !== undefined || (areOther && !/^[?!؟]{2}$/.test(one.glyph + other.glyph)))
  );
}

interface Judged extends SaidName {
  points: number;
}

function judge(text: string, name: SaidName): Judged[] {
  const { points: own, hug } = name.symbol;
  const evidence = evidenceFor(text, name);
  if (own === 'asked' || isHalf(name) || evidence === 'thing' || isRepeated(text, name)) return [];
  // A first mark has nothing to stand behind. "New line managers start on Monday" and "new line will open" speak of one, while
  // "new line thanks for your help" and "new paragraph the second …" go on with a clause of their own.
  const opens = hug !== 'open' && text.slice(0, name.start).trim() === '';
  if (opens && hug !== 'break') return [];
  const next = wordAfter(text, name.end);
  const isThing = evidence <= 0 || (hasClass(next, CLASS.AUX) && !hasClass(next, CLASS.PRON | CLASS.NEG));
  const isUnclear = opens && !name.symbol.glyph.endsWith(' ') && isThing;
  return [{ ...name, points: isUnclear ? 0 : own + evidence }];
}

/** The stretches of a text in which the speaker says marks. */
function habitsIn(names: readonly Judged[]): { from: number; to: number }[] {
  const habits: { from: number; to: number; points: number }[] = [];
  for (const { start, end, points } of names) {
    if (points <= 0) continue;
    const last = habits.at(-1);
    if (last && start <= last.to) {
      last.to = end + NEAR;
      last.points += points;
    } else habits.push({ from: start - NEAR, to: end + NEAR, points });
  }
  return habits.filter(({ points }) => points >= SAYS_MARKS);
}

/** "Bread question mark send it" as "bread?????????????? send it", so that every other word keeps its place. */
export function withMarksInPlace(text: string): string {
  return saidMarks(text).reduce((written, { symbol, start, end }) => {
    const before = written.slice(0, start).trimEnd();
    return before.padEnd(end, symbol.glyph) + written.slice(end);
  }, text);
}

/** The names that are meant as marks, from first to last. */
export function saidMarks(text: string): SaidName[] {
  const said = [...text.matchAll(NAME)].flatMap(({ 0: name, index: start }) => {
    const symbol = symbolNamed(name);
    return symbol ? [{ symbol, start, end: start + name.length }] : [];
  });
  const names = said.filter(
    (name, at) => !areListed(text, said[at - 1], name) && !areListed(text, name, said[at + 1]),
  );
  // "Question mark." on its own is the mark that the text in the field still lacks.
  const isAlone =
    names.some(({ symbol }) => symbol.hug !== 'break') && !/[\p{L}\p{N}]/u.test(text.replace(NAME, ''));
  if (isAlone) return names;
  const pairs = pairsOf(names.filter(isHalf)).map((name) => ({ ...name, points: SAYS_MARKS }));
  const paired = new Set(pairs.map(({ start }) => start));
  const single = names.filter(({ start }) => !paired.has(start)).flatMap((name) => judge(text, name));
  const judged = [...pairs, ...single].toSorted((first, second) => first.start - second.start);
  const habits = habitsIn(judged);
  return judged.filter(
    ({ start, end, points }) => points > AGAINST && habits.some(({ from, to }) => start >= from && end <= to),
  );
}
