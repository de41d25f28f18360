// An appointment of the user's own, which gets its reminder unasked.
import type { SaidTime } from '../../times/grammar/said-time.ts';
import { momentOf } from '../../times/moment.ts';
import { timeWords } from '../../times/words/lexicon.ts';
import { anyOfWords, APPOINTMENTS, CLOSINGS, HAVING, KNOWN_WORDS } from './request-words.ts';
import { isOnly, purposeIn, type Sentence, textBetween } from './sentence.ts';
import type { Thought } from './thought.ts';

const polite = anyOfWords(...CLOSINGS);
/** "Doctor's appointment", "my interview with Nadia", "I have …". Not "the dentist charged me". */
const event = anyOfWords(...APPOINTMENTS);
const having = anyOfWords(...HAVING);
const mine = anyOfWords('my,our,the,a,an');
const others = anyOfWords('his,her,their,your,he,she,they,you,i,we,it', 'عنده,عندها,عندهم,له,لها,ليه,ليها');
const aboutIt = anyOfWords('with,at,in,for,to,about,of,is,and,مع,في,عند,بتاع,بتاعي,ل,ب,حق,علي,بخصوص');

export function namesAppointment(what: string): boolean {
  const words = timeWords(what, KNOWN_WORDS);
  if (having(words, 0)) return true;
  const from = mine(words, 0)?.next ?? 0;
  const place = [from, from + 1, from + 2].find((at) => event(words, at) !== null);
  if (place === undefined || words.slice(0, place).some((_, at) => others(words, at) !== null)) return false;
  const next = event(words, place)?.next ?? place;
  // «موعد الأسنان»
  const isOfThing = /^ال./.test(words[next]?.text ?? '');
  return next === words.length || isOfThing || aboutIt(words, next) !== null || event(words, next) !== null;
}

/** Dinner at 8 is in the evening, and the dentist in the morning: only what it is tells. */
export function isEitherHalf({ clock, part }: SaidTime): boolean {
  return clock !== undefined && !clock.half && !clock.hasZero && !part && clock.hour >= 7 && clock.hour <= 9;
}

/** "Doctor's appointment on the 22nd at 10:15" wants a reminder, although nobody asks for one. */
export function appointment(sentence: Sentence, now: number): Thought | null {
  const { text, words } = sentence;
  const [time, second] = sentence.times.filter(({ doubt }) => doubt === 'none');
  if (!time || second || /[?؟]$/.test(text)) return null;
  const { clock, day, rhythm } = time.said;
  const isAtAnEnd = time.from === 0 || isOnly(polite, words, time.next, words.length);
  const what = purposeIn(textBetween(sentence, 0, words.length, [time]));
  if (!clock || !day || rhythm || !isAtAnEnd || !namesAppointment(what)) return null;
  const moment = momentOf(time.said, { now });
  return (
    moment && { kind: 'reminder', text, what, times: [moment], asked: false, sure: !isEitherHalf(time.said) }
  );
}
