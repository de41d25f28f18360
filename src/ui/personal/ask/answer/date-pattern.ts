// Finds the dates and times in an answer.
import { monthPattern, timePattern, weekdayPattern } from '../../../../shared/ask/date-words.ts';

const DAY = String.raw`\d{1,2}(?:st|nd|rd|th)?`;
const WEEKDAY_BEFORE = String.raw`(?:${weekdayPattern}\b,?\s+)?`;
const TIME_AFTER = String.raw`(?:,?\s+(?:at\s+)?${timePattern})?`;
const AT_TIME = String.raw`(?:\s+at\s+${timePattern})?`;

const IN_ENGLISH = [
  String.raw`${WEEKDAY_BEFORE}${DAY}\s+${monthPattern}(?:\s+\d{4})?${TIME_AFTER}`,
  String.raw`${WEEKDAY_BEFORE}${monthPattern}\s+${DAY}(?:,?\s+\d{4})?${TIME_AFTER}`,
  String.raw`\d{4}-\d{2}-\d{2}`,
  `(?:today|tomorrow|yesterday|tonight)${AT_TIME}`,
  `(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day${AT_TIME}`,
  timePattern,
].join('|');
const IN_ARABIC = 'اليوم|غدًا|غدا|بكرة|بكره|أمس|امبارح|الأحد|الاثنين|الإثنين|الثلاثاء|الأربعاء|الخميس|الجمعة|السبت';

/** A date with its time is one match. */
export const answerDatePattern = new RegExp(
  String.raw`((?<![\p{L}\p{N}_:])(?:${IN_ENGLISH})(?![\p{L}\p{N}_]|:\d)|(?<!\p{L})(?:${IN_ARABIC})(?!\p{L}))`,
  'giu',
);
