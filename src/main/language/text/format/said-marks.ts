// Decides which names of marks are said to the program ("Hi Ben comma is it ready question mark") and which are words of
// the sentence ("There is no comma").
//
// Whoever says one mark says them all, so there is one decision for the whole dictation. Each name gets points: its own,
// and those of the words or pauses around it. The points of names near one another are added up. From a threshold on, the
// speaker says marks, and then every name is one, but for those that an article or the like makes a thing.
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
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

/** Weaker names say nothing of the speaker's habit. */
const CLEAR = 2;
/** From so many points together, the speaker says marks. */
const SAYS_MARKS = 3;
/** So few points tell a word even where marks are said. */
const AGAINST = -3;
/** Names at most this far apart are said by one habit. */
const NEAR = 250;
/** The recogniser wrote a pause before the name and another behind it. */
const PAUSES = 3;

/** So many different marks in a row are a list of them. "Really?!" has two. */
const FEWEST_IN_LIST = 3;

const NAME = new RegExp(String.raw`(?<![\p{L}\p{N}_'’-])${MARK_NAME}(?![\p{L}\p{N}_'’-])`, 'giu');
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
/** Something has to follow these: "ends with comma". In a question it may have come before: "Who is it from?" */
const GOVERNS = wordSet(`
  of at with from for by into onto between during without within against among towards upon and or but nor if because
  although while unless whether than like called named`);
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
  // "Over the same period" would lack its noun.
  const isSame = words[0] === 'same' && words[1] === 'the' && hasClass(words[2] ?? '', CLASS.PREP);
  if ((name === 'period' || name === 'colon') && (isSame || lacksNoun(words))) return 'thing';
  // "Notice period still applies" names it without an article.
  const isCompound = name === 'period' && DESCRIBES_PERIOD.has(words[0] ?? '') && following === 'words';
  if (isCompound) return 'thing';
  // "Her colon", "her blue period", but "I told her comma"
  if (head === 'her' && /^(?:period|colon)$/.test(name)) return 'thing';
  if (described > 0) return 1;
  // "We had to dash"
  if (name === 'dash' && (head === 'to' || MODALS.has(head))) return 'thing';
  if (head === 'one' && COUNTED.has(words[1] ?? '')) return 1;
  if (MAY_END_CLAUSE.has(head)) return 0;
  const asks = words.some((word) => hasClass(word, CLASS.WH));
  if (FORMS_OF_BE.has(head)) return asks ? 1 : -1;
  if (GOVERNS.has(head) && !asks) return -2;
  // "We got home period", but "the lunch period" and "we have lunch period"
  const [, earlier = ''] = words;
  const takesNoun = hasClass(earlier, CLASS.DET | CLASS.PREP) || /^(?:have|has|had)$/.test(earlier);
  return earlier && !takesNoun ? 2 : 1;
}

// Arabic: a thing stands behind a word that takes one.

/** Prepositions, demonstratives and quantities: "في سطر جديد", "هذه نقطة", "كل نقطة" */
const TAKES_A_THING = wordSet(`
  ال هذا ابدا توجد يوجد في من علي عن غير بدون الي مع عند بين حول كل اي اول اخر هذه هذي هاي دي تلك نفس ولا اسمه اسمها عنوانه عنوانها`);
/** "لدينا نقطة", but also "يعمل لدينا نقطة" */
const HAS_OR_ENDS = wordSet(`
  هناك عليه عليها فيه فيها عندي عندك عندنا عندكم عنده عندها عندهم لدي لديه لديها لدينا لديهم معي معاه معاها`);
/** Wanting, writing, making, winning: "محتاجين فقرة جديدة", "يكتب سطر جديد", "كسب نقطة" */
const TAKES_ONE_AS_VERB =
  /^[وف]?(?:(?:محتاج|عايز|عاوز|ناقص|فاضل|باقي)(?:ه|ها|هم|ين|نا|لنا)?|[بهحس]?[اتين]?(?:حتاج|كتب|بدا|عمل|سوي|ضيف|ضاف|حط|وضع|ضع|سيب|ساب|ترك|ضغط|دوس|داس|مسح|كسب|خسر|ربح|نسي|وضح|شرح|ناقش)(?:ت|تي|نا|وا?|ون|ين|ي)?)$/;
/** "أضفت", "قرأت", but neither "البيت" nor "تعديلات" */
const DID = /^(?!ال|\p{L}{3,}ات$)\p{L}{3,}ت$/u;
/** "أضفنا" and "هنزود" open their clause, unlike "في بيتنا". */
const OPENS_AS_VERB = /^(?!ال)(?:\p{L}{3,}نا|[هسح][اينت]\p{L}{3,})$/u;
/** Whoever wins or loses stands between: "كسب الأهلي نقطة" */
const WINS = /^[وف]?[هس]?[اتين]?(?:كسب|خسر|ربح|جمع|سجل|حصل|حرز)(?:ت|نا|وا?)?$/;
const WINNER_REACH = 3;
/** "كام نقطة", but also "الساعة كام" */
const HOW_MANY = wordSet('كام كم');
/** "بينزل", "يخلص": what somebody does, mostly to a thing */
const DOES = /^ب?ي(?!وم|مين|ناير|ونيو|وليو)\p{L}{3,}$/u;
/** "لحظة فاصلة" is a decisive moment, and «نقطة مهمة» an important point. */
const FEMININE = /^(?!ال)\p{L}{2,}(?:ه|ات)$/u;
const BESIDE = /^(?:جنب|جمب|فوق|تحت|حول|قدام|امام)$/;

function beforeInArabic(words: readonly string[], { name, glyph, hug }: SpokenSymbol): Evidence {
  // "عنده ثلاثين نقطة", but "الضغط 130 على 80 فاصلة"
  const [count = '', , measured = ''] = words;
  const isCounted = /^\d+$/.test(count) && !/^\d+$/.test(measured);
  const [last = ''] = isCounted ? words.slice(1) : words;
  // Nobody has an English one: "عليه question mark" asks for it.
  const canBeThing = last === 'ال' || hug === 'break' || (hasArabic(name) && glyph !== '…');
  if (canBeThing && (TAKES_A_THING.has(last) || TAKES_ONE_AS_VERB.test(last))) return 'thing';
  if (hug === 'break' && (DID.test(last) || (words.length === 1 && OPENS_AS_VERB.test(last)))) return 'thing';
  if (canBeThing && HAS_OR_ENDS.has(last)) return AGAINST;
  if (name.startsWith('نقط') && words.some((word) => WINS.test(word))) return -2;
  return DOES.test(last) || HOW_MANY.has(last) || (glyph === '،' && FEMININE.test(last)) ? -1 : 1;
}

// What follows, in both languages.

/** "Comma thanks for the file", "full stop we leave at five" */
const OPENS_CLAUSE = wordSet(`
  i i'm i'll i've we we're we'll you you're he she they it it's there there's that's this the my our your please thanks
  thank but so then because can could would will do does did don't let let's what when where why how who if
  هل انا احنا نحن انت انتي انتم يا ممكن شكرا لا لن لم ما مش مو لكن بس ثم ارجو نرجو`);
const SPEAKS_OF_IT = wordSet('is was are were has of per');
/** "هكلمك", "استنوني", "ابعتلي": somebody is spoken to, in a sentence of its own. */
const SPEAKS_TO_SOMEBODY = /^(?!ال)(?:\p{L}{3,}(?:ني|لي|لك|لكم)|[هس][ان]?\p{L}{2,}(?:ك|كم|ه|ها|هم))$/u;
/** "وصلنا البيت" has its subject and its object, so that no thing can follow. */
function hasObject(text: string, start: number): boolean {
  const [object = '', verb = ''] = clauseBefore(text, start).map(normalizeForMatch);
  return object.startsWith('ال') && /^(?!ال)\p{L}{2,}(?:نا|وا|ت)$/u.test(verb);
}
/** "نقطتين في الماتش", "نقطتين مهمتين", "نقطتين ونخلص" */
const GOES_ON_FROM_TWO =
  /^(?:(?:في|من|علي|عن|مع|بس|كمان|تاني|زياده|فقط|لو|عشان|علشان|قبل|بعد|ضد|او|كده|دلوقتي|اليوم|بكره|امس|امبارح|ال(?:يوم|سنه|شهر|اسبوع|نهارده))$|و|لل|بال|\p{L}+ين$)/u;

function pointsAfter(text: string, { symbol, start, end }: SaidName): number {
  const said = wordAfter(text, end).replace('’', "'");
  const next = hasArabic(said) ? normalizeForMatch(said) : said;
  // «كتب المحرر فقرة جديدة», «فقرة جديدة عن الأسعار»: no new line ends a dictation or begins so.
  const goesOn = /^(?:عن$|لل)/.test(next) || /^[\s.]*$/.test(text.slice(end));
  if (symbol.hug === 'break' && hasArabic(symbol.name) && goesOn) return -2;
  // A masked word
  if (/^\s*\u0002/.test(text.slice(end, end + 2))) return 0;
  if (next === '') {
    // An item needs words, and hardly anybody ends in a comma.
    if (symbol.glyph.endsWith(' ')) return -2;
    if (/^[,،]/.test(text.slice(end, end + 1))) return 0;
    return symbol.hug === 'break' || /^[,،-]$/.test(symbol.glyph) ? 1 : 2;
  }
  if (SPEAKS_OF_IT.has(next)) return -2;
  // «نقطة التفتيش» is one thing, but the ending of «نقطتين» lets no noun follow.
  if (symbol.name.startsWith('نقط')) {
    if (symbol.glyph === ':') return GOES_ON_FROM_TWO.test(next) ? 0 : 2;
    const opens = next.startsWith('ال') || OPENS_CLAUSE.has(next);
    if (SPEAKS_TO_SOMEBODY.test(next) || (opens && hasObject(text, start))) return 2;
    if (next.startsWith('ال')) return -2;
  }
  // "علامة استفهام كبيرة", "فاصلة وحاسمة", but "فاصلة جبنة"
  const described = symbol.glyph === '،' ? /^و(?=.)/.exec(next) && next.slice(1) : next;
  if (hasArabic(symbol.name) && described && (FEMININE.test(described) || BESIDE.test(described))) return -2;
  // "The invoice period please check it"
  return /^(?:please|thanks?)$/.test(next) ? 2 : Number(OPENS_CLAUSE.has(next));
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
    ? beforeInArabic(words.slice(0, WINNER_REACH).map(normalizeForMatch), symbol)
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

/** "Full stop, comma or question mark": whoever names marks in a row speaks of them. */
function withoutLists(text: string, names: readonly SaidName[]): SaidName[] {
  const rows: { names: SaidName[]; isJoined: boolean }[] = [];
  for (const name of names) {
    const row = rows.at(-1);
    const before = row?.names.at(-1);
    const between = text.slice(before?.end, name.start);
    const joint = /^[\s,،]*(?:(and|or|و|[أا]و)\s+)?$/i.exec(between);
    if (row && before && joint && isStop(before) && isStop(name)) {
      row.names.push(name);
      row.isJoined ||= joint[1] !== undefined;
    } else rows.push({ names: [name], isJoined: false });
  }
  const isList = (row: (typeof rows)[number]) =>
    row.isJoined || new Set(row.names.map(({ symbol }) => symbol.glyph)).size >= FEWEST_IN_LIST;
  return rows.flatMap((row) => (isList(row) ? [] : row.names));
}

interface Judged extends SaidName {
  points: number;
}

function judge(text: string, name: SaidName): Judged[] {
  const { points: own, hug } = name.symbol;
  const evidence = evidenceFor(text, name);
  // «اقفل القوس» on its own is an order to somebody.
  const isOrder = isHalf(name) && hasArabic(name.symbol.name);
  if (own === 'asked' || isOrder || evidence === 'thing' || isRepeated(text, name)) return [];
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
    if (points < CLEAR) continue;
    const last = habits.at(-1);
    if (last && start <= last.to) {
      last.to = end + NEAR;
      last.points += points;
    } else habits.push({ from: start - NEAR, to: end + NEAR, points });
  }
  return habits.filter(({ points }) => points >= SAYS_MARKS);
}

/** The names that are meant as marks, from first to last. */
export function saidMarks(text: string): SaidName[] {
  const said = [...text.matchAll(NAME)].flatMap(({ 0: name, index: start }) => {
    const symbol = symbolNamed(name);
    return symbol ? [{ symbol, start, end: start + name.length }] : [];
  });
  const names = withoutLists(text, said);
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
