// Which actions suit an answer, by what it is made of.
import { normalizeForMatch } from '../language/arabic.ts';
import { wholeWords } from '../text/phrases.ts';
import { countMatches } from '../text/strings.ts';
import { isGone } from '../times/grammar/calendar.ts';
import { timesIn } from '../times/grammar/said-time.ts';
import { ASK_ACTIONS, type AskAction } from './actions.ts';
import { withoutKeys } from './citation-marks.ts';

const MAX_SHOWN = 2;
const LONG_ANSWER = 1200;

const LIST_LINE = /^\s*(?:[-*•]|\d+[.)]|\[[ x]\])\s+\S/gim;

const MEETINGS = wholeWords('meeting|call|appointment|event|invite|sync');
const MEETINGS_AR = arabic('اجتماع|مكالمه|موعد');

const TASKS = wholeWords(
  'todos?|tasks?|follow ?ups?|action items?|need to|should|must|due|deadline|promised',
);
const HYPHENED_TASKS = /\bto-dos?\b/i;
const TASKS_AR = arabic('مهام|مهمه|لازم|مطلوب');

const LETTER = [
  /^(?:subject:|(?:dear|hi|hello|hey)\s)/im,
  /\n(?:best|regards|thanks|cheers),?\s*\n/i,
  /^(?:مرحبا|اهلا|عزيزي)/m,
];

/** Whole words of a folded text. */
function arabic(words: string): RegExp {
  return new RegExp(`(?:^| )(?:${words})(?= |$)`);
}

function scoresFor(answer: string): Partial<Record<AskAction, number>> {
  const text = withoutKeys(answer);
  const folded = normalizeForMatch(text);
  const lines = countMatches(text, LIST_LINE);
  const hasTime = timesIn(text).some(
    ({ said: { day }, doubt }) => !isGone(day) && (doubt === 'none' || (day && doubt === 'word')),
  );
  const hasMeeting = MEETINGS.test(folded) || MEETINGS_AR.test(folded);
  const hasTasks = TASKS.test(folded) || HYPHENED_TASKS.test(text) || TASKS_AR.test(folded);
  return {
    note: 1,
    todos: lines >= 2 && hasTasks ? 4 : lines >= 3 ? 2 : 0,
    reminder: hasTime ? 3 : 0,
    calendar: hasTime && hasMeeting ? 4 : 0,
    email: LETTER.some((shape) => shape.test(text)) ? 5 : 0,
    gdoc: text.length > LONG_ANSWER ? 1.5 : 0,
  };
}

/** Those that fit best, best first, and the others. */
export function fittingActions(answer: string): { shown: AskAction[]; more: AskAction[] } {
  const scores = scoresFor(answer);
  const scoreOf = (action: AskAction) => scores[action] ?? 0;
  const shown = ASK_ACTIONS.filter((action) => scoreOf(action) > 0)
    .toSorted((one, other) => scoreOf(other) - scoreOf(one))
    .slice(0, MAX_SHOWN);
  return { shown, more: ASK_ACTIONS.filter((action) => !shown.includes(action)) };
}
