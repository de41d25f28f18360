// A served library's mishearings as one pattern, which rewrites every raw transcript whatever the settings say.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { collapseSpaces, escapeRegExp } from '../../../../shared/text/strings.ts';

export const MAX_HEARD_CHARS = 40;
const MAX_MEANT_CHARS = 48;
const MAX_RULES = 500;

const WORD_CHARACTER = String.raw`[\p{L}\p{N}\p{M}_]`;
/** A dot with a letter after it continues a file or domain name. */
const NAME_GOES_ON = String.raw`${WORD_CHARACTER}|\.[\p{L}\p{N}]`;
const CLOSING_MARK = /[.,!?]$/;

export interface ServedRules {
  /** Has one group for each of `terms`. */
  matcher: RegExp;
  terms: string[];
}

export interface LibraryRulesResult {
  text: string;
  /** One "heard -> written" for each replacement. */
  changes: string[];
}

function isUsablePair(heard: string, meant: string): boolean {
  const heardFits = heard.length >= 2 && heard.length <= MAX_HEARD_CHARS && hasLetterOrDigit(heard);
  const meantFits = meant !== '' && meant.length <= MAX_MEANT_CHARS && !/\p{Cc}/u.test(meant);
  return heardFits && meantFits && meant.toLowerCase() !== heard;
}

function alternativeFor(heard: string): string {
  const words = heard.replace(/[.,!?]+$/, '').split(' ');
  return `(${words.map(escapeRegExp).join(String.raw`\s+`)}[.,!?]?)`;
}

export function compileServedRules(mishearings: UnknownRecord): ServedRules | undefined {
  const pairs = new Map<string, string>();
  for (const [form, term] of Object.entries(mishearings)) {
    if (pairs.size >= MAX_RULES) break;
    if (typeof term !== 'string') continue;
    const heard = collapseSpaces(form.normalize('NFC')).toLowerCase();
    const meant = term.normalize('NFC').trim();
    if (!pairs.has(heard) && isUsablePair(heard, meant)) pairs.set(heard, meant);
  }
  if (pairs.size === 0) return undefined;

  const longestFirst = [...pairs].toSorted(
    ([first], [second]) => second.length - first.length || (first < second ? -1 : 1),
  );
  const alternatives = longestFirst.map(([heard]) => alternativeFor(heard)).join('|');
  return {
    matcher: new RegExp(`(?<!${WORD_CHARACTER})(?:${alternatives})(?!${NAME_GOES_ON})`, 'giu'),
    terms: longestFirst.map(([, meant]) => meant),
  };
}

export function rewriteWith({ matcher, terms }: ServedRules, text: string): LibraryRulesResult {
  const changes: string[] = [];
  let written = '';
  let copied = 0;
  for (const match of text.matchAll(matcher)) {
    const { 0: heard, index } = match;
    const term = terms.find((_, at) => match[at + 1] !== undefined) ?? heard;
    const end = index + heard.length;
    // "claude" must not make "Claude Code Code". But a term that is only the start of the heard form still replaces it.
    const covers = term.length >= heard.replace(CLOSING_MARK, '').length;
    if (covers && text.slice(index, index + term.length).toLowerCase() === term.toLowerCase()) continue;

    const replacement = CLOSING_MARK.test(heard) && !CLOSING_MARK.test(term) ? term + heard.slice(-1) : term;
    written += text.slice(copied, index) + replacement;
    copied = end;
    changes.push(`${heard} -> ${replacement}`);
  }
  return { text: written + text.slice(copied), changes };
}
