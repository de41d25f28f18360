// What kind of answer a question wants.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { arabicParts, arabicWords, padded } from './arabic-phrases.ts';

export interface QuestionIntents {
  /** What is to be done, and who promised it. */
  tasks: boolean;
  /** What was decided. */
  decisions: boolean;
  /** About the user's own part. */
  mine: boolean;
  /** The earliest of its kind. */
  first: boolean;
  /** How a view has changed over time. */
  evolve: boolean;
}

const TASKS = [
  wholeWords(
    String.raw`to-?dos?|to do|tasks?|action items?|follow-?ups?|follow ups?|owe|going to do|took on|(?:promis|commit)\w*`,
  ),
  wholeWords("said (?:i|we)(?:['’]d| would| will)"),
  wholeWords("(?:told|(?:i|we) tell) .{0,40}?\\b(?:i|we)(?:['’]d| would| will| was going)"),
];
const TASKS_AR = arabicParts(
  'مهام',
  'مهمه',
  'تاسك',
  'وعدت',
  'هعمل',
  'سأفعل',
  'المطلوب',
  'مطلوب مني',
  'اتفقت اعمل',
);

const DECISIONS = wholeWords(String.raw`(?:decid|decision)\w*|agreed|settled`);
const DECISIONS_AR = arabicParts('قرار', 'قررنا', 'تقرر', 'اتفقنا');

const MINE = wholeWords('i|me|my|mine|myself');
const MINE_AR = arabicWords('انا', 'بتاعي', 'عليا', 'وعدت', 'قلت');

const FIRST = wholeWords('first|earliest|oldest');
const FIRST_AR = arabicWords('اول');

const EVOLVE = wholeWords(String.raw`evolv\w*|changed?|over time|opinion|view on|stance|thinks? about`);
const EVOLVE_AR = arabicParts('رايه', 'رايها', 'رايهم', 'اتغير', 'موقف');

export function intentsOf(question: string): QuestionIntents {
  const folded = normalizeForMatch(question);
  const words = padded(question);
  return {
    tasks: TASKS.some((pattern) => pattern.test(question)) || TASKS_AR.test(folded),
    decisions: DECISIONS.test(question) || DECISIONS_AR.test(folded),
    mine: MINE.test(question) || MINE_AR.test(words),
    first: FIRST.test(question) || FIRST_AR.test(words),
    evolve: EVOLVE.test(question) || EVOLVE_AR.test(folded),
  };
}
