// The words by which a text shows its writer's habits.
import { either, joinedPattern } from '../../../../shared/text/phrases.ts';
import { WORD_END, wordSet } from '../../../../shared/text/word-sets.ts';

const FRANCO_WORDS = wordSet(`
  ana enta enty inta ezay ezayak ezayek keda kda yalla yala msh mesh 3shan ashan tab aywa la2 eh leh ba2a khalas 7aga
  7elw tamam inshallah isa wallahi habibi ya3ni yaani bas ma3lesh mashy mashi`);
/** Digits stand for the Arabic letters that Latin has not got. */
const FRANCO_SPELLING = /^(?=.*[a-z])(?=.*[2-9])[a-z2-9']{2,}$/;

/** Arabic in Latin letters and digits. The word is in lower case. */
export function isFranco(word: string): boolean {
  return FRANCO_WORDS.has(word) || FRANCO_SPELLING.test(word);
}

const GREETINGS = either(
  'hi+|hey+|hello|hiya|yo|dear|good (?:morning|evening|afternoon)|salam|salamu|assalamu|elsalam|esalam|ahlan|ezay',
  'ezayak|ezayek|السلام|سلام|اهلا|أهلا|ازيك|إزيك|ازيكم|صباح|مساء|هاي|هلا',
);
export const GREETING = joinedPattern('^', GREETINGS, WORD_END);

const SIGN_OFFS = either(
  'thanks|thank you|thx|cheers|best|regards|best regards|kind regards|talk soon|see you|bye|xoxo',
  'شكرا|شكراً|تحياتي|مع السلامة|سلام|باي|يسلمو',
);
/** The leftmost that reaches the end, so "best regards" wins over "regards". */
export const SIGN_OFF = joinedPattern(SIGN_OFFS, String.raw`(?:[\s!.,🙏❤]|\uFE0F)*$`);

export const LAUGH = /\b(?:haha(?:ha)*|lol|lmao|hehe+|hhh+)\b|ه{3,}|خ{3,}/gi;

/** A phrase of nothing but these says nothing about the writer. */
export const STOP_WORDS = wordSet(`
  the a an and or but of to in on at for with is are was were be it this that i you he she we they my your me so if as
  do not no yes just very من في على عن الى إلى و يا ده دي اللي هو هي انا أنا انت إنت`);
