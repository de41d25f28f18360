// Writes what is said to a terminal as a command: "Ls dash la." is "ls -la", and "git add dot" ends in a dot.
import { isCommonWord } from '../words/common-words.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';

const DASH = '(?:dash|hyphen|minus)';
const LONG_OPTION = new RegExp(String.raw`(?<!\S)${DASH}\s+${DASH}\s+(\w+(?:\s+${DASH}\s+\w+)*)`, 'gi');
const SHORT_OPTION = new RegExp(String.raw`(?<!\S)${DASH}\s+(\w+)(?!\S)`, 'gi');
/** "Cd my dash project", but not "the dash key" */
const NAME_DASH = new RegExp(String.raw`(?<=\w)(?<!\b(?:an?|the))\s+${DASH}\s+(\w+)`, 'gi');
const INNER_DASH = new RegExp(String.raw`\s+${DASH}\s+(\w+)`, 'gi');

/** Behind these, and behind an option, a slash begins a path: "cd slash tmp". Elsewhere it joins: "feature slash login". */
const PATH_BEGINS = new RegExp(
  String.raw`(?<=(?<!\S)(?:-+\w+|${anyOf('cd, ls, cat, cp, mv, rm, mkdir, rmdir, touch, nano, vim, vi, less, head, tail, tree, du, find')})\s+)slash(?:\s+|$)`,
  'gi',
);

/** Longer dictations are mostly requests to an agent that runs in the terminal. */
const LONGEST_COMMAND = 6;

const GOES_ON = CLASS.PREP | CLASS.AUX | CLASS.CONJ | CLASS.DET;

/** "dash la" and "dash m" are options. In "my dash project", "sign dash up" and "the dash is missing" there is none. */
function isShortOption(word: string): boolean {
  if (word.length === 1) return true;
  return word.length === 2 ? !hasClass(word, GOES_ON) : word.length <= 4 && !isCommonWord(word);
}

/** The recogniser writes a short command as a sentence. */
function withoutSentenceForm(text: string): string {
  if (splitWords(text).length > LONGEST_COMMAND) return text;
  return text
    .replace(/(?<=\w)\.$/, '')
    .replace(/^(?!I\b)[A-Z](?=[a-z]*(?:\s|$))/, (letter) => letter.toLowerCase());
}

/** "Save dash dev" is one option, and "rm dash it" are two. */
export function longOption(name: string): string {
  const rest = name.replace(INNER_DASH, (_, word: string) =>
    word.length <= 2 && isShortOption(word) ? ` -${word}` : `-${word}`,
  );
  return `--${rest}`;
}

export function writeCommandLine(said: string): string {
  return withoutSentenceForm(said)
    .replace(LONG_OPTION, (_, name: string) => longOption(name))
    .replace(SHORT_OPTION, (spoken, word: string) => (isShortOption(word) ? `-${word}` : spoken))
    .replace(NAME_DASH, (spoken, word: string) => (isClosedClass(word) ? spoken : `-${word}`))
    .replace(PATH_BEGINS, '/')
    .replace(/(?<!\S)tilde\s+slash\s+/gi, '~/')
    .replace(/(?<!\S)dot\s+dot(?!\S)/gi, '..')
    .replace(/(?<!\S)(dot|\.\.)\s+slash\s+/gi, (_, dots: string) => (dots === '..' ? '../' : './'))
    .replace(/(?<=\s)dot,?(?=$|\s+(?:press\s+)?enter$)/i, '.');
}
