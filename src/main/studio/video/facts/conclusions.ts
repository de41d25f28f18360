// Phrases with which a text sums itself up. Each reader of sources counts a few more than the one before.
import { either } from '../../../../shared/text/phrases.ts';

const ENGLISH =
  'common thread|in short|overall|bottom line|takeaway|in conclusion|the lesson|the pattern|in sum';
const ARABIC = 'الخلاصة|القاسم المشترك|باختصار';
const KEY_POINTS = 'the key is|the key lesson|the key point';
const MAIN_IDEA = 'الفكرة الأهم';

const pattern = (english: string, arabic: string) =>
  new RegExp(`\\b${either(english)}\\b|${either(arabic)}`, 'i');

/** In a text that is read line by line. */
export const CONCLUSION_PHRASE = pattern(ENGLISH, ARABIC);

/** In the facts of a research report. */
export const REPORT_CONCLUSION = pattern(`${ENGLISH}|${KEY_POINTS}`, `${ARABIC}|${MAIN_IDEA}`);

/** In a long source, of which little is kept. */
export const SOURCE_CONCLUSION = pattern(
  `${ENGLISH}|${KEY_POINTS}|what this means|what it all means`,
  `${ARABIC}|${MAIN_IDEA}`,
);
