// Which of the grammar checker's suggestions are safe to apply to dictated text. Pure.
import { scriptShare } from '../../../../shared/language/scripts.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { frequencyRank, isOftenWritten } from '../words/frequency.ts';
import { isParticiple } from '../words/irregular-verbs.ts';

/** The checker's rules that are switched on. All others are off, or see to what was mended before (repair/, tidy/repeats.ts). */
const LOCAL_RULES: readonly string[] = splitWords(`
  CapitalizePersonalPronouns RegularIrregulars PronounInflectionBe IAmAgreement IsBeenAuxSequence Payed ArriveTo
  DoMistake MassNouns SupposedTo BareInMind IfWouldve SimplePastToPastParticiple`);

/** These give names their capitals, and so are for a text that has none. */
export const NAME_RULES: readonly string[] = splitWords(`
  OrthographicConsistency Months Countries NationalCapitals NotablePlaces UnitedOrganizations Americas Canada Holidays
  OceansAndSeas`);
export const ALL_RULES = [...LOCAL_RULES, ...NAME_RULES];

export interface GrammarCandidate {
  rule: string;
  /** In UTF-16 code units; `end` is exclusive. */
  start: number;
  end: number;
  /** What the checker offers in its place, the likeliest first. */
  replacements: string[];
}

export interface CheckerFix {
  from: string;
  to: string;
  /** The rule that found it. */
  kind: string;
}

const SAID_AS_NAME = 7000;
const LONGEST_TEXT = 4000;
const LEAST_LATIN_SHARE = 0.9;

/** Whether the text is English, nearly all in Latin letters, and short enough to check in time. */
export function correctable(text: string, language: string): boolean {
  const isEnglish = (language || 'en').toLowerCase().startsWith('en');
  return isEnglish && text.length <= LONGEST_TEXT && scriptShare(text, 'Latin') >= LEAST_LATIN_SHARE;
}

function refuseToken(token: string, guard: ReadonlySet<string>): string {
  const core = trimBothOf(token, /[^\p{L}\p{N}]/u);
  if (!core) return '';
  if (guard.has(core.toLowerCase())) return 'guard word';
  if (/[\d/\\@_:]/.test(token)) return 'structured';
  if (/^\p{Lu}{2}/u.test(core)) return 'acronym';
  return /[^\u0000-\u024F]/.test(core) ? 'non-latin' : '';
}

/** The words of the same sentence before a span, up to the nearest mark. */
const CLAUSE = /[^,;:.?!\n]*$/;
const PARTICIPLE_LEAD =
  /(?:\b(?:have|has|had|having|be|been|is|are|was|were)|['’](?:ve|s))\s+(?:\w+ly\s+|not\s+|never\s+)?$/i;

/** Where a rule takes for a slip what was meant: its words before the span, and the span. */
const MEANT: Readonly<Record<string, (clause: string, span: string) => boolean>> = {
  // "Neither of us was there"
  PronounInflectionBe: (clause) => /\b(?:of|with|for|to|from)\s+\w+\s*$/i.test(clause),
  // "All the ideas I ever had came to me there"
  SimplePastToPastParticiple: (clause) =>
    !/(?:\bha(?:ve|s)|['’]ve)\s+(?:\w+ly\s+|never\s+|not\s+)?$/i.test(clause),
  // "Some advices", but neither "many advices" nor "your innings" nor "from one to another using this"
  MassNouns: (clause, span) =>
    !/^\p{L}+s$/u.test(span) ||
    isOftenWritten(span.toLowerCase()) ||
    /\b(?:many|few|several|these|those|both|two|three|\d+)\s+$/i.test(clause),
};

/** "SAM", but not "USA" or "TV" */
const isSaidAsName = (word: string) =>
  /^[A-Z]*[AEIOU][A-Z]*$/.test(word) && frequencyRank(word.toLowerCase()) < SAID_AS_NAME;

/** "I goed" is "I went", and "I have goed" is "I have gone". */
function replacementFor({ rule, start, replacements }: GrammarCandidate, text: string): string | undefined {
  const [first, ...others] = replacements;
  // The checker takes Sam and Mia for short forms.
  if (rule === 'OrthographicConsistency' && first && isSaidAsName(first))
    return upperFirst(first.toLowerCase());
  if (first === undefined || others.length === 0 || !/^\p{L}+$/u.test(first)) return first;
  const wantsParticiple = PARTICIPLE_LEAD.test(text.slice(Math.max(0, start - 40), start));
  return replacements.find((form) => isParticiple(form) === wantsParticiple) ?? first;
}

/** Why the candidate may not be applied, or the empty text when it may. `guard` holds lower-case words. */
export function refuse(candidate: GrammarCandidate, text: string, guard: ReadonlySet<string>): string {
  const { rule, start, end } = candidate;
  if (!ALL_RULES.includes(rule)) return 'rule off';
  const replacement = replacementFor(candidate, text);
  if (replacement === undefined) return 'no fix';
  const span = text.slice(start, end);
  const before = text.slice(0, start);
  if (NAME_RULES.includes(rule)) return replacement.toLowerCase() === span ? '' : 'no name';
  const unsafeToken = splitWords(span)
    .map((token) => refuseToken(token, guard))
    .find(Boolean);
  if (unsafeToken) return unsafeToken;
  if (/[\p{L}\p{N}][-.]$/u.test(before) || /^[-.][\p{L}\p{N}]/u.test(text.slice(end))) return 'joined token';
  return MEANT[rule]?.(CLAUSE.exec(before)?.[0] ?? '', span) ? 'meant' : '';
}

/** Applies the safe candidates. Of two that overlap, the one that starts first wins. */
export function applyCandidates(
  text: string,
  candidates: readonly GrammarCandidate[],
  guard: ReadonlySet<string>,
): { text: string; fixes: CheckerFix[] } {
  const safe = candidates
    .filter(({ start, end }) => start >= 0 && start <= end && end <= text.length)
    .filter((candidate) => !refuse(candidate, text, guard))
    .sort((first, second) => first.start - second.start);
  const fixes: CheckerFix[] = [];
  let result = '';
  let copied = 0;
  let freeFrom = 0;
  for (const candidate of safe) {
    const { rule, start, end } = candidate;
    const replacement = replacementFor(candidate, text);
    if (start < freeFrom || replacement === undefined) continue;
    fixes.push({ from: text.slice(start, end), to: replacement, kind: rule });
    result += text.slice(copied, start) + replacement;
    copied = end;
    // An insertion has no width, but still takes its place.
    freeFrom = Math.max(end, start + 1);
  }
  return { text: result + text.slice(copied), fixes };
}
