// The pieces of a sentence that one can take the place of another: a day, a month, a number or an hour, and a name.
import { clockFace, number } from '../../../../../shared/times/grammar/clock.ts';
import { ordinal } from '../../../../../shared/times/grammar/whole.ts';
import {
  as,
  either,
  inOrder,
  many,
  maybe,
  oneOf,
  type Rule,
  shaped,
} from '../../../../../shared/times/grammar/rule.ts';
import { meaning, word } from '../../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../../shared/times/words/said-words.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';

export type Kind = 'day' | 'month' | 'number' | 'place' | 'side';

/** What stands before a day or a number, and may be said again with the correction: "by Thursday, sorry, by Friday" */
export const LEADS = wordSet(`
  a an the at on in by for from until till before after around next this last to of
  يوم الساعه ساعه في من قبل بعد علي ل ب الي لحد`);

const LONGEST_PIECE = 6;

const scale = either(
  oneOf(
    new Map(
      [...wordSet('hundred thousand million billion الف الفين الاف تلاف مليون مليونين مليار ميتين مايتين')].map(
        (name) => [name, true],
      ),
    ),
  ),
  shaped(/^(?:تلت|ثلاث|ربع|اربع|خمس|ست|سبع|تمن|ثمان|تسع)?(?:ميه|مايه)$/, () => true),
);
const and = either(
  word((said) => said.plus),
  word((said) => said.plusPart),
);
const more = inOrder(maybe(and), either(number, scale));
/** "One hundred and fifty". "A hundred, no, a thousand times" corrects nothing. */
const amount = either(inOrder(number, scale, many(more)), inOrder(scale, more, many(more)));

/** "1,250" is two words for the grammar of times. */
export function isWrittenOn(words: readonly SaidWord[], at: number): boolean {
  const word = words[at];
  const before = words[at - 1];
  return Boolean(
    word &&
    before &&
    word.marks &&
    word.start - before.end === word.marks.length &&
    /\d$/.test(before.text) &&
    /^\d/.test(word.text),
  );
}

/** "1,250", "07700 900416" */
const figure: Rule<true> = (words, at) => {
  // "The 4th of May" is a place in a row.
  const isFigure = (index: number) => /^\d(?!\d*(?:st|nd|rd|th)$)/.test(words[index]?.text ?? '');
  if (!isFigure(at)) return null;
  let next = at + 1;
  while (isFigure(next) && (words[next]?.marks === '' || isWrittenOn(words, next))) next++;
  return { value: true, next };
};

/** "Turn left, I mean right." But "she left, I mean right after lunch" */
const englishSide: Rule<true> = (words, at) =>
  /^(?:left|right)$/.test(words[at]?.text ?? '') && /^[.!]/.test(words[at + 1]?.marks ?? '.')
    ? { value: true, next: at + 1 }
    : null;

const KINDS: readonly (readonly [Kind, Rule<unknown>])[] = [
  [
    'day',
    either(
      meaning((said) => said.day),
      meaning((said) => [...said.weekday, ...said.weekdayBeside]),
    ),
  ],
  ['month', meaning((said) => said.month)],
  ['number', amount],
  ['number', oneOf(new Map([...wordSet('ميه مايه ميتين الفين مليونين')].map((name) => [name, true])))],
  ['number', clockFace],
  ['number', number],
  ['number', figure],
  ['place', as(ordinal, () => true)],
  ['side', englishSide],
  ['side', shaped(/^(?:ال)?(?:يمين|شمال|يسار)$/, () => true)],
];

export interface Piece {
  kind: Kind;
  /** The index of its first word, and of the one after its last. */
  from: number;
  to: number;
}

/** The piece that begins at a word. */
export function pieceAt(words: readonly SaidWord[], from: number): Piece | null {
  const near = words.slice(from, from + LONGEST_PIECE);
  const found = KINDS.flatMap(([kind, rule]) => {
    const read = rule(near, 0);
    return read ? [{ kind, from, to: from + read.next }] : [];
  });
  return found.reduce<Piece | null>((best, piece) => (best && best.to >= piece.to ? best : piece), null);
}

/** The longest piece of a kind that ends right before a word. */
export function pieceBefore(words: readonly SaidWord[], to: number, kind: Kind): Piece | null {
  for (let from = Math.max(0, to - LONGEST_PIECE); from < to; from++) {
    if (LEADS.has(words[from]?.text ?? '') || isWrittenOn(words, from)) continue;
    const near = words.slice(from, to);
    if (KINDS.some(([other, rule]) => other === kind && rule(near, 0)?.next === near.length))
      return { kind, from, to };
  }
  return null;
}
