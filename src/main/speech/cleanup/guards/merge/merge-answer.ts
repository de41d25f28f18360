// Merges a model's answer with what was said: what the model put right stays, and what it lost or made up goes back.
import { countWords } from '../../../../../shared/text/letters.ts';
import { vocabularyTerm } from '../likeness.ts';
import { vetCorrection } from '../vet-correction.ts';
import { alignUnits } from './align.ts';
import { type Judgement, judgeChanges } from './judge.ts';
import { putBack } from './put-back.ts';
import { type Stretch, stretchesOf } from './stretches.ts';
import { type Unit, unitsOf } from './units.ts';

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

export function mergeAnswer(saidText: string, answerText: string, options: MergeOptions = {}): Merge {
  const [said, answer] = [saidText.trim(), answerText.trim()];
  const accept = (why: string): Merge => ({ text: answer || said, verdict: 'ok', why, invented: [] });
  const refuse = (why: string, invented: string[] = []): Merge => ({
    text: said,
    verdict: 'refused',
    why,
    invented,
  });
  if (!said || !answer) return accept('nothing to compare');
  const [saidCount, answerCount] = [countWords(said), countWords(answer)];
  if (saidCount === 0) return accept('no words to compare');
  if (answerCount === 0) return refuse('it left no word');
  if (Math.max(saidCount, answerCount) > MOST_WORDS) {
    return answerCount > RUNAWAY_GROWTH * saidCount
      ? refuse(`it wrote ${answerCount} words where ${saidCount} were said`)
      : accept('too long to check');
  }

  const [saidUnits, answerUnits] = [unitsOf(said), unitsOf(answer)];
  const pairs = alignUnits(saidUnits, answerUnits);
  const stretches = stretchesOf(pairs, saidUnits.length, answerUnits.length);
  const changes = stretches.filter(({ kind }) => kind !== 'same');
  const { vocabulary, grammar = false, editor = false, allowed = new Set() } = options;
  const judgements = judgeChanges({
    said: saidUnits,
    answer: answerUnits,
    changes,
    isHeardBetter: vocabulary ? heardBetter(said, answer, vocabulary) : () => false,
    grammar,
    editor,
    allowed,
  });
  const invented = judgements.flatMap((judgement) => judgement.invented.map(({ key }) => key));
  const isWrong = ({ lost, invented: added }: Judgement) =>
    lost.length > 0 || (added.length > 0 && !(editor && invented.length < EDITOR_INVENTIONS));
  const wrong = changes.filter((_, at) => judgements[at] && isWrong(judgements[at]));
  if (wrong.length === 0) return accept('every word accounted for');

  const shared = pairs.reduce((sum, pair) => sum + pair.answer[1] - pair.answer[0], 0);
  const hasLost = judgements.some(({ lost }) => lost.length > 0);
  // What an editor moved about has no place to put single words back to.
  const isRewritten = editor
    ? wrong.some(({ answer: [from, to] }) => to > from)
    : hasLost && shared < LEAST_SHARED * answerUnits.length;
  if (isRewritten) return refuse('it rewrote what was said', invented);
  const bound = changes.filter((change, at) => !wrong.includes(change) && judgements[at]?.isBound);
  const back = withBoundOnes(wrong, bound);
  const replaced = back.reduce((sum, { answer: [from, to] }) => sum + to - from, 0);
  if (hasLost && replaced > MOST_PUT_BACK * answerUnits.length)
    return refuse('it rewrote too much of what was said', invented);
  return {
    text: putBack(
      { text: said, units: saidUnits },
      { text: answer, units: answerUnits },
      stretches,
      new Set(back),
    ),
    verdict: 'restored',
    why: `put back what the model changed in ${back.length} place(s)`,
    invented,
  };
}
