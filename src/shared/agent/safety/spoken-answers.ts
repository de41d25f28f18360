// What the person says to a running agent: a yes or no to its card, or a remark while it works.
import { collapseSpaces } from '../../text/strings.ts';
import { exactly, phrases } from './phrases.ts';
import { APP_NAME, withoutAddress } from './request-words.ts';

export type InterjectionKind = 'thanks' | 'stop' | 'keep-going' | 'steer';

const CARRY_ON = "keep going|carry on|continue|go on|keep at it|keep trying|don'?t stop|yes please";
const YES = exactly([
  `(?:(?:yes|yeah|yep|ok|okay) (?:please )?)?(?:${CARRY_ON})(?: please)?`,
  'yes|yeah|yep|yup|ok|okay|sure|go ahead|do it|confirm|confirmed',
  '(?:approve|allow|send)(?: it)?|send it now|yes send it|post it|publish it',
  'كملي?|استمري?|نعم|[أا]يو[ها]|[أا]جل|تمام|موافق[ةه]?|ماشي|[أا]وكي|[أا]كيد|طبعا|حسنا',
  '(?:ابعت|ابعث|[اأ]رسل)ي?(?:ها|ه)?',
]);
const NO = exactly([
  "no|nope|nah|(?:don'?t|do not)(?: send(?: it)?)?|(?:cancel|decline)(?: it)?|skip it|not that|never ?mind",
  'لا|لأ|لاء|لا شكرا|بلاش|[إا]لغاء|[اأ]لغي?(?:ها|ه)?|(?:مش|مو|غير) موافق[ةه]?',
  '(?:ما ?|م)ت(?:بعت|رسل)ي?(?:ها|هو)?ش|(?:لا|ما) ت(?:بعت|بعث|رسل)ي?(?:ها|ه)?',
]);

const PRAISE = [
  'thank you(?: so much| very much)?|thanks(?: a lot)?|thx|cheers',
  'great|nice|cool|perfect|awesome|good job|well done|good|amazing|love it',
  'شكرا(?: (?:جزيلا|ليك|لك))?|تسلمي?|تمام|حلو|ممتاز|رائع',
].join('|');
const THANKS = exactly([
  `(?:(?:ok|okay|oh|wow|yes|yeah) )?(?:${PRAISE})(?: (?:${APP_NAME}|man|bro|mate|buddy))?`,
]);
const STOP = exactly([
  "stop(?: it| now)?|(?:that'?s )?enough|never ?mind|forget it|cancel(?: it)?|leave it",
  '[أا]?وقف|توقفي?|اسكت|خلاص|كفاي[ةه]|[اأ]لغي?',
]);
const BARE_YES = exactly(['yes|yeah|yep|yup|ok|okay|sure|alright|all right', '[أا]يوه|نعم']);
const MENTIONS_GOING_ON = phrases(["keep|carry|continue|go on|don'?t stop"], ['كمل|استمر']);

const NOTES: Record<InterjectionKind, string> = {
  thanks:
    'That is encouragement, not an instruction, and it does not mean the task is finished. Carry on with the task exactly where you were.',
  'keep-going': 'Keep going with the task as you were. Do not stop to ask; finish the job.',
  stop: 'They want you to stop. Take no further step; finish now with "done", saying plainly what was and was not done.',
  steer:
    'Take it as a correction or an addition to the task and adjust what you are doing. If it changes the goal, follow the new one. If it cancels something you have already done, say so plainly rather than pretending it did not happen.',
};

const ARABIC_MARKS = /[\u064B-\u0652\u0640]/g;

function spokenWords(text: string): string {
  const words = text
    .toLowerCase()
    .replace(ARABIC_MARKS, '')
    .replace(/[.!?،,;:]+/g, ' ');
  return withoutAddress(collapseSpaces(words)).trim();
}

/** Yes, no, or null for words that are neither. */
export function spokenConfirmAnswer(text: string): boolean | null {
  const words = spokenWords(text);
  if (YES.test(words)) return true;
  return NO.test(words) ? false : null;
}

export function interjectionKind(text: string): InterjectionKind {
  const words = spokenWords(text);
  if (THANKS.test(words)) return 'thanks';
  if (STOP.test(words)) return 'stop';
  return BARE_YES.test(words) || (YES.test(words) && MENTIONS_GOING_ON.test(words)) ? 'keep-going' : 'steer';
}

/** The user turn that hands a remark to the model. */
export function interjectionNote(text: string): string {
  return `THE USER JUST SAID, while you were working: "${text.trim()}"\n\n${NOTES[interjectionKind(text)]}`;
}
