// Mends the ways a recogniser garbles Quillet's cues. Only where a cue would stand, since most are ordinary words.
import { either, joinedPattern } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { WORD_END } from '../../../../shared/text/word-sets.ts';

const GARBLED_NAME = 'quilet|quillit|quillett|kwillet|qwillet';
/** Safe only after a pause, as the very last word. */
const GARBLED_NAME_AT_END = 'quilit|kwilet|quil it|quilt it';
const NO_WORD_BUT_CODE = 'cude|cood|coud|cud|kode';

const PAUSE = String.raw`[,.;:!?؟]\s*`;
const START_OR_PAUSE = String.raw`(^\s*|${PAUSE})`;
const END = String.raw`[.!,]*\s*$`;

const MISHEARD_CODE_IT = joinedPattern(
  START_OR_PAUSE,
  String.raw`(?:(?:and\s+)?(?:please\s+)?`,
  either(NO_WORD_BUT_CODE, 'cuda|cod|coda|cold|coat|good'),
  String.raw`[\s,.]*(?:it|ett|et)|codit)`,
  END,
);
const MISHEARD_NAME_LAST = joinedPattern(START_OR_PAUSE, either(GARBLED_NAME, GARBLED_NAME_AT_END), END);
const MISHEARD_CODE_LAST = joinedPattern(`(${PAUSE})`, either(NO_WORD_BUT_CODE, 'cuda'), END);
const ARABIC_CODE_IT = /(?<=^|[\s،,.;:!?؟])كودها?[.!؟]?\s*$/;
const MISHEARD_NAME_FIRST = joinedPattern(String.raw`^(\s*)`, either(GARBLED_NAME), WORD_END);
const MISHEARD_CODE_FIRST = joinedPattern(
  String.raw`^(\s*)`,
  either(NO_WORD_BUT_CODE, 'could|cold|coat'),
  String.raw`(?=[\s,:]+(?:a|an|me|up)\b)`,
);

function mendArabicCue(text: string): string {
  const at = text.search(ARABIC_CODE_IT);
  if (at < 0) return text;
  const request = trimEndOf(text.slice(0, at), /[\s،]/);
  return `${request}${/[.!?؟]$/.test(request) ? ' ' : ', '}code it.`;
}

export function normalizeQuilletCue(
  dictated: string,
  inCodeEditor: boolean,
): { text: string; changed: boolean } {
  const ending = dictated
    .replace(MISHEARD_CODE_IT, '$1code it.')
    .replace(MISHEARD_NAME_LAST, '$1Quillet.')
    .replace(MISHEARD_CODE_LAST, '$1code.');
  const named = mendArabicCue(ending).replace(MISHEARD_NAME_FIRST, '$1Quillet');
  const text = inCodeEditor ? named.replace(MISHEARD_CODE_FIRST, '$1Code') : named;
  return { text, changed: text !== dictated };
}
