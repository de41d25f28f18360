// Decides in which folder a coding job runs. It never guesses between close candidates: then the person is asked. Pure.
import { posix, win32 } from 'node:path';
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { lastName } from '../launch/quoting.ts';
import { distinctFolders, type ProjectCandidate } from './candidates.ts';

const MAX_OPTIONS = 4;
const MIN_NAME_CHARS = 3;

/** These never make a match on their own. */
const GENERIC = wordSet(
  'src app code project projects repo repos site website main test tests new my the dev web api documents desktop dorvane',
);

const OPEN_NOW = phrases(
  [
    'this (?:project|repo|code|app|folder)|what i have open',
    "the (?:project|folder|code) (?:i have |that's |i've got |ive got )?open",
    '(?:open )?in vs ?code|open in (?:cursor|windsurf)',
  ],
  ['المفتوح|هذا المشروع'],
);

const SOURCES: Record<ProjectCandidate['source'], string> = {
  'open-editor': 'the editor open right now',
  vscode: "VS Code's recent folders",
  cursor: "Cursor's recent folders",
  windsurf: "Windsurf's recent folders",
  'recent-job': 'an earlier coding job',
  'on-disk': "the person's own files",
};

export type ProjectChoice =
  | { kind: 'use'; path: string; marker: string | null; why: string }
  | { kind: 'new'; path: string; why: string }
  | { kind: 'ask'; why: string; options: ProjectCandidate[] };

export interface ProjectFacts {
  request: string;
  /** What of it the person said themselves. */
  asked: string;
  /** The program is not there yet, as the model says. A request's words may name one that is. */
  isNew: boolean;
  /** The folder that was named, resolved; may be empty. */
  given: string;
  candidates: readonly ProjectCandidate[];
  /** Whether it is an existing folder. */
  exists: (path: string) => boolean;
  markerOf: (path: string) => string | null;
  /** Where new code goes. */
  newFolder: string;
  os?: string;
}

function wordsOf(text: string): string[] {
  return searchForm(text.replace(/(\p{Ll})(\p{Lu})/gu, '$1 $2'))
    .split(/[^\p{L}\p{N}]+/u)
    .filter((word) => word.length > 1);
}

function nameWords(path: string): string[] {
  return wordsOf(lastName(path));
}

/** "webApp" is said as one word or as two. */
const spellings = (text: string) =>
  [text, searchForm(text)].map((spelling) => ` ${wordsOf(spelling).join(' ')} `);

/** From 0 to 3: how well the request fits the folder's name. */
export function matchScore(request: string, path: string): number {
  const words = nameWords(path);
  if (words.length === 0) return 0;
  const names = spellings(lastName(path)).filter((name) => name.trim().length >= MIN_NAME_CHARS);
  if (names.some((name) => spellings(request).some((asked) => asked.includes(name)))) return 3;
  const specific = words.filter((word) => !GENERIC.has(word));
  const askedWords = new Set(wordsOf(request));
  const found = specific.filter((word) => askedWords.has(word));
  return specific.length > 0 ? (2 * found.length) / specific.length : 0;
}

/** "In the shop folder", "into ~/code/shop". A program's own name says nothing of where it belongs. */
export function namesFolder(request: string, path: string): boolean {
  const name = lastName(path);
  const place = new RegExp(
    String.raw`(?<!\p{L})(?:in|into|inside|under|at|to|folder|directory|في|داخل|مجلد|فولدر)\s+(?:(?:the|my|a|folder|called|named)\s+)*["'“«]?(?:\S*[\\/])?${escapeRegExp(name)}(?![\p{L}\p{N}])`,
    'iu',
  );
  return place.test(request);
}

/** What is to be made, up to what it is made for: "a new todo app", but "a new page" for the todo app. */
const MAKES = new RegExp(
  [
    String.raw`\b(?:build|create|make|write|start|code|develop|generate|scaffold|set up)(?: (?:me|us))? (?:an?|another|the new|some) (?<made>[^,.;:!?\n]+?)(?= (?:for|in|into|inside|on|to|that|which|with|of|from|and|so)\b|[,.;:!?\n]|$)`,
    String.raw`(?<![ء-ي])(?:اعمل|[أا]نشئ|ابني?|اكتب|صمم)(?:ي?لي| لي)? (?<arabic>[^،.؛:!؟\n]+?)(?= (?:في|داخل|على|من|عشان|علشان|لل?[ء-ي]+)(?![ء-ي])|[،.؛:!؟\n]|$)`,
  ].join('|'),
  'giu',
);

/** Whether the person wants a new program that would be called like the one in that folder. */
export const asksForNew = (asked: string, path: string): boolean =>
  [...asked.matchAll(MAKES)].some(
    ({ groups }) => matchScore(groups?.made ?? groups?.arabic ?? '', path) >= 2,
  );

const byTime = (one: ProjectCandidate, other: ProjectCandidate) => (other.at ?? 0) - (one.at ?? 0);

function ask(why: string, options: readonly ProjectCandidate[]): ProjectChoice {
  return { kind: 'ask', why, options: options.slice(0, MAX_OPTIONS) };
}

function use({ path, marker, source }: ProjectCandidate, name: string): ProjectChoice {
  const what = `a ${marker ? 'project' : 'folder'} from ${SOURCES[source]}`;
  return { kind: 'use', path, marker, why: `the request names "${name}", ${what}` };
}

/** Those last worked in come first, and folders that are no projects only where there is nothing else. */
function likely(candidates: readonly ProjectCandidate[]): readonly ProjectCandidate[] {
  const marked = candidates.filter(({ marker }) => marker).sort(byTime);
  return marked.length > 0 ? marked : candidates;
}

/** "Update the docs in ~/code/site2" is about that place, and no other that is called alike. */
function wrotePath(asked: string, path: string): boolean {
  return new RegExp(String.raw`[\\/]${escapeRegExp(lastName(path))}(?![\p{L}\p{N}])`, 'iu').test(asked);
}

function forNamedFolder(facts: ProjectFacts, candidates: readonly ProjectCandidate[]): ProjectChoice {
  const { request, asked, given, isNew, exists, markerOf, os = runningOs() } = facts;
  if (exists(given)) {
    const marker = markerOf(given);
    const what = marker ? `(a project: ${marker})` : '(no git root or package file in it)';
    return { kind: 'use', path: given, marker, why: `the folder named in the request ${what}` };
  }
  const name = nameWords(given).join(' ');
  const namesakes = candidates.filter(({ path }) => nameWords(path).join(' ') === name);
  const [only, another] = namesakes;
  // The person has named it, and the model has guessed where it lies.
  const isGuess = !isNew && !wrotePath(asked, given);
  if (isGuess && only && !another && matchScore(request, only.path) === 3) return use(only, name);
  if (only) return ask(`${given} does not exist, and there is a project with that name elsewhere`, namesakes);
  const parent = (isWindows(os) ? win32 : posix).dirname(given);
  if (isNew && exists(parent))
    return { kind: 'new', path: given, why: 'new code, in the new folder the request named' };
  return (isGuess && byName(request, candidates)) || ask(`${given} does not exist`, likely(candidates));
}

/** The folder that the request names by its name, or a question between several. */
function byName(request: string, candidates: readonly ProjectCandidate[]): ProjectChoice | null {
  const scored = candidates
    .map((candidate) => ({ candidate, score: matchScore(request, candidate.path) }))
    .filter(({ score }) => score >= 1)
    .sort((one, other) => other.score - one.score || byTime(one.candidate, other.candidate));
  const [best, second] = scored;
  if (!best) return null;
  if (best.score < 2 || (second && best.score - second.score < 1))
    return ask(
      second
        ? "more than one of the person's projects fits the request"
        : "one of the person's projects may be meant",
      scored.map(({ candidate }) => candidate),
    );
  return use(best.candidate, nameWords(best.candidate.path).join(' '));
}

export function chooseProject(facts: ProjectFacts): ProjectChoice {
  const { request, given, isNew, newFolder, os = runningOs() } = facts;
  const candidates = distinctFolders(facts.candidates, ({ path }) => path, os);
  if (given) return forNamedFolder(facts, candidates);
  if (isNew) return { kind: 'new', path: newFolder, why: 'new code, with no project named: a fresh folder' };

  const open = candidates.filter(({ source }) => source === 'open-editor');
  const [only] = open;
  const meansOpen = OPEN_NOW.test(request);
  if (meansOpen && only && open.length === 1)
    return {
      kind: 'use',
      path: only.path,
      marker: only.marker,
      why: 'the project open in the editor right now',
    };
  const named = byName(request, candidates);
  if (named?.kind === 'use' && asksForNew(facts.asked, named.path))
    return ask(
      'a new program is asked for, and there is one of that name already, whose files it would replace',
      candidates.filter(({ path }) => path === named.path),
    );
  if (named) return named;
  return meansOpen && open.length > 1
    ? ask('several projects are open in the editor', open)
    : ask('no project has a name that the request says', likely(candidates));
}

/** Has the model ask the person. */
export function askText({ why, options }: Extract<ProjectChoice, { kind: 'ask' }>): string {
  const listed = options
    .map(({ path, marker }, at) => `${at + 1}. ${path}${marker ? '' : ' (not a project folder)'}`)
    .join('; ');
  const question = listed
    ? `Unless their words plainly mean one of these, as in another language, ask the person, in their language, which it is (or another folder), by the folders' names: ${listed}. `
    : "Ask the person for the project's folder. ";
  return `NEEDS THE PERSON: which project folder? ${why}. The job has not started. ${question}Then make the same call again with that folder as cwd. For a program that is not there yet, ask nobody: add "new":true.`;
}
