// Turns the words said to the app, rather than to the reader, into layout and marks. With no clean-up model, this
// is what the user gets.
import { anySpelling } from '../../../../shared/language/arabic.ts';
import type { SkinTone } from '../../../../shared/settings/settings.ts';
import type { FormatMode, SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { trimEndOf, wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { commandIsPartOf, leadsToVerb } from '../cues/part-of-sentence.ts';
import { emojiNamesFromTerms } from './emoji-names.ts';
import { applySpokenEmoji } from './emoji.ts';
import { formatInstant } from './layout.ts';
import { applySpokenMaths } from './maths.ts';
import { applyNumberedList } from './numbered-list.ts';
import { isUsedAsNoun, tellsWhere } from './noun-use.ts';
import { applySpokenPunctuation } from './punctuation.ts';
import { isFragment } from './short-dictation.ts';

export interface VoiceCommandOptions {
  emojiSkinTone?: SkinTone;
  /** The user's dictionary, whose terms may name emoji. */
  dictionary?: readonly { term: string }[];
  surface?: SurfaceKind;
}

/** The recogniser punctuates a command like any other words; that mark goes with it. */
function command(phrases: string, before = String.raw`(?<![\p{L}\p{N}_])`): RegExp {
  const names = anySpelling(anyOf(phrases));
  return new RegExp(String.raw`${before}${names}(?![\p{L}\p{N}_])(?:[.,:،](?!\S))?[ \t]*`, 'giu');
}

/** "Add a new line" asks for one as a whole. */
const REQUESTED = String.raw`(?<![\p{L}\p{N}_])(?:${anyOf('add, insert, put, type, start')}\s+(?:in\s+)?a\s+)?`;
/** "Next point is the budget", but "new line is it ready" */
const IS_SAID_OF_IT = /^\s*(?:is|was|are|has)\b(?!\s+(?:it|that|this|there|he|she|they|we|you)\b)/i;
const REQUEST_VERB = /^(?:add|insert|put|type|start)\b/i;

/** "New line, bullet point" breaks the line once, and the recogniser's comma between two items goes. */
const AFTER_A_BREAK = String.raw`(?:[\n,،][ \t]*)?(?<![\p{L}\p{N}_])`;

const LAYOUT_COMMANDS: readonly (readonly [RegExp, string])[] = [
  [command('new paragraph, فقرة جديدة', REQUESTED), '\n\n'],
  [command('new line, سطر جديد', REQUESTED), '\n'],
  [command('bullet point, next point', AFTER_A_BREAK), '\n- '],
  [command('next item, number one', AFTER_A_BREAK), '\n1. '],
  // "New line, dash, milk", but not the option in "new line dash dash save"
  [/(?<=\n[ \t]*)(?:dash|hyphen)[.,]?[ \t]+(?!dash|hyphen)(?=[\p{L}\p{N}])/giu, '- '],
];

/** Not as the first words, when there is nothing to take back. */
const SCRATCH_THAT = /(?<=\S\s*)\bscratch\s+that\b[.,;:!?…—]*[ \t]*/gi;

/** How far back a command looks for what it may belong to. */
const SENTENCE_REACH = 200;
const upTo = (text: string, at: number) => text.slice(Math.max(0, at - SENTENCE_REACH), at);

/** Not "you should scratch that", "a scratch that won't come off" and "did the dog scratch that door?" */
function takesBack(text: string, start: number, cue: string, hasMarks: boolean): boolean {
  const before = upTo(text, start);
  const last = wordBefore(before, before.length);
  if (leadsToVerb(before) || (hasClass(last, CLASS.DET) && !hasClass(last, CLASS.PRON | CLASS.ADV)))
    return false;
  const isSetOff =
    /[^\p{L}\p{N}\s]$/u.test(before.trimEnd()) ||
    /[.,;:!…—]\s*$/.test(cue) ||
    start + cue.length === text.length;
  // Where the recogniser writes no marks, there are none to go by.
  return isSetOff || !hasMarks;
}

/** "We are number one.", "item number one on the agenda", and a list that goes on with "number two" */
function isJustANumber(text: string, start: number, end: number): boolean {
  if (!/^number\s+one\b/i.test(text.slice(start, end))) return false;
  const next = wordAfter(text, end);
  // "I live on number one Elm Street"
  if (hasClass(wordBefore(text, start), CLASS.PREP)) return true;
  if (/\bnumber\s+two\b/i.test(text.slice(end)) || hasClass(next, CLASS.AUX)) return true;
  const isPaused = /[.,]\s*$/.test(text.slice(start, end));
  // "Number one priority is safety"
  const isNamed = /^\s*\p{L}+\s+(?:is|was|are|were)\b/iu.test(text.slice(end));
  if (!isPaused && (isNamed || tellsWhere(text, end))) return true;
  return wordBefore(text, start) !== '' && (isPaused || next === '');
}

/** A break before the first word would be trimmed away, so "New line managers start today" can only mean the words. */
function breaksNothing(text: string, start: number, words: string): boolean {
  return text.slice(0, start).trim() === '' && !/[.,:،]\s*$/.test(words);
}

function applyLayoutCommands(text: string): string {
  return LAYOUT_COMMANDS.reduce(
    (said, [phrase, layout]) =>
      said.replace(phrase, (words, from: number) => {
        const start = from + words.search(/\p{L}/u);
        const end = from + words.length;
        // "We start a new paragraph whenever the speaker changes", "don't start a new line"
        const goesOn =
          REQUEST_VERB.test(words.trimStart()) &&
          (tellsWhere(said, end) || commandIsPartOf(upTo(said, start)));
        const isPlain =
          goesOn ||
          IS_SAID_OF_IT.test(said.slice(end)) ||
          isUsedAsNoun(said, start, end) ||
          // "Next item on the agenda"
          (/^next\b/i.test(said.slice(start)) && tellsWhere(said, end)) ||
          isJustANumber(said, start, end);
        return isPlain || (layout.trim() === '' && breaksNothing(said, start, words)) ? words : layout;
      }),
    text,
  );
}

/** "Scratch that" takes back its own sentence so far, or the one before when it opens a sentence. */
function applyRetractions(text: string): string {
  const hasMarks = /[.,;:!?](?!\S)/.test(text);
  const pieces: string[] = [];
  let copied = 0;
  for (const { 0: cue, index } of text.matchAll(SCRATCH_THAT)) {
    if (!takesBack(text, index, cue, hasMarks)) continue;
    pieces.push(text.slice(copied, index));
    copied = index + cue.length;
  }
  return [...pieces, text.slice(copied)].reduce((said, following) => {
    const start = sentenceStart(said, said.trimEnd().length);
    const retracted = said.slice(start).trimStart();
    const bullet = retracted.startsWith('- ') && following.trim() ? '- ' : '';
    return said.slice(0, start) + bullet + (/^\p{Lu}/u.test(retracted) ? upperFirst(following) : following);
  });
}

/** "- Milk." is no sentence, so the recogniser's full stop goes. */
function trimItems(text: string): string {
  return text.replace(/(?<=\n(?:- |1\. ))[^\n]+/g, (item) =>
    isFragment(item) ? trimEndOf(item, /[.,،\s]/) : item,
  );
}

/** Every break was dictated, and begins a sentence or an item. Not before "iPhone". */
function capitaliseLines(text: string): string {
  return text.replace(/(?<=\n(?:- |\d+\. )?|^(?:- |1\. ))\p{Ll}(?!\p{Ll}*\p{Lu})/gu, (letter) =>
    letter.toUpperCase(),
  );
}

export function applyVoiceCommands(
  text: string,
  formatMode: FormatMode,
  enabled: boolean,
  { emojiSkinTone, dictionary = [], surface }: VoiceCommandOptions = {},
): string {
  if (!enabled) return text.trim();
  const isCode = formatMode === 'code' || surface === 'code' || surface === 'terminal';
  let result = applySpokenEmoji(` ${text} `, {
    skinTone: emojiSkinTone,
    custom: /\bemojis?\b/i.test(text) ? emojiNamesFromTerms(dictionary) : undefined,
    enabled: !isCode,
  });
  result = applyRetractions(trimItems(applyLayoutCommands(isCode ? result : applyNumberedList(result))));
  result = applySpokenMaths(result, { ascii: isCode }).text;
  result = applySpokenPunctuation(result).text;
  return formatInstant(isCode ? result : capitaliseLines(result), formatMode).trim();
}
