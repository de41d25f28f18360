// Whether a request is a long task, scored from its words, and the limits that a long run gets.
import { sum } from '../../../shared/basics/numbers.ts';
import { HOUR_MS } from '../../../shared/basics/time.ts';
import { blankOut, either, wholeWords } from '../../../shared/text/phrases.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { givesOrder } from '../../agent/reasoning/triage/rules.ts';

const LONG_SCORE = 4;
const LONG_TODO_STEPS = 6;
const MAX_APP_POINTS = 6;

const LONG_LIMITS = {
  tokenBudget: 8_000_000,
  maxTurns: 320,
  maxWorkingMs: 3 * HOUR_MS,
  maxSteps: 1500,
  budgetMultiplier: 4,
};

export interface SizeVerdict {
  size: 'long' | 'short';
  score: number;
  reasons: string[];
}

type Signal = [points: number, reason: string] | null;

/** `latin` as whole words; `anywhere` also inside a word, as Arabic and file endings need. */
function named(latin: string, anywhere?: string): RegExp {
  return new RegExp([wholeWords(latin).source, ...(anywhere ? [either(anywhere)] : [])].join('|'), 'i');
}

/** The programs that the work goes through. What it is about, such as a folder or a meeting, is none. */
const APPS = {
  word: named('word', String.raw`\.docx\b|وورد`),
  excel: named('excel|spreadsheets?', String.raw`\.xlsx\b|إكسل|اكسل`),
  powerpoint: named(String.raw`power\s?point|slides?`, String.raw`\.pptx\b|باوربوينت`),
  outlook: named('outlook', 'أوتلوك|اوتلوك'),
  mail: named('e-?mails?|inbox|gmail|mailbox', 'إيميل|ايميل|البريد'),
  whatsapp: named(String.raw`whats\s?app`, 'واتس'),
  telegram: named('telegram', 'تيليجرام|تلجرام|تليجرام'),
  slack: named('slack', 'سلاك'),
  teams: named('microsoft teams|teams (?:chat|message)'),
  docs: named('google (?:docs?|sheets?|drive)|notion'),
  calendar: named('calendar', 'تقويم'),
  browser: named('website|web page|browser|chrome|portal|dashboard', 'موقع'),
};
const NOT_THE_APP_WORD = wholeWords('word (?:for|by) word');

const THINGS =
  '(?:e-?mail|message|chat|file|document|row|invoice|client|customer|contact|lead|order|page|item|ticket|thread|sheet)s?|entries|records|replies|people';
const ONE_MORE_WORD = String.raw`(?:\w+ )?`;
const EVERY_THING = named(
  `(?:all|every|each) (?:of )?(?:(?:the|my|our|these|those) )?${ONE_MORE_WORD}(?:${THINGS}|tabs?|conversations?)`,
  String.raw`(?:كل|جميع) (?:ال\s*)?(?:رسائل|الرسائل|ايميلات|إيميلات|ملفات|الملفات|العملاء|الطلبات|الفواتير|المحادثات)`,
);
const COUNTED_THINGS = new RegExp(
  wholeWords(String.raw`(\d{1,4}) ${ONE_MORE_WORD}(?:${THINGS}|(?:slide|article|post|report)s?)`),
  'gi',
);
const SEQUENCE_WORDS = new RegExp(
  named(
    "then|after that|afterwards|next|finally|and also|as well as|once (?:that|it'?s|you'?ve|you have) (?:done|finished)",
    'ثم|وبعدين|بعد كده|بعد ذلك|وبعد كدا',
  ),
  'gi',
);
const SAYS_IT_IS_LONG = named(
  [
    'long task|long job|take your time|end to end|from start to finish|all day|overnight',
    "while (?:i'?m|i am) (?:away|out|gone|in a meeting)",
    'go through|work through|one by one|each one|whole (?:inbox|folder|list|sheet|workbook|document)',
  ].join('|'),
  'واحد واحد|خد وقتك|كل اليوم|من الأول للآخر',
);

function appsSignal(task: string): Signal {
  const text = blankOut(task, NOT_THE_APP_WORD);
  const apps = Object.values(APPS).filter((app) => app.test(text)).length;
  return apps >= 2 ? [Math.min(MAX_APP_POINTS, (apps - 1) * 2), `apps:${apps}`] : null;
}

function countSignal(task: string): Signal {
  const largest = Math.max(0, ...Array.from(task.matchAll(COUNTED_THINGS), ([, count]) => Number(count)));
  if (largest >= 20) return [4, 'count:20+'];
  return largest >= 5 ? [2, 'count:5+'] : null;
}

function sequenceSignal(task: string): Signal {
  const count = task.match(SEQUENCE_WORDS)?.length ?? 0;
  if (count >= 3) return [3, 'sequence:3+'];
  return count > 0 ? [count, `sequence:${count}`] : null;
}

function lengthSignal(task: string): Signal {
  const words = splitWords(task).length;
  if (words > 120) return [2, 'words:120+'];
  return words > 60 ? [1, 'words:60+'] : null;
}

export function sizeOfTask(task: string, { todoSteps = 0, carried = false } = {}): SizeVerdict {
  const signals: Signal[] = [
    appsSignal(task),
    EVERY_THING.test(task) ? [3, 'every'] : null,
    countSignal(task),
    sequenceSignal(task),
    // "I soaked them overnight" tells of no work for the agent.
    SAYS_IT_IS_LONG.test(task) && givesOrder(task) ? [LONG_SCORE, 'explicit'] : null,
    lengthSignal(task),
    todoSteps >= LONG_TODO_STEPS ? [LONG_SCORE, `plan:${todoSteps}`] : null,
    carried ? [LONG_SCORE, 'carried'] : null,
  ];
  const found = signals.filter((signal) => signal !== null);
  const score = sum(found.map(([points]) => points));
  return { size: score >= LONG_SCORE ? 'long' : 'short', score, reasons: found.map(([, reason]) => reason) };
}

export function longLimitOptions(budget: number) {
  const { budgetMultiplier, ...limits } = LONG_LIMITS;
  return { ...limits, budget: budget * budgetMultiplier };
}
