// Which project files the model is told it may import, and by what path.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { Language } from '../project/languages.ts';
import { looksLikeTest, type NameEntry, nameWords } from '../project/name-entry.ts';

const MAX_FILES_IN_PROMPT = 20;

const STOP_WORDS = wordSet(
  'a an the with and or of to for in on that this it me my make create add write some new which from using use',
);
const SHARED_FOLDERS = wordSet('components hooks lib utils ui shared common services api types styles');
const SCRIPT_EXTENSION = /(?:\.d)?\.(?:[cm]?[jt]s|[jt]sx)$/i;

function requestWords(request: string): string[] {
  const words = nameWords(request).filter((word) => word.length >= 3 && !STOP_WORDS.has(word));
  return [
    ...new Set(
      words.flatMap((word) => (word.length > 3 && word.endsWith('s') ? [word, word.slice(0, -1)] : word)),
    ),
  ];
}

function foldersOf(path: string): string[] {
  return path.split('/').slice(0, -1);
}

function sharedDepth(first: readonly string[], second: readonly string[]): number {
  const parting = first.findIndex((folder, index) => folder !== second[index]);
  return parting < 0 ? first.length : parting;
}

/** A file that the request names comes first; then what lies near the focused file. */
function relevance(entry: NameEntry, here: readonly string[], words: readonly string[]): number {
  const folders = foldersOf(entry.path);
  const shared = sharedDepth(here, folders);
  const named = words.filter(
    (word) => entry.words.includes(word) || entry.key === word || entry.aliases.includes(word),
  );
  const isBeside = shared === here.length && shared === folders.length;
  const isShared = folders.some((folder) => SHARED_FOLDERS.has(folder));
  return (
    10 * named.length +
    1.5 * shared -
    0.5 * (folders.length - shared) +
    (isBeside ? 2 : 0) +
    (isShared ? 1 : 0)
  );
}

export function relevantFiles(
  entries: readonly NameEntry[],
  filePath: string,
  request: string,
  language: Language,
): NameEntry[] {
  const here = foldersOf(filePath);
  const words = requestWords(request);
  return entries
    .filter((entry) => language.importsFrom.includes(entry.ext) && entry.path !== filePath)
    .filter((entry) => !looksLikeTest(entry) && !entry.name.includes('.d.'))
    .map((entry) => ({ entry, score: relevance(entry, here, words) }))
    .toSorted(
      (first, second) => second.score - first.score || first.entry.path.length - second.entry.path.length,
    )
    .slice(0, MAX_FILES_IN_PROMPT)
    .map(({ entry }) => entry);
}

function pythonModule(path: string): string {
  if (!path.endsWith('.py')) return '';
  return path
    .replace(/\.py$/, '')
    .replace(/^src\//, '')
    .replace(/\/__init__$/, '')
    .replaceAll('/', '.');
}

/** Empty when the language has no way to write it. */
export function importSpecifier(fromPath: string, toPath: string, { imports }: Language): string {
  if (imports === 'none') return '';
  if (imports === 'python') return pythonModule(toPath);
  const here = foldersOf(fromPath);
  const shared = sharedDepth(here, foldersOf(toPath));
  const relative = ('../'.repeat(here.length - shared) || './') + toPath.split('/').slice(shared).join('/');
  if (imports !== 'es') return relative;
  const specifier = relative.replace(SCRIPT_EXTENSION, '').replace(/\/index$/, '');
  return specifier === '.' ? './index' : specifier;
}
