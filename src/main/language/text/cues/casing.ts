// A spoken request for upper, lower or title case at either end of a dictation, and carrying it out.
import { trimEndOf, wordAfter } from '../../../../shared/text/spacing.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { leadsToVerb } from './last-request.ts';

export type CaseMode = 'upper' | 'lower' | 'title';

export interface CasingCue {
  /** The dictation without the cue. */
  body: string;
  mode: CaseMode;
  cue: string;
}

const MINOR_WORDS = wordSet(
  'a an the and but or nor for so yet at by in of on to up as if per via with from into over',
);

const CASE_WORDS: Record<CaseMode, string> = {
  upper: String.raw`(?:capital|block)\s+letters|capitals|capital(?!\s+letters)|caps|upper\s*case`,
  lower: String.raw`small\s+(?:letters|case)|small(?!\s+(?:letters|case)\b)|lower\s*case`,
  title: String.raw`title\s*case`,
};
const MENTIONS_CASE = new RegExp(String.raw`\b(?:${Object.values(CASE_WORDS).join('|')})\b`, 'i');
/** "Make small changes", "put capital into it" and "make this small change" are not about letters. */
const PLAIN_SPEECH =
  /\b(?:make|put|write|type|turn)\s+(?:(?:the\s+)?(?:small|capital)[\s.,!?]*|(?:this|that|these)\s+(?:small|capital)\s+)$/i;

function request(mode: CaseMode, moreObjects: string): string {
  const isTitle = mode === 'title';
  return [
    String.raw`(?:make|put|write|type|turn)\s+`,
    String.raw`(?:(?<object>${anyOf(isTitle ? 'this, that, it' : `this, that, it, these, ${moreObjects}`)})\s*)?`,
    isTitle ? '' : String.raw`(?:all\s+)?`,
    String.raw`(?:(?:into|in|to)\s+)?`,
    mode === 'lower' ? String.raw`(?:the\s+)?` : '',
    `(?:${CASE_WORDS[mode]})`,
  ].join('');
}

function trailingRule(mode: CaseMode): RegExp {
  const link = mode === 'title' ? 'and|then' : 'and|then|now';
  const ending = String.raw`(?:,?\s*please)?(?:\s*[.!?]+)?$`;
  return new RegExp(
    String.raw`\b(?:(?:${link})\s+)?${request(mode, 'all of it, all of this')}${ending}`,
    'i',
  );
}

function leadingRule(mode: CaseMode): RegExp {
  const opener = `can you|could you|please${mode === 'title' ? '' : '|ok|okay'}`;
  const ending = String.raw`(?:,?\s*please\b)?(?:\s*[:,-]+)?\s+(?!please\b)`;
  return new RegExp(String.raw`^(?:(?:${opener}) )*${request(mode, 'the following')}${ending}`, 'i');
}

const MODES: readonly CaseMode[] = ['upper', 'lower', 'title'];
const RULES = [trailingRule, leadingRule].flatMap((rule) =>
  MODES.map((mode) => ({ mode, pattern: rule(mode) })),
);

/** People put, write and type letters as well, so these ask in a clause of their own: not "and put it in capital letters". */
const BY_HAND = /^(?:(?<joint>and|then|now)\s+)?(?:put|write|type)\b/i;

/** "The report is late make it all caps", but not "please don't write in all caps" and "you can make it all caps". */
function endsInRequest(before: string, { 0: cue, groups }: RegExpExecArray): boolean {
  const byHand = BY_HAND.exec(cue);
  const isApart = /[.!?…,;:—-]\s*$/.test(before) && !byHand?.groups?.joint;
  return groups?.object !== undefined && !leadsToVerb(before) && (!byHand || isApart);
}

/** "Write this in capitals: hello", but not "write it in small letters on the label" or "write in capitals, please". */
function opensWithRequest({ 0: cue, groups }: RegExpExecArray, following: string): boolean {
  const pauses = /[:,-]\s+$/.test(cue);
  return (
    pauses || (groups?.object !== undefined && !hasClass(wordAfter(following, 0), CLASS.PREP | CLASS.CONJ))
  );
}

export function detectCasing(text: string): CasingCue | undefined {
  const said = text.trim();
  if (!MENTIONS_CASE.test(said)) return undefined;
  for (const { mode, pattern } of RULES) {
    const match = pattern.exec(said);
    if (!match || PLAIN_SPEECH.test(match[0])) continue;
    const before = said.slice(0, match.index);
    const following = said.slice(match[0].length);
    const isAboutLetters = before ? !endsInRequest(before, match) : !opensWithRequest(match, following);
    if (isAboutLetters) continue;
    const body = match.index > 0 ? trimEndOf(said.slice(0, match.index), /[\s,.—-]/) : following;
    if (body) return { body, mode, cue: match[0].trim() };
  }
  return undefined;
}

export function applyCase(text: string, mode: CaseMode): string {
  if (mode === 'upper') return text.toUpperCase();
  if (mode === 'lower') return text.toLowerCase();
  let position = 0;
  return text.replace(/[\p{L}\p{N}'’]+/gu, (word) => {
    const lower = word.toLowerCase();
    return position++ > 0 && MINOR_WORDS.has(lower) ? lower : upperFirst(lower);
  });
}
