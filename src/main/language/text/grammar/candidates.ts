// Which of the grammar checker's suggestions are safe to apply to dictated text. Pure.
import { scriptShare } from '../../../../shared/language/scripts.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

/**
 * The checker's rules that are switched on. They put right what was misheard: words that sound alike. Somebody who says
 * "she don't" or "I seen it" is typed as saying so.
 */
export const LOCAL_RULES: readonly string[] = splitWords(`
  CapitalizePersonalPronouns ModalOf ThenThan TheirToTheyre TheWhetherWeather ItsContraction HadOf Payed SupposedTo
  UseToUsedTo BareInMind WasAloud HeartToHeard IfWouldve`);

export interface GrammarCandidate {
  rule: string;
  /** In UTF-16 code units; `end` is exclusive. */
  start: number;
  end: number;
  /** Null when the checker offered none. */
  replacement: string | null;
}

export interface CheckerFix {
  from: string;
  to: string;
  /** The rule that found it. */
  kind: string;
}

const LONGEST_TEXT = 4000;
const LEAST_LATIN_SHARE = 0.9;

/** Whether the text is English, nearly all in Latin letters, and short enough to check in time. */
export function correctable(text: string, language: string, maxLength = LONGEST_TEXT): boolean {
  const isEnglish = (language || 'en').toLowerCase().startsWith('en');
  return isEnglish && text.length <= maxLength && scriptShare(text, 'Latin') >= LEAST_LATIN_SHARE;
}

function refuseToken(token: string, guard: ReadonlySet<string>): string {
  const core = trimBothOf(token, /[^\p{L}\p{N}]/u);
  if (!core) return '';
  if (guard.has(core.toLowerCase())) return 'guard word';
  if (/[\d/\\@_:]/.test(token)) return 'structured';
  if (/^\p{Lu}{2}/u.test(core)) return 'acronym';
  return /[^\u0000-\u024F]/.test(core) ? 'non-latin' : '';
}

/** Why the candidate may not be applied, or the empty text when it may. `guard` holds lower-case words. */
export function refuse(
  { rule, start, end, replacement }: GrammarCandidate,
  text: string,
  guard: ReadonlySet<string>,
): string {
  if (!LOCAL_RULES.includes(rule)) return 'rule off';
  if (replacement === null) return 'no fix';
  const span = text.slice(start, end);
  const before = text.slice(0, start);
  const unsafeToken = splitWords(span)
    .map((token) => refuseToken(token, guard))
    .find(Boolean);
  if (unsafeToken) return unsafeToken;
  if (/[\p{L}\p{N}][-.]$/u.test(before) || /^[-.][\p{L}\p{N}]/u.test(text.slice(end))) return 'joined token';
  return '';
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
  for (const { rule, start, end, replacement } of safe) {
    if (start < freeFrom || replacement === null) continue;
    fixes.push({ from: text.slice(start, end), to: replacement, kind: rule });
    result += text.slice(copied, start) + replacement;
    copied = end;
    // An insertion has no width, but still takes its place.
    freeFrom = Math.max(end, start + 1);
  }
  return { text: result + text.slice(copied), fixes };
}
