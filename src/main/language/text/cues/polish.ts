// The spoken request to polish a dictation, and whether a text reads as raw speech that wants an editor.
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { trimEndOf, wordAfter } from '../../../../shared/text/spacing.ts';
import { countMatches, splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { continuesSentence, leadsToVerb } from './last-request.ts';

export const POLISH_SYSTEM_PROMPT = serverPrompt('polish', 3);
export const FIX_EDITOR_PROMPT = serverPrompt('fix-editor', 2);

interface PolishSignals {
  fillers: number;
  stutters: number;
  runOns: number;
  falseQuestions: number;
  unpunctuated: boolean;
}

const RUN_ON_WORDS = 32;
const UNPUNCTUATED_WORDS = 25;
const POLISH_THRESHOLD = 3;

const OBJECT = String.raw`(?<object>\s+(?:this|that|it)\b(?!['’]))?`;
const LEADING_CUE = new RegExp(
  [
    String.raw`^(?<name>(?:hey|ok|okay)\s+dorvane[,.\s]*)?`,
    String.raw`(?:(?:please|can you|could you)\s+)?`,
    String.raw`polish\b${OBJECT}(?:[\s,]+(?:up|for me|please)\b)*`,
    String.raw`\s*(?<marks>[,.:;!?-]*)\s*`,
  ].join(''),
  'i',
);
const TRAILING_CUE = new RegExp(
  [
    String.raw`\b(?:and\s+)?(?:please\s+)?`,
    String.raw`(?<verb>polish)${OBJECT}(?:\s+up)?(?:,?\s+please)?`,
    String.raw`(?:\s*[.!?])?$`,
  ].join(''),
  'i',
);

/** «كلامي» and «الكلام ده» can only be what was said, and not the wording of a report. */
const WORDING_AR = anySpelling(
  '(?:حسن|ظبط|اظبط|ضبط|عدل)(?:ي|وا)?(?:لي)? (?:الصياغه|صياغه (?:الكلام|النص|الرساله|(?<own>كلامي)))(?<object> (?:ده|دي|دا|هذا|هذه|هاد|هاي))?(?: لو سمحت| من فضلك)?',
);
const LEADING_CUE_AR = new RegExp(String.raw`^${WORDING_AR}(?<marks>\s*[،,.:؛]+)?\s+`, 'u');
const TRAILING_CUE_AR = new RegExp(String.raw`(?:(?<marks>[،,.؟!؛])|(?<!\s))\s+${WORDING_AR}[.!؟]?$`, 'u');

/** Words that open a message, so that a bare "polish" before one is no part of it. */
const MESSAGE_OPENERS = wordSet(
  "i i'm i'll i've i'd we we're we'll you he she they hi hey hello dear thanks so um uh",
);

const FILLER = new RegExp(
  String.raw`\b(?:um+|uh+|er+|ah+|hmm+|${anyOf(`
    you know, i mean, sort of, kind of, kinda, sorta, basically, literally, actually, like, right, okay so, so yeah,
    yeah so, whatever, and stuff, or whatever, and everything`)})\b`,
  'gi',
);
const STUTTER = /\b(\w+)\s+\1\b/gi;
const QUESTION_OPENER = new RegExp(
  String.raw`^${anyOf(`
    who, what, when, where, why, how, which, whose, whom, is, are, was, were, am, do, does, did, can, could, will,
    would, should, shall, may, might, have, has, had, if, any, anyone, anybody, anything, ok, okay, right, so`)}\b`,
  'i',
);

/** "Polish people", "please polish the silver" and "polish it with a soft cloth" ask for nothing. */
function bodyAfterCue(text: string): string | undefined {
  const match = LEADING_CUE.exec(text);
  if (!match) return undefined;
  const { name, object, marks = '' } = match.groups ?? {};
  const body = text.slice(match[0].length);
  const listsLanguages = marks === ',' && /^\p{Lu}\p{Ll}/u.test(body);
  const setApart = marks !== '' && !listsLanguages && !/^polish-$/i.test(match[0]);
  const next = wordAfter(body, 0);
  const goesOn = marks === '' && hasClass(next, CLASS.PREP | CLASS.CONJ);
  return name || (object && !goesOn) || setApart || MESSAGE_OPENERS.has(next) ? body : undefined;
}

/** Nor do "I speak Polish", "nail polish", "we need to polish it" and "sand the table and polish it". */
function bodyBeforeCue(text: string): string | undefined {
  const match = TRAILING_CUE.exec(text);
  if (!match) return undefined;
  const { verb, object } = match.groups ?? {};
  const before = text.slice(0, match.index).trimEnd();
  // "And polish this" is about the dictation, and "sand the table and polish it" about the table.
  const isRequest = object
    ? /this/i.test(object)
      ? !leadsToVerb(before)
      : !continuesSentence(text.slice(0, match.index + match[0].search(/polish/i)))
    : /[.!?]$/.test(before) ||
      /^(?:and\s+)?please/i.test(match[0]) ||
      (before.endsWith(',') && verb === 'polish');
  return isRequest ? trimEndOf(before, /[,.\s]/) : undefined;
}

/** «حسّن الصياغة في التقرير وابعته» tells somebody what to work on. */
const GOES_ON_AR = new RegExp(`^(?:${anySpelling('(?:في|على|من|عن|مع|بتاع|بتاعه|حق|تبع) |و|لل|بال')})`, 'u');

/** «حسّن الصياغة نتقابل بكرة», but not «النص حسن الصياغة», which praises it. */
function bodyBesideArabicCue(text: string): string | undefined {
  const leading = LEADING_CUE_AR.exec(text);
  const match = leading ?? TRAILING_CUE_AR.exec(text);
  if (!match) return undefined;
  const { own, object, marks } = match.groups ?? {};
  const body = leading ? text.slice(match[0].length) : trimEndOf(text.slice(0, match.index), /[،,.\s]/);
  const isRequest = own || object || marks || (leading && !GOES_ON_AR.test(body));
  return isRequest ? body : undefined;
}

export function readPolishCue(text: string): { wanted: boolean; body: string } {
  const said = text.trim();
  const body = bodyAfterCue(said) || bodyBeforeCue(said) || bodyBesideArabicCue(said);
  return body ? { wanted: true, body } : { wanted: false, body: said };
}

function polishSignals(text: string): PolishSignals {
  const sentences = text.trim().split(/(?<=[.!?؟。])\s+/);
  return {
    fillers: countMatches(text, FILLER),
    stutters: countMatches(text, STUTTER),
    runOns: sentences.filter((sentence) => splitWords(sentence).length > RUN_ON_WORDS).length,
    falseQuestions: sentences.filter((sentence) => sentence.endsWith('?') && !QUESTION_OPENER.test(sentence))
      .length,
    unpunctuated: splitWords(text).length > UNPUNCTUATED_WORDS && !/[.!?؟。]/.test(text),
  };
}

export function polishScore(text: string): number {
  const { fillers, stutters, runOns, falseQuestions, unpunctuated } = polishSignals(text);
  return (
    Math.min(fillers, 4) + 2 * (Math.min(stutters, 2) + runOns + falseQuestions) + (unpunctuated ? 3 : 0)
  );
}

export function looksUnpolished(text: string): boolean {
  return polishScore(text) >= POLISH_THRESHOLD;
}
