// A sentence as its words and times, and what is left of it without those that were understood.
import { type FoundTime, timesAmong } from '../../times/grammar/said-time.ts';
import { timeWords } from '../../times/words/lexicon.ts';
import type { SaidWord } from '../../times/words/said-words.ts';
import { either, inOrder, many, maybe, type Rule } from '../../times/grammar/rule.ts';
import { anyOfWords, CLOSINGS, KNOWN_WORDS, PURPOSE } from './request-words.ts';

export interface Sentence {
  text: string;
  words: readonly SaidWord[];
  /** Looked for when they are first asked for, which takes longest. */
  readonly times: readonly FoundTime[];
}

const purpose = anyOfWords(...PURPOSE);
const polite = anyOfWords(...CLOSINGS);
/** Left of a time: "early tomorrow to pack". */
const aboutWhen = anyOfWords(
  'early,late,later,sometime,exactly,right,also,again,over,maybe,once,twice,one',
  'بدري,متاخر,علي طول,مباشره,فورا',
);
const joiner = anyOfWords("and,so,then,plus,is,are,it's", 'و,ف,هو,هي');

/** «تايمر ساعة» lasts one hour. Elsewhere «ساعة» also stands before a clock time. */
const TIMER_OF_ONE =
  /(?<=(?:تايمر|م[ؤو]قت|عداد) )ل?(?=(?:ساع[ةه]|دقيق[ةه])(?:$|[.،,]| (?:ل|و(?:نص|ربع|تلت|ثلث)|من |عشان |علشان )))/gu;

/** "Remind me to, uh, call Ben", but not "call Um Ahmed" and «كأس أمم أفريقيا» */
const HESITATION =
  /(?<=\S)[,،]?\s+(?:[Uu][hm]+|[Ee]r+m*|[Hh]m+|[اأإ]م{2,}(?=[,،])|م{3,}|آ{2,}|[اأ]{3,})(?:[,،]|(?!\s+\p{Lu}))(?=\s|$)/gu;

/** "Tomorrow's 7 o'clock alarm" is the one that rings tomorrow at seven. */
export function withoutOwningDays(said: string): string {
  return said.replace(/(?<=day|tomorrow|tonight|morning|afternoon|evening|weekend)['’]s(?=\s)/gi, '');
}

/** `follows` reads what may stand right behind a time. */
export function sentenceOf(said: string, follows?: Rule<unknown>): Sentence {
  const text = said.replace(HESITATION, '').replace(TIMER_OF_ONE, '1 ');
  const words = timeWords(text, KNOWN_WORDS);
  let times: readonly FoundTime[] | undefined;
  return {
    text,
    words,
    get times() {
      return (times ??= timesAmong(words, follows));
    },
  };
}

/** Whether only such words lie between. */
export function isOnly(rule: Rule<unknown>, words: readonly SaidWord[], from: number, next: number): boolean {
  let at = from;
  while (at < next) {
    const read = rule(words, at);
    if (!read || read.next > next) return false;
    at = read.next;
  }
  return true;
}

/** What stood around a time that is left out. A mark follows the word before it at once. */
function closedUp(before: string, after: string): string {
  if (before.endsWith('(') && after.startsWith(')'))
    return closedUp(before.slice(0, -1).trimEnd(), after.slice(1).trimStart());
  const isTight = before === '' || before.endsWith('(') || /^[!?؟)]/.test(after);
  return `${before}${isTight ? '' : ' '}${after}`;
}

/** The text between two words, without the times that were understood. */
export function textBetween(
  { text, words }: Sentence,
  from: number,
  next: number,
  without: readonly FoundTime[] = [],
): string {
  const first = words[from];
  if (!first || next <= from) return '';
  const end = words[next]?.start ?? text.length;
  const pieces: string[] = [];
  let at = first.start;
  for (const time of without.toSorted((one, other) => one.start - other.start)) {
    if (time.start < at || time.end > end) continue;
    pieces.push(text.slice(at, time.start).trim());
    at = time.end;
  }
  return [...pieces, text.slice(at, end).trim()]
    .reduce(closedUp)
    .replace(/\s+(?=[,.;:،؛])/g, '')
    .replace(/([,،])[,،]+/g, '$1')
    .trim();
}

/** Without the marks at its ends. A last full stop stays with "etc." and the like. */
export function withoutEndMarks(text: string): string {
  return text.replace(/^[\s,;:،؛.\-–—]+|[\s,;:،؛!?؟\-–—]+$/g, '').replace(/(?<!\.\S{1,3})\.$/, '');
}

/** What may stand right behind «ذكرني» and begins with a ب of its own. Where a word could be both, it keeps its letter. */
const OWN_BA_AR = [
  // People
  'بابا|بنت|بنات|باسل|باسم|بتول|بثين[ةه]|بدر|بدري[ةه]|بدور|بسام|بسم[ةه]|بشار|بشرى|بشير|بكر|بلال|بندر|بهاء',
  // Things
  'باب|بيت|بيوت|بلد|بنك|بنوك|باص|بريد|برنامج|برامج|بطاق[ةهت]|بطاقات|بطاري[ةهت]|بطول[ةهت]|بدل[ةهت]|بيانات|بواب[ةهت]',
  'بنزين|بقال[ةه]|بضاع[ةهت]|بصل|بيض|بطاطس|بسكويت|بيتزا',
  // When, how and how much
  'بعد|بعدما|بعدين|بين|باقي|بقي[ةهت]|بعض|بدون|بدل|بد|بسرع[ةه]|بليز|بخصوص|بش[أا]ن|برضه|بره|برا',
].join('|');

/**
 * «ذكرني بـ» is "remind me of", and «بأن» "to": they go with it. Before less than three letters the ب is the word's own,
 * but for a few deeds.
 */
const ABOUT_AR = new RegExp(
  `^ب[أا]ن\\s+(?=\\S)|^(?!(?:${OWN_BA_AR})(?:ي|ك|ه|ها|نا|كم|هم)?(?:\\s|$))ب(?=\\p{L}{3}|(?:رد|حل|سد|حج|كي)(?:\\s|$))`,
  'u',
);

/** "To call Ben, please." is "call Ben". */
export function purposeIn(said: string): string {
  const text = withoutEndMarks(said);
  const words = timeWords(text, KNOWN_WORDS);
  const courtesies = many(either(polite, joiner));
  const begin = inOrder(courtesies, aboutWhen, purpose)(words, 0)?.next ?? 0;
  const from = inOrder(courtesies, maybe(purpose), courtesies)(words, begin)?.next ?? 0;
  let next = words.length;
  while (next > from && (isOnly(polite, words, next - 1, next) || isOnly(joiner, words, next - 1, next)))
    next--;
  const first = words[from];
  const last = words[next - 1];
  if (!first || !last || next <= from) return '';
  return withoutEndMarks(text.slice(first.start, next < words.length ? last.end : text.length));
}

/** The same for what stands behind the words that ask. */
export function matterIn(said: string): string {
  return purposeIn(said).replace(ABOUT_AR, '');
}
