// Turns spoken keys into their characters: "press enter" at the end of prose, and any key in a verbatim dictation.
import { CLOSING_MARK, trimBothOf, wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { anyOf, anyPhrase } from '../../../../shared/text/word-sets.ts';
import { asksIn, callsSomebody, continuesSentence } from '../cues/last-request.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { JOIN_LEFT, JOIN_RIGHT, joinSpokenMarks } from './joins.ts';
import { glyphInCode, MARK_NAME } from './punctuation-names.ts';
import { isThing } from './said-marks.ts';

/** What a press adds to prose. Its marks have been written before. */
const PROSE_KEYS: Readonly<Record<string, string>> = {
  enter: '\n',
  return: '\n',
  tab: '\t',
  space: ' ',
  'space bar': ' ',
  spacebar: ' ',
};

const START = String.raw`(?<![\p{L}\p{N}_'’-])`;
const END = String.raw`(?![\p{L}\p{N}_'’-])`;
const PRESS = String.raw`(?:${START}${anyOf('press, hit, tap, strike')}\s+(?:the\s+)?)`;
const GAP = String.raw`[\s-]+`;
/** A terminal or a one-line field is told every character. */
const MARK_KEY = `${MARK_NAME}|dot|quote|(?:forward ?)?slash`;
const ANY_KEY = new RegExp(
  String.raw`${PRESS}?${START}(${anyPhrase(Object.keys(PROSE_KEYS), GAP)}|${MARK_KEY})${END}(?:\s+key${END})?[.,!?]*`,
  'giu',
);
const CLOSING_KEY = new RegExp(
  String.raw`(${PRESS})?${START}(${anyPhrase(Object.keys(PROSE_KEYS), GAP)})${END}(?:\s+key${END})?(?:,?\s+please${END})?[\s.,!?]*$`,
  'iu',
);
/** "Sam press tab Cairo": the next field, or the next line */
const KEY_WITHIN = new RegExp(
  String.raw`(?<![\s,،])[\s,،]+(?:press|hit)\s+(?:the\s+)?(enter|tab)(?:\s+key)?${END}[.,]?\s+(?!please)(?=\S)`,
  'giu',
);
/** "Summarize this page and press enter" */
const JOINED_ON = /\s(?:and|then|and then)\s*$/i;
/** How far back a key looks for what it may belong to */
const SENTENCE_REACH = 200;
/** "Hello space bar world" */
const SPACE_BETWEEN = new RegExp(
  String.raw`(?<=\p{L})(?<!\b(?:press|hit|tap|strike))\s+space\s*bar\s+(?=\p{L})`,
  'giu',
);
const BLANKS_BEFORE_MARK = new RegExp(String.raw`(?<![ \t])[ \t]+(?=${CLOSING_MARK}|…)`, 'gu');

function withJoins(characters: string): string {
  if (/^[.,;:?!…)\]}]$/.test(characters)) return JOIN_LEFT + characters;
  return /^[([{#$@]$/.test(characters) ? characters + JOIN_RIGHT : characters;
}

function nameOf(spoken: string): string {
  return spoken.toLowerCase().replace(/[\s-]+/g, ' ');
}

function tighten(text: string): string {
  return joinSpokenMarks(text)
    .replace(BLANKS_BEFORE_MARK, '')
    .replace(/ {2,}/g, ' ')
    .replace(/ ?([\n\t]) ?/g, '$1');
}

/** "Hello world, enter." and "hello world enter", but not "you may enter", "come in, enter" or "my tax return". */
function isMeantAsKey(before: string, name: string, isPressed: boolean): boolean {
  if (before.trim() === '') return isPressed || name !== 'space';
  if (continuesSentence(before, 'key') || (PROSE_KEYS[name] === '\n' && callsSomebody(before))) return false;
  if (isPressed) return name !== 'space';
  if (/[.!?؟…،,]\s*$/.test(before)) return name !== 'space' && !(name === 'enter' && asksIn(before));
  // "Return" and "tab" are words as well, and "let him enter" tells what somebody does.
  const last = wordBefore(before, before.length);
  const isVerb = last === 'please' || (last !== 'you' && hasClass(last, CLASS.PRON));
  return name === 'enter' && !isVerb && !isThing(before, before.length);
}

function pressAtEnd(text: string, applied: string[]): string {
  const [spoken, press, key = ''] = CLOSING_KEY.exec(text) ?? [];
  if (spoken === undefined) return text;
  const name = nameOf(key);
  const before = text.slice(0, text.length - spoken.length);
  if (!isMeantAsKey(before, name, press !== undefined)) return text;
  applied.push(name);
  return trimBothOf(before.replace(JOINED_ON, ''), /[\s,،]/) + (PROSE_KEYS[name] ?? '');
}

/** Not "press enter to continue", "press tab twice" and "users press enter constantly". */
function pressWithin(text: string, applied: string[]): string {
  return text.replace(KEY_WITHIN, (spoken, key: string, start: number) => {
    const goesOn = hasClass(
      wordAfter(text, start + spoken.length),
      CLASS.PREP | CLASS.CONJ | CLASS.ADV | CLASS.AUX | CLASS.WH | CLASS.NUM,
    );
    if (goesOn || continuesSentence(text.slice(Math.max(0, start - SENTENCE_REACH), start))) return spoken;
    const name = nameOf(key);
    applied.push(name);
    return PROSE_KEYS[name] ?? '';
  });
}

function pressAnywhere(text: string, applied: string[]): string {
  const pressed = text.replace(ANY_KEY, (spoken, key: string, start: number) => {
    const name = nameOf(key);
    const isWord = isThing(text, start) && !/^(?:press|hit)\b/i.test(spoken);
    if (isWord) return spoken;
    applied.push(name);
    return withJoins(PROSE_KEYS[name] ?? glyphInCode(name) ?? '');
  });
  return tighten(pressed);
}

/** `applied` lists the names of the keys, once for each time one was said. */
export function applyVoiceKeys(
  text: string,
  enabled: boolean,
  verbatim = false,
): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!enabled || !text) return { text, applied };
  const spaced = text.replace(SPACE_BETWEEN, (spoken, start: number) => {
    if (isThing(text, start)) return spoken;
    applied.push('space');
    return ' ';
  });
  const result = verbatim
    ? pressAnywhere(spaced, applied)
    : pressAtEnd(pressWithin(spaced, applied), applied);
  // A key said on its own is the whole dictation.
  if (applied.length > 0 && !result.trim()) return { text: /[\n\t]/.test(result) ? result : ' ', applied };
  return { text: trimBothOf(result, /[ \t]/), applied };
}

/** Whether the dictation ended with a spoken Enter. */
export function endsWithSubmit(text: string): boolean {
  return text.endsWith('\n');
}
