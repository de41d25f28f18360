// Words that steer the recording of a meeting instead of being typed.
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

export type MeetCommand = 'start' | 'stop' | 'pause' | 'resume';

const MAX_CHARS = 40;
const FILLER_BEFORE = /^\s*(?:ok|okay|right|so|hey|um|uh|please|now|and)\s+/;
const FILLER_AFTER = /\s+(?:please|now|for me|would you|will you)\s*$/;

const NOTES = '(?:taking )?notes?';
const RECORDING = '(?:the )?recording';

const SHAPES: readonly [MeetCommand, string][] = [
  ['stop', `(?:stop|quit|finish|end) ${NOTES}`],
  ['stop', `(?:stop|end) ${RECORDING}`],
  ['stop', '(?:wrap|finish) (?:(?:this|the) )?(?:up|meeting|call)'],
  ['pause', `pause (?:${NOTES}|${RECORDING})`],
  ['resume', `(?:resume|continue|carry on) ${NOTES}`],
  ['resume', `(?:resume|continue) ${RECORDING}`],
  ['start', '(?:take|start taking) notes?(?: (?:on|for) this(?: (?:call|meeting))?)?'],
  ['start', `(?:start|begin) ${RECORDING}`],
  ['start', 'note this (?:call|meeting)'],
];

/** In the dialects as in the standard language, and in the spelling of `normalizeForMatch`. */
const TAKING_NOTES_AR = '(?:كتابه|تدوين|تسجيل) (?:ال)?ملاحظات(?: الاجتماع| المكالمه)?';
const SHAPES_AR: readonly [MeetCommand, string][] = [
  // «سجل ملاحظات الاجتماع» is as often said to a colleague.
  ['start', 'دوني? (?:لي )?ملاحظات (?:الاجتماع|المكالمه)(?: (?:ده|دي|هذا|هذه))?'],
  ['start', `(?:ابدا|ابداي) ${TAKING_NOTES_AR}`],
  ['stop', `(?:وقف|اوقف|انه|خلص)ي? ${TAKING_NOTES_AR}`],
  ['resume', `(?:كمل|تابع|استانف)ي? ${TAKING_NOTES_AR}`],
];

const COMMANDS = [...SHAPES, ...SHAPES_AR].map(([command, shape]) => ({
  command,
  pattern: new RegExp(`^${shape}$`),
}));

export function meetCommand(text: string): MeetCommand | null {
  const plain = text
    .toLowerCase()
    .replace(/[.,!?;:"'’]/g, ' ')
    .replace(FILLER_BEFORE, ' ')
    .replace(FILLER_AFTER, ' ');
  const words = hasArabic(plain) ? normalizeForMatch(plain) : collapseSpaces(plain);
  if (!words || words.length > MAX_CHARS) return null;
  return COMMANDS.find(({ pattern }) => pattern.test(words))?.command ?? null;
}
