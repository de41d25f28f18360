// Compares a model's answer with the words as said, and accepts it, repairs it or refuses it.
import { align } from './alignment.ts';
import { accountForSentences, putBack, type Sentence } from './dropped-sentences.ts';
import { accountForGaps, type Comparison, type GapAccount } from './gaps.ts';
import { isFormOf, isSameWordRespelled } from './likeness.ts';
import { lostMeantWord } from './meant-words.ts';
import { GRAMMAR_WORDS, keysOf, type Passage, passageOf } from './tokens.ts';

/** This many words left out in one place is a deletion. */
const DROPPED_RUN_WORDS = 3;
/** The alignment table is quadratic. */
const MAX_TOKENS = 1500;
/** An answer this many times as long as the dictation needs no alignment to be refused. */
const RUNAWAY_GROWTH = 2;
const INVENTED_LIMITS = { editor: { least: 4, wordsPerOne: 25 }, cleanup: { least: 2, wordsPerOne: 100 } };
const LOGGED_WORDS = 6;
const LOGGED_SENTENCE_CHARS = 50;

export interface GuardOptions {
  /** With a vocabulary, a replacement that puts a mis-hearing right is accepted. */
  vocabulary?: readonly string[];
  /** Words may change their form and their place. */
  editor?: boolean;
  /** Small grammar words may be added. */
  grammar?: boolean;
  /** Keys that may be added. */
  allowed?: ReadonlySet<string>;
}

export interface GuardVerdict {
  /** What to deliver. After a refusal, the words as said. */
  text: string;
  verdict: 'ok' | 'restored' | 'refused';
  why: string;
  /** The keys of the words nobody said, when they are the reason for a refusal. */
  invented?: string[];
}

function compare(said: Passage, answer: Passage, { editor = false, vocabulary }: GuardOptions): Comparison {
  const answerKeys = keysOf(answer.tokens);
  const answerWords = new Set(answerKeys);
  const pairs = align(keysOf(said.tokens), answerKeys);
  const aligned = new Set(pairs.map(([saidIndex]) => saidIndex));
  return {
    said,
    answer,
    pairs,
    aligned,
    vocabulary,
    isReworded: (key) => editor && isFormOf(key, answerWords),
  };
}

/** A word that was taken out in one place pays for one that is added in another. */
function inventedWords({ added, takenOut }: GapAccount, said: Passage, options: GuardOptions): string[] {
  const unspent = [...takenOut];
  const saidWords = new Set(keysOf(said.tokens));
  return added.filter((key) => {
    const moved = unspent.indexOf(key);
    const source = moved >= 0 ? moved : unspent.findIndex((taken) => isSameWordRespelled(taken, key));
    if (source >= 0) unspent.splice(source, 1);
    if (source >= 0 || options.allowed?.has(key)) return false;
    return !(options.grammar && GRAMMAR_WORDS.has(key)) && !(options.editor && isFormOf(key, saidWords));
  });
}

function inventedLimit(said: Passage, { editor }: GuardOptions): number {
  const { least, wordsPerOne } = editor ? INVENTED_LIMITS.editor : INVENTED_LIMITS.cleanup;
  return Math.max(least, Math.floor(said.tokens.length / wordsPerOne));
}

function restore(
  dropped: readonly Sentence[],
  comparison: Comparison,
  depth: number,
  options: GuardOptions,
): GuardVerdict {
  const text = putBack(dropped, comparison);
  const again = depth === 0 ? guardCleanup(comparison.said.text, text, 1, options) : null;
  if (again?.verdict === 'refused') return again;
  const list = dropped
    .map((sentence) => JSON.stringify(sentence.text.slice(0, LOGGED_SENTENCE_CHARS)))
    .join(', ');
  return {
    text,
    verdict: 'restored',
    why: `put back ${dropped.length} sentence(s) the model deleted: ${list}`,
  };
}

/** `depth` is 1 for the second look at an answer whose sentences were put back. */
export function guardCleanup(
  saidText: string,
  answerText: string,
  depth = 0,
  options: GuardOptions = {},
): GuardVerdict {
  const said = passageOf(saidText.trim());
  const answer = passageOf(answerText.trim());
  const accept = (why: string): GuardVerdict => ({ text: answer.text || said.text, verdict: 'ok', why });
  const refuse = (why: string): GuardVerdict => ({ text: said.text, verdict: 'refused', why });

  const [saidCount, answerCount] = [said.tokens.length, answer.tokens.length];
  if (!said.text || !answer.text) return accept('nothing to compare');
  if (saidCount === 0) return accept('no words to compare');
  if (answerCount === 0) return refuse('it left no word');
  if (Math.max(saidCount, answerCount) > MAX_TOKENS) {
    return answerCount > RUNAWAY_GROWTH * saidCount
      ? refuse(`it wrote ${answerCount} words where ${saidCount} were said`)
      : accept('too long to check');
  }

  const comparison = compare(said, answer, options);
  const gaps = accountForGaps(comparison);
  const invented = inventedWords(gaps, said, options);
  if (invented.length >= inventedLimit(said, options)) {
    const shown = invented.slice(0, LOGGED_WORDS).join(' ');
    return { ...refuse(`it wrote ${invented.length} word(s) nobody said: ${shown}`), invented };
  }

  const { dropped, counted, isSummary } = accountForSentences(comparison);
  if (isSummary)
    return refuse(`it dropped ${dropped.length} of ${counted} sentences — a summary, not a cleanup`);
  if (dropped.length > 0) return restore(dropped, comparison, depth, options);

  const { lostWords, lostFact } = gaps;
  if (lostWords.length >= DROPPED_RUN_WORDS) {
    return refuse(`it deleted ${lostWords.length} words that were said: ${lostWords.join(' ')}`);
  }
  if (lostFact) return refuse(`it deleted "${lostFact}", which changes what was said`);
  const meant = options.editor ? undefined : lostMeantWord(said.text, answer);
  if (meant) return refuse(`it deleted "${meant}", which was meant`);
  return accept('every word accounted for');
}

/** Whether two answers invented the same words, give or take one. */
export function sameChanges(inventedA: readonly string[], inventedB: readonly string[]): boolean {
  const [first, second] = [new Set(inventedA), new Set(inventedB)];
  const shared = first.intersection(second).size;
  return shared >= 2 && shared >= Math.max(first.size, second.size) - 1;
}
