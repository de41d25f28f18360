// Turns the words said to the app, rather than to the reader, into layout and marks. With no clean-up model, this
// is what the user gets.
import type { SkinTone } from '../../../../shared/settings/settings.ts';
import type { FormatMode, SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { trimEndOf, wordBefore } from '../../../../shared/text/spacing.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { leadsToVerb } from '../cues/last-request.ts';
import { emojiNamesFromTerms } from './emoji-names.ts';
import { applySpokenEmoji } from './emoji.ts';
import { formatInstant } from './layout.ts';
import { applySpokenMaths } from './maths.ts';
import { SIGNING_OFF } from './letter-lines.ts';
import { applyNumberedList } from './numbered-list.ts';
import { applySpokenPunctuation } from './punctuation.ts';
import { isFragment } from './short-dictation.ts';

export interface VoiceCommandOptions {
  emojiSkinTone?: SkinTone;
  /** The user's dictionary, whose terms may name emoji. */
  dictionary?: readonly { term: string }[];
  surface?: SurfaceKind;
  /** The words themselves asked for the layout. */
  isLayoutAskedFor?: boolean;
}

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
  return text.replace(/(?<=(?:^|\n)(?:- |1\. ))[^\n]+/g, (item) =>
    isFragment(item) ? trimEndOf(item, /[.,،\s]/) : item,
  );
}

/** What stands below "Best regards," and the like */
const SIGNATURE = new RegExp(
  String.raw`(?<=(?:^|\n|[.!?؟] )(?:[^\s.,،]+ ){0,3}${SIGNING_OFF}(?: [^\s.,،]+){0,2}[,،]\n)[^\n]+(?:\n[^\n]+){0,3}$`,
  'iu',
);

/** The recogniser ends a signature in a full stop and its lines in commas, since it hears a pause. `heard` ends in one that was said. */
function trimSignature(text: string, heard: string): string {
  const lastWord = (words: string) => wordBefore(words, trimEndOf(words, /[.\s]/).length);
  return text.replace(SIGNATURE, (signature) => {
    const lines = signature.split('\n');
    const isHeard = lines.every(isFragment) && lastWord(signature) === lastWord(heard);
    return isHeard ? lines.map((line) => trimEndOf(line, /[.,،\s]/)).join('\n') : signature;
  });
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
  { emojiSkinTone, dictionary = [], surface, isLayoutAskedFor }: VoiceCommandOptions = {},
): string {
  if (!enabled) return text.trim();
  const isCode = formatMode === 'code' || surface === 'code' || surface === 'terminal';
  let result = applySpokenEmoji(` ${text} `, {
    skinTone: emojiSkinTone,
    custom: /\bemojis?\b/i.test(text) ? emojiNamesFromTerms(dictionary) : undefined,
    enabled: !isCode,
  });
  if (!isCode) result = applyNumberedList(result);
  result = applySpokenMaths(result, { ascii: isCode }).text;
  result = trimSignature(trimItems(applySpokenPunctuation(result).text), text);
  result = applyRetractions(result);
  const written = isCode ? result : capitaliseLines(result);
  // Nobody writes a chat message in paragraphs unasked.
  if (surface === 'chat' && formatMode === 'prose') return written.trim();
  return formatInstant(written, formatMode, isLayoutAskedFor).trim();
}
