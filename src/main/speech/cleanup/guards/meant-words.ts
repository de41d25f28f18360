// The words that look like slips and were meant: thanks, a short answer, "so so", "Um Ahmed". The rules that tidy a
// dictation leave them, and a clean-up may not take them out either.
import { removeFillers } from '../../../language/text/tidy/fillers.ts';
import { type Passage, passageOf, type Token } from './tokens.ts';

const SOUND = /^(?:u[hm]+|er+m*|a+h+|h*mm+|eh)$/;
const THANKS = /^(?:thanks?|شكرا)$/;
/** "Yeah.", "Thank you.", "Not now." */
const MOST_WORDS_IN_ANSWER = 2;
const SENTENCE_END = /[.!?؟…\n]/;

function counts(keys: readonly string[]): Map<string, number> {
  return keys.reduce((tally, key) => tally.set(key, (tally.get(key) ?? 0) + 1), new Map<string, number>());
}

/** The words that stand twice in a row. */
function doubled({ tokens }: Passage): Token[] {
  return tokens.filter(({ key }, at) => key === tokens[at - 1]?.key);
}

/** The words of sentences that are no longer than an answer. */
function answersIn({ text, tokens }: Passage): Token[] {
  const sentences: Token[][] = [[]];
  for (const token of tokens) {
    const previous = sentences.at(-1)?.at(-1);
    if (previous && SENTENCE_END.test(text.slice(previous.end, token.start))) sentences.push([]);
    sentences.at(-1)?.push(token);
  }
  return sentences.filter(({ length }) => length <= MOST_WORDS_IN_ANSWER).flat();
}

/** The first word of that kind that the answer lacks, as it was said. */
export function lostMeantWord(said: string, answer: Passage): string | undefined {
  const tidied = passageOf(removeFillers(said));
  const single = tidied.tokens.filter(({ key }) => SOUND.test(key) || THANKS.test(key));
  const missing = (meant: readonly Token[], present: readonly Token[]) => {
    const left = counts(present.map(({ key }) => key));
    return meant.find(({ key }) => {
      const count = left.get(key) ?? 0;
      left.set(key, count - 1);
      return count <= 0;
    });
  };
  const lost =
    missing([...single, ...answersIn(tidied)], answer.tokens) ?? missing(doubled(tidied), doubled(answer));
  return lost?.text;
}
