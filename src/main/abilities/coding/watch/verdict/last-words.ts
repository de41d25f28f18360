// What an agent's last lines say of its work: that it is finished, or that something is left.
import { phrases } from '../../../../../shared/agent/safety/phrases.ts';
import { cutText } from '../../../../../shared/text/cut.ts';
import { MARKER } from '../../launch/script-facts.ts';

const FINAL_LINES = 10;
/** Of a longer line only the end is looked at, where a paragraph comes to its point. */
const LINE_CHARS = 4000;
const QUOTED_CHARS = 200;
const RULE_LINE = /^[\s─━═\-_*=]{3,}$/;

/** The last ones that say anything. `lines` are the log's, cleaned. */
export function finalLines(lines: readonly string[]): string[] {
  const found: string[] = [];
  for (let at = lines.length - 1; at >= 0 && found.length < FINAL_LINES; at--) {
    const line = lines[at]?.trimEnd() ?? '';
    if (line && !line.startsWith(MARKER) && !RULE_LINE.test(line)) found.push(line.slice(-LINE_CHARS));
  }
  return found.reverse();
}

const NOT = "could ?n't|could ?nt|could not|was unable to|unable to|failed to";
const DID_NOT = "did ?n't|did ?nt|did not";

/** What did not work may work by now. What was never made is left, whatever stands in its place. */
const FAULT = `(?:${NOT.replaceAll("'", "['’]")}) [a-z]`;

const UNFINISHED = new RegExp(
  String.raw`\b(?:${[
    // Test runners count them, too: "# todo 0".
    String.raw`TODO(?! 0\b)|FIXME`,
    'not (?:yet )?(?:implemented|done|finished|complete)',
    FAULT,
    `(?:${DID_NOT.replaceAll("'", "['’]")}) (?:finish|complete|manage) [a-z]`,
    'remaining (?:work|items|tasks|steps)',
    'left to do',
    'still (?:needs?|have to|has to) ',
    'partially (?:done|implemented|complete)',
    'I (?:ran out of|stopped before)',
    'next steps?:',
  ].join('|')})`,
  'gi',
);

/** A fault is described with the words of one that is left: "Fixed: the form could not be submitted." */
const DESCRIBED_CHARS = 300;
const OTHER_CLAUSE = /[.!?;]\s|\b(?:but|however|although|though)\b/i;
const MENDED_BEFORE =
  /\b(?:fix(?:e[sd])?|(?:re)?solve[sd]?|repair(?:s|ed)?|correct(?:s|ed)?|bug|issue|problem|cause)\b(?::|.*\b(?:where|when|that|which|why|was)\b)/i;
const OWN_DOING = /\b(?:I|we) *$/i;
/** "It works now." Not "It now shows a placeholder." */
const MENDED_AFTER =
  /^[^.!?]*[.!?]+ +(?:it|this|that|they)\b[^.!?]*\b(?:works?|fixed|mended|solved|no longer)\b/i;
const IS_FAULT = new RegExp(`^${FAULT}$`, 'i');

function isMended(line: string, start: number, words: string): boolean {
  const clause =
    line
      .slice(Math.max(0, start - DESCRIBED_CHARS), start)
      .split(OTHER_CLAUSE)
      .at(-1) ?? '';
  if (OWN_DOING.test(clause)) return false;
  const after = line.slice(start + words.length).slice(0, DESCRIBED_CHARS);
  return MENDED_BEFORE.test(clause) || (IS_FAULT.test(words) && MENDED_AFTER.test(after));
}

const leavesSomething = (line: string) =>
  Array.from(line.matchAll(UNFINISHED)).some(({ 0: words, index }) => !isMended(line, index, words));

const FINISHED = phrases([
  'done|completed?|finished|implemented|successfully|is ready',
  'all (?:tests|checks) pass(?:ed|ing)?',
  'have (?:added|created|updated|implemented|fixed)',
  "(?:I've|I have) (?:added|created|updated|implemented|fixed|made)",
  '(?:added|created|updated|fixed|implemented) (?:the|an?)',
]);

/** The line that says so; empty without one. */
export function admitsUnfinished(lines: readonly string[]): string {
  const line = lines.find(leavesSomething) ?? '';
  return cutText(line.trim(), QUOTED_CHARS);
}

export function claimsFinished(lines: readonly string[]): boolean {
  return lines.some((line) => FINISHED.test(line));
}
