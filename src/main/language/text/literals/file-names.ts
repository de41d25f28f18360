// Writes spoken file names as names: "index dot t s x" becomes index.tsx.
import { opensSentence } from '../../../../shared/text/sentences.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { anyPhrase, WORD_END, wordSet } from '../../../../shared/text/word-sets.ts';
import { PROJECT_EXTENSIONS } from './extensions.ts';

/** Extensions as a recogniser writes them. */
const SPOKEN_EXT = new Map([
  ...['tsx', 'jsx', 'ts', 'js', 'md', 'py', 'css', 'html', 'php'].map(
    (extension) => [extension.split('').join(' '), extension] as const,
  ),
  ...Object.entries({ jason: 'json', jayson: 'json', yammel: 'yaml', yamel: 'yaml', svelt: 'svelte' }),
]);

/** Before "dot" these are a word of the sentence: "the dot env file". */
const NOT_A_NAME = wordSet(`
  the a an all my our your their this that these those every each any some and or of in into to for with from on at by
  is are was no open edit check update create delete rename add remove make its his her`);

/** Names whose capital can only come from opening a sentence. */
const LOWER_STEMS = wordSet(`
  index package main tsconfig vite next webpack eslint tailwind postcss vercel wrangler globals styles style app
  server config settings requirements manifest robots sitemap favicon`);

/** A bound on the parts of one name, so that a long run of "dot" is not rescanned from each of its words. */
const MOST_MIDDLE_PARTS = 8;
const PART = String.raw`\w+(?:-\w+)*`;
const SPOKEN_FILE_NAME = new RegExp(
  [
    String.raw`(?<![\p{L}\p{N}_.]|\w['’-])(?:(${PART})\s+)?`,
    String.raw`((?:dot\s+${PART}\s+){0,${MOST_MIDDLE_PARTS}}?)`,
    String.raw`dot\s+(${anyPhrase([...PROJECT_EXTENSIONS, ...SPOKEN_EXT.keys()])})${WORD_END}`,
  ].join(''),
  'giu',
);

function spellName(parts: readonly string[], extension: string, opens: boolean): string {
  const [first = '', ...others] = parts;
  const lower = first.toLowerCase();
  if (lower === 'readme' && others.length === 0) return `README.${extension}`;
  const stem = opens && /^[A-Z][a-z]+$/.test(first) && LOWER_STEMS.has(lower) ? lower : first;
  return [stem, ...others, extension].join('.');
}

/** `knownNames` are the files of the user's project, whose exact spelling is restored. */
export function writeSpokenFileNames(
  text: string,
  knownNames: readonly string[] = [],
): { text: string; changes: string[] } {
  const changes: string[] = [];
  if (!/\bdot\b/i.test(text)) return { text, changes };
  const known = new Map(knownNames.map((name) => [name.toLowerCase(), name]));

  const write = (
    spoken: string,
    stem: string | undefined,
    middle: string,
    ending: string,
    offset: number,
  ) => {
    const middleParts = splitWords(middle).filter((_, at) => at % 2 === 1);
    const isName = stem !== undefined && !NOT_A_NAME.has(stem.toLowerCase());
    const extension = collapseSpaces(ending).toLowerCase();
    const parts = isName ? [stem, ...middleParts] : middleParts;
    const name = spellName(parts, SPOKEN_EXT.get(extension) ?? extension, opensSentence(text, offset));
    const written = (stem && !isName ? `${stem} ` : '') + (known.get(name.toLowerCase()) ?? name);
    changes.push(`${spoken} -> ${written}`);
    return written;
  };
  return { text: text.replace(SPOKEN_FILE_NAME, write), changes };
}
