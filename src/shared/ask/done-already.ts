// Whether a line of an answer tells what has happened, so that its date is none to be reminded of.
import { wholeWords } from '../text/phrases.ts';

const PAST = wholeWords(
  String.raw`\w{2,}ed|was|were|did|had|went|met|sent|said|told|came|took|paid|gave|got|made|wrote|spoke|bought|sold`,
  'ago|yesterday|already|last (?:week|month|year)',
);
/** "You promised to send it on Friday" */
const STILL_TO_COME = wholeWords(
  'promised|agreed|asked|planned|scheduled|expected|supposed|needed|need|needs|must|should|will|due|by|to be',
  '(?:have|has|had) to|going to|tomorrow|next (?:week|month)',
);

export function isDoneAlready(line: string): boolean {
  return PAST.test(line) && !STILL_TO_COME.test(line);
}
