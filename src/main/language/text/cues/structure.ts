// A spoken request for a layout ("as a checklist", "turn this into an email") anywhere in a dictation.
import { anySpelling, hasArabic } from '../../../../shared/language/arabic.ts';
import type { ListMode } from '../../../../shared/text/format-mode.ts';
import { trimEndOf, trimStartOf, wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { readSpokenList } from './spoken-list.ts';

export interface StructureCue {
  mode: ListMode | 'email' | 'caption';
  cue: string;
  /** The dictation without the cue; all of it when the cue was all there was. */
  body: string;
}

const IT = '(?:it|this|that|these|them)';
const LEAD_IN = `(?:(?:write|put|format) ${IT} )?as|into|in|(?:make|write)(?: ${IT})?|turn(?: ${IT})? into|give me|put(?: ${IT})? in`;
const DOCUMENT_LEAD_IN = `as|into|make(?: ${IT})?|(?:write|format)(?: ${IT})? as|turn(?: ${IT})? into`;

function optional(leadIn: string): string {
  return `(?:(?:${leadIn}) (?:(?:an?|the) )?)?`;
}

/** A space in these patterns stands for any white space. */
function cuePattern(...forms: string[]): RegExp {
  return new RegExp(String.raw`\b(?:${forms.join('|').replaceAll(' ', String.raw`\s+`)})\b`, 'i');
}

const CHECKLIST =
  'check list|checklist|to-?do list|to-?dos|action items?|(?:tick|check)(?: )?boxes|task list';
const CUES: readonly (readonly [StructureCue['mode'], RegExp])[] = [
  ['checklist', cuePattern(`${optional(LEAD_IN)}(?:${CHECKLIST})`)],
  [
    'numbered',
    cuePattern(
      `${optional(LEAD_IN)}(?:numbered list|ordered list|numbered steps)`,
      'number (?:them|it|these|this)',
      '(?:as|in) steps',
    ),
  ],
  [
    'bullets',
    cuePattern(
      `${optional(LEAD_IN)}(?:bullet(?:ed| point)? list|bullet points|bullets)`,
      `(?:make|write|turn) ${IT} into a list`,
      `make ${IT} a list`,
      'list (?:them|these|it) out',
    ),
  ],
  ['email', cuePattern(`(?:${DOCUMENT_LEAD_IN}) (?:an? )?email`)],
  ['caption', cuePattern(`(?:${DOCUMENT_LEAD_IN}) (?:a )?caption`)],
];

/** "كقائمة نقطية", "على شكل نقاط". They ask only behind the items themselves. */
const arabicCue = (name: string) =>
  new RegExp(String.raw`(?<!\p{L})${anySpelling(`(?:ك|(?:في|علي) (?:شكل |هيئه )?)${name}`)}(?!\p{L})`, 'u');
const ARABIC_CUES: typeof CUES = [
  ['checklist', arabicCue('قائمه مهام')],
  ['numbered', arabicCue('(?:قائمه مرقمه|خطوات)')],
  ['bullets', arabicCue('(?:قائمه(?: نقطيه| نقاط)?|نقاط)')],
];

const REPORT_REACH = 60;
const REPORTING_VERB = anyOf(`
  sent, shared, read, saw, got, had, made, wrote, found, opened, attached, reviewed, finished, need, needed, want,
  wanted, like, liked`);
/** "I finished the checklist" tells of one; it does not ask for one. */
const REPORT = new RegExp(
  String.raw`\b(?:i|we|he|she|they|you)(?:['’]\w+)?(?:\s+\S+){0,2}\s+${REPORTING_VERB}\b`,
  'i',
);
/** After one of these the cue's words are part of the sentence: "the checklist is long", "send it as an email". */
const GOES_INTO_CUE = wordSet(`
  i we he she they it them the my your his her its our their such let's to will would should could must might can't don't i'll we'll you'll`);
/** "A checklist for the trip", "an email instead of a call". */
const GOES_ON = wordSet('instead and or but that when if');
const POLITENESS = /^(?:(?:please|can you|could you|and|so|then|now|just|ok|okay|hey)[\s,]+)*$/i;
/** "Milk, eggs. Can you make it a checklist?" leaves "Milk, eggs." */
const ASKED_FOR = /(?<![^\s,.!?])(?:can|could) you\s+(?:please\s+)?$/i;
const THANKS = /^(?:[\s,]+(?:please|thanks|thank you|for me))+(?=[\s.!?]*$)/i;
/** "Turn this into an email, please. Hi Sam" */
const PLEASE_FIRST = /^,?\s+please(?=[.?!:,])/i;
/** "Turn this into an email to Sam, please." has no text yet. */
const CLOSING_THANKS = /,\s+(?:please|thanks|thank you)[.!?]*$/i;
/** "He speaks in bullet points", "this is fine as an email": so little makes no list and no letter. */
const FEWEST_WORDS = 4;
/** Nor does one thing: "Please write the answer as bullet points." */
const FEWEST_WORDS_OF_LIST = 12;
/** Without one of these, the cue only names a list. */
const ASKS = /^(?:as|into|in|make|write|format|turn|give|put|number|list)\s/i;
/** "As an email address I use my own", and "as a checklist, this is too long": the words speak of one. */
const SPEAKS_OF_IT = /^\s*(?:[\p{L}\p{N}]|,\s*(?:it|this|that|these|those|they)\b)/iu;
const POINTS_AT_TEXT = new RegExp(String.raw`^\w+\s+${IT}\b`, 'i');

/** "Make a checklist for new people." But not "for the trip: tickets, keys" or "to Sara. We ship today", which has a text. */
function goesOn(cue: string, after: string): boolean {
  const next = wordAfter(after, 0);
  const hasText = (POINTS_AT_TEXT.test(cue) ? /[.!?:,]\s/ : /[:,]\s/).test(after.replace(CLOSING_THANKS, ''));
  return GOES_ON.has(next) || (!hasText && hasClass(next, CLASS.PREP | CLASS.AUX));
}

/** A request stands at an edge of its sentence, and a bare "checklist" between two. */
function isPlainSpeech(before: string, cue: string, after: string): boolean {
  if (REPORT.test(before.slice(-REPORT_REACH)) || /^in\s+the\s/i.test(cue)) return true;
  // "Make it an email, not a call."
  if (GOES_INTO_CUE.has(wordBefore(before, before.length)) || /^[\s,]*(?:not|rather)\b/i.test(after))
    return true;
  const opens = POLITENESS.test(before) || /[,.!?;:—-]\s*$/.test(before);
  const pauses = !/^\s*[\p{L}\p{N}]/u.test(after);
  if (!ASKS.test(cue)) return !opens || !pauses;
  // "Number these boxes"
  if (/^number\s+th/i.test(cue) && !pauses) return true;
  if (opens && /^(?:as|in|into)\s/i.test(cue) && SPEAKS_OF_IT.test(after)) return true;
  const isLast = /^\s*:|^[^\p{L}\p{N}]*$/u.test(after);
  // "My boss writes the minutes in bullet points."
  const fewest = /(?:email|caption)$/i.test(cue) ? FEWEST_WORDS : FEWEST_WORDS_OF_LIST;
  const isTooShort =
    (/^in\s/i.test(cue) || splitWords(before).length < fewest) && !/[,:;]|[.!?]\s/.test(before);
  return opens ? !pauses && goesOn(cue, after) : !isLast || isTooShort;
}

/** Whether a list stands right before or behind the cue: "milk eggs bread as a checklist" */
function closesList(before: string, cue: string, after: string): boolean {
  const opens = POLITENESS.test(before);
  if (!(ASKS.test(cue) || hasArabic(cue)) || (!opens && /[\p{L}\p{N}]/u.test(after))) return false;
  const list = readSpokenList(opens ? after : before.replace(ASKED_FOR, ''), true);
  // "Sam writes minutes in bullet points" tells how, and "we need chairs and tables in bullet points" asks.
  return list !== undefined && (list.lead !== '' || /,/.test(before + after) || !/^in\s/i.test(cue));
}

export function detectStructure(text: string): StructureCue | undefined {
  const said = text.trim();
  for (const [mode, pattern] of hasArabic(said) ? [...ARABIC_CUES, ...CUES] : CUES) {
    const match = pattern.exec(said);
    if (!match) continue;
    const before = said.slice(0, match.index);
    const after = said.slice(match.index + match[0].length).replace(THANKS, '');
    const isList = mode !== 'email' && mode !== 'caption' && closesList(before, match[0], after);
    if (!isList && (hasArabic(match[0]) || isPlainSpeech(before, match[0], after))) continue;
    const kept = POLITENESS.test(before) ? '' : trimEndOf(before.replace(ASKED_FOR, ''), /[\s,;:—-]/);
    const following = trimStartOf(
      after.replace(PLEASE_FIRST, ''),
      ASKED_FOR.test(before) ? /[\s,;:.?—-]/ : /[\s,;:.—-]/,
    );
    const body = collapseSpaces(`${kept} ${following}`);
    return { mode, cue: match[0], body: /[^\s,.!?;:'"-]/.test(body) ? body : said };
  }
  return undefined;
}
