// Finds the prompt that a job waits on, in the last lines that it printed.
import type { JobQuestion } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { cutText, shortenText } from '../../../../../shared/text/cut.ts';
import { lastLines } from './lines.ts';

/** What is looked at of the output, and what a question is judged by. */
const LINES = 8;
/** A longer line is no prompt. */
const MAX_LINE = 1000;
const MAX_TEXT = 300;
const MAX_OPTIONS = 4;
const MAX_OPTION = 80;
/** What an agent's own screen may show below its prompt, besides the options and hints. */
const SCREEN_LINES = 3;

/** A question with the lines in which it stood: the prompt itself often leaves out what it is about. */
export interface SeenQuestion extends JobQuestion {
  seen: readonly string[];
}

interface PromptRule {
  /** The only agent that asks so. */
  tool?: string;
  shape: RegExp;
  kind: JobQuestion['kind'];
  /** How many of the last lines it may stand in. */
  within: number;
}

const MARKS = String.raw`^\W*`;
const HINT_AT_END = String.raw`(?: *(?:\[[^\]]{1,12}\]|\([^)]{1,12}\)))? *$`;
const DIRECTLY = { kind: 'yes-no', within: 2 } as const;
const ON_SCREEN = { kind: 'choice', within: 6 } as const;

const SECRET_NAME =
  'password|passphrase|passcode|pin|token|api key|otp|2fa code|verification code|one-time code';

/** The first that applies decides. */
const PROMPT_RULES: readonly PromptRule[] = [
  {
    shape: new RegExp(
      String.raw`^ *(?:please )?(?:(?:enter|type|input|provide) )?(?:(?:your|the|a|new) )?(?:[\w.-]+ ){0,2}(?:${SECRET_NAME})(?: (?:for|of) .{1,100}?)? *[:?] *$`,
      'i',
    ),
    kind: 'secret',
    within: 1,
  },
  { shape: /^(?:username|password) for '[^']+': *$/i, kind: 'secret', within: 1 },
  {
    tool: 'claude',
    shape: new RegExp(
      String.raw`${MARKS}do you want to (?:proceed|make this edit|create|run|allow|overwrite|apply|fetch|use)\b.*\?`,
      'i',
    ),
    ...ON_SCREEN,
  },
  {
    tool: 'codex',
    shape: new RegExp(
      String.raw`${MARKS}(?:allow command\?|approve\?|would you like to (?:run|apply|make|allow) .*\?|allow codex to .*\?)`,
      'i',
    ),
    ...ON_SCREEN,
  },
  {
    tool: 'gemini',
    shape: new RegExp(
      String.raw`${MARKS}(?:allow execution(?: of)?.*\?|apply this change\?|do you want to proceed\?)`,
      'i',
    ),
    ...ON_SCREEN,
  },
  {
    tool: 'copilot',
    shape: new RegExp(String.raw`${MARKS}do you want to (?:run|allow|execute|use) .*\?`, 'i'),
    ...ON_SCREEN,
  },
  { tool: 'aider', shape: /\(Y\)es\/\(N\)o.*: *$/i, ...DIRECTLY },
  { shape: /ok to proceed\? *\(y\) *$/i, ...DIRECTLY },
  {
    shape: /are you sure you want to continue connecting \(yes\/no(?:\/\[fingerprint\])?\)\? *$/i,
    ...DIRECTLY,
  },
  {
    shape:
      /(?:\([yY]\/[nN]\)|\[[yY]\/[nN]\]|\((?:yes|Yes)\/(?:no|No)\)|\[(?:yes|Yes)\/(?:no|No)\]) *[?:]? *$/,
    ...DIRECTLY,
  },
  {
    shape: new RegExp(
      String.raw`${MARKS}(?:do you want to|would you like to|are you sure you want to) .{3,200}\?${HINT_AT_END}`,
      'i',
    ),
    ...DIRECTLY,
  },
  {
    shape: /\b(?:press enter|press return|hit enter|press any key)\b/i,
    kind: 'enter',
    within: 2,
  },
  {
    shape: new RegExp(String.raw`\b(?:overwrite|replace)\b.{0,120}\?${HINT_AT_END}`, 'i'),
    ...DIRECTLY,
  },
];

const POINTER = '[❯>›→*●]';
const MENU_LINE = new RegExp(String.raw`^ *(?:${POINTER} *)?(\d)[.)] +(\S.{0,299})$`);
const HINT_LINE = /^ *\(?(?:(?:esc|enter|tab|shift\+tab|ctrl\+[a-z\d])\b|[↑↓]).{0,60}\)?$/i;
const LEADING_POINTER = new RegExp(`^${POINTER} *`);

/** A menu drawn again with its pointer elsewhere is the same menu. */
function seenIn(lines: readonly string[]): string[] {
  return lines.map((line) => line.replace(LEADING_POINTER, ''));
}

/** Whether a prompt is another than the one before, and not that one drawn again. */
export function isNewQuestion(question: SeenQuestion, before: SeenQuestion | null): boolean {
  return before?.text !== question.text || question.seen.some((line) => !before.seen.includes(line));
}

function menuIn(lines: readonly string[]): { number: number; option: string }[] {
  return lines.flatMap((line) => {
    const [, number, option = ''] = MENU_LINE.exec(line) ?? [];
    return number ? [{ number: Number(number), option: shortenText(option.trim(), MAX_OPTION) }] : [];
  });
}

function matchRule(rule: PromptRule, lines: readonly string[]): SeenQuestion | null {
  const from = Math.max(0, lines.length - rule.within);
  const at = lines.findLastIndex(
    (line, index) => index >= from && line.length <= MAX_LINE && rule.shape.test(line),
  );
  if (at < 0) return null;
  const below = lines.slice(at + 1);
  const others = below.filter((line) => !MENU_LINE.test(line) && !HINT_LINE.test(line));
  if (others.length > (rule.tool ? SCREEN_LINES : 0)) return null;

  const menu = rule.kind === 'choice' ? menuIn(below) : [];
  const isMenu = menu.length >= 2;
  // An option is chosen by its place among them, which must be the number that the agent gave it.
  const isWhole = menu.every(({ number }, place) => number === place + 1);
  const text = (lines[at] ?? '').trim().replace(LEADING_POINTER, '');
  return {
    text: text.length > MAX_TEXT ? `${cutText(text, MAX_TEXT - 3)}…` : text,
    kind: rule.kind === 'choice' && !isMenu ? 'yes-no' : rule.kind,
    options: isMenu ? menu.slice(0, MAX_OPTIONS).map(({ option }) => option) : [],
    answerBy: rule.kind === 'secret' || !isWhole ? 'terminal' : 'type',
    confidence: 'pattern',
    seen: seenIn(lines),
  };
}

/** `tool` is the agent's id; see `toolIdOf`. */
export function promptIn(tail: string, tool: string): SeenQuestion | null {
  const lines = lastLines(tail, LINES);
  for (const rule of PROMPT_RULES) {
    const found = !rule.tool || rule.tool === tool ? matchRule(rule, lines) : null;
    if (found) return found;
  }
  return null;
}

const ENDS_AS_QUESTION = /\?[ "')*_]*$/;
const ASKS_FOR_INPUT = /\b(?:enter|type|choose|select|pick|provide|input)\b.{0,80}: *$/i;

/** The last line, when it reads as a question. It counts only after a silence. */
export function questionLine(tail: string): SeenQuestion | null {
  const lines = lastLines(tail, LINES);
  const text = lines.at(-1) ?? '';
  if (!text || text.length > MAX_TEXT) return null;
  if (!ENDS_AS_QUESTION.test(text) && !ASKS_FOR_INPUT.test(text)) return null;
  return { text, kind: 'text', options: [], answerBy: 'type', confidence: 'silence', seen: seenIn(lines) };
}
