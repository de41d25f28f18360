// Tells a request for code from other requests, and names the folder that its files go to.
import { clockFields, localDayKey } from '../../../../shared/basics/time.ts';
import { either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const QUESTION = openingWords('what|why|how|explain|is|are|does|can you explain');
const ALWAYS_CODE = wholeWords('refactor|debug');
const CODING_VERB = wholeWords(
  'write|create|make|build|generate|implement|add|fix|debug|refactor|port|rewrite|change|update|modify',
);

const LANGUAGE = either(
  String.raw`python|powershell|bash|shell|node(?:\.js)?|javascript|typescript|js|ts|vba|apps script`,
  'autohotkey|ahk|batch|cmd|sql',
);
const SCRIPTED_WORK = either(
  'renames?|converts?|downloads?|scrapes?|moves?|resizes?|backup|backs?|automates?|runs?|sorts?|cleans?',
  'process(?:es)?|merges?|watch(?:es)?|parses?|sends?|fetch(?:es)?',
);
/** Not the rest of a path, nor what a voucher says, as in "the code SAVE10". */
const CODE = String.raw`code(?![/\\]| \S*\d)`;
/** A program's code. After another noun it is a number or a word: a door code, a discount code. */
export const PROGRAM_CODE = `(?:the|my|our|your|his|her|their|this|that|some|any|write|source|${LANGUAGE}) ${CODE}`;

const CODE_THING = wholeWords(
  `${LANGUAGE} (?:script|program|file|function|code|macro|query)`,
  String.raw`script (?:that|which|to) (?:\S+ ){0,3}${SCRIPTED_WORK}`,
  '(?:chrome|browser|vs ?code) extension|(?:discord|telegram|slack|twitter|x) bot',
  'macro|regex|regular expression|unit tests?|codebase|repo|repository|pull request|(?:web ?)?scraper',
  `(?:the|my|this|our|source) ${CODE}`,
  String.raw`(?:a|the) function (?:to|that|which)|api endpoint|(?:cli|command[\s-]line) tool`,
  '(?:a|small|simple|little) program (?:that|which|to)',
);

export function needsCodingAgent(text: string): boolean {
  const request = text.trim();
  if (QUESTION.test(request)) return false;
  return ALWAYS_CODE.test(request) || (CODING_VERB.test(request) && CODE_THING.test(request));
}

const NAME_WORDS = 4;
const MIN_WORD_CHARS = 3;
const SAYS_LITTLE = wordSet(
  'the and for that this with write make create build script code please some from into',
);

/** Such as "python-renames-photos-2025-01-31-0942". */
export function scratchFolderName(task: string, now = new Date()): string {
  const telling = (task.toLowerCase().match(/[a-z0-9]+/g) ?? [])
    .filter((word) => word.length >= MIN_WORD_CHARS && !SAYS_LITTLE.has(word))
    .slice(0, NAME_WORDS);
  const [hours, minutes] = clockFields(now);
  return [...(telling.length > 0 ? telling : ['script']), localDayKey(now), `${hours}${minutes}`].join('-');
}
