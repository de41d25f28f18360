// Which of the grammar checker's suggestions are safe to apply to dictated text. Pure.
import { scriptShare } from '../../../../shared/language/scripts.ts';
import { trimBothOf, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOftenWritten } from '../words/frequency.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { thirdPerson } from '../words/word-forms.ts';

/** The checker's rules that are switched on. Every other rule is off: words said twice have been seen to (tidy/repeats.ts). */
export const LOCAL_RULES: readonly string[] = splitWords(`
  CapitalizePersonalPronouns RegularIrregulars DidPast PronounVerbAgreement PronounInflectionBe
  IAmAgreement ModalOf ThenThan TheirToTheyre TheWhetherWeather ItsContraction WillNonLemma HadOf IsBeenAuxSequence
  Payed ArriveTo DoMistake MassNouns SinceDuration SupposedTo UseToUsedTo BareInMind WasAloud HeartToHeard IfWouldve SimplePastToPastParticiple`);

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
/** "Didn't went", "did you went", but not "what he did made me sad" or "he did it left-handed" */
const AFTER_DID =
  /\bdid(?:n['’]?t|\s+not)\s+(?:\w+\s+)?$|(?:^|\b(?:what|where|when|why|who|how|and|but|so)\s+)did(?:n['’]?t)?\s+\w+\s+$/i;
/** "I suggest he go", "let it go", "is he ready": what stands before the pronoun leaves the verb as it is. */
const LEAVES_VERB =
  /^(?:let|make|made|see|saw|hear|heard|help|watch|have|had|suggest|recommend|insist|demand|ask|lest)$/;
const PARTICIPLE_LEAD =
  /(?:\b(?:have|has|had|having|be|been|is|are|was|were)|['’](?:ve|s))\s+(?:\w+ly\s+|not\s+|never\s+)?$/i;
/** "Gone", "grown", "run", "sung", beside "went", "grew", "ran", "sang" */
const isParticiple = (form: string) => /(?<!ra)n$|ne$|u/.test(form);

/** Whether the last word of the clause, "he", "she" or "it", is all that the verb behind it speaks of. */
function isLoneSubject(clause: string): boolean {
  const words = splitWords(clause.toLowerCase());
  const [link = '', pronoun = ''] = ['', ...words].slice(-2);
  if (!/^(?:he|she|it)$/.test(pronoun) || LEAVES_VERB.test(link) || hasClass(link, CLASS.AUX)) return false;
  // "She don't know and he have a plan", but "both he and she have a plan"
  const joined = words.slice(0, -2);
  const hasVerb =
    joined.some((word) => hasClass(word, CLASS.AUX)) ||
    joined.slice(0, -1).some((word) => SUBJECT_PRONOUNS.has(word));
  return (link !== 'and' && link !== 'or') || hasVerb;
}

/** "Have" and "don't" have forms of their own. */
function formForOne(verb: string): string {
  if (/^(?:have|don['’]t)$/.test(verb)) return verb === 'have' ? 'has' : "doesn't";
  return thirdPerson(verb);
}

/** Whether a subject and its verb can come next: "because its raining", "I think their late". */
function mayBeginClause(clause: string): boolean {
  const last = wordBefore(clause, clause.length);
  return (
    last === '' ||
    hasClass(last, CLASS.CONJ | CLASS.WH | CLASS.ADV) ||
    /^(?:think|know|say|says|said|hope|guess|sure|today|tomorrow|me|you)$/.test(last)
  );
}

/** Where a rule takes for a slip what was meant: its words before the span, and the span. */
const MEANT: Readonly<Record<string, (clause: string, span: string, replacement: string) => boolean>> = {
  DidPast: (clause, span) => /^did$/i.test(span) || !AFTER_DID.test(clause),
  PronounVerbAgreement: (clause, span, replacement) =>
    // "He hid" is past, and "is he ready" asks.
    !isLoneSubject(clause) || replacement.replace('’', "'") !== formForOne(span),
  // "Neither of us was there"
  PronounInflectionBe: (clause) => /\b(?:of|with|for|to|from)\s+\w+\s*$/i.test(clause),
  // "The image I had of you", "the good will of the people", "will charging it help?"
  HadOf: (clause) => SUBJECT_PRONOUNS.has(wordBefore(clause, clause.length)),
  ModalOf: (_, span) => /^will\b/i.test(span),
  // "All the ideas I ever had came to me there"
  SimplePastToPastParticiple: (clause) =>
    !/(?:\bha(?:ve|s)|['’]ve)\s+(?:\w+ly\s+|never\s+|not\s+)?$/i.test(clause),
  // "Feel its chill", "they enjoy their very secure life"
  ItsContraction: (clause) => !mayBeginClause(clause),
  TheirToTheyre: (clause) => !mayBeginClause(clause),
  // "Some advices", but neither "many advices" nor "your innings" nor "from one to another using this"
  MassNouns: (clause, span) =>
    !/^\p{L}+s$/u.test(span) ||
    isOftenWritten(span.toLowerCase()) ||
    /\b(?:many|few|several|these|those|both|two|three|\d+)\s+$/i.test(clause),
  WillNonLemma: (clause, span) =>
    span.endsWith('ing') || hasClass(wordBefore(clause, clause.length), CLASS.DET | CLASS.PREP),
};

/** "I goed" is "I went", and "I have goed" is "I have gone". */
function replacementFor({ start, replacements }: GrammarCandidate, text: string): string | undefined {
  const [first, ...others] = replacements;
  if (first === undefined || others.length === 0 || !/^\p{L}+$/u.test(first)) return first;
  const wantsParticiple = PARTICIPLE_LEAD.test(text.slice(Math.max(0, start - 40), start));
  return replacements.find((form) => isParticiple(form) === wantsParticiple) ?? first;
}

/** Why the candidate may not be applied, or the empty text when it may. `guard` holds lower-case words. */
export function refuse(candidate: GrammarCandidate, text: string, guard: ReadonlySet<string>): string {
  const { rule, start, end } = candidate;
  if (!LOCAL_RULES.includes(rule)) return 'rule off';
  const replacement = replacementFor(candidate, text);
  if (replacement === undefined) return 'no fix';
  const span = text.slice(start, end);
  const before = text.slice(0, start);
  const unsafeToken = splitWords(span)
    .map((token) => refuseToken(token, guard))
    .find(Boolean);
  if (unsafeToken) return unsafeToken;
  if (/[\p{L}\p{N}][-.]$/u.test(before) || /^[-.][\p{L}\p{N}]/u.test(text.slice(end))) return 'joined token';
  return MEANT[rule]?.(CLAUSE.exec(before)?.[0] ?? '', span, replacement) ? 'meant' : '';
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
