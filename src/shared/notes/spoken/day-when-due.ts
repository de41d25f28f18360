// "The dentist is tomorrow", said on Wednesday, is wrong in a reminder that comes on Thursday. The day's name holds.
import { DAY_MS } from '../../basics/time.ts';
import { hasArabic } from '../../language/arabic.ts';
import { localeFor } from '../../language/local-times.ts';
import { meaning, timeWords } from '../../times/words/lexicon.ts';
import { calendarDistance } from '../due-text.ts';

const daysAhead = meaning(({ day }) => day);
/** These are "early" and "lunch" as well as "tomorrow". */
const HAS_ANOTHER_MEANING = /^(?:باكر|غدا)$/;

function dayName(day: number, inArabic: boolean): string {
  const weekday = new Date(day).toLocaleDateString(localeFor(inArabic ? 'ar' : 'en'), { weekday: 'long' });
  return inArabic ? `يوم ${weekday}` : weekday;
}

/**
 * What a reminder says, with the name of the day for a "tomorrow" that would be read on another day. `wasReadAsDay` for words
 * from which the reminder has its day, so that none of them can be lunch.
 */
export function wordsWhenDue(text: string, saidAt: number, dueAt: number, wasReadAsDay = false): string {
  if (calendarDistance(dueAt, saidAt) === 0) return text;
  const words = timeWords(text);
  let result = '';
  let copied = 0;
  for (let at = 0; at < words.length; at++) {
    const read = daysAhead(words, at);
    const [first, last] = [words[at], read && words[read.next - 1]];
    // "Today" may as well be part of something else: "the news of today".
    if (!read?.value || !first || !last) continue;
    if (!wasReadAsDay && HAS_ANOTHER_MEANING.test(first.text)) continue;
    result += text.slice(copied, first.start) + dayName(saidAt + read.value * DAY_MS, hasArabic(first.text));
    copied = last.end;
    at = read.next - 1;
  }
  return result + text.slice(copied);
}
