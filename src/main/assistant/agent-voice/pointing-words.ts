// Whether a request speaks of something that the person is pointing at or looking at, which a picture would show.
import { phrases } from '../../../shared/agent/safety/phrases.ts';

const TIMES =
  'morning|afternoon|evening|weekend|week|month|year|time|spring|summer|autumn|winter|(?:mon|tues|wednes|thurs|fri|satur|sun)day';

const POINTED_AT = phrases(
  [
    `(?:this|these)(?! (?:${TIMES})\\b)|those|here`,
    'that(?= (?:one|thing|page|window|text|file|picture|word|line|button|email|message)\\b|$)',
    '(?:is|was|does|did) that',
    'on (?:the|my) screen|looking at|pointing at|selected|highlighted',
    'the (?:error|picture|photo|image|button|chart|graph|paragraph|selection|pointer)',
  ],
  [
    String.raw`(?<![\u0600-\u06FF]|(?:الشهر|الأسبوع|العام|السنة|اليوم) )[وبلف]?(?:ده|دا|دي|دول|هنا|هون|هني)(?![\u0600-\u06FF])`,
    String.raw`(?<![\u0600-\u06FF])[وبلف]?(?:هذا|هذه|هذي|هاد|هاي)(?! (?:الشهر|الأسبوع|العام|السنة|اليوم))(?![\u0600-\u06FF])`,
    'على الشاشة|المحدد|رسالة الخط[أا]',
  ],
);

/** "Translate it", "reply to him": nothing before it that it could mean. */
const OPENS_WITH_PRONOUN =
  /^\W*(?:(?:please|can you|could you|and|now) )?[\w']+(?: [\w']+)? (?:it|them|him|her)\b/i;

/** `goesOn`: there was talk of something before, which "it" means. */
export function pointsAtSomething(words: string, goesOn = false): boolean {
  const request = words.trim().replace(/[\s.!?؟]+$/, '');
  return POINTED_AT.test(request) || (!goesOn && OPENS_WITH_PRONOUN.test(request));
}
