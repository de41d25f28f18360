// Holds an answer to what its model was shown: a citation that points at anything else is taken out.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { tidyPunctuation } from '../../../../shared/ask/citation-marks.ts';
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { secondsClock } from '../../../../shared/basics/time.ts';

const GROUP = /(\s?)\[([^[\]\n]{3,300})\]/g;
const BETWEEN_KEYS = /\s*[,;،]\s*|\s+/;
const MOMENT = /^([^\s@]+)@(\d{1,3}):(\d{1,2})$/;
const OTHER_KEY = /^(?:(?:note|mem|dict|run|rem|doc|cmt):\S+|src:[a-z]+-\d+)$/;

const isKey = (part: string) => MOMENT.test(part) || OTHER_KEY.test(part);

/** A model may write a moment as "1:5". */
function canonicalKey(key: string): string {
  const [, meeting, minutes, seconds] = MOMENT.exec(key) ?? [];
  if (!meeting) return key;
  return `${meeting}@${secondsClock(Number(minutes) * 60 + Number(seconds))}`;
}

/** Replaces each group of brackets that holds a key. Others, such as "[see above]", stay. */
function replaceMarks(text: string, replacement: (keys: string[], space: string) => string): string {
  const replaced = text.replace(GROUP, (group, space: string, content: string) => {
    const keys = content.split(BETWEEN_KEYS).filter(isKey);
    return keys.length > 0 ? replacement(keys, space) : group;
  });
  return tidyPunctuation(replaced);
}

export interface CheckedAnswer {
  text: string;
  /** Each once, in the order of their first marks. */
  citations: AskCitation[];
  dropped: number;
}

/** `passages` is what the model was shown, by key. */
export function checkCitations(text: string, passages: ReadonlyMap<string, AskCitation>): CheckedAnswer {
  const cited = new Map<string, AskCitation>();
  let dropped = 0;
  const checked = replaceMarks(text, (keys, space) => {
    const marks = keys.map(canonicalKey).flatMap((key) => {
      const passage = passages.get(key);
      if (passage) cited.set(key, passage);
      else dropped++;
      return passage ? [`[${key}]`] : [];
    });
    return marks.length > 0 ? space + marks.join('') : '';
  });
  return { text: checked, citations: [...cited.values()], dropped };
}

export function withoutCitations(text: string): string {
  return replaceMarks(text, () => '');
}

const LONGEST_NOTHING = 240;
const BRACKETS = /\s?\[[^[\]\n]*\]/g;
const LIST = /\n *(?:[-*•]|\d+[.)]) /;
const NOTHING = [
  /^you (?:had|have|haven['’]t|have not|didn['’]t have|did not have) (?:no|any)\b/i,
  /^there (?:were|are|was|is) (?:no|nothing)\b/i,
  /^(?:i )?(?:couldn['’]t|could not|can['’]t|cannot|didn['’]t|did not) find\b/i,
  /^i (?:don['’]t|do not) (?:see|have)\b/i,
  /^nothing (?:in|about|was|found)\b/i,
  /^no (?:meetings?|notes?|emails?|mail|events?|results?|information|record)\b/i,
  /^(?:لم أجد|لم اجد|ما لقيتش|مالقيتش|لا يوجد|لا توجد|ليس لديك|لم يكن لديك|مفيش|ماكانش عندك)/,
];

function soundsLikeNothing(answer: string): boolean {
  const text = answer.replace(BRACKETS, '').trim();
  if (!text || text.length > LONGEST_NOTHING || LIST.test(text)) return false;
  return NOTHING.some((pattern) => pattern.test(text));
}

/** What the model says of it counts before how the answer sounds. */
export function answerFound(found: boolean | undefined, answer: string): boolean {
  return found ?? !soundsLikeNothing(answer);
}

export function notFound(question: string, isAboutMeeting: boolean): string {
  const inArabic = hasArabic(question);
  if (isAboutMeeting) return inArabic ? 'لم أجد هذا في اجتماعاتك.' : "I couldn't find that in your meetings.";
  return inArabic
    ? 'لم أجد هذا في اجتماعاتك أو ملاحظاتك أو ذاكرتك أو التطبيقات المتصلة.'
    : "I couldn't find that in your meetings, notes, memory or connected apps.";
}
