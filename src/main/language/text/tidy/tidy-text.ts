// The mechanical clean-up of a transcript or a selected text, with a label for each step that changed it.
import { CLOSING_MARK, trimLineEnds } from '../../../../shared/text/spacing.ts';
import { removeFillers } from './fillers.ts';
import { repairMojibake } from './mojibake.ts';
import { unwrapLines } from './unwrap.ts';

export interface TidyOptions {
  /** Takes out hesitations, discourse fillers and accidental repeats. The result is one line. */
  removeFillers?: boolean;
  /** The dictation's language, when known: German "er" and "um" are words, not hesitations. */
  language?: string;
  /** For a terminal: adds no capital and keeps the spaces before marks. */
  asWritten?: boolean;
}

const CONTROL_CHARACTERS = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\u007F]/g;

const JOINING_SCRIPTS =
  'Arabic Devanagari Bengali Gurmukhi Gujarati Oriya Tamil Telugu Kannada Malayalam Sinhala';
const JOINING_LETTER = `[${JOINING_SCRIPTS.replace(/(\w+) ?/g, String.raw`\p{scx=$1}`)}]`;
const EMOJI_PART = String.raw`\p{Extended_Pictographic}|\p{Emoji_Modifier}|\uFE0F`;
const JOINER = String.raw`(?:\u200C|\u200D)`;
/** The two joiners carry meaning inside an emoji and between the letters of scripts that join. */
const NEEDED_JOINER = [
  String.raw`(?<=${EMOJI_PART})${JOINER}(?=\p{Extended_Pictographic})`,
  `(?<=${JOINING_LETTER})${JOINER}(?=${JOINING_LETTER})`,
].join('|');
const INVISIBLE = new RegExp(String.raw`[\u00AD\u200B\u2060\uFEFF]|(?=${JOINER})(?!${NEEDED_JOINER}).`, 'gu');

/** An indent is matched first, and kept. */
const INDENT_OR_SPACES = /(?<=^|\n)([ \t]+)| {2,}/g;
const SPACE_BEFORE_MARK = new RegExp(`(?<! ) +(?=${CLOSING_MARK})`, 'gu');

export function tidyText(input: string, options: TidyOptions = {}): { text: string; changed: string[] } {
  let text = input;
  const changed: string[] = [];
  const step = (label: string, result: string) => {
    if (result !== text) changed.push(label);
    text = result;
  };

  if (options.removeFillers)
    step('removed filler words', removeFillers(text, options.language, options.asWritten));
  step('encoding', repairMojibake(text));
  step('line-endings', text.replace(/\r\n?/g, '\n'));
  step('control-characters', text.replace(CONTROL_CHARACTERS, ''));
  step('invisible-characters', text.replace(INVISIBLE, ''));
  step('non-breaking-spaces', text.replaceAll('\u00A0', ' '));
  step('trailing-space', trimLineEnds(text));
  const { text: unwrapped, joined } = unwrapLines(text);
  if (joined > 0) step(`unwrapped-${joined}-line${joined > 1 ? 's' : ''}`, unwrapped);
  step(
    'repeated-spaces',
    text.replace(INDENT_OR_SPACES, (_, indent?: string) => indent ?? ' '),
  );
  if (!options.asWritten) step('space-before-punctuation', text.replace(SPACE_BEFORE_MARK, ''));
  step('blank-lines', text.replace(/\n{3,}/g, '\n\n'));
  return { text, changed };
}
