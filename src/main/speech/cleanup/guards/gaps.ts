// Accounts for the stretches where an answer differs from what was said: what it added, and what it lost.
import { CORRECTING_WORDS } from '../../../language/text/tidy/corrections/cue.ts';
import type { Pair } from './alignment.ts';
import { isFormOf, isRespelling } from './likeness.ts';
import {
  FILLERS,
  hasDigit,
  keysOf,
  NEGATIONS,
  type Passage,
  SUBJECTS,
  type Token,
  tokensOf,
} from './tokens.ts';
import { vetCorrection } from './vet-correction.ts';

const NEARBY = { before: 8, after: 12 };
const REWRITTEN_NUMBER_REACH = 12;
const MIN_FACT_SENTENCE_WORDS = 3;
const MAX_RESTART_WORDS = 3;

/** List markers and small spoken numbers, which a clean-up writes as digits. */
const SMALL_NUMBER = /^\d{1,2}$/;
const VERB_NEGATION = /^(?:not|never|cannot|\w+n t)$/;
const CLAUSE_START = /(?:^|[.!?…؟,])$/;
const SENTENCE_BREAK = /[.!?…؟\n]/;

export interface Comparison {
  said: Passage;
  answer: Passage;
  pairs: readonly Pair[];
  /** The indices of the said tokens that are paired. */
  aligned: ReadonlySet<number>;
  /** Whether an editor kept the word in some form. Always false for a plain clean-up. */
  isReworded: (key: string) => boolean;
  vocabulary?: readonly string[];
}

export interface GapAccount {
  added: string[];
  takenOut: string[];
  /** The meaningful words of the stretch that lost the most. */
  lostWords: string[];
  /** The first negation or number that went missing, as it was written. */
  lostFact?: string;
}

interface Gap {
  /** The index of the first said token, and of the one after the last. */
  from: number;
  to: number;
  said: readonly Token[];
  answer: readonly Token[];
}

function gapsOf({ said, answer, pairs }: Comparison): Gap[] {
  const ends: Pair[] = [...pairs, [said.tokens.length, answer.tokens.length]];
  return ends.flatMap(([to, answerTo], at) => {
    const [lastSaid, lastAnswer] = ends[at - 1] ?? [-1, -1];
    const from = lastSaid + 1;
    if (from === to && lastAnswer + 1 === answerTo) return [];
    return {
      from,
      to,
      said: said.tokens.slice(from, to),
      answer: answer.tokens.slice(lastAnswer + 1, answerTo),
    };
  });
}

function keysNear({ from, to }: Gap, { tokens }: Passage): ReadonlySet<string> {
  const before = tokens.slice(Math.max(0, from - NEARBY.before), from);
  return new Set(keysOf([...before, ...tokens.slice(to, to + NEARBY.after)]));
}

function isFact(key: string): boolean {
  return NEGATIONS.has(key) || hasDigit(key);
}

function numberWasRewritten(index: number, { said, aligned }: Comparison): boolean {
  const from = Math.max(0, index - REWRITTEN_NUMBER_REACH);
  const around = said.tokens.slice(from, index + REWRITTEN_NUMBER_REACH);
  return around.some(({ key }, offset) => aligned.has(from + offset) && hasDigit(key));
}

function sentenceAround({ start }: Token, text: string): string {
  let from = start;
  let to = start;
  while (from > 0 && !SENTENCE_BREAK.test(text.charAt(from - 1))) from--;
  while (to < text.length && !SENTENCE_BREAK.test(text.charAt(to))) to++;
  return text.slice(from, to);
}

/** "No, that is fine" and "I don't know" negate nothing that the reader needs. */
function isLostFact(token: Token, index: number, comparison: Comparison): boolean {
  const { text, tokens } = comparison.said;
  if (hasDigit(token.key)) return !numberWasRewritten(index, comparison);
  if (token.key === 'no' && CLAUSE_START.test(text.slice(0, token.start).trimEnd().slice(-1))) return false;
  if (tokens[index - 1]?.key === 'i' && tokens[index + 1]?.key === 'know') return false;
  return tokensOf(sentenceAround(token, text)).length >= MIN_FACT_SENTENCE_WORDS;
}

function putsMishearingRight(gap: Gap, { said, answer, vocabulary }: Comparison): boolean {
  const meaningful = gap.said.filter(({ key }) => !FILLERS.has(key));
  if (!vocabulary || meaningful.length === 0) return false;
  const across = (tokens: readonly Token[], text: string) => text.slice(tokens[0]?.start, tokens.at(-1)?.end);
  const context = { said: said.text, vocabulary };
  return vetCorrection(across(meaningful, said.text), across(gap.answer, answer.text), context).ok;
}

/** "can't" to "can" is a one-letter change and "I am not" to "I'm" one new word, yet both say the opposite. */
function negationReplaced(gap: Gap, comparison: Comparison): string | undefined {
  const negates = ({ key }: Token) => NEGATIONS.has(key) || VERB_NEGATION.test(key);
  const { said, answer } = comparison;
  const lost = gap.said.find(
    (token, offset) =>
      VERB_NEGATION.test(token.key) &&
      !keysNear(gap, said).has(token.key) &&
      isLostFact(token, gap.from + offset, comparison),
  );
  if (!lost || gap.answer.some(negates)) return undefined;
  const wasMoved = answer.tokens.filter(negates).length >= said.tokens.filter(negates).length;
  return wasMoved ? undefined : lost.text;
}

function accountForReplacement(gap: Gap, comparison: Comparison, account: GapAccount): void {
  const saidKeys = keysOf(gap.said);
  const answerKeys = keysOf(gap.answer);
  const isAccepted = isRespelling(saidKeys, answerKeys) || putsMishearingRight(gap, comparison);
  // A lone "not" may really have been "note" or "now".
  if (!isAccepted || saidKeys.join(' ') !== 'not') account.lostFact ??= negationReplaced(gap, comparison);
  if (isAccepted) return;
  account.added.push(...answerKeys.filter((key) => !SMALL_NUMBER.test(key)));
  account.takenOut.push(...saidKeys);
}

/** The speaker began a clause, and began it again. */
function isRestart(gap: Gap, { tokens }: Passage): boolean {
  const opening = gap.said.find(({ key }) => SUBJECTS.has(key) || !FILLERS.has(key));
  return SUBJECTS.has(opening?.key ?? '') && SUBJECTS.has(tokens[gap.to]?.key ?? '');
}

/** "We can't, we can't come" says one "can't" twice. "لا، الثلاثاء لا يناسبني" says two things. */
function isSaidAgain(index: number, { tokens }: Passage): boolean {
  const pair = (at: number) => `${tokens[at]?.key} ${tokens[at + 1]?.key}`;
  const others = tokens
    .keys()
    .filter((at) => Math.abs(at - index) <= NEARBY.after && at !== index && at !== index - 1);
  const said = new Set(others.map(pair));
  return said.has(pair(index)) || said.has(pair(index - 1));
}

/** In "Monday, no wait, Thursday" the words of correction go with the day. "تعبان، لا أقدر" corrects nothing. */
function corrects(offset: number, { said }: Gap, text: string): boolean {
  const isCorrecting = (at: number) => CORRECTING_WORDS.has(said[at]?.key ?? '');
  if (!isCorrecting(offset)) return false;
  let from = offset;
  let to = offset + 1;
  while (isCorrecting(from - 1)) from--;
  while (isCorrecting(to)) to++;
  const pauseBefore = text.slice(said[from - 1]?.end ?? said[from]?.start, said[from]?.start).trim() !== '';
  return pauseBefore && (to - from > 1 || /[,،]/.test(text.charAt(said[to - 1]?.end ?? 0)));
}

function accountForDeletion(gap: Gap, comparison: Comparison, account: GapAccount): void {
  const nearby = keysNear(gap, comparison.said);
  const isExcused = (key: string, index: number) =>
    (nearby.has(key) && (!NEGATIONS.has(key) || isSaidAgain(index, comparison.said))) ||
    (!isFact(key) && (FILLERS.has(key) || isFormOf(key, nearby))) ||
    comparison.isReworded(key);

  const lost = new Set<string>();
  for (const [offset, token] of gap.said.entries()) {
    account.takenOut.push(token.key);
    if (isExcused(token.key, gap.from + offset) || corrects(offset, gap, comparison.said.text)) continue;
    if (!account.lostFact && isFact(token.key) && isLostFact(token, gap.from + offset, comparison)) {
      account.lostFact = token.text;
    }
    lost.add(token.key);
  }
  const isForgiven = lost.size <= MAX_RESTART_WORDS && isRestart(gap, comparison.said);
  if (!isForgiven && lost.size > account.lostWords.length) account.lostWords = [...lost];
}

export function accountForGaps(comparison: Comparison): GapAccount {
  const account: GapAccount = { added: [], takenOut: [], lostWords: [] };
  for (const gap of gapsOf(comparison)) {
    if (gap.answer.length > 0) accountForReplacement(gap, comparison, account);
    else accountForDeletion(gap, comparison, account);
  }
  return account;
}
