// Whether a line of an answer tells what has happened, so that its date is none to be reminded of. Its first verb decides:
// "Sam signed the lease on Monday" is done, and "Get the signed lease from Ahmed on Monday" is not.
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { frequencyRank, UNRANKED } from '../../../language/text/words/frequency.ts';

const OVER = wholeWords('ago|yesterday|already|last (?:week|month|year)');
/** "You promised to send it on Friday" */
const STILL_TO_COME = wholeWords(
  'promised|agreed|asked|planned|scheduled|expected|supposed|needed|need|needs|must|should|will|due|by|to be',
  '(?:have|has|had) to|going to|tomorrow|next (?:week|month)',
);

const PAST = wordSet(
  'was were did had went met sent said told came took paid gave got made wrote spoke bought sold left began saw',
);
const ENDS_AS_PAST = /^(?!embed)\p{Ll}*[aeiouy]\p{Ll}*(?<!e)ed$/u;
/** "Signed", but not "Ahmed": no dictionary has him. */
const isRegularPast = (word: string) =>
  ENDS_AS_PAST.test(word) && frequencyRank(word) !== UNRANKED && isCommonWord(word);
/** Before a plain noun such a word only says of which kind it is: "email signed papers". */
const ADDS = wordSet(
  'the a an my your our his her their its him them me us it this that to on at in with for from about and all both',
);
const SUBJECTS = wordSet('i you we he she they it this that there the a an my your our his her their');
const BETWEEN = wordSet('and also just then both all finally have has');
/** "The two people from the bank came" */
const LONGEST_SUBJECT = 6;

const NAME = /^\p{Lu}/u;

function isPast(word: string, next: string | undefined): boolean {
  if (PAST.has(word)) return true;
  return isRegularPast(word) && (!next || ADDS.has(next) || !/^\p{Ll}/u.test(next));
}

function tellsPast(line: string): boolean {
  const words = splitWords(line.replace(/[,.;:!?]/g, ''));
  const first = words[0]?.toLowerCase() ?? '';
  if (isPast(first, words[1])) return true;
  const verb = words.findIndex((word, at) => at > 0 && isPast(word, words[at + 1]));
  if (verb < 0 || verb > LONGEST_SUBJECT) return false;
  // An order has its own verb before it: "get it signed".
  return SUBJECTS.has(first) || words.slice(0, verb).every((word) => NAME.test(word) || BETWEEN.has(word));
}

export function isDoneAlready(line: string): boolean {
  return !STILL_TO_COME.test(line) && (OVER.test(line) || tellsPast(line));
}
