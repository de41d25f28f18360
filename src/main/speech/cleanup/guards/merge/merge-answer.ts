// Merges a model's answer with what was said: what the model put right stays, and what it lost or made up goes back.
import { sum } from '../../../../../shared/basics/numbers.ts';
import { countWords } from '../../../../../shared/text/letters.ts';
import { vocabularyTerm } from '../likeness.ts';
import { keySet } from '../tokens.ts';
import { vetCorrection } from '../vet-correction.ts';
import { alignUnits } from './align.ts';
import { type Judgement, judgeChanges } from './judge.ts';
import { putBack } from './put-back.ts';
import { type Stretch, stretchesOf } from './stretches.ts';
import { passageOf, type Unit } from './units.ts';

/** Longer texts take too long to compare. */
const MOST_WORDS = 1500;
/** An answer this many times as long as the dictation needs no comparison to be refused. */
const RUNAWAY_GROWTH = 2;
/** Changes this near to each other go back together, so that no sentence ends half old and half new. */
const WORDS_TOGETHER = 6;
const LEAST_SHARED = 0.5;
const MOST_PUT_BACK = 0.25;
/** An editor may add a few words of his own. */
const EDITOR_INVENTIONS = 4;

export interface MergeOptions {
  /** With a vocabulary, a replacement that puts a mis-hearing right is accepted. */
  vocabulary?: readonly string[];
  /** Texts that hold the names of those whom the program knows. */
  names?: readonly string[];
  /** Small grammar words may be added. */
  grammar?: boolean;
  /** Words may change their form and their place. */
  editor?: boolean;
  /** Keys that may be added. */
  allowed?: ReadonlySet<string>;
}

export interface Merge {
  /** What to deliver. After a refusal, the words as said. */
  text: string;
  verdict: 'ok' | 'restored' | 'refused';
  why: string;
  /** The keys of the words that nobody said. */
  invented: string[];
}

function heardBetter(said: string, answer: string, vocabulary: readonly string[]) {
  const textOf = (text: string, units: readonly Unit[]) => text.slice(units[0]?.start, units.at(-1)?.end);
  return (lost: readonly Unit[], added: readonly Unit[]) => {
    const meant = textOf(answer, added);
    // A name that nobody taught may be another's.
    const isKnown = !added.some(({ isName }) => isName) || vocabularyTerm(meant, vocabulary) !== null;
    return isKnown && vetCorrection(textOf(said, lost), meant, { said, vocabulary }).ok;
  };
}

/** The wrong changes, with those that are bound to one of them. */
function withBoundOnes(wrong: readonly Stretch[], bound: readonly Stretch[]): Stretch[] {
  const isNear = (change: Stretch, other: Stretch) => {
    const [first, second] = change.said[0] <= other.said[0] ? [change, other] : [other, change];
    return second.said[0] - first.said[1] <= WORDS_TOGETHER;
  };
  const more = bound.filter((change) => wrong.some((other) => isNear(change, other)));
  if (more.length === 0) return [...wrong];
  return withBoundOnes(
    [...wrong, ...more],
    bound.filter((change) => !more.includes(change)),
  );
}

const accept = (text: string, why: string): Merge => ({ text, verdict: 'ok', why, invented: [] });
const refuse = (said: string, why: string, invented: string[] = []): Merge => ({
  text: said,
  verdict: 'refused',
  why,
  invented,
});

/** For texts that there is no use in comparing. */
function verdictByLength(said: string, answer: string): Merge | null {
  if (!said || !answer) return accept(answer || said, 'nothing to compare');
  const [saidCount, answerCount] = [countWords(said), countWords(answer)];
  if (saidCount === 0) return accept(answer, 'no words to compare');
  if (answerCount === 0) return refuse(said, 'it left no word');
  if (Math.max(saidCount, answerCount) <= MOST_WORDS) return null;
  return answerCount > RUNAWAY_GROWTH * saidCount
    ? refuse(said, `it wrote ${answerCount} words where ${saidCount} were said`)
    : accept(answer, 'too long to check');
}

export function mergeAnswer(saidText: string, answerText: string, options: MergeOptions = {}): Merge {
  const { vocabulary, names = [], grammar = false, editor = false, allowed = new Set() } = options;
  const byLength = verdictByLength(saidText.trim(), answerText.trim());
  if (byLength) return byLength;
  const [said, answer] = [passageOf(saidText.trim()), passageOf(answerText.trim())];

  const pairs = alignUnits(said.units, answer.units, grammar);
  const stretches = stretchesOf(pairs, said.units.length, answer.units.length);
  const changes = stretches.filter(({ kind }) => kind !== 'same');
  const judgements = judgeChanges({
    said: said.units,
    answer: answer.units,
    changes,
    isHeardBetter: vocabulary ? heardBetter(said.text, answer.text, vocabulary) : () => false,
    grammar,
    editor,
    allowed,
    names: keySet(...names, ...(vocabulary ?? [])),
  });
  const invented = judgements.flatMap((judgement) => judgement.invented.map(({ key }) => key));
  const mayInvent = editor && invented.length < EDITOR_INVENTIONS;
  const isWrong = (judgement: Judgement | undefined) =>
    judgement !== undefined && (judgement.lost.length > 0 || (judgement.invented.length > 0 && !mayInvent));
  const wrong = changes.filter((_, at) => isWrong(judgements[at]));
  if (wrong.length === 0) return accept(answerText.trim(), 'every word accounted for');

  const bound = changes.filter((_, at) => !isWrong(judgements[at]) && judgements[at]?.isBound);
  const back = withBoundOnes(wrong, bound);
  const lengthInAnswer = (parts: readonly Pick<Stretch, 'answer'>[]) =>
    sum(parts.map(({ answer: [from, to] }) => to - from));
  // What an editor moved about has no place to put single words back to.
  const wasEdited = editor && lengthInAnswer(wrong) > 0;
  // Words that were only added can be taken out, however many they are.
  const wasRewritten =
    judgements.some(({ lost }) => lost.length > 0) &&
    (lengthInAnswer(pairs) < LEAST_SHARED * answer.units.length ||
      lengthInAnswer(back) > MOST_PUT_BACK * answer.units.length);
  if (wasEdited || wasRewritten) return refuse(said.text, 'it rewrote what was said', invented);
  return {
    text: putBack(said, answer, stretches, new Set(back)),
    verdict: 'restored',
    why: `put back what the model changed in ${back.length} place(s)`,
    invented,
  };
}
